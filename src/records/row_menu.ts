/** The context menu of a saved record's row, and the bar that shows its actions under a mouse or the focus. */
import { byId } from '../base/dom.ts'
import { html, raw } from '../base/html.ts'
import { focusRow } from '../chart/record_row.ts'
import { qnT } from '../i18n/lang.ts'
import { menuKeys } from '../shell/menu_keys.ts'
import { overlay } from '../shell/overlays.ts'
import { appToast } from '../shell/toast.ts'
import { actButtons } from './row_acts.ts'
import { recSwClose, rowAt, swallowTap } from './swipe.ts'

const menu = () => byId('rec-cm')
const label = () => qnT('记录操作', 'Record actions')

/** The row whose menu is open. */
let menuRow: HTMLElement | null = null

function recCmOpen(row: HTMLElement, x: number, y: number): void {
  recSwClose(true)
  recCmClose()
  menuRow = row
  const items = actButtons(row, 'menu')
  document.body.insertAdjacentHTML(
    'beforeend',
    String(html`<div class="show" id="rec-cm" role="menu" aria-label="${label()}">${items}</div>`),
  )
  const el = menu()!
  const inside = (at: number, size: number, window: number) => `${Math.max(8, Math.min(at, window - size - 8))}px`
  el.style.left = inside(x, el.offsetWidth, window.innerWidth)
  el.style.top = inside(y, el.offsetHeight, window.innerHeight)
  el.addEventListener('keydown', event => menuKeys(el, event, recCmClose))
  el.querySelector('button')?.focus({ preventScroll: true })
}

/** Removes the menu; `refocus` gives the focus back to its row. */
export function recCmClose(refocus = false): void {
  menu()?.remove()
  if (refocus) focusRow(menuRow)
  menuRow = null
}

const hasMouse = () => window.matchMedia('(hover:hover) and (pointer:fine)').matches

function onContextMenu(event: MouseEvent): void {
  const row = rowAt(event.target)
  // the menu key also asks for a menu when it is let go, which is on our own menu by then
  if (row || menu()?.contains(event.target as Node)) event.preventDefault()
  // with a finger a mark tells what it means; a mouse has its tooltip
  const tip = !hasMouse() && (event.target as Element).closest('.rec-row .mk')?.getAttribute('aria-label')
  if (row && tip) appToast(tip)
  else if (row && row !== menuRow) recCmOpen(row, event.clientX, event.clientY)
}

function onKey(event: KeyboardEvent): void {
  const row = rowAt(event.target)
  if (!row || (event.key !== 'ContextMenu' && !(event.key === 'F10' && event.shiftKey))) return
  event.preventDefault()
  const { right, top, height } = row.getBoundingClientRect()
  recCmOpen(row, right - 12, top + height / 2)
}

function onPress(event: MouseEvent): void {
  if (!menu() || menu()!.contains(event.target as Node)) return
  recCmClose()
  swallowTap()
}

/** Gives a row its bar, where there is a mouse. It lasts until the row is drawn anew. */
function recHbShow(event: Event): void {
  const row = rowAt(event.target)
  if (!row || row.querySelector('.rec-bar') || !hasMouse()) return
  const buttons = String(actButtons(row, 'bar'))
  const bar = html`<div class="rec-bar" role="toolbar" aria-label="${label()}">${raw(buttons)}</div>`
  if (buttons) row.insertAdjacentHTML('beforeend', String(bar))
}

/** Starts the listeners. Called once. */
export function startRowMenu(): void {
  document.addEventListener('contextmenu', onContextMenu)
  document.addEventListener('keydown', onKey)
  document.addEventListener('mousedown', onPress, true)
  document.addEventListener('mouseover', recHbShow)
  document.addEventListener('focusin', recHbShow)
  window.addEventListener('scroll', () => recCmClose(), { passive: true })
  overlay({ id: 'rec-cm', close: () => recCmClose(true) })
}
