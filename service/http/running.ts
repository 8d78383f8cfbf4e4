/**
 * What is under way for callers, also after an answer has left or its reader has gone: the service closes its database
 * only when all of it has ended.
 */
const running = new Set<Promise<unknown>>()

export function underWay<T>(work: Promise<T>): Promise<T> {
  running.add(work)
  const done = () => running.delete(work)
  work.then(done, done)
  return work
}

export async function allEnded(): Promise<void> {
  while (running.size) await Promise.allSettled(running)
}
