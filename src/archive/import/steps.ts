/** Long work in steps, so that whoever asks for it may do something else in between. */

/** How far a long work has come. */
export interface Progress {
  done: number
  all: number
}

/** Runs a work to its end. */
export type Runner = <T>(steps: Generator<Progress, T>) => T | Promise<T>

/** Without a pause. */
export function straight<T>(steps: Generator<Progress, T>): T {
  for (;;) {
    const step = steps.next()
    if (step.done) return step.value
  }
}
