/** Events on the line of a life: their order, and the year pillar, luck pillar and age that belong to a date. */
import { guard } from '../base/guard.ts'
import { BEIJING_MS, faceMs } from '../calendar/dates.ts'
import { yearPillar } from '../calendar/ganzhi.ts'
import { solarMonth } from '../calendar/pillars.ts'
import type { LuckWrapper } from '../engine/pillar_wrappers.ts'
import type { NoteEvent } from './record.ts'

/** Latest first. A date that begins a longer one comes after it: 2020-05-03, 2020-05, 2020. */
export function qnEvSort(events: readonly NoteEvent[]): NoteEvent[] {
  const down = (a: string, b: string) => (a < b ? 1 : a > b ? -1 : 0)
  return [...events].sort((a, b) => down(a.date, b.date) || down(a.id, b.id))
}

/** The parts of a date; 0 for a missing one. */
export function qnDateParts(date: string): { y: number; m: number; d: number } {
  const [y = 0, m = 0, d = 0] = date.split('-').map(Number)
  return { y, m, d }
}

/** The pillar of an event's year, which begins on the day of 立春; a month without a day stands for its middle. */
export function qnGzYear(date: string): { gz: string; y: number } {
  const { y, m, d } = qnDateParts(date)
  return guard(
    'year pillar of an event',
    () => {
      const year = m ? solarMonth(faceMs({ y, m, d: d || 15, h: 0, mi: 0, s: 0 }) - BEIJING_MS, 'day').year : y
      return { gz: yearPillar(year), y: year }
    },
    { gz: '', y },
  )
}

/** What an event's luck pillar and age are worked out from. */
export interface LifeContext {
  daYun: readonly LuckWrapper[]
  /** 0 when the chart has no date. */
  birthY: number
}

/** The luck pillar that runs in a pillar year; empty for none. */
export function qnDaYun({ daYun }: LifeContext, year: number): string {
  const luck = daYun.find(entry => entry.getStartYear() <= year && year < entry.getStartYear() + 10)
  return luck?.getGanZhi() ?? ''
}

/** The nominal age in a calendar year; 0 for none. */
export function qnAge({ birthY }: LifeContext, year: number): number {
  return birthY ? Math.max(0, year - birthY + 1) : 0
}
