/**
 * The levels of luck below a luck pillar: years, months, days, double hours and spans of ten minutes. Each is a row of
 * which one card is chosen, and what a row lists follows from the choices above it.
 */
import { beijingDay, type Day, dateOfDay, localDay, sameDay } from '../../../calendar/dates.ts'
import { type Pillar, stemOf } from '../../../calendar/ganzhi.ts'
import { dayPillar, solarMonth } from '../../../calendar/pillars.ts'
import { termMoment } from '../../../calendar/terms.ts'
import { gzHours, gzSouthMonth } from '../../../engine/cycle.ts'
import type { ShownChartData } from '../shown_data.ts'
import { type AnnualCard, ppPreLiuNian } from './pre_luck.ts'

/** Years, months, days, double hours, ten minutes. */
export const LEVELS = ['ln', 'ly', 'lr', 'ls', 'lf'] as const
export type Level = (typeof LEVELS)[number]

export interface MonthCard {
  /** 正 … 腊. */
  readonly name: string
  /** In the form of the chart's hemisphere. */
  readonly gz: Pillar
  /** Its first day. */
  readonly from: Day
}

export interface DayCard extends Day {
  readonly gz: Pillar
}

/** A double hour or ten minutes, with the time at which they begin. */
export interface TimeCard {
  readonly gz: Pillar
  readonly h: number
  readonly mi: number
}

export interface Row<Card> {
  readonly list: readonly Card[]
  /** The place of the chosen card. */
  readonly at: number
}

/** What is chosen, from a luck pillar (`x` for the years before the first) down to ten minutes. */
export interface Chosen {
  readonly luck: number | 'x'
  readonly ln: Row<AnnualCard>
  readonly ly: Row<MonthCard>
  readonly lr: Row<DayCard>
  readonly ls: Row<TimeCard>
  readonly lf: Row<TimeCard>
}

/** Where the present stands in the rows. */
export interface Present extends Day {
  /** The pillar year and its month, 0 for 寅. They change with the whole day of their term, as the rows list them. */
  readonly year: number
  readonly month: number
  readonly hour: number
  readonly ten: number
}

/** The present on the device's clock. From 23:00 on it is the 子 hour of the same day. */
export function presentOf(now = new Date()): Present {
  const { y, m, d } = localDay(now)
  const { year, index } = solarMonth(Date.UTC(y, m - 1, d, 4), 'day')
  // a double hour begins an hour before an even one
  const hours = (now.getHours() + 1) % 24
  const minutes = (hours % 2) * 60 + now.getMinutes()
  return { y, m, d, year, month: index, hour: Math.floor(hours / 2), ten: Math.floor(minutes / 10) }
}

type Luck = Pick<ShownChartData, 'daYun' | 'pre' | 'south'>

/** Chooses a luck pillar and, in the rows below, the present or what comes first. Null when there is no such pillar. */
export function chooseLuck(chart: Luck, luck: number | 'x', now: Present): Chosen | null {
  const years = luck === 'x' ? chart.pre && ppPreLiuNian(chart.pre) : chart.daYun[luck]?.getLiuNian()
  if (!years) return null
  const ln = row<AnnualCard>(years, year => year.getYear() === now.year)
  return filled({ luck, ln, ly: NONE, lr: NONE, ls: NONE, lf: NONE }, 'ln', chart.south, now)
}

/** Chooses a card of a row; the rows above stay. Null when the row has no such card. */
export function chooseCard(
  chosen: Chosen,
  level: Level,
  at: number,
  { south }: Pick<Luck, 'south'>,
  now: Present,
): Chosen | null {
  if (!chosen[level].list[at]) return null
  return filled({ ...chosen, [level]: { ...chosen[level], at } }, level, south, now)
}

/** The chosen card of a row. */
export function cardOf<L extends Level>(chosen: Chosen, level: L): Chosen[L]['list'][number] {
  return chosen[level].list[chosen[level].at]!
}

const NONE = { list: [], at: 0 }

/** A row that opens on the first card of which `isNow` holds, else on its first. */
function row<Card>(list: readonly Card[], isNow: (card: Card) => boolean): Row<Card> {
  return { list, at: Math.max(0, list.findIndex(isNow)) }
}

/** Fills the rows below a level. */
function filled(chosen: Chosen, above: Level, south: boolean, now: Present): Chosen {
  const year = cardOf(chosen, 'ln').getYear()
  switch (above) {
    case 'ln': {
      const list = cardOf(chosen, 'ln')
        .getLiuYue()
        .map((month, i) => ({
          from: dateOfDay(firstDay(year, i)),
          name: month.getMonthInChinese(),
          gz: south ? gzSouthMonth(month.getGanZhi()) : month.getGanZhi(),
        }))
      return filled({ ...chosen, ly: { list, at: year === now.year ? now.month : 0 } }, 'ly', south, now)
    }
    case 'ly': {
      const lr = row(daysOf(year, chosen.ly.at), day => sameDay(day, now))
      return filled({ ...chosen, lr }, 'lr', south, now)
    }
    case 'lr': {
      const day = cardOf(chosen, 'lr')
      const list = gzHours(stemOf(day.gz), 1).map((gz, i) => ({ gz, h: (2 * i + 23) % 24, mi: 0 }))
      return filled({ ...chosen, ls: { list, at: sameDay(day, now) ? now.hour : 0 } }, 'ls', south, now)
    }
    case 'ls':
      return { ...chosen, lf: { list: tensOf(cardOf(chosen, 'ls')), at: now.ten } }
    default:
      return chosen
  }
}

/** The day of the term that begins a solar month. */
const firstDay = (year: number, month: number) => beijingDay(termMoment(year, 2 * month))

/** The days of a solar month, up to the day before the next month's. */
function daysOf(year: number, month: number): DayCard[] {
  const from = firstDay(year, month)
  return Array.from({ length: firstDay(year, month + 1) - from }, (_, i) => {
    const day = dateOfDay(from + i)
    return { ...day, gz: dayPillar(day.y, day.m, day.d) }
  })
}

/** Ten minutes take their stems from the double hour, as the double hours take theirs from the day. */
function tensOf({ gz, h }: TimeCard): TimeCard[] {
  return gzHours(stemOf(gz), 1).map((pillar, i) => ({
    gz: pillar,
    h: (h + Math.floor(i / 6)) % 24,
    mi: (i % 6) * 10,
  }))
}
