/**
 * Turning the months: a finger or the mouse draws the next one in from its side, and the arrows do it by themselves.
 * Beside the grid stands a second one, the ghost, for as long as the track moves.
 */
import { still } from '../../base/dom.ts'
import { dragWay } from '../../base/drag.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'

/** 1 for the next month, -1 for the one before. */
export type Step = 1 | -1

export interface Pages {
  viewport: HTMLElement
  track: HTMLElement
  /** The grid of the month beside the shown one; null where the calendar ends. */
  beside(step: Step): Markup | null
  /** Shows the month beside. */
  turn(step: Step): void
  /** Names the shown month. */
  shown(): string
}

interface Motion {
  /** The side whose month is drawn in; 0 for none. */
  side: Step | 0
  ghost: HTMLElement | null
  /** The month that was shown when it began. */
  from: string
}

interface Gesture extends Motion {
  x: number
  y: number
  dx: number
  dy: number
  way?: 'sideways' | 'page'
  mouse: boolean
  target: EventTarget | null
}

let pages: Pages
let gesture: Gesture | null = null
let slide: (Motion & { timer: number }) | null = null
/** When the last drag ended: the tap that comes with it chooses no day. */
let just = Number.NEGATIVE_INFINITY

/** Starts the listeners. Called once. */
export function startPager(its: Pages): void {
  pages = its
  const { viewport } = its
  viewport.addEventListener('touchstart', start, { passive: true })
  viewport.addEventListener('mousedown', start)
  viewport.addEventListener('mousemove', move)
  viewport.addEventListener('mouseup', end)
  viewport.addEventListener('mouseleave', end)
  viewport.addEventListener('contextmenu', event => event.preventDefault())
  const swallow = (event: Event) => {
    if (performance.now() - just > 400) return
    event.preventDefault()
    event.stopPropagation()
  }
  viewport.addEventListener('click', swallow, true)
}

/** The arrows: a second tap completes the turn of the first. */
export function hlMonthAnim(step: Step): void {
  hlSwFin()
  cancel()
  if (still() || !pages.viewport.offsetWidth) pages.turn(step)
  else slideTo(step, null)
}

/** The grid is about to be drawn: what moves follows it, or stops when another month was chosen meanwhile. */
export function hlSwSync(): void {
  const motion = slide ?? gesture
  if (!motion) return
  if (motion.from !== pages.shown()) cancel()
  else if (motion.ghost && motion.side) setHtml(motion.ghost, pages.beside(motion.side) ?? html``)
}

// ---- The drag ----

const isMouse = (event: Event) => event.type.startsWith('mouse')

function pointOf(event: Event): { clientX: number; clientY: number } | undefined {
  if (event instanceof MouseEvent) return event
  const { touches, changedTouches } = event as TouchEvent
  return touches[0] ?? changedTouches[0]
}

function start(event: Event): void {
  if (event instanceof MouseEvent && event.button !== 0) return
  if (!isMouse(event) && (event as TouchEvent).touches.length > 1) {
    if (gesture) gesture.dx = 0
    end()
    return
  }
  hlSwFin()
  cancel()
  const point = pointOf(event)
  if (!point) return
  const { target } = event
  gesture = {
    x: point.clientX,
    y: point.clientY,
    dx: 0,
    dy: 0,
    mouse: isMouse(event),
    target,
    side: 0,
    ghost: null,
    from: pages.shown(),
  }
  if (gesture.mouse) return
  // on what was touched: it gets the events even when it has left the page
  target?.addEventListener('touchmove', move, { passive: false })
  target?.addEventListener('touchend', end, { passive: true })
  target?.addEventListener('touchcancel', end, { passive: true })
}

function move(event: Event): void {
  const point = pointOf(event)
  if (!gesture || !point || gesture.mouse !== isMouse(event)) return
  gesture.dx = point.clientX - gesture.x
  gesture.dy = point.clientY - gesture.y
  gesture.way = gesture.way ?? dragWay(gesture.dx, gesture.dy)
  if (gesture.way !== 'sideways') return
  if (event.cancelable) event.preventDefault()
  if (still()) return
  const side = gesture.dx < 0 ? 1 : -1
  if (side !== gesture.side) {
    gesture.ghost?.remove()
    gesture.side = side
    gesture.ghost = ghostOf(side)
  }
  // where the calendar ends it only gives a little
  const offset = gesture.ghost ? gesture.dx : Math.round(gesture.dx / 4)
  pages.track.style.transform = `translateX(${offset}px)`
}

function end(event?: Event): void {
  if (!gesture || (event && gesture.mouse !== isMouse(event))) return
  const { dx, dy, way, ghost } = gesture
  unhook()
  gesture = null
  if (way !== 'sideways') return
  just = performance.now()
  const far = event?.type !== 'touchcancel' && Math.abs(dx) > 50 && dragWay(dx, dy) === 'sideways'
  const side = dx < 0 ? 1 : -1
  if (!still()) {
    slideTo(far && ghost ? side : 0, ghost)
  } else if (far) {
    pages.turn(side)
  }
}

function unhook(): void {
  for (const type of ['touchmove', 'touchend', 'touchcancel']) {
    gesture?.target?.removeEventListener(type, type === 'touchmove' ? move : end)
  }
}

// ---- The slide ----

function ghostOf(side: Step): HTMLElement | null {
  const markup = pages.beside(side)
  if (!markup) return null
  const ghost = document.createElement('div')
  ghost.className = `days ghost${side < 0 ? ' prev' : ''}`
  ghost.setAttribute('aria-hidden', 'true')
  setHtml(ghost, markup)
  pages.track.append(ghost)
  return ghost
}

/** Lets the track go to a side, or back to its place. */
function slideTo(side: Step | 0, drawn: HTMLElement | null): void {
  const { viewport, track } = pages
  const ghost = drawn ?? (side ? ghostOf(side) : null)
  if (side && !ghost) return
  const { offsetWidth: width, offsetHeight: height } = viewport
  const grid = track.firstElementChild as HTMLElement
  const goal = side && ghost ? ghost.offsetHeight + height - grid.offsetHeight : height
  track.style.transform = track.style.transform || 'translateX(0)'
  viewport.style.height = `${height}px`
  // both begin from where they are now
  void track.offsetWidth
  viewport.classList.add('turns')
  track.style.transform = `translateX(${-side * width}px)`
  viewport.style.height = `${goal}px`
  slide = { side, ghost, from: pages.shown(), timer: window.setTimeout(hlSwFin, 320) }
  track.ontransitionend = event => {
    if (event.target === track) hlSwFin()
  }
}

/** Ends a slide at once; the month beside takes the place of the shown one, unless another was chosen meanwhile. */
export function hlSwFin(): void {
  if (!slide) return
  const { side, from } = slide
  reset()
  if (side && from === pages.shown()) pages.turn(side)
}

function cancel(): void {
  unhook()
  gesture = null
  reset()
}

function reset(): void {
  clearTimeout(slide?.timer)
  slide = null
  const { viewport, track } = pages
  track.ontransitionend = null
  viewport.classList.remove('turns')
  track.style.transform = ''
  viewport.style.height = ''
  for (const ghost of Array.from(track.querySelectorAll('.ghost'))) ghost.remove()
}
