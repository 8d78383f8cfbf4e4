/** Texts of the result that are set smaller where they would take one line too many. */
import { all, byId } from '../../base/dom.ts'

/** The smallest type of a line, in px. One that is too long even so keeps its size and breaks. */
const SMALLEST = 11

/** Keeps the lines inside an element on one line each. Hidden ones are fitted when they are shown. */
export function ppFitLines(within: ParentNode): void {
  const lines = all('.pp-line', within)
  for (const line of lines) {
    line.style.fontSize = ''
    line.classList.remove('broken')
  }
  // all are measured before any is changed, so that the page is laid out once
  const sizes = lines.map(line => {
    const [has, needs] = [line.clientWidth, line.scrollWidth]
    return has && needs > has + 1 ? Math.floor((sizeOf(line) * has * 2) / needs) / 2 : 0
  })
  lines.forEach((line, i) => {
    const size = sizes[i]!
    if (size >= SMALLEST) line.style.fontSize = `${size}px`
    else if (size) line.classList.add('broken')
  })
}

/** The smallest type of the note, in px. */
const NOTE_SMALLEST = 9

/** Keeps the note on the start of luck within two lines. Where no type is small enough it stays as it is. */
export function ppFitQyNote(): void {
  const note = document.querySelector<HTMLElement>('.pp-qynote')
  if (!note) return
  note.style.fontSize = ''
  if (!note.offsetWidth) return
  const size = sizeOf(note)
  const line = (Number.parseFloat(getComputedStyle(note).lineHeight) || size * 1.55) / size
  const fits = (px: number) => {
    note.style.fontSize = `${px}px`
    return note.offsetHeight <= 2 * line * px + 2
  }
  if (fits(size) || !fits(NOTE_SMALLEST)) {
    note.style.fontSize = ''
    return
  }
  // in quarters of a px: `good` fits, `bad` does not
  let [good, bad] = [NOTE_SMALLEST * 4, Math.ceil(size * 4)]
  while (bad - good > 1) {
    const middle = (good + bad) >> 1
    if (fits(middle / 4)) good = middle
    else bad = middle
  }
  note.style.fontSize = `${good / 4}px`
}

const sizeOf = (el: HTMLElement) => Number.parseFloat(getComputedStyle(el).fontSize) || 14

function refit(): void {
  const result = byId('pp-result')
  if (!result?.offsetParent) return
  ppFitLines(result)
  ppFitQyNote()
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
