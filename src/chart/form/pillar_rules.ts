/** Entering pillars: what is offered beside a choice, and what becomes of the choice in another year. */
import { dateOfDay } from '../../calendar/dates.ts'
import { type Pillar, pillarAt, pillarIndex, type Stem } from '../../calendar/ganzhi.ts'
import { gzMonths, gzPickOrder, gzYearDefault, gzYears } from '../../engine/cycle.ts'
import { type FeasGrid, QW_GZ_FEAS } from '../../engine/feasible.ts'
import { type PillarYearData, ppGZYearData } from '../../engine/pillar_year.ts'
import { qnT } from '../../i18n/lang.ts'

/** Months count from the 寅 month, days and hours by their pillars' place in the cycle; -1 stands for none. */
export interface GZChoice {
  m: number
  d: number
  t: number
}

const { pick: ppGZPick, fits: ppGZFits } = QW_GZ_FEAS

/** What is left of a choice in a year, and what had to be cleared. An hour follows the stem of its day. */
export function fitted(g: FeasGrid, { m, d, t }: GZChoice): GZChoice & { cleared: (keyof GZChoice)[] } {
  const cleared: (keyof GZChoice)[] = []
  if (m >= 0 && !ppGZFits(g, m, -1, -1)) {
    m = -1
    cleared.push('m')
  }
  if (d >= 0 && !ppGZFits(g, m, d, -1)) {
    d = -1
    cleared.push('d')
  }
  if (t >= 0 && !ppGZFits(g, m, d, t)) {
    const hours = d < 0 ? [] : ppGZPick(g, m, d, -1).t
    t = hours.find(hour => hour % 12 === t % 12) ?? -1
    if (t < 0) cleared.push('t')
  }
  return { m, d, t, cleared }
}

/** The pillars to choose from, in the order of their pickers; `names` are the year's months. Days come with their dates. */
export function offered(
  { g, dt }: PillarYearData,
  { m, d }: GZChoice,
  names: readonly Pillar[],
): { m: Pillar[]; d: { gz: Pillar; label: string }[]; t: Pillar[] } {
  const dates = dt[m] ?? []
  const days = [...ppGZPick(g, m, -1, -1).d].sort((a, b) => (dates[a] ?? 0) - (dates[b] ?? 0) || a - b)
  const hours = [...ppGZPick(g, m, d, -1).t].sort((a, b) => (a % 12) - (b % 12) || (a % 10) - (b % 10))
  return {
    m: gzPickOrder(
      'm',
      ppGZPick(g, -1, -1, -1).m.map(month => names[month]!),
    ),
    d: gzPickOrder(
      'd',
      days.map(day => ({ gz: pillarAt(day), label: dayLabel(pillarAt(day), dates[day]) })),
      ({ gz }) => gz,
    ),
    t: gzPickOrder('t', hours.map(pillarAt)),
  }
}

function dayLabel(pillar: Pillar, date: number | undefined): string {
  if (date === undefined) return pillar
  const { m, d } = dateOfDay(date)
  return `${pillar} ${m}/${d}`
}

/** How many days and double hours of the year a choice leaves. What two months share counts once. */
export function ppGZCount({ g, dt }: PillarYearData, { m, d, t }: GZChoice): { days: number; hours: number } {
  const open = new Map<number, number>()
  g.forEach((masks, month) => {
    masks.forEach((mask, day) => {
      const date = dt[month]![day]
      if (date === undefined || (m >= 0 && month !== m) || (d >= 0 && day !== d)) return
      const asked = t < 0 ? mask : QW_GZ_FEAS.hourOf(day, t % 12) === t ? mask & (1 << (t % 12)) : 0
      if (asked) open.set(date, (open.get(date) ?? 0) | asked)
    })
  })
  let hours = 0
  for (let mask of open.values()) for (; mask; mask &= mask - 1) hours++
  return { days: open.size, hours }
}

/**
 * The year in which pillars are looked for: the one hinted at or the one before it (January belongs to that), else the
 * latest that has begun and has them all, else one that lacks the hour.
 */
export function yearFor(
  [year = '', month, day = '', hour = '']: readonly string[],
  hint: number,
  south: boolean,
): number {
  const years = gzYears(year)
  const begun = gzYearDefault(years) ?? 0
  const hinted = [hint, hint - 1].filter(y => years.includes(y))
  const all = [...hinted, ...years.filter(y => y <= begun).reverse(), ...years.filter(y => y > begun)]
  const at = gzMonths(year.charAt(0) as Stem, south).indexOf(month as Pillar)
  const has = (t: number) => (y: number) => at >= 0 && ppGZFits(ppGZYearData(y).g, at, pillarIndex(day), t)
  return hinted.find(has(-1)) ?? all.find(has(pillarIndex(hour))) ?? all.find(has(-1)) ?? all[0] ?? 0
}

/** How much fits the choice; empty when nothing does. */
export function countText(year: number, { days, hours }: { days: number; hours: number }): string {
  const s = (n: number) => (n > 1 ? 's' : '')
  if (!days) return ''
  return qnT(
    `所选组合在 ${year} 年内：${days} 天 · ${hours} 个时辰`,
    `Fits ${days} day${s(days)} · ${hours} two-hour slot${s(hours)} in ${year}`,
  )
}

export const GZ_NAMES = {
  y: qnT('年柱', 'Year'),
  m: qnT('月柱', 'Month'),
  d: qnT('日柱', 'Day'),
  t: qnT('时柱', 'Hour'),
} as const

export function clearedText(cleared: readonly (keyof GZChoice)[]): string {
  const names = cleared.map(key => GZ_NAMES[key])
  return qnT(`已清空不成立的${names.join('、')}，请重选`, `${names.join(', ')} no longer fit — cleared`)
}
