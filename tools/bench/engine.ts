/** How many charts the engine casts in a second, on one core. */
import { qwChartCore, qwChartCoreClear } from '../../src/engine/core.ts'
import type { CoreInput } from '../../src/engine/core_types.ts'

const PLACES = [
  '北京|116.4|8|0|Asia/Shanghai',
  '上海|121.5|8|0|Asia/Shanghai',
  '香港|114.2|8|0|Asia/Hong_Kong',
  '东京|139.7|9|0|Asia/Tokyo',
  '伦敦|-0.1|0|0|Europe/London',
  '纽约|-74|-5|0|America/New_York',
  '悉尼|151.2|10|1|Australia/Sydney',
  '圣保罗|-46.6|-3|1|America/Sao_Paulo',
]

/** Births of the twentieth and twenty-first century in no order, each one different. */
function birth(i: number): CoreInput {
  // Multiplying and taking the remainder scatters neighbouring numbers, yet gives the same births
  // in each run. For i = 1, at is 48,271: 113 left over by 199 makes the year 2014, 7 by 12
  // August, 27 by 28 the 28th, at 7:01 in 圣保罗. Days end at 28, so each date exists in its month.
  const at = (i * 48_271) % 2_147_483_647
  return {
    cal: 'solar',
    y: 1901 + (at % 199),
    m: 1 + (at % 12),
    d: 1 + (at % 28),
    h: at % 24,
    mi: i % 60,
    place: PLACES[at % PLACES.length],
    dst: 'auto',
    gender: at % 2,
  }
}

export async function bench(): Promise<[name: string, value: number, unit: string][]> {
  const different = 60_000
  qwChartCoreClear()
  const fresh = perSecond(different, i => qwChartCore(birth(i)))
  const births = Array.from({ length: 500 }, (_, i) => birth(i))
  // The 500 births are made before the clock starts and each is cast 6,000 times, while the count
  // above includes making its births.
  const again = perSecond(3_000_000, i => qwChartCore(births[i % births.length]))
  return [
    ['charts_different', fresh, '/s'],
    ['charts_repeated', again, '/s'],
  ]
}

/**
 * A step that gives nothing ends the bench with the engine's last error, so a failed cast is never
 * counted as a fast one. 60,000 steps in 1,500 ms come to 40,000 a second.
 */
function perSecond(count: number, step: (i: number) => unknown): number {
  const start = performance.now()
  for (let i = 0; i < count; i++) if (!step(i)) throw new Error(`no chart: ${qwChartCore.lastError}`)
  return Math.round((count / (performance.now() - start)) * 1000)
}
