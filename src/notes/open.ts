/** Opens the notes of the chart on the result, and offers what was left unsaved. */
import { ppNoName } from '../archive/names.ts'
import type { ChartRecord } from '../archive/record.ts'
import { ppSameInput } from '../archive/same_chart.ts'
import { seeRecord } from '../archive/store.ts'
import { html, type Markup } from '../base/html.ts'
import { ppNameKey } from '../base/text.ts'
import { settle } from '../chart/keep/after_paint.ts'
import { ppReplaceGuard } from '../chart/keep/leave_guard.ts'
import { chartCalls } from '../chart/ports.ts'
import { ppData } from '../chart/result/shown_data.ts'
import { ppFamousView, ppShownId } from '../chart/state.ts'
import { qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { appDialog, appDialogIdle } from '../shell/dialog.ts'
import { perUser, redraw, unsaved } from '../shell/ports.ts'
import { activeScreen, show } from '../shell/screens.ts'
import { appToast } from '../shell/toast.ts'
import { drafts, keepRoom, type NoteDraft, qnDraftDrop } from './drafts.ts'
import { eventLeft, qwNoteEvEdit } from './event_sheet.ts'
import { qnKey } from './record.ts'
import {
  addAgain,
  type ChartContext,
  closeNotes,
  dropDraft,
  openNotes,
  QN,
  qnDraftSave,
  qnUserChanged,
  qwNoteFlush,
  qwNoteReload,
  resume,
  takeOver,
} from './saving.ts'
import { composing, listenToNotes, qnHM, qnNavSync, qwNoteRender, SCREEN } from './screen.ts'
import { qwNoteSheetClose } from './sheet.ts'

export { qwNoteFieldsSheet } from './fields_sheet.ts'

/** What the notes need to know of the chart on the result. */
function qnCtx(): ChartContext {
  if (!ppData) return { gender: 0, pillars: [], daYun: [], birthY: 0 }
  const { gender, gans, zhis, hu, daYun, ex } = ppData
  const pillars = gans.map((stem, i) => stem + zhis[i])
  return { gender, daYun, birthY: ex.civ?.y ?? 0, pillars: hu ? pillars.slice(0, 3) : pillars }
}

/** Opens the notes of a saved chart; with `add` also the sheet for a new event. */
export async function qwNoteOpen(id: string, add = false): Promise<void> {
  const record = seeRecord(id)
  // unsaved notes are there also when their chart is gone
  const goesOn = QN.dirty && QN.id === id
  if ((!record && !goesOn) || ppFamousView) {
    appToast(qnT('这张盘还没存进记录，保存后可以记笔记', 'Save this chart to your records first'))
    return
  }
  const saved = qwNoteFlush()
  if (goesOn || !record) {
    // as it stands
  } else if (!saved && isAgain(record)) {
    takeOver(record)
    qwNoteFlush()
  } else if (!saved) {
    const answer = await askAboutUnsaved()
    if (answer === 'back') backToUnsaved()
    if (answer !== 'drop') return
    dropDraft()
    closeNotes()
    return qwNoteOpen(id, add)
  } else {
    openNotes(record)
    QN.ctx = qnCtx()
  }
  showNotes(add)
  if (!QN.dirty) await qnDraftOffer()
}

/** Leads back to the open notes, with their chart if that is still there. */
function backToUnsaved(): void {
  if (seeRecord(QN.id)) {
    if (ppReplaceGuard(backToUnsaved)) return
    chartCalls.ppLoadRecord(QN.id!)
  }
  showNotes()
}

/** Whether the chart whose notes are open was deleted, and the user has saved it again as this record. */
function isAgain(record: Readonly<ChartRecord>): boolean {
  return (
    !!QN.err?.gone && !record.notes && ppSameInput(QN.chart, record) && ppNameKey(record.name) === ppNameKey(QN.name)
  )
}

function showNotes(add = false): void {
  // the chart may have been opened just now: it is a step of its own
  settle()
  show(SCREEN)
  qnNavSync()
  if (add && activeScreen() === SCREEN) qwNoteEvEdit()
}

function askAboutUnsaved(): Promise<unknown> {
  const [name, why] = [qnRaw(QN.name || ppNoName()), QN.err?.msg]
  return appDialog({
    type: 'warn',
    title: qnT('笔记还有改动没保存', 'Unsaved note changes'),
    message: qnT(html`「${name}」的笔记没保存：${why}`, html`Notes for "${name}" were not saved: ${why}`),
    buttons: [
      { label: qnT('回去修改', 'Go back and fix'), value: 'back', primary: true },
      { label: qnT('放弃改动', 'Discard changes'), value: 'drop', danger: true },
    ],
  })
}

// ---- What was left unsaved ----

/** Whether a draft holds nothing that its chart lacks. */
const isStored = ({ d, ev }: NoteDraft, notes: unknown) => !ev && qnKey(d) === qnKey(notes)

/** Offers to bring back what could not be saved of the open notes. */
async function qnDraftOffer(): Promise<void> {
  const { id } = QN
  for (const draft of drafts().filter(draft => draft.id === id)) {
    if (isStored(draft, QN.d)) {
      qnDraftDrop(draft)
      continue
    }
    const time = qnHM(draft.at)
    const answer = await askAboutDraft(
      qnT(
        `上次离开时这条笔记有改动没保存进去（${time}）。要恢复吗？`,
        `Some changes to these notes were not saved when you left (${time}). Restore them?`,
      ),
    )
    if (answer === 'no') qnDraftDrop(draft)
    else {
      if (answer === 'yes' && QN.id === id) goOn(draft)
      return
    }
  }
}

function askAboutDraft(message: string | Markup): Promise<unknown> {
  return appDialog({
    type: 'warn',
    title: qnT('有上次没保存的笔记改动', 'Unsaved changes from last time'),
    message,
    buttons: [
      { label: qnT('恢复改动', 'Restore'), value: 'yes', primary: true },
      { label: qnT('不要了', 'Discard'), value: 'no', danger: true },
    ],
  })
}

/** Puts a draft into the open notes. It is kept until they are saved. */
function goOn(draft: NoteDraft): void {
  resume(draft)
  if (draft.id !== QN.id) {
    qnDraftSave(draft.ev)
    qnDraftDrop(draft)
  }
  if (draft.ev) qwNoteEvEdit(draft.ev.id ?? undefined, draft.ev)
}

/** At the start of the app: leads back to notes that were left unsaved, also when their chart is gone. */
export async function offerLeft(): Promise<void> {
  for (const draft of drafts()) {
    const record = seeRecord(draft.id)
    if (record && isStored(draft, record.notes)) {
      qnDraftDrop(draft)
      continue
    }
    if (!record && !draft.chart) continue
    await appDialogIdle()
    const [name, time] = [qnRaw((record ?? draft.chart)?.name || ppNoName()), qnHM(draft.at)]
    const answer = await askAboutDraft(
      qnT(
        html`上次离开时「${name}」的笔记有改动没保存进去（${time}）。${!record && '这张盘已不在记录里，会一起存回来。'}要恢复吗？`,
        html`Some changes to the notes for "${name}" were not saved when you left (${time}). ${!record && 'The chart is no longer in your records and will be saved again. '}Restore them?`,
      ),
    )
    if (answer === 'no') {
      qnDraftDrop(draft)
      continue
    }
    const chart = answer === 'yes' && (record ?? addAgain(draft.chart!))
    if (chart) leadTo(chart, record ? draft : { ...draft, base: undefined })
    return
  }
}

/** Opens a chart and its notes, and goes on with the draft there. */
function leadTo(chart: Readonly<ChartRecord>, draft: NoteDraft): void {
  if (ppReplaceGuard(() => leadTo(chart, draft))) return
  chartCalls.ppLoadRecord(chart.id)
  if (ppShownId !== chart.id) return
  openNotes(chart)
  QN.ctx = qnCtx()
  showNotes()
  goOn(draft)
}

// ---- For the rest of the app ----

listenToNotes()
keepRoom()
unsaved.provide({
  qwNoteDirty: () => QN.dirty,
  qwNoteFlush,
  qwNoteError: () => QN.err?.msg ?? '',
  qnDraftSave: () => qnDraftSave(),
  qwNoteSheetClose() {
    const event = eventLeft()
    qwNoteSheetClose()
    if (event) qnDraftSave(event, QN.d, Date.now())
  },
})

function qwNoteAgain(): void {
  if (composing) return
  qwNoteReload()
  qwNoteRender()
}

redraw.provide({
  qwNoteReload: qwNoteAgain,
  qwNoteEnter() {
    // those of a deleted chart have none behind them
    if (QN.id !== null && (QN.id === ppShownId || QN.err?.gone)) qwNoteAgain()
    else if (ppShownId === null) show('screen-paipan-result', true)
    else void qwNoteOpen(ppShownId)
  },
  qnNavSync,
})
perUser.provide({ qnUserChanged })
