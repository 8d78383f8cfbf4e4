/** Presses of finger or mouse that are under way: what changes the page by itself waits until they have hit their aim. */

/** How long after the finger was lifted its tap may take to arrive, in ms. */
const LATE = 80
/** No press lasts longer: of one whose target was taken off the page nobody learns the end. */
const LONGEST = 10_000

let pressed = false
let touched = false
/** When the last press began or ended. */
let since = Number.NEGATIVE_INFINITY

/** Nobody is pressing anything, and the tap of who was has arrived. */
function isStill(): boolean {
  const time = performance.now() - since
  return time > (pressed || touched ? LONGEST : LATE)
}

interface Waiting {
  run: () => void
  held: () => boolean
}

const waiting = new Map<unknown, Waiting>()
let next: ReturnType<typeof setTimeout> | undefined

function runWaiting(): void {
  clearTimeout(next)
  if (isStill()) {
    for (const [key, { run, held }] of [...waiting]) {
      if (held()) continue
      waiting.delete(key)
      run()
    }
  }
  if (waiting.size) next = setTimeout(runWaiting, LATE)
}

/**
 * Runs at once while nobody is pressing anything and `held` answers false, else as soon as that is so. Of several with one
 * key only the last one runs.
 */
export function whenStill(key: unknown, run: () => void, held = () => false): void {
  waiting.set(key, { run, held })
  runWaiting()
}

/**
 * Runs once what is being tapped has got its tap. A field that is left by a tap on something else must not change the page
 * before that: what was pressed would move away or be gone when it is let go.
 */
export function afterPress(run: () => void): void {
  setTimeout(() => whenStill({}, run))
}

if (typeof document !== 'undefined') {
  const track = (kind: string, note: (event: Event) => void) =>
    document.addEventListener(
      kind,
      event => {
        note(event)
        since = performance.now()
      },
      true,
    )
  const touch = (event: Event) => {
    touched = (event as TouchEvent).touches.length > 0
  }
  track('pointerdown', () => {
    pressed = true
  })
  for (const kind of ['pointerup', 'pointercancel'])
    track(kind, () => {
      pressed = false
    })
  // a finger that moves the page is no pointer any more
  for (const kind of ['touchstart', 'touchend', 'touchcancel']) track(kind, touch)
  document.addEventListener(
    'click',
    () => {
      // keys and the app itself click without a press
      if (pressed || touched) return
      since = Number.NEGATIVE_INFINITY
      if (waiting.size) setTimeout(runWaiting)
    },
    true,
  )
}
