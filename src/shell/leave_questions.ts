/** What is asked before the app or something unsaved is left. Loaded when it is asked first. */
import { guard } from '../base/guard.ts'
import { html } from '../base/html.ts'
import { qnEn, qnT } from '../i18n/lang.ts'
import { capPlugin } from './bridge.ts'
import { appDialog } from './dialog.ts'
import { qwFormDirty } from './form_baseline.ts'
import { unsaved } from './ports.ts'
import { show } from './screens.ts'

/** Saves open notes and sends the app to the background. */
async function qwExitGo(): Promise<void> {
  guard('save notes', () => unsaved.qwNoteDirty() && unsaved.qwNoteFlush())
  try {
    const move = capPlugin('QwWidget')?.moveToBack
    // A missing method is turned into an error so that it takes the same way as a failed call: the
    // `catch` below tries `minimizeApp` instead.
    if (!move) throw new Error('moveToBack is missing')
    await move()
  } catch {
    await guard('minimise', async () => capPlugin('App')?.minimizeApp?.())
  }
}

/** The exit dialog is open. */
let busy = false

/** Asks before leaving, first about what would be lost. */
export async function qwExitDlg(): Promise<void> {
  // The back button can be pressed again while the question stands; that press must not open a
  // second dialog.
  if (busy) return
  busy = true
  try {
    const chart = guard('unsaved chart', unsaved.changedChart, null)
    const preview = guard('unsaved preview', unsaved.changedPreview, null)
    // The `await` in these two returns matters: without it `finally` would clear `busy` as soon as
    // the dialog opened, not when it was answered. The comparison is with null, so a chart with an
    // empty name is still asked about.
    if (chart !== null) return await askAboutChart(chart)
    // A preview goes before a form that is merely filled in. With only the form changed, `preview`
    // is null and the text speaks of the form instead.
    if (preview !== null || qwFormDirty()) return await askAboutForm(preview)
    const answer = await appDialog({
      type: 'neutral',
      cancelValue: 'stay',
      title: qnT('确定退出青梧道？', 'Leave QingWu Dao?'),
      message: qnT('青梧道一直都在，随时欢迎回来。', 'QingWu Dao will be here whenever you come back.'),
      buttons: [
        { label: qnT('退出', 'Exit'), value: 'go' },
        { label: qnT('再看看', 'Stay'), value: 'stay', primary: true },
      ],
    })
    if (answer === 'go') await qwExitGo()
  } finally {
    busy = false
  }
}

/**
 * Neither question acts on `stay`, so that answer leaves the app open and the screen as it is. `as
 * const` keeps the values as literal types when they are spread into the options.
 */
const UNSAVED = { type: 'warn', cancelValue: 'stay', stack: true } as const

async function askAboutChart(name: string): Promise<void> {
  const answer = await appDialog({
    ...UNSAVED,
    title: qnT('还有未保存的内容', 'Unsaved changes'),
    message: qnEn()
      ? html`Changes to “<b class="qw-raw">${name}</b>” aren’t saved yet.`
      : html`「<b class="qw-raw">${name}</b>」的改动尚未保存。`,
    buttons: [
      { label: qnT('保存并退出', 'Save & exit'), value: 'save', primary: true },
      { label: qnT('不保存，退出', 'Discard & exit'), value: 'go', danger: true },
      { label: qnT('取消', 'Cancel'), value: 'stay' },
    ],
  })
  // `go` leaves without saving. `save` leaves only once `ppSaveDirty` has resolved to something
  // true; after a failed save the app stays open with the chart still there.
  if (answer === 'go' || (answer === 'save' && (await unsaved.ppSaveDirty()))) await qwExitGo()
}

/** `preview` names the record whose changed input is only previewed; null for a form that was not cast. */
async function askAboutForm(preview: string | null): Promise<void> {
  // A function, so that the sentence is built only when there is a name to put in it.
  const aboutPreview = () =>
    qnEn()
      ? html`Changes to “<b class="qw-raw">${preview}</b>” aren’t saved yet.`
      : html`「<b class="qw-raw">${preview}</b>」的修改还没保存。`
  const answer = await appDialog({
    ...UNSAVED,
    title: qnT('还有未保存的内容', 'Unsaved changes'),
    message:
      preview === null
        ? qnT('「开始排盘」表单已填写，还没排盘。', 'The chart form is filled in but not charted yet.')
        : aboutPreview(),
    buttons: [
      { label: qnT('回去继续', 'Go back'), value: 'back', primary: true },
      { label: qnT('直接退出', 'Exit anyway'), value: 'go', danger: true },
    ],
  })
  if (answer === 'go') await qwExitGo()
  // Going back leads to the form screen, wherever the question was asked, because that is where
  // the unfinished input is.
  if (answer === 'back') show('screen-paipan')
}
