/** Keeps the texts of home's tiles inside their tiles. Runs before the first paint too. */
import { all, byId, textScale } from '../../base/dom.ts'

const TITLES = '.tile b, .node b'
const SMALLEST = 9

/**
 * Fits the texts once: titles grow smaller until they fit, and those that never do take several lines. A subtitle that
 * does not fit is left out.
 */
export function qwGridFit(container: HTMLElement | null = byId('home-mods')): void {
  // a hidden container measures nothing
  if (!container?.clientWidth) return
  const scale = textScale()
  for (const title of all(TITLES, container)) fitTitle(title, scale)
  for (const sub of all('.tile small', container)) {
    sub.hidden = false
    sub.hidden = overflows(sub)
  }
}

function fitTitle(title: HTMLElement, scale: number): void {
  const { style } = title
  style.fontSize = style.letterSpacing = ''
  title.classList.remove('fold')
  delete title.dataset.fit
  if (!overflows(title)) return
  style.letterSpacing = '0'
  // in px of the normal text size
  let size = Number.parseFloat(getComputedStyle(title).fontSize) / scale || 13
  for (let i = 0; i < 16 && size > SMALLEST && overflows(title); i++) {
    size = Math.max(SMALLEST, size - 0.5)
    style.fontSize = `${size / 16}rem`
  }
  for (let i = 1; i <= 3 && overflows(title); i++) style.letterSpacing = `${-0.2 * i}px`
  title.dataset.fit = String(size)
  if (!overflows(title)) return
  style.fontSize = style.letterSpacing = ''
  title.classList.add('fold')
}

/** Whether a line is wider than its element. Scroll widths are whole pixels and hide what is cut off by less. */
function overflows(el: HTMLElement): boolean {
  const range = document.createRange()
  range.selectNodeContents(el)
  const { paddingLeft, paddingRight, borderLeftWidth, borderRightWidth } = getComputedStyle(el)
  const edges = [paddingLeft, paddingRight, borderLeftWidth, borderRightWidth].map(
    width => Number.parseFloat(width) || 0,
  )
  const inner = el.getBoundingClientRect().width - edges.reduce((sum, width) => sum + width)
  return range.getBoundingClientRect().width > inner + 0.05 || el.scrollWidth > el.clientWidth
}

/** The width in whole pixels and the text size that the texts were last fitted to. */
let fitted = ''
let watching = false

/** Fits the texts now, and again whenever the width, the text size or the fonts change. */
export function qwGridWatch(container: HTMLElement): void {
  const now = () => `${container.clientWidth} ${textScale()}`
  const refit = () => {
    fitted = now()
    qwGridFit(container)
  }
  refit()
  if (watching) return
  watching = true
  const onSize = () => container.clientWidth && now() !== fitted && refit()
  // iOS 12 does not have it
  if (typeof ResizeObserver === 'function') new ResizeObserver(onSize).observe(container)
  else window.addEventListener('resize', onSize)
  void document.fonts?.ready.then(refit)
}
