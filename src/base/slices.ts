/** Long work in short slices: between them the page paints and answers taps. */

/** In ms; a slow phone paints in between all the same. */
const SLICE = 24
/** What nobody waits for holds nobody up. */
const SHORT = 8

/** Goes on as soon as the page has answered what waits. */
const atOnce = (next: () => void) => void setTimeout(next)

/** Goes on when the page has nothing else to do, for what nobody waits for. */
export function atRest(next: () => void): void {
  if (window.requestIdleCallback) window.requestIdleCallback(next, { timeout: 4000 })
  else setTimeout(next, 200)
}

/** Runs a work to its end. `seen` learns after each slice how far it has come; what it throws ends the work. */
export async function inSlices<P, T>(
  steps: Generator<P, T>,
  seen?: (progress: P) => void,
  goOn: (next: () => void) => void = atOnce,
): Promise<T> {
  const slice = goOn === atRest ? SHORT : SLICE
  let end = performance.now() + slice
  for (;;) {
    const step = steps.next()
    if (step.done) return step.value
    if (performance.now() < end) continue
    seen?.(step.value)
    await new Promise<void>(goOn)
    end = performance.now() + slice
  }
}
