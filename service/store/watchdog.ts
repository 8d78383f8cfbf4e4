/**
 * Ends this process when it answers nobody any more: a service manager can start it anew, which it does not do for one
 * that lives. The embedded database works in the thread that answers, so this looks from another one.
 */
import { Worker } from 'node:worker_threads'

/** Longer than the database needs for anything that is not announced, in seconds. */
const PATIENCE = 180
/** Bytes of a table in a second, on a slow disk that others use too. */
const SLOW = 4 * 1024 * 1024

/** How often the thread that answers was seen at work, and how many seconds its work may take beyond the patience. */
const shared = new Int32Array(new SharedArrayBuffer(8))
const [BEATS, MORE] = [0, 1]

// counts its own seconds: a machine that was asleep has not stood still. Its messages go around the thread that hangs.
const WATCH = `
const { workerData: { shared, patience } } = require('node:worker_threads')
const { writeSync } = require('node:fs')
let [seen, still] = [0, 0]
setInterval(() => {
  const beat = Atomics.load(shared, ${BEATS})
  still = beat === seen ? still + 1 : 0
  seen = beat
  if (still < patience + Atomics.load(shared, ${MORE})) return
  writeSync(2, new Date().toISOString() + ' The service has not answered for ' + still + ' seconds and ends.\\n')
  process.kill(process.pid, 'SIGKILL')
}, 1000)`

export function watch(patience = PATIENCE): void {
  new Worker(WATCH, { eval: true, workerData: { shared, patience } }).unref()
  setInterval(beat, 500).unref()
}

const beat = () => Atomics.add(shared, BEATS, 1)

/** Work on so many bytes may keep the thread for as long as a slow disk needs. */
export async function longWork(bytes: number, run: () => Promise<unknown>): Promise<void> {
  const seconds = Math.ceil(bytes / SLOW)
  // one work may follow another before any timer has its turn
  beat()
  Atomics.add(shared, MORE, seconds)
  await run().finally(() => {
    beat()
    Atomics.sub(shared, MORE, seconds)
  })
}
