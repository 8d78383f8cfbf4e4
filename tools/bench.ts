/** Measures what must stay fast and small: runs every file of tools/bench and prints a line for each result. */
/// <reference types="vite/client" />
import serve from '../e2e/serve.ts'

export type Result = [name: string, value: number, unit: string]

const files = import.meta.glob<{ bench(): Promise<Result[]> }>('./bench/*.ts')

const stop = await serve()
for (const load of Object.values(files)) {
  const { bench } = await load()
  for (const [name, value, unit] of await bench()) console.log(name, Number(value.toFixed(value < 100 ? 2 : 0)), unit)
}
await stop()
process.exit(0)
