/** Shows how far a long work has come. What is done in a moment shows nothing. */
import { html } from '../../base/html.ts'
import { qnT } from '../../i18n/lang.ts'
import { appDialog, appDialogClose } from '../../shell/dialog.ts'

/** In ms. */
const MOMENT = 400
/** In ms: a card that changes more often costs more than the work. */
const EACH = 150

class Stopped extends Error {}

/** Runs a work that says which part of it, from 0 to 1, is done; undefined when the user has stopped it. */
export async function withProgress<T>(work: (seen: (part: number) => void) => Promise<T>): Promise<T | undefined> {
  const start = performance.now()
  let state = 'hidden' as 'hidden' | 'shown' | 'stopped'
  let most = 0
  let drawn = 0
  const show = () => {
    state = 'shown'
    void appDialog({
      type: 'neutral',
      title: qnT('识别预览', 'Import preview'),
      message: html`<p class="pc">${qnT('识别完会先给你看，确认后才写入。', 'You will see the result first; nothing is saved until you confirm.')}</p>`,
      buttons: [
        { label: html`<span class="num"></span>`, value: '', primary: true },
        { label: '取消', value: 'stop' },
      ],
      cancelValue: 'stop',
      dock: true,
      tall: true,
    }).then(answer => {
      if (answer === 'stop') state = 'stopped'
    })
    const button = document.querySelector<HTMLButtonElement>('#ad-btns .primary')
    button?.classList.add('run')
    if (button) button.disabled = true
  }
  const draw = () => {
    drawn = performance.now()
    const button = document.querySelector<HTMLElement>('#ad-btns .run')
    button?.style.setProperty('--at', String(most))
    const percent = Math.floor(most * 100)
    const label = button?.querySelector('span')
    if (label) label.textContent = qnT(`正在识别 ${percent}%`, `Reading ${percent}%`)
  }
  const seen = (part: number) => {
    if (state === 'stopped') throw new Stopped()
    most = Math.max(most, part)
    if (state === 'hidden' && performance.now() - start < MOMENT) return
    if (state === 'hidden') show()
    if (performance.now() - drawn > EACH) draw()
  }
  // what is waited for may say nothing: a part that is still loading
  const waiting = setTimeout(() => {
    if (state !== 'hidden') return
    show()
    draw()
  }, MOMENT)
  try {
    const result = await work(seen)
    if (state === 'stopped') return undefined
    return result
  } catch (error) {
    if (error instanceof Stopped) return undefined
    throw error
  } finally {
    clearTimeout(waiting)
    if (state === 'shown') appDialogClose('')
  }
}
