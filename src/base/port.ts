/** Calls that must run upward: a lower floor says what it needs, `main.ts` plugs in who does it. */

// biome-ignore lint/suspicious/noExplicitAny: a port takes functions of every kind
type Calls = Record<string, (...args: any[]) => any>

export type Port<T extends Calls> = T & { provide(calls: Partial<T>): void }

/**
 * A set of calls with harmless answers, each replaced when somebody provides it. The same object
 * is kept, so importers always reach the present one.
 */
export function port<T extends Calls>(harmless: T): Port<T> {
  const calls = { ...harmless } as Port<T>
  Object.defineProperty(calls, 'provide', { value: (more: Partial<T>) => Object.assign(calls, more) })
  return calls
}
