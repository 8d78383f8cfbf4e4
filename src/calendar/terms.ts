/** The 24 solar terms: the one source of their moments for the whole app. */
import { sumOfWaves, sunAt } from './sun.ts'
import { FIRST_YEAR, REST, WAVES } from './tables.data.ts'

const NAMES =
  '小寒 大寒 立春 雨水 惊蛰 春分 清明 谷雨 立夏 小满 芒种 夏至 小暑 大暑 立秋 处暑 白露 秋分 寒露 霜降 立冬 小雪 大雪 冬至'

/** The terms in the order of a Gregorian year. */
export const TERMS: readonly string[] = NAMES.split(' ')

/** 春分, from which the Sun's turns are counted. */
const EQUINOX = 5

const cache = new Map<number, readonly number[]>()

/**
 * The 24 moments of a year in ms since 1970 UTC; Beijing's wall clock shows 8 hours more. To the second from 1451
 * to 2400, to a quarter of an hour outside that time. Before 1582 the year is still the Gregorian one: its first
 * term may carry a Julian date of the December before.
 */
export function termsOfYear(year: number): readonly number[] {
  let terms = cache.get(year)
  if (!terms) {
    terms = Object.freeze(secondsOf(year).map(seconds => seconds * 1000))
    cache.set(year, terms)
  }
  return terms
}

/** When the Sun is on its way between two terms of a year, 0 at term `i` and 1 at the next; good to some minutes. */
export function betweenTerms(year: number, i: number, part: number): number {
  const terms = termsOfYear(year)
  const ellipse = (step: number) => sunAt(year + (i + step - EQUINOX) / TERMS.length) * 1000
  const rest = (step: 0 | 1) => terms[i + step]! - ellipse(step)
  return ellipse(part) + rest(0) * (1 - part) + rest(1) * part
}

function secondsOf(year: number): number[] {
  const ellipse = TERMS.map((_, i) => sunAt(year + (i - EQUINOX) / TERMS.length))
  const first = (year - FIRST_YEAR) * TERMS.length
  const rest = REST.slice(first, first + TERMS.length)
  if (first < 0 || !rest) return ellipse.map(Math.round)
  const waves = sumOfWaves(WAVES, first, TERMS.length)
  return ellipse.map((moment, i) => Math.round(moment + waves[i]!) + Number.parseInt(rest[i]!, 36) - 18)
}
