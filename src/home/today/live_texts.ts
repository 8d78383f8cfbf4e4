/** What the live chart and the line of the solar term say. */
import { hms, ymd } from '../../calendar/date_text.ts'
import { dayNumber, localDay } from '../../calendar/dates.ts'
import { dayName, lunarOf, monthName, yearInChinese } from '../../calendar/lunar.ts'
import { jqCurTerm, jqDisp, jqNextTerm } from '../../calendar/terms.ts'
import { animalOf } from '../../engine/elements.ts'
import { dateEn, lunarEn, timeEn } from '../../i18n/en_dates.ts'
import type { Lang } from '../../i18n/lang.ts'
import { dayText } from './day_text.ts'
import type { Moment } from './today_card.ts'

/** The moment of the device's clock, whose pillars are these. */
export function momentTexts(now: Date, pillars: readonly string[], english: boolean): Moment {
  const { y, m, d } = localDay(now)
  const clock = clockText(now)
  const branch = pillars[3]!.charAt(1)
  const hour = english ? `${animalOf(branch)} hour` : `${branch}时`
  const solar = `${ymd({ y, m, d })} ${clock.slice(0, 5)}`
  const lunar = lunarOf(y, m, d)
  const dates: Moment['dates'] = english
    ? [
        `Lunar ${lunar.year}, ${lunarEn(lunar)}`,
        `${dateEn({ y, m, d })}, ${timeEn({ h: now.getHours(), mi: now.getMinutes() })}`,
      ]
    : [
        `农历 ${yearInChinese(lunar.year)}年${monthName(lunar.month, lunar.leap)}月${dayName(lunar.day)} ${hour}`,
        `公历 ${solar}`,
      ]
  return { dates, hour, clock }
}

/** The day as a card without the live chart says it. */
export function lunarDayText(now: Date, lang: Lang): string {
  const { y, m, d } = localDay(now)
  const lunar = lunarOf(y, m, d)
  const text =
    lang === 'en' ? `Lunar ${lunarEn(lunar)}` : `农历${monthName(lunar.month, lunar.leap)}月${dayName(lunar.day)}`
  return `${dayText(now, lang)} · ${text}`
}

/** HH:MM:SS of the device's clock. */
export function clockText(now: Date): string {
  return hms({ h: now.getHours(), mi: now.getMinutes(), s: now.getSeconds() })
}

const DAY = 86_400_000

/** The number of a moment's day by the device's clock. */
function numberOf(moment: Date): number {
  const { y, m, d } = localDay(moment)
  return dayNumber(y, m, d)
}

/** The term in force with its pentad, and how many days ahead the next one is; on its own day, at what time it begins. */
export function termLine(now: number, south: boolean, english: boolean): string {
  const [term, next] = [jqCurTerm(now), jqNextTerm(now)]
  const pentad = Math.min(2, Math.floor((now - term.ms) / DAY / 5))
  // to the nearest minute, as the almanac has it
  const begins = new Date(next.ms + 30_000)
  const days = numberOf(begins) - numberOf(new Date(now))
  const time = clockText(begins).slice(0, 5)
  const [here, then] = [jqDisp(term, south), jqDisp(next, south)]
  if (english) {
    const ahead = days
      ? `${days} day${days === 1 ? '' : 's'} to ${then.en}`
      : `${then.en} at ${timeEn({ h: begins.getHours(), mi: begins.getMinutes() })}`
    return `${here.en} · pentad ${pentad + 1} · ${ahead}`
  }
  const today = begins.getHours() < 18 ? '今天' : '今晚'
  return `${here.name} ${'初二三'.charAt(pentad)}候\u3000${days ? `距${then.name} ${days} 天` : `${today} ${time} ${then.name}`}`
}
