/**
 * The 24 solar terms: their names, their moments, and which is in force. They are numbered from 立春, 0, to 大寒, 23;
 * even numbers are the sectional terms that begin a solar month. In the southern hemisphere a moment is read as the term
 * twelve places away.
 */
import { hms, ymd } from './date_text.ts'
import { BEIJING_MS, msFace } from './dates.ts'
import { mod, monthPillar, type Pillar } from './ganzhi.ts'
import { sumOfWaves, sunAt } from './sun.ts'
import { FIRST_YEAR, REST, WAVES } from './tables.data.ts'

const TABLE = [
  ['lichun', '立春', 'Start of Spring'],
  ['yushui', '雨水', 'Rain Water'],
  ['jingzhe', '惊蛰', 'Awakening of Insects'],
  ['chunfen', '春分', 'Spring Equinox'],
  ['qingming', '清明', 'Pure Brightness'],
  ['guyu', '谷雨', 'Grain Rain'],
  ['lixia', '立夏', 'Start of Summer'],
  ['xiaoman', '小满', 'Grain Buds'],
  ['mangzhong', '芒种', 'Grain in Ear'],
  ['xiazhi', '夏至', 'Summer Solstice'],
  ['xiaoshu', '小暑', 'Minor Heat'],
  ['dashu', '大暑', 'Major Heat'],
  ['liqiu', '立秋', 'Start of Autumn'],
  ['chushu', '处暑', 'End of Heat'],
  ['bailu', '白露', 'White Dew'],
  ['qiufen', '秋分', 'Autumn Equinox'],
  ['hanlu', '寒露', 'Cold Dew'],
  ['shuangjiang', '霜降', "Frost's Descent"],
  ['lidong', '立冬', 'Start of Winter'],
  ['xiaoxue', '小雪', 'Minor Snow'],
  ['daxue', '大雪', 'Major Snow'],
  ['dongzhi', '冬至', 'Winter Solstice'],
  ['xiaohan', '小寒', 'Minor Cold'],
  ['dahan', '大寒', 'Major Cold'],
] as const

export type TermId = (typeof TABLE)[number][0]

export const QW_JQ_IDS: readonly TermId[] = TABLE.map(([id]) => id)
export const QW_JQ_NAMES: readonly string[] = TABLE.map(([, name]) => name)
export const QW_JQ_EN: readonly string[] = TABLE.map(([, , english]) => english)
/** The English name of a term. */
export const termEn = (name: string): string => QW_JQ_EN[QW_JQ_NAMES.indexOf(name)] ?? name
/** The Sun's longitude at each term, in degrees. */
export const QW_JQ_DEG: readonly number[] = TABLE.map((_, i) => (315 + 15 * i) % 360)

/** A Gregorian year begins two terms before 立春, with 小寒 (285°). */
const JANUARY = -2
/** 春分, from which the Sun's turns are counted. */
const EQUINOX = 3

/** By Gregorian year, in the order of time. */
const moments = new Map<number, readonly number[]>()

/**
 * The moment of a term in ms since 1970 UTC; Beijing's wall clock shows 8 hours more. Terms are counted on from 立春 of
 * the year: -2 is 小寒 of its January, 22 that of the next one. To the second from 1451 to 2400, to a quarter of an hour
 * outside that time. Before 1582 the year is still the Gregorian one: its first term may carry a Julian date of the
 * December before.
 */
export function termMoment(year: number, term: number): number {
  const place = term - JANUARY
  const gregorian = year + Math.floor(place / 24)
  let ofYear = moments.get(gregorian)
  if (!ofYear) {
    ofYear = secondsOf(gregorian).map(seconds => seconds * 1000)
    moments.set(gregorian, ofYear)
  }
  return ofYear[mod(place, 24)]!
}

