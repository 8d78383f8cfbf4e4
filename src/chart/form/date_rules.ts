/** The date of the form: what its numbers mean in either calendar, how it reads, and what is wrong with it. */
import { html, type Markup } from '../../base/html.ts'
import { two } from '../../base/text.ts'
import { hm, ymd } from '../../calendar/date_text.ts'
import { type DateFace, type Day, isDate, lastOfMonth } from '../../calendar/dates.ts'
import { dayName, leapMonth, lunarOf, monthDays, monthName, solarOf } from '../../calendar/lunar.ts'
import { skippedTo } from '../../engine/zones.ts'
import { dateEn, timeEn } from '../../i18n/en_dates.ts'
import { EN_MONTHS } from '../../i18n/en_names.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'

export type FormCalendar = 'solar' | 'lunar'

/** A date as it stands on the form, in one of the two calendars. */
export interface FormDate extends Day {
  /** Born in the second of two lunar months of one number. */
  leap: boolean
}

/** The years that the form offers. */
export const FORM_YEARS = { from: 1600, to: 2099 } as const

export const LUNAR_M: readonly string[] = Array.from({ length: 12 }, (_, i) => `${monthName(i + 1)}月`)
export const LUNAR_D: readonly string[] = Array.from({ length: 30 }, (_, i) => dayName(i + 1))

/** The day that the form's numbers mean, or null when there is no such day. */
export function solarDay(cal: FormCalendar, { y, m, d, leap }: FormDate): Day | null {
  if (cal === 'lunar') return solarOf({ year: y, month: m, day: d, leap }) ?? null
  return isDate(y, m, d) ? { y, m, d } : null
}

/** The same day in the other calendar; null when there is no such day, or when the form lacks its year. */
export function ppCalConvert(from: FormCalendar, date: FormDate): FormDate | null {
  const day = solarDay(from, date)
  if (!day) return null
  if (from === 'lunar') return inForm({ ...day, leap: false })
  const { year, month, day: d, leap } = lunarOf(day.y, day.m, day.d)
  return inForm({ y: year, m: month, d, leap })
}

function inForm(date: FormDate): FormDate | null {
  return date.y >= FORM_YEARS.from && date.y <= FORM_YEARS.to ? date : null
}

// ---- What the form says ----

/** The date and time as the form shows them, such as 1990年 5月12日 · 08时 30分. Without `time` the hour is unknown. */
export function dateText(cal: FormCalendar, { y, m, d }: Day, time: { h: number; mi: number } | null): string {
  if (qnEn()) {
    const date = cal === 'lunar' ? `Lunar ${y} · month ${m} · day ${d}` : dateEn({ y, m, d })
    return `${date} · ${time ? timeEn(time) : 'Hour unknown'}`
  }
  const day = cal === 'lunar' ? `${LUNAR_M[m - 1]}${LUNAR_D[d - 1]}` : `${m}月${d}日`
  return `${y}年 ${day} · ${time ? `${two(time.h)}时 ${two(time.mi)}分` : '时辰未知'}`
}

/** Why there is no such day; empty when there is one. */
export function noSuchDay(cal: FormCalendar, date: FormDate): string {
  if (solarDay(cal, date)) return ''
  const { y, m, leap } = date
  if (cal === 'solar') {
    const last = lastOfMonth(y, m)
    return qnT(
      `${y}年${m}月只有${last}天，请重选日期`,
      `${EN_MONTHS[m - 1]} ${y} has only ${last} days. Please choose another date.`,
    )
  }
  const month = `${monthName(m, leap)}月`
  const english = `${leap ? 'leap ' : ''}month ${m}`
  const days = monthDays(y, m, leap)
  return days
    ? qnT(
        `农历${y}年${month}只有${days}天，请重选日期`,
        `In lunar ${y}, ${english} has only ${days} days. Please choose another date.`,
      )
    : qnT(`农历${y}年没有${month}，请重选日期`, `Lunar ${y} has no ${english}. Please choose another date.`)
}

/** How a time is read that the clocks of a zone skipped; empty when they did show it. */
export function skippedText(zone: string, clock: Readonly<DateFace>): string {
  const shown = skippedTo(zone, clock)
  if (!shown) return ''
  const time = (face: Readonly<DateFace>) => qnT(hm(face), timeEn({ h: face.h, mi: face.mi }))
  const next = shown.d === clock.d ? time(shown) : `${qnT(ymd(shown), dateEn(shown))} ${time(shown)}`
  return qnT(
    `※ 那天当地时钟拨快，没有 ${hm(clock)} 这一刻，已按 ${next} 计算。`,
    `※ Clocks there went forward, so ${time(clock)} did not exist. It is taken as ${next}.`,
  )
}

/** Whether a lunar month can be the leap month. */
export function leapOffered(year: number, month: number): boolean {
  return month > 0 && leapMonth(year) === month
}

/** What the tick for a leap month means in this month. */
export function leapNote(year: number, month: number): Markup {
  const leap = leapMonth(year)
  const name = LUNAR_M[leap - 1]
  if (!leap) {
    return html`${qnT(`※ 农历 ${year} 年没有闰月，无需勾选。`, `※ Lunar ${year} has no leap month, nothing to tick.`)}`
  }
  if (leap !== month) {
    return html`${qnT(
      `※ 农历 ${year} 年闰${name}；当前所选月份不涉及闰月，无需勾选。`,
      `※ Lunar ${year} has a leap month ${leap}; the selected month is not affected, no need to tick.`,
    )}`
  }
  return qnEn()
    ? html`※ Lunar ${year} has a leap month ${leap}: tick "Leap month" if born in the leap month, leave it off for the regular month.`
    : html`※ 农历 ${year} 年有<b>闰${name}</b>：生于闰${name}请勾选「闰月」，生于正常${name}则不勾。`
}
