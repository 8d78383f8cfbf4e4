/**
 * Measures what must stay fast and small, and prints it beside what is promised: every file of tools/bench, or those that
 * are named.
 */
/// <reference types="vite/client" />
import serve from '../e2e/serve.ts'
import { PROMISES } from './promises.ts'

export type Result = [name: string, value: number, unit: string]

const files = import.meta.glob<{ bench(): Promise<Result[]> }>('./bench/*.ts')

const stop = await serve()
const named = process.argv.slice(2)
/**
 * By name, so that a promise finds its result; a later result of the same name would replace the
 * earlier one.
 */
const measured = new Map<string, Result>()
for (const [path, load] of Object.entries(files)) {
  const file = path.slice('./bench/'.length, -'.ts'.length)
  if (named.length && !named.includes(file)) continue
  process.stderr.write(`measuring: ${file}\n`)
  const { bench } = await load()
  // One measurement is awaited before the next begins, so they do not slow each other down.
  for (const result of await bench()) measured.set(result[0], result)
}
await stop()

const line = (what: string, value: string, limit: string, note = '') =>
  console.log(`${what.padEnd(46)}${value.padStart(16)}${limit.padStart(20)}  ${note}`.trimEnd())

line('', 'measured', 'promised')
for (const [group, promised] of Object.entries(PROMISES)) {
  const lines = promised.filter(([name]) => measured.has(name))
  if (lines.length) console.log(`\n${group}`)
  for (const [name, what, limit] of lines) {
    const [, value, unit] = measured.get(name)!
    // What has been printed is taken out, which leaves the last loop with the results that no
    // promise names.
    measured.delete(name)
    // A rate must reach its limit, anything else must stay within it: with a limit of 100, 120 /s
    // is kept and 120 ms is not.
    const more = unit === '/s'
    const kept = limit === undefined || (more ? value >= limit : value <= limit)
    const says = limit === undefined ? '' : `${more ? 'at least' : 'at most'} ${figure(limit)}`
    line(`  ${what}`, `${figure(value)} ${unit}`, says, kept ? '' : 'NOT KEPT')
  }
}
for (const [name, value, unit] of measured.values()) line(`  ${name}`, `${figure(value)} ${unit}`, '')
process.exit(0)

/**
 * Below 100 one decimal is shown, from there on none: 12.34 gives 12.3 and 1234.6 gives 1,235.
 */
function figure(value: number): string {
  return value.toLocaleString('en', { maximumFractionDigits: value < 100 ? 1 : 0 })
}
