/**
 * How long the store of charts takes when it holds 5,000 of them, a quarter with notes: about 2,200,000 characters. What a
 * browser's own storage takes for such a text (20 ms and more) comes on top.
 */
import { changeRecords } from '../../src/archive/change.ts'
import type { ChartRecord } from '../../src/archive/record.ts'
import { ppGetRecords, ppSeeRecords, ppSetRecords } from '../../src/archive/store.ts'
import { oneOfMany } from '../many_charts.ts'

export async function bench(): Promise<[name: string, value: number, unit: string][]> {
  // A map takes the place of the browser's storage, so the times hold the store's own work and not
  // the writing to disk.
  const texts = new Map<string, string>()
  const localStorage = {
    getItem: (key: string) => texts.get(key) ?? null,
    setItem: (key: string, text: string) => void texts.set(key, text),
  }
  // The global `window` is put back in `finally` even when a measurement throws, or removed where
  // there was none, so that later benches do not meet this one.
  const had = Object.getOwnPropertyDescriptor(globalThis, 'window')
  Object.defineProperty(globalThis, 'window', { configurable: true, value: { localStorage } })
  try {
    ppSetRecords(Array.from({ length: 5000 }, (_, i) => chart(i)))
    const ids = ppSeeRecords().map(record => record.id)
    // Gives back the function to be timed. `star(100)` changes the records at 1000 to 1099; as
    // each run turns `fav` over, every repetition has a real change to save.
    const star = (count: number) => () =>
      changeRecords(ids.slice(1000, 1000 + count), record => ({ ...record, fav: !record.fav }))
    return [
      ['store_read', median(ppGetRecords), 'ms'],
      ['store_star_1', median(star(1)), 'ms'],
      ['store_star_100', median(star(100)), 'ms'],
    ]
  } finally {
    if (had) Object.defineProperty(globalThis, 'window', had)
    else Reflect.deleteProperty(globalThis, 'window')
  }
}

/**
 * Of 41 sorted times the one at index 20 has twenty on either side, so a few slow runs, such as
 * the first ones, hardly move it.
 */
function median(run: () => unknown): number {
  const times = Array.from({ length: 41 }, () => {
    const start = performance.now()
    run()
    return performance.now() - start
  })
  return times.sort((a, b) => a - b)[20]!
}

/**
 * Every fourth chart has notes, 1,250 of 5,000, and all of these share the one `NOTES` object.
 */
const chart = (i: number): ChartRecord => ({
  ...oneOfMany(i),
  leap: false,
  dst: false,
  fav: false,
  rel: '朋友',
  bazi: '庚午 戊寅 甲子 己巳',
  sx: '马',
  born: '1990-03-07 09:05 · 浙江杭州|120.2|8|0|Asia/Shanghai',
  createdAt: '2023-11-14 22:13',
  notes: i % 4 === 0 ? NOTES : undefined,
})

const NOTES = {
  v: 1,
  at: 1_700_000_000_000,
  ren: { job: '教师', marriage: '已婚' },
  events: [
    {
      id: 'e1700000000000ab',
      date: '2010-05',
      cat: 'study',
      text: '考上大学，离家去了北京，在那里认识了妻子',
      hit: true,
    },
  ],
  jian: { strength: 2, patterns: ['正官格'], xi: ['水', '木'], ji: ['土'], summary: '早年辛苦，中年以后渐入佳境。' },
}
