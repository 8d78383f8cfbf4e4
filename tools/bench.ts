/** Measures what must stay fast and small, a line for each result: every file of tools/bench, or those that are named. */
/// <reference types="vite/client" />
import serve from '../e2e/serve.ts'

export type Result = [name: string, value: number, unit: string]

const files = import.meta.glob<{ bench(): Promise<Result[]> }>('./bench/*.ts')

const stop = await serve()
const named = process.argv.slice(2)
for (const [path, load] of Object.entries(files)) {
  if (named.length && !named.some(name => path.endsWith(`/${name}.ts`))) continue
  const { bench } = await load()
  for (const [name, value, unit] of await bench()) console.log(name, Number(value.toFixed(value < 100 ? 2 : 0)), unit)
}
await stop()
process.exit(0)
