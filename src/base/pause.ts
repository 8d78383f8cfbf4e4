/** Settles after so many ms; with none, as soon as the page has answered what waits. */
export function pause(ms = 0): Promise<void> {
  return new Promise(done => setTimeout(done, ms))
}

/** Settles after so many ms, or as soon as the browser has found a network again. */
export function pauseOrOnline(ms: number): Promise<unknown> {
  return Promise.race([pause(ms), new Promise(done => window.addEventListener('online', done, { once: true }))])
}