/** When the Sun is on its way from a term, counted like those of `termMoment`, to the next; good to some minutes. */
export function betweenTerms(year: number, term: number, part: number): number {
  const ellipse = (step: number) => sunAt(year + (term + step - EQUINOX) / 24) * 1000
  const rest = (step: 0 | 1) => termMoment(year, term + step) - ellipse(step)
  return ellipse(part) + rest(0) * (1 - part) + rest(1) * part
}

function secondsOf(year: number): number[] {
  const ellipse = TABLE.map((_, i) => sunAt(year + (i + JANUARY - EQUINOX) / 24))
  const first = (year - FIRST_YEAR) * 24
  const rest = REST.slice(first, first + 24)
  if (first < 0 || !rest) return ellipse.map(Math.round)
  const waves = sumOfWaves(WAVES, first, 24)
  return ellipse.map((moment, i) => Math.round(moment + waves[i]!) + Number.parseInt(rest[i]!, 36) - 18)
}

/** One term of one year. */
export interface SolarTermEntry {
  readonly i: number
  readonly id: TermId
  readonly name: string
  readonly ms: number
  /** Beijing's clock as YYYY-MM-DD HH:MM:SS, and its date. */
  readonly bj: string
  readonly y: number
  readonly m: number
  readonly d: number
  /** The pillar of the month that the term begins or falls in, northern form. */
  readonly gz: Pillar
  readonly jie: boolean
}

const years = new Map<number, readonly SolarTermEntry[]>()

/**
 * The terms of a Gregorian year by their number, so that 小寒 and 大寒 of its January stand last. Shared and frozen:
 * whoever needs the order of time sorts a copy (`jqSorted`).
 */
export function jqYearTerms(year: number): readonly SolarTermEntry[] {
  let terms = years.get(year)
  if (!terms) {
    terms = Object.freeze(TABLE.map((_, i) => (i < 24 + JANUARY ? entry(year, i) : entry(year - 1, i))))
    years.set(year, terms)
  }
  return terms
}

/** A term of a pillar year, which lasts from 立春 to the next. */
function entry(year: number, i: number): SolarTermEntry {
  const [id, name] = TABLE[i]!
  const ms = termMoment(year, i)
  const face = msFace(ms + BEIJING_MS)
  const { y, m, d } = face
  const gz = monthPillar(year, i >> 1)
  return Object.freeze({ i, id, name, ms, bj: `${ymd(face)} ${hms(face)}`, y, m, d, gz, jie: i % 2 === 0 })
}

/** The terms of two years in the order of time. */
export function jqSorted(a: number, b: number): SolarTermEntry[] {
  return [...jqYearTerms(a), ...jqYearTerms(b)].sort((x, y) => x.ms - y.ms)
}

/** The term in force. */
export function jqCurTerm(now = Date.now()): SolarTermEntry {
  const year = new Date(now).getFullYear()
  return jqSorted(year - 1, year)
    .filter(term => term.ms <= now)
    .pop()!
}

/** The term that comes next. */
export function jqNextTerm(now = Date.now()): SolarTermEntry {
  const year = new Date(now).getFullYear()
  return jqSorted(year, year + 1).find(term => term.ms > now)!
}

/** How a hemisphere reads a term. */
export interface TermReading {
  idx: number
  name: string
  en: string
  season: '春' | '夏' | '秋' | '冬'
  /** The other hemisphere's reading of the same moment. */
  other: string
  otherEn: string
}

export function jqDisp(term: Pick<SolarTermEntry, 'i'>, south: boolean): TermReading {
  const opposite = (term.i + 12) % 24
  const [idx, other] = south ? [opposite, term.i] : [term.i, opposite]
  return {
    idx,
    name: QW_JQ_NAMES[idx]!,
    en: QW_JQ_EN[idx]!,
    season: (['春', '夏', '秋', '冬'] as const)[Math.floor(idx / 6)]!,
    other: QW_JQ_NAMES[other]!,
    otherEn: QW_JQ_EN[other]!,
  }
}
