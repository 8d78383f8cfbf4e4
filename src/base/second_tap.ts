/**
 * The second tap of a double tap, and all that follow as quickly. When the first one has closed a sheet or opened a
 * screen, what lies under the finger by then was never aimed at, and gets neither tap nor focus.
 */

/** How soon a second tap comes, in ms, and how far from the first, in px. */
const SOON = 400
const NEAR = 40

interface Tap {
  time: number
  x: number
  y: number
  /** The screen, or what lies over the screens. */
  layer: HTMLElement | null
  /** What the layer shows, where one serves for many things (`data-face`). */
  face?: string
  action?: string
}

/** A tap, or the press that begins one. */
type Press = Pick<MouseEvent, 'target' | 'timeStamp' | 'clientX' | 'clientY'>

function tapOf({ target, timeStamp: time, clientX: x, clientY: y }: Press): Tap {
  const at = target instanceof Element ? target : null
  const layer = at?.closest<HTMLElement>('.screen, body > *') ?? null
  const action = at?.closest<HTMLElement>('[data-tap]')?.dataset.tap
  return { time, x, y, layer, face: layer?.dataset.face, action }
}

function isStray(first: Tap, second: Tap): boolean {
  if (second.time - first.time > SOON || Math.hypot(second.x - first.x, second.y - first.y) > NEAR) return false
  if (first.layer === second.layer) return first.face !== second.face
  // two quick taps on "back" lead two screens back
  const screens = [first, second].every(({ layer }) => layer?.matches('.screen'))
  return !screens || first.action !== second.action
}

let last: Tap | undefined

/** Something was tapped. To be called by what answers touches itself, so that no click follows. */
export function noteTap(press: Press): void {
  last = tapOf(press)
}

/** Whether a press only follows the tap before. What answers touches itself asks this first. */
export function isSecondTap(press: Press): boolean {
  const tap = tapOf(press)
  if (!last || !isStray(last, tap)) return false
  // an impatient thumb goes on: as long as it does not pause, none of its taps was aimed anew
  last.time = tap.time
  return true
}

/** Where the finger of a touch is or was, as a press. */
export function pressOf({ target, timeStamp, changedTouches: [finger] }: TouchEvent): Press {
  return { target, timeStamp, clientX: finger!.clientX, clientY: finger!.clientY }
}

/** Starts the listeners, before all others. Called once. */
export function ignoreSecondTaps(): void {
  let stray = false
  let pressed = false
  let began = 0
  let held: Tap | undefined
  window.addEventListener(
    'pointerdown',
    ({ timeStamp }) => {
      began = timeStamp
      held = undefined
    },
    true,
  )
  // a finger that rests has opened a menu under itself: what it touches next is no choice
  window.addEventListener('contextmenu', event => void (held = tapOf(event)), true)
  window.addEventListener('touchend', ({ timeStamp }) => void (held && (last = { ...held, time: timeStamp })), true)
  const pass = (event: MouseEvent) => {
    // neither keys nor the app itself double a tap
    if (!event.detail) return
    // a press gives focus, so it is judged already; its click can come much later
    if (event.type === 'mousedown') {
      pressed = true
      const { target, clientX, clientY, timeStamp } = event
      // that of a finger comes when it is lifted, and a slow tap has begun long before
      stray = isSecondTap({ target, clientX, clientY, timeStamp: began || timeStamp })
    }
    if (stray) {
      last!.time = event.timeStamp
      event.preventDefault()
      event.stopImmediatePropagation()
    } else if (event.type === 'click' && pressed) {
      // the end of a press that was held back is no tap
      pressed = false
      noteTap(event)
    }
  }
  window.addEventListener('mousedown', pass, true)
  window.addEventListener('click', pass, true)
}
