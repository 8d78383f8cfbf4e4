/** Rules of the sixty-cycle around a chart: which months and hours a stem allows, void branches, years of a pillar. */
import { port } from '../base/port.ts'
import {
  BRANCHES,
  type Branch,
  branchIndex,
  isBranch,
  isStem,
  mod,
  type Pillar,
  pillarAt,
  pillarIndex,
  STEMS,
  type Stem,
  stemIndex,
} from '../calendar/ganzhi.ts'

/** When the day pillar changes: 1 at 23:00, 2 at midnight. */
export const QW_ZI_SECT = 1 as 1 | 2

/** The rule in force. */
export function ppZiSect(): 1 | 2 {
  return QW_ZI_SECT
}

/**
 * A month pillar as the other hemisphere writes it: same stem, opposite branch. Any other text comes back unchanged. The
 * way back to the northern form is the same exchange.
 */
export function gzSouthMonth<T extends string>(pillar: T): T {
  const [stem = '', branch = ''] = pillar
  if (pillar.length !== 2 || !isStem(stem) || !isBranch(branch)) return pillar
  return `${stem}${BRANCHES[(BRANCHES.indexOf(branch) + 6) % 12]}` as T
}

/** The northern form of a month pillar that stands in the form of a hemisphere. */
export function ppGZMonthKey<T extends string>(pillar: T, south: boolean): T {
  return south ? gzSouthMonth(pillar) : pillar
}

/** The conception pillar of a month pillar: the next stem over the third branch on. */
export function conceptionPillar(month: Pillar): Pillar {
  return pillarAt(pillarIndex(month) + 51)
}

/** The stem of a month branch in a year of stem number `year`: 甲 and 己 years begin with 丙寅. */
export function ppFiveHu(year: number, month: Branch): Stem {
  return STEMS[((year % 5) * 2 + 2 + ((BRANCHES.indexOf(month) + 10) % 12)) % 10]!
}

/** The twelve month pillars of a year, the 寅 month first. */
export function gzMonths(yearStem: Stem, south = false): Pillar[] {
  const first = STEMS.indexOf(yearStem) * 12 + 2
  return BRANCHES.map((_, i) => (south ? gzSouthMonth(pillarAt(first + i)) : pillarAt(first + i)))
}

/** The start of the pillar day, in seconds from midnight. */
export function gzDayLo(sect = QW_ZI_SECT): number {
  return sect === 1 ? -3600 : 0
}

/** The hour pillars of a day from 子 on. A day that begins at midnight has a second 子 hour at its end. */
export function gzHours(dayStem: Stem, sect = QW_ZI_SECT): Pillar[] {
  const first = STEMS.indexOf(dayStem) * 12
  return Array.from({ length: sect === 1 ? 12 : 13 }, (_, i) => pillarAt(first + i))
}

/** Whether an hour pillar is the second 子 hour of a day. */
export function gzIsLateZi(day: string, hour: string, sect = QW_ZI_SECT): boolean {
  const stem = day.charAt(0)
  return sect === 2 && isStem(stem) && hour === gzHours(stem, sect)[12]
}

/** The years in which a chart can be looked up from its pillars. */
export const ppGZRange = { from: 1801, to: 2099 } as const

/** The years of a year pillar within that range, the earliest first. */
export function gzYears(pillar: string): number[] {
  const index = pillarIndex(pillar)
  const years: number[] = []
  if (index < 0) return years
  for (let y = ppGZRange.from + mod(index + 4 - ppGZRange.from, 60); y <= ppGZRange.to; y += 60) years.push(y)
  return years
}

/** The last of these years that has begun, else the first. */
export function gzYearDefault(years: readonly number[], thisYear = new Date().getFullYear()): number | undefined {
  return years.filter(y => y <= thisYear).pop() ?? years[0]
}

/** The place of a day's pillar in the cycle, 0 to 59. The day is counted from 1970-01-01. */
export function ppGZDayIdx(day: number): number {
  return mod(day + 17, 60)
}

/** The two branches that a pillar's decade leaves out, such as 戌亥 for 甲子; empty for what is no stem and branch. */
export function xunKong(stem: string, branch: string): string {
  if (!isStem(stem) || !isBranch(branch)) return ''
  const decade = BRANCHES.indexOf(branch) - STEMS.indexOf(stem)
  return `${BRANCHES[mod(decade + 10, 12)]}${BRANCHES[mod(decade + 11, 12)]}`
}

/** The pillar pickers and what the site configuration calls them. */
const GZ_PICK_COLS = { y: 'year', m: 'month', d: 'day', t: 'hour' } as const
export type PickColumn = keyof typeof GZ_PICK_COLS

/** The site's choice of order for the pillar pickers. */
export const pickers = port({ order: (_column: (typeof GZ_PICK_COLS)[PickColumn]): string | undefined => undefined })

/** Whether a picker lists its pillars through the year or by stem. */
function gzPickMode(column: PickColumn): 'time' | 'stem' {
  return pickers.order(GZ_PICK_COLS[column]) === 'time' ? 'time' : 'stem'
}

/** Order by stem, then by branch. */
function gzStemCmp(a: string, b: string): number {
  const rank = (pillar: string) => stemIndex(pillar.charAt(0)) * 12 + branchIndex(pillar.charAt(1))
  return rank(a) - rank(b)
}

/** A copy of the list in the order of its picker; `pillarOf` names the pillar of an item that is none itself. */
export function gzPickOrder<T>(column: PickColumn, list: readonly T[], pillarOf: (item: T) => string = String): T[] {
  const copy = [...list]
  return gzPickMode(column) === 'time' ? copy : copy.sort((a, b) => gzStemCmp(pillarOf(a), pillarOf(b)))
}
