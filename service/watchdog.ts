/**
 * Ends this process when it answers nobody any more: a service manager can start it anew, which it does not do for one
 * that lives. The embedded database works in the thread that answers, so this looks from another one.
 */
import { Worker } from 'node:worker_threads'

/** Longer than the database needs for its longest work, in seconds. */
const PATIENCE = 180

// counts its own seconds: a machine that was asleep has not stood still. Its messages go around the thread that hangs.
const WATCH = `
const { workerData: { beats, patience } } = require('node:worker_threads')
const { writeSync } = require('node:fs')
let [seen, still] = [0, 0]
setInterval(() => {
  const beat = Atomics.load(beats, 0)
  still = beat === seen ? still + 1 : 0
  seen = beat
  if (still < patience) return
  writeSync(2, new Date().toISOString() + ' The service has not answered for ' + patience + ' seconds and ends.\\n')
  process.kill(process.pid, 'SIGKILL')
}, 1000)`

export function watch(patience = PATIENCE): void {
  const beats = new Int32Array(new SharedArrayBuffer(4))
  new Worker(WATCH, { eval: true, workerData: { beats, patience } }).unref()
  setInterval(() => Atomics.add(beats, 0, 1), 500).unref()
}
