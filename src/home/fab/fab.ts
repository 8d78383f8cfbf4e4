/**
 * The floating button: it can be dragged, comes to rest at the nearer side and is remembered there. It follows touch
 * and mouse events, which every engine has; iOS 12 knows no others.
 */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { guard } from '../../base/guard.ts'
import { whenStill } from '../../base/press.ts'
import { isSecondTap, noteTap, pressOf } from '../../base/second_tap.ts'
import { qnT } from '../../i18n/lang.ts'
import { redraw } from '../../shell/ports.ts'
import { qwOnShowAdd } from '../../shell/screens.ts'
import { appToast } from '../../shell/toast.ts'
import { qwMeRow } from '../me/me_row.ts'
import { showSwitch, turn } from '../me/me_switch.ts'
import { qwFabGo, qwFabPanelClose, qwFabPanelInit, qwFabStyleApply } from './fab_menu.ts'
import { fabAt, fabButton, moveFab, placeFab, snapFab } from './fab_place.ts'
import type { Point } from './fab_rules.ts'
import { qwFabOn } from './fab_settings.ts'
import { qwFabSzApply, qwFabSzRowInit } from './fab_size.ts'
import { assistant } from './ports.ts'
import './fab.css'

const root = document.documentElement
let ready = false

/** Shows the button or hides it, as the user and the site have set it. */
export function qwFabSync(): void {
  const on = qwFabOn()
  root.classList.toggle('qw-fab-on', on)
  showSwitch('qw_fab', on)
  const button = fabButton()
  if (!button) return
  guard('assistant on the button', () => assistant.qwFabAiSync(button, on))
  guard('face of the button', () => qwFabStyleApply(button))
  if (on && !ready) {
    qwFabInit()
    return
  }
  button.hidden = !on
  rest()
}

/** Makes the button work. Called once, when it is first needed. */
export function qwFabInit(): void {
  const button = fabButton()
  if (!button || ready) return
  ready = true
  followFinger(button)
  followMouse(button)
  button.addEventListener('click', event => {
    // the click that follows a press was dealt with; what is left comes from a keyboard
    if (performance.now() - pressedAt > AFTER_PRESS) qwFabGo(partAt(event.target))
  })
  for (const change of ['scroll', 'resize']) window.addEventListener(change, restSoon, { passive: true })
  qwOnShowAdd(() => {
    // it comes back once it is known what the new screen has there
    button.classList.add('away')
    restSoon()
  })
  // a tap can bring something else to the same place, such as the next question
  document.addEventListener('click', () => setTimeout(restSoon, 250))
  // and so can an answer that comes late; a clock that goes on only changes its text
  new MutationObserver(changes => {
    const comes = changes.some(({ addedNodes }) => Array.from(addedNodes).some(node => node instanceof Element))
    if (comes) whenStill('floating button', restSoon)
  }).observe(document.body, { childList: true, subtree: true })
  // a page that grows, as with larger text
  if ('ResizeObserver' in window) new ResizeObserver(restSoon).observe(document.body)
  hideWhileTyping()
  qwFabPanelInit()
  qwFabSync()
}

/** A press moves the button once the finger has gone so many px; less is a tap. */
const SLACK = 6
const AFTER_PRESS = 800

interface Press {
  part: string
  from: Point
  button: Point
  moved: boolean
}

let press: Press | null = null
let pressedAt = Number.NEGATIVE_INFINITY

function partAt(target: EventTarget | null): string {
  return (target instanceof Element && target.closest<HTMLElement>('[data-fab]')?.dataset.fab) || 'pp'
}

function down(target: EventTarget | null, { clientX, clientY }: Touch | MouseEvent): void {
  pressedAt = performance.now()
  press = { part: partAt(target), from: { x: clientX, y: clientY }, button: fabAt(), moved: false }
}

