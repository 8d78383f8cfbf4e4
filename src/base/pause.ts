/** Settles after so many ms; with none, as soon as the page has answered what waits. */
export function pause(ms = 0): Promise<void> {
  return new Promise(done => setTimeout(done, ms))
}
