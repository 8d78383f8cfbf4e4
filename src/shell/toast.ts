/** One line of text, shown briefly at the bottom of the page. */
import { byId } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'

let timer = 0
let aimed = 0
/** A finger that was on its way before a text came, in ms. */
export const ON_ITS_WAY = 500
/** Whoever reads slowly has so much time for a text, in ms. Words of letters are read sooner than as many characters. */
const timeFor = (text: string) => 1500 + Array.from(text).reduce((ms, char) => ms + (char < '\u2e80' ? 45 : 120), 0)
/** When the present one will have had its time. */
let readBy = 0

/**
 * Shows a text for `ms` milliseconds (1900 when missing, zero or not a number), or longer if it is long; a new one
 * replaces the present one.
 * A person's name in it is given as markup (`qnRaw`), so that the languages leave it alone.
 */
export function appToast(text: string | Markup, ms?: number): void {
  const toast = byId('app-toast')
  if (!toast) return
  setHtml(toast, html`${text}`)
  toast.style.bottom = aboveBar()
  if (!toast.classList.contains('show')) {
    // it reaches what it was aimed at; a later tap on the toast uncovers what lies under it
    toast.style.pointerEvents = 'none'
    clearTimeout(aimed)
    aimed = window.setTimeout(() => toast.style.removeProperty('pointer-events'), ON_ITS_WAY)
  }
  const hide = () => toast.classList.remove('show')
  toast.onclick = hide
  toast.classList.add('show')
  clearTimeout(timer)
  const time = Math.max(Number(ms) || 1900, timeFor(toast.textContent ?? ''))
  timer = window.setTimeout(hide, time)
  readBy = performance.now() + time
}

/**
 * For news that nobody has asked for: they wait until the text that is there has had its time, and are left out if they no
 * longer hold by then.
 */
export function appToastLater(text: string, ms?: number, holds = () => true): void {
  const left = byId('app-toast')?.classList.contains('show') ? readBy - performance.now() : 0
  if (left > 0) setTimeout(() => holds() && appToastLater(text, ms, holds), left)
  else appToast(text, ms)
}

/**
 * The toast stands 10 px above what it would cover: one that offers a button, and in app mode the records' batch bar while
 * that is open.
 */
function aboveBar(): string {
  const inApp = document.documentElement.classList.contains('app-mode')
  const bar = document.querySelector('.toast.show:not(#app-toast)') ?? (inApp && byId('rec-batch'))
  const box = bar ? bar.getBoundingClientRect() : undefined
  return box && box.height > 0 ? `${Math.round(window.innerHeight - box.top + 10)}px` : ''
}
