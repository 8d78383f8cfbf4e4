/** A finger that moves the row of a saved record sideways uncovers its actions. One row is open at a time. */
import { views } from '../archive/ports.ts'
import { all } from '../base/dom.ts'
import { dragWay } from '../base/drag.ts'
import { html } from '../base/html.ts'
import { isSecondTap, pressOf } from '../base/second_tap.ts'
import { overlay } from '../shell/overlays.ts'
import { actButtons } from './row_acts.ts'
import { type Side, swipeOffset, swipeSide } from './swipe_rules.ts'

interface Gesture {
  row: HTMLElement
  x: number
  y: number
  /** Set once the row follows the finger. */
  slides?: { offset: number; left: number; right: number }
}

let gesture: Gesture | null = null
let openRow: HTMLElement | null = null
/** Until then a tap is part of the swipe that has ended, or of the press that has closed a row, and opens nothing. */
let just = 0

/** The row that an event belongs to. Rows that are being chosen have no actions of their own. */
export function rowAt(target: EventTarget | null): HTMLElement | null {
  return target instanceof Element && !target.closest('.selecting') ? target.closest<HTMLElement>('.rec-row') : null
}

const onActs = (target: EventTarget | null) => target instanceof Element && !!target.closest('.rec-acts, .rec-bar')

let hold: ReturnType<typeof setTimeout> | undefined
/** A menu was asked for: nothing follows when the finger is lifted. */
let held = false

/** A finger that rests on a row asks for its menu. Some systems say so themselves, and sooner. */
function holdRow(target: EventTarget, { clientX, clientY }: Touch): void {
  clearTimeout(hold)
  hold = setTimeout(() => {
    gesture = null
    held = true
    target.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true, clientX, clientY }))
  }, 550)
}

/** The tap that follows a press opens nothing. */
export function swallowTap(): void {
  just = performance.now() + 1500
}

/** Closes the open row; `now` without sliding. */
export function recSwClose(now = false): void {
  if (now) gesture = null
  const row = openRow
  openRow = null
  if (!row) return
  slide(row, 0)
  const clear = () => {
    if (row !== openRow && row !== gesture?.row) removeActs(row)
  }
  if (now) clear()
  else setTimeout(clear, 260)
}

function recSwOpen(row: HTMLElement, side: Side): void {
  openRow = row
  // only what is seen can be reached by keyboard or screen reader
  row.querySelector(`.rec-acts:not(.${side})`)?.remove()
  const width = row.querySelector<HTMLElement>('.rec-acts')?.offsetWidth ?? 0
  slide(row, side === 'left' ? width : -width)
}

function slide(row: HTMLElement, offset: number): void {
  row.querySelector<HTMLElement>('.rec-in')!.style.transform = offset ? `translateX(${offset}px)` : ''
}

function addActs(row: HTMLElement): void {
  removeActs(row)
  const acts = html`<div class="rec-acts left">${actButtons(row, 'left')}</div><div class="rec-acts right">${actButtons(row, 'right')}</div>`
  row.insertAdjacentHTML('afterbegin', String(acts))
  row.classList.add('slid')
}

function removeActs(row: HTMLElement): void {
  for (const acts of Array.from(row.querySelectorAll('.rec-acts'))) acts.remove()
  row.classList.remove('slid')
}

function recSwStart(event: TouchEvent): void {
  recSwEnd()
  const [finger] = Array.from(event.touches)
  // a second tap that rests asks for no menu either
  if (!finger || event.touches.length > 1 || isSecondTap(pressOf(event))) return
  just = 0
  const row = rowAt(event.target)
  const acts = onActs(event.target)
  if (openRow?.isConnected && !acts) {
    recSwClose()
    swallowTap()
  } else if (row && !acts) {
    gesture = { row, x: finger.clientX, y: finger.clientY }
    holdRow(event.target!, finger)
  }
}

function recSwMove(event: TouchEvent): void {
  const finger = event.touches[0]
  if (!gesture || !finger) return
  const { row } = gesture
  const dx = finger.clientX - gesture.x
  if (!gesture.slides) {
    const dy = finger.clientY - gesture.y
    if (Math.max(Math.abs(dx), Math.abs(dy)) > 8) clearTimeout(hold)
    const way = dragWay(dx, dy)
    if (way === 'page') gesture = null
    if (way !== 'sideways') return
    addActs(row)
    row.classList.add('drag')
    const [left = 0, right = 0] = Array.from(row.querySelectorAll<HTMLElement>('.rec-acts'), acts => acts.offsetWidth)
    gesture!.slides = { offset: 0, left, right }
  }
  const { slides } = gesture!
  // also where `touch-action` keeps the page still: after a quick swipe Chrome would take the next tap for a hand that
  // stops the page
  if (event.cancelable) event.preventDefault()
  slides!.offset = swipeOffset(dx, slides!.left, slides!.right)
  slide(row, slides!.offset)
}

function recSwEnd(event?: Event): void {
  clearTimeout(hold)
  if (held) {
    swallowTap()
    if (event?.cancelable) event.preventDefault()
  }
  held = false
  const { row, slides } = gesture ?? {}
  gesture = null
  if (!row || !slides) return
  row.classList.remove('drag')
  swallowTap()
  const side = swipeSide(slides.offset, slides.left, slides.right)
  openRow = row
  if (side) recSwOpen(row, side)
  else recSwClose()
}

/** A press beside an open row closes it and does nothing else to the rows. */
function onPress(event: MouseEvent): void {
  if (!openRow?.isConnected || onActs(event.target)) return
  recSwClose()
  swallowTap()
}

function onTap(event: MouseEvent): void {
  if (!rowAt(event.target) || onActs(event.target)) return
  const swiped = performance.now() < just
  just = 0
  if (!swiped && !openRow?.isConnected) return
  recSwClose()
  event.preventDefault()
  event.stopPropagation()
}

/** Starts the listeners. Called once. */
export function startSwipe(): void {
  const passive = { passive: true }
  document.addEventListener('touchstart', recSwStart, passive)
  // not on the whole page, for scrolling waits for a listener that may hold it up
  for (const list of all('#rec-list, #pp-recent')) list.addEventListener('touchmove', recSwMove, { passive: false })
  document.addEventListener('touchend', recSwEnd, { passive: false })
  document.addEventListener('touchcancel', recSwEnd, passive)
  document.addEventListener('mousedown', onPress, true)
  document.addEventListener('click', onTap, true)
  const find = () => (openRow?.isConnected ? openRow : null)
  views.provide({ rowOpen: () => !!(openRow ?? gesture?.row)?.isConnected })
  overlay({ id: 'rec-sw', find, close: recSwClose, last: true })
}
