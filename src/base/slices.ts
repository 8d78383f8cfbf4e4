/** Long work in short slices: between them the page paints and answers taps. */

/** In ms; a slow phone paints in between all the same. */
const SLICE = 24

/** Runs a work to its end. `seen` learns after each slice how far it has come; what it throws ends the work. */
export async function inSlices<P, T>(steps: Generator<P, T>, seen?: (progress: P) => void): Promise<T> {
  let end = performance.now() + SLICE
  for (;;) {
    const step = steps.next()
    if (step.done) return step.value
    if (performance.now() < end) continue
    seen?.(step.value)
    await new Promise(next => setTimeout(next))
    end = performance.now() + SLICE
  }
}
