/** The 24 solar terms: the one source of their moments for the whole app. */
import { sunAt } from './sun.ts'
import { DATA, FIRST } from './terms.data.ts'

/** The terms in the order of a Gregorian year. */
export const TERMS: readonly string[] =
  '小寒 大寒 立春 雨水 惊蛰 春分 清明 谷雨 立夏 小满 芒种 夏至 小暑 大暑 立秋 处暑 白露 秋分 寒露 霜降 立冬 小雪 大雪 冬至'.split(
    ' ',
  )

const cache = new Map<number, readonly number[]>()

/**
 * The 24 moments of a year in ms since 1970 UTC; the Beijing wall clock shows 8 hours more. Exact to the second
 * from 1451 to 2400. Before 1582 the year is still the Gregorian one: its first terms may carry a Julian date of
 * the December before.
 */
export function termsOfYear(year: number): readonly number[] {
  let terms = cache.get(year)
  if (!terms) {
    terms = Object.freeze(TERMS.map((_, i) => moment(year, i)))
    cache.set(year, terms)
  }
  return terms
}

function moment(year: number, i: number): number {
  const n = (year - 1451) * 24 + i
  if (n < 0 || n >= DATA.length / 4) return sunAt(year - 2000 + (i - 5) / 24)
  return (FIRST + Math.round((n * 31556925.2) / 24) + Number.parseInt(DATA.slice(n * 4, n * 4 + 4), 36)) * 1000
}
