/**
 * The 24 solar terms as screens know them. They are numbered from 立春, 0, to 大寒, 23; even numbers are the sectional
 * terms that begin a solar month. In the southern hemisphere a moment is read as the term twelve places away.
 */
import { msFace } from '../calendar/dates.ts'
import type { Pillar } from '../calendar/ganzhi.ts'
import { monthPillar } from '../calendar/pillars.ts'
import { termsOfYear } from '../calendar/terms.ts'
import { hms, ymd } from './date_text.ts'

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
/** The Sun's longitude at each term, in degrees. */
export const QW_JQ_DEG: readonly number[] = TABLE.map((_, i) => (315 + 15 * i) % 360)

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
    const moments = termsOfYear(year)
    terms = Object.freeze(TABLE.map((_, i) => entry(year, i, moments[(i + 2) % 24]!)))
    years.set(year, terms)
  }
  return terms
}

function entry(year: number, i: number, ms: number): SolarTermEntry {
  const [id, name] = TABLE[i]!
  const face = msFace(ms + 8 * 3_600_000)
  // January still belongs to the pillar year before
  const gz = monthPillar(i < 22 ? year : year - 1, i >> 1)
  const { y, m, d } = face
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
