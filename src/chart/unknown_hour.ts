/** Charts whose hour of birth is unknown: what can still be said, and how it is put. */
import { ymd } from '../calendar/date_text.ts'
import type { Day } from '../calendar/dates.ts'
import { jqYearTerms } from '../calendar/terms.ts'
import type { ChartInput } from '../engine/chart_input.ts'
import { jqDeviceTz } from '../engine/hemisphere.ts'
import type { ShenShaStar } from '../engine/stars.ts'
import { jqFmt } from '../engine/term_zone.ts'
import { qnT } from '../i18n/lang.ts'
import { ppShenSha } from './stars_card.ts'
import { ppLastInput } from './state.ts'

/** What stands in the place of a time, and of what follows from it. */
export function ppHuLab(): string {
  return qnT('时辰未知', 'Hour unknown')
}

/** Four hours without a stem or branch in common. */
const HOURS = ['甲子', '丙寅', '戊辰', '庚午']

/** The stars of year, month and day that stand whatever the hour was; the hour's own list is empty. */
export function ppShenShaHu(pillars: readonly string[], gender: number | undefined): ShenShaStar[][] {
  const [first, ...others] = HOURS.map(hour => ppShenSha([...pillars.slice(0, 3), hour], gender))
  const same = (a: ShenShaStar) => (b: ShenShaStar) => a.id === b.id && a.basis === b.basis
  const kept = first!
    .slice(0, 3)
    .map((stars, i) => stars.filter(star => others.every(list => list[i]!.some(same(star)))))
  return [...kept, []]
}

/** A note on the change of day at 23:00, as it reads for a chart on clock time. */
export function ppHuTstTx(text: string, clock: boolean): string {
  if (!clock) return text
  return text
    .replace('（真太阳时 23:00 换日不适用）', '（23:00 换日不适用）')
    .replace('(the 23:00 true-solar day change does not apply)', '(the 23:00 day change does not apply)')
}

/** Whether the month changed on this day at the birthplace, so that the hour decides about the month's pillar. */
export function ppHuJieDay(day: Day, input: ChartInput | null = ppLastInput): boolean {
  const zone = input?.place?.split('|')[4] || input?.tzid || jqDeviceTz()
  return jqYearTerms(day.y).some(({ jie, ms }) => jie && jqFmt(ms, zone).date === ymd(day))
}
