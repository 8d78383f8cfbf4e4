/** Lines of the result's head that must stay on one line: too long ones are set smaller. */
import { all, byId } from '../../base/dom.ts'

/** The smallest type, in px; a line that is still too long then breaks. */
const SMALLEST = 9

/** Fits all lines inside an element. Hidden ones keep their size until they are shown. */
export function ppFitLines(within: ParentNode): void {
  const lines = all('.pp-line', within)
  for (const line of lines) {
    line.style.fontSize = ''
    line.classList.remove('broken')
  }
  // all are measured before any is changed, so that the page is laid out once
  const sizes = lines.map(line => {
    const [has, needs] = [line.clientWidth, line.scrollWidth]
    if (!has || needs <= has + 1) return 0
    return Math.floor(((Number.parseFloat(getComputedStyle(line).fontSize) || 14) * has * 2) / needs) / 2
  })
  lines.forEach((line, i) => {
    const size = sizes[i]!
    if (!size) return
    line.style.fontSize = `${Math.max(size, SMALLEST)}px`
    line.classList.toggle('broken', size < SMALLEST)
  })
}

/** Fits the head of the result on screen. */
export function ppRefitHead(): void {
  const head = byId('pp-result')
  if (head?.offsetParent) ppFitLines(head)
}

/** Fits it now and once more when late fonts have changed the widths. */
export function fitHead(): void {
  ppRefitHead()
  void document.fonts?.ready.then(ppRefitHead)
  setTimeout(ppRefitHead, 250)
}

let width = 0
let timer = 0

/** Calls back a moment after the window has got another width; the keyboard changes only its height. */
export function onNewWidth(refit: () => void): void {
  width = window.innerWidth
  window.addEventListener('resize', () => {
    if (window.innerWidth === width) return
    width = window.innerWidth
    clearTimeout(timer)
    timer = window.setTimeout(refit, 150)
  })
}