function move({ clientX, clientY }: Touch | MouseEvent): void {
  if (!press) return
  const [dx, dy] = [clientX - press.from.x, clientY - press.from.y]
  if (!press.moved && Math.abs(dx) + Math.abs(dy) <= SLACK) return
  if (!press.moved) qwFabPanelClose()
  press.moved = true
  moveFab({ x: press.button.x + dx, y: press.button.y + dy })
}

/** Ends the press; `cancelled` when the system has taken it over. */
function up(cancelled = false): void {
  if (!press) return
  const { part, moved } = press
  press = null
  pressedAt = performance.now()
  if (moved) {
    snapFab()
    restSoon()
  } else if (!cancelled) guard('floating button', () => qwFabGo(part))
}

function followFinger(button: HTMLElement): void {
  button.addEventListener(
    'touchstart',
    event => {
      if (event.touches.length > 1) up(true)
      // the button may lie where a sheet was closed
      else if (!isSecondTap(pressOf(event))) down(event.target, event.touches[0]!)
    },
    { passive: true },
  )
  button.addEventListener(
    'touchmove',
    event => {
      if (event.cancelable) event.preventDefault()
      if (event.touches[0]) move(event.touches[0])
    },
    { passive: false },
  )
  button.addEventListener('touchend', event => {
    // no click follows, and no mouse that only repeats the finger
    if (event.cancelable) event.preventDefault()
    if (press && !press.moved) noteTap(pressOf(event))
    up()
  })
  button.addEventListener('touchcancel', () => up(true))
}

function followMouse(button: HTMLElement): void {
  const release = () => {
    document.removeEventListener('mousemove', move)
    document.removeEventListener('mouseup', release)
    up()
  }
  button.addEventListener('mousedown', event => {
    if (event.button !== 0) return
    down(event.target, event)
    document.addEventListener('mousemove', move)
    document.addEventListener('mouseup', release)
  })
}

let restTimer = 0

function restSoon(): void {
  restTimer ||= window.setTimeout(rest, 60)
}

/** Finds the button its place on the present screen, unless a finger holds it. */
function rest(): void {
  clearTimeout(restTimer)
  restTimer = 0
  if (!press && fabButton()?.hidden === false) guard('place of the button', placeFab)
}

const FIELDS =
  'textarea, [contenteditable]:not([contenteditable="false"]), input:not([type]), ' +
  ['text', 'search', 'email', 'tel', 'url', 'number', 'password'].map(type => `input[type="${type}"]`).join()

/** The keyboard leaves no room for the button. */
function hideWhileTyping(): void {
  const sync = () => root.classList.toggle('qw-fab-typing', document.activeElement?.matches(FIELDS) === true)
  document.addEventListener('focusin', sync)
  // the focus may be on its way to the next field
  document.addEventListener('focusout', () => setTimeout(sync, 60))
}

/** Switches the button on or off. */
function qwFabToggle(): void {
  const on = !qwFabOn()
  if (!turn('qw_fab', on)) return
  qwFabSync()
  qwFabRowsPaint()
  appToast(on ? qnT('快捷浮窗已开启', 'Quick Button on') : qnT('快捷浮窗已关闭', 'Quick Button off'))
}

/** Refreshes the button's rows on the Me page. */
export function qwFabRowsPaint(): void {
  showSwitch('qw_fab', qwFabOn())
  const row = assistant.qwFabAiMeRow()
  const shown = byId('me-fabai')
  if (shown && row) shown.outerHTML = qwMeRow(row).toString()
  else if (shown) shown.remove()
  else if (row && document.querySelector('#me-body [data-k="qw_fab"]')) redraw.renderMe()
  const button = fabButton()
  if (button) assistant.qwFabAiSync(button, qwFabOn())
}

/** Builds what belongs to the button's size. Called once, when the markup is there. */
export function startFab(): void {
  guard('size of the button', qwFabSzApply)
  guard('sizes of the button', qwFabSzRowInit)
}

actions('tap', { qwFabToggle })
