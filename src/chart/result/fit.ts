/** What on the result follows the room that there is: texts that would take one line too many, and tables of pillars. */
import { all, byId, textScale } from '../../base/dom.ts'

/** How many lines a text may take, and its smallest type in px. */
const ONE_LINE = { lines: 1, smallest: 11 }
/** The note on the start of luck. */
const NOTE = { lines: 2, smallest: 9 }
/** A name is set smaller, down to this part of its size, before it breaks inside a word. */
const NAME = 0.7

/**
 * Fits the texts inside an element. One that is too long even in the smallest type keeps its size and breaks. Hidden
 * ones are fitted when they are shown.
 */
function ppFitLines(within: ParentNode): void {
  const texts = all('.pp-line, .pp-qynote', within)
  for (const { style } of texts) {
    style.fontSize = ''
    style.whiteSpace = 'nowrap'
  }
  const name = within.querySelector<HTMLElement>('#pp-name-t')
  if (name) Object.assign(name.style, { fontSize: '', overflowWrap: 'normal' })
  const scale = textScale()
  // all are measured before any is changed, so that the page is laid out once
  const sizes = texts.map(text => {
    const { lines } = ruleOf(text)
    const [has, needs] = [text.clientWidth, text.scrollWidth]
    if (!has || needs <= has * lines) return 0
    const size = Number.parseFloat(getComputedStyle(text).fontSize) || 14
    // where a line breaks, up to a character and a half stay empty
    // in px of the normal text size
    return Math.floor((4 * has * lines) / (needs / size + 1.5 * (lines - 1)) / scale) / 4
  })
  const part = name ? name.clientWidth / name.scrollWidth : 1
  if (name)
    Object.assign(name.style, { fontSize: part < 1 && part >= NAME ? `${part * 0.98}em` : '', overflowWrap: '' })
  texts.forEach((text, i) => {
    const { lines, smallest } = ruleOf(text)
    const size = sizes[i]!
    if (size >= smallest) text.style.fontSize = `${size / 16}rem`
    if (lines > 1 || (size && size < smallest)) text.style.whiteSpace = 'normal'
  })
}

/** All pillars are in sight at once: where their table is too wide for that, the names of its rows go above them. */
function ppFitTables(within: ParentNode): void {
  const tables = all('.leaf > .pillars', within)
  for (const table of tables) table.classList.remove('above')
  const wide = tables.filter(({ parentElement: leaf }) => leaf!.scrollWidth > leaf!.clientWidth + 1)
  for (const table of wide) table.classList.add('above')
}

const ruleOf = (text: Element) => (text.classList.contains('pp-line') ? ONE_LINE : NOTE)

function refit(): void {
  const result = byId('pp-result')
  if (!result?.offsetParent) return
  ppFitLines(result)
  ppFitTables(result)
}

/** Fits the result on screen: once its texts are in the page's language, and again with late fonts. */
export function ppRefitHead(): void {
  void Promise.resolve().then(refit)
  if (document.fonts?.status === 'loading') void document.fonts.ready.then(refit)
  setTimeout(refit, 250)
}

/** Calls back a moment after the window has got another width; the keyboard changes only its height. */
export function onNewWidth(refit: () => void): void {
  let width = window.innerWidth
  let timer = 0
  window.addEventListener('resize', () => {
    if (window.innerWidth === width) return
    width = window.innerWidth
    clearTimeout(timer)
    timer = window.setTimeout(refit, 150)
  })
}
