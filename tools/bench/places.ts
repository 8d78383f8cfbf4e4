/** How fast the search for a place answers, and what the place and pinyin tables weigh on the wire. */
import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import { placeSearch, placesReady } from '../../src/chart/place_search.ts'

const TYPED = ['changsha', '广东省', '廣州', 'new york', 'xian']
const TABLES = ['engine/regions', 'engine/districts', 'i18n/pinyin']

export async function bench(): Promise<[name: string, value: number, unit: string][]> {
  const start = performance.now()
  await placesReady()
  const ready = performance.now() - start

  const times: number[] = []
  for (let round = 0; round < 20; round++) {
    for (const text of TYPED) {
      for (let length = 1; length <= text.length; length++) {
        const begin = performance.now()
        await placeSearch(text.slice(0, length))
        times.push(performance.now() - begin)
      }
    }
  }
  times.sort((a, b) => a - b)
  return [
    ['place search, tables ready', ready, 'ms'],
    ['place search, one key (median)', times[times.length >> 1]!, 'ms'],
    ['place search, one key (99 of 100)', times[Math.floor(times.length * 0.99)]!, 'ms'],
    ...TABLES.map((name): [string, number, string] => [
      `${name}.data.ts, gzip`,
      gzipSync(readFileSync(`src/${name}.data.ts`), { level: 9 }).length / 1024,
      'KiB',
    ]),
  ]
}
