/** The screen of a reading: puts one there, and knows which it is. */
import './screens.css'
import { byId } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { loadOnce } from '../base/load_once.ts'
import { QW_JQ_NAMES } from '../calendar/terms.ts'
import { qnT } from '../i18n/lang.ts'
import { activeScreen, show } from '../shell/screens.ts'
import { drawingSvg, MOTIFS } from '../shell/season/drawing.ts'
import { assistant } from './ports.ts'
import { type ShownReport, setShownReport } from './shown_report.ts'

export const SCREEN = 'screen-report'

/** Opens the screen with a reading, or with the cover that waits for one. */
export function openReport(content: Markup, about: ShownReport | null = null): void {
  setShownReport(about)
  body(content, about !== null)
  byId('bj-body')?.classList.toggle('sewing', !about)
  if (activeScreen() !== SCREEN) show(SCREEN)
  window.scrollTo(0, 0)
}

/** The reading has come. The cover that waits for it stays as it is, and is sewn to the end. */
export function putReport(reading: Markup, about: ShownReport): void {
  setShownReport(about)
  const waiting = document.querySelector('#bj-body .bj-wrap')
  const whole = document.createElement('template')
  setHtml(whole, reading)
  waiting?.querySelector('.bj-wait')?.remove()
  waiting?.append(...Array.from(whole.content.querySelectorAll('.bj-cover ~ *')))
  drawEnd(true)
}

export function clearReport(): void {
  setShownReport(null)
  body(html``, false)
}

function body(content: Markup, whole: boolean): void {
  setHtml(byId('bj-body'), content)
  drawEnd(whole)
  void drawTerm()
}

/** What can be done with a reading once it is whole. */
function drawEnd(whole: boolean): void {
  const end = byId('bj-end')
  if (end) end.hidden = !whole
  setHtml(
    end,
    html`${assistant.askButton()}<button class="btn primary wide" data-tap="baojiePrint">${qnT('下载 PDF', 'Download PDF')}</button><button class="btn wide" data-tap="baojieMail">${qnT('发送到邮箱', 'Send to email')}</button><button class="plain" data-tap="goBack">返回上一页</button>`,
  )
}

const motifs = loadOnce(() => import('../shell/season/motifs.data.ts'))

/** Prints the drawing of the term of birth into the cover. */
async function drawTerm(): Promise<void> {
  const place = document.querySelector<HTMLElement>('#bj-body .bj-jq')
  const motif = MOTIFS[QW_JQ_NAMES.indexOf(place?.dataset.jq ?? '')]
  if (!place || !motif) return
  // a cover without it is whole too
  const all = await motifs().catch(() => null)
  const drawing = all?.QW_JQ_MOTIF[motif]
  if (drawing) place.innerHTML = drawingSvg(drawing)
}
