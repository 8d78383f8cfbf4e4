/** Steps that may fail without stopping what surrounds them. */
import { port } from './port.ts'

/** Where caught failures are noted; the error log provides it. */
export const faults = port({ note: (_where: string, _error: unknown): void => {} })

/** What `step` returns, or `otherwise` when it throws. The failure is noted under `where`. */
export function guard<T>(where: string, step: () => T, otherwise: T): T
export function guard<T>(where: string, step: () => T): T | undefined
export function guard<T>(where: string, step: () => T, otherwise?: T): T | undefined {
  try {
    const result = step()
    if (result instanceof Promise) result.catch(error => faults.note(where, error))
    return result
  } catch (error) {
    faults.note(where, error)
    return otherwise
  }
}

export type Step<A extends unknown[] = []> = readonly [name: string, run: (...args: A) => unknown]

/** Runs named steps in their order; one that fails does not stop the others. */
export function runSteps<A extends unknown[]>(steps: readonly Step<A>[], ...args: A): void {
  for (const [name, run] of steps) guard(name, () => run(...args))
}
