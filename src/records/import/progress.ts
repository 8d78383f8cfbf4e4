/** Shows how far a long work has come. What is done in a moment shows nothing. */
import type { Progress } from '../../archive/import/steps.ts'
import { html, setHtml } from '../../base/html.ts'
import { qnT } from '../../i18n/lang.ts'
import { appDialog } from '../../shell/dialog.ts'

/** In ms. */
const MOMENT = 400

class Stopped extends Error {}

/** Runs a work that reports its progress; undefined when the user has stopped it. */
export async function withProgress<T>(
  work: (seen: (progress: Progress) => void) => Promise<T>,
): Promise<T | undefined> {
  const start = performance.now()
  let shown = false
  let stopped = false
  const show = () => {
    shown = true
    void appDialog({
      type: 'neutral',
      title: qnT('识别预览', 'Import preview'),
      message: html`<p class="pc">${qnT('正在识别', 'Reading')}</p>`,
      buttons: [
        { label: '', value: '', primary: true },
        { label: '取消', value: 'stop' },
      ],
      cancelValue: 'stop',
      takeoverValue: '',
      dock: true,
      tall: true,
    }).then(answer => {
      stopped = answer === 'stop'
    })
    const button = document.querySelector<HTMLButtonElement>('#ad-btns .primary')
    button?.classList.add('run')
    if (button) button.disabled = true
  }
  const seen = ({ done, all }: Progress) => {
    if (stopped) throw new Stopped()
    if (!shown && performance.now() - start < MOMENT) return
    if (!shown) show()
    const button = document.querySelector<HTMLElement>('#ad-btns .run')
    button?.style.setProperty('--at', String(done / all))
    setHtml(button, html`<span class="num">${qnT(`正在识别 ${done} / ${all}`, `Reading ${done} / ${all}`)}</span>`)
  }
  try {
    return await work(seen)
  } catch (error) {
    if (error instanceof Stopped) return undefined
    throw error
  }
}
