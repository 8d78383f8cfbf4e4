/** Measures what must stay fast and small: runs every file of tools/bench and prints a line for each result. */
/// <reference types="vite/client" />

export type Result = [name: string, value: number, unit: string]

const files = import.meta.glob<{ bench(): Promise<Result[]> }>('./bench/*.ts')

for (const load of Object.values(files)) {
  const { bench } = await load()
  for (const [name, value, unit] of await bench()) console.log(name, Number(value.toFixed(value < 100 ? 2 : 0)), unit)
}
process.exit(0)
