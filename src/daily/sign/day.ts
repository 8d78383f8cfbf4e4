/** A date as the daily sign tells it: its pillar, its lunar date, the solar term around it. */
import { ymd } from '../../calendar/date_text.ts'
import { DAY_MS, type Day, dayNumber, weekdayName } from '../../calendar/dates.ts'
import { nayin, type Pillar } from '../../calendar/ganzhi.ts'
import { dayName, lunarOf, monthName } from '../../calendar/lunar.ts'
import { PENTADS } from '../../calendar/pentads.ts'
import { dayPillar } from '../../calendar/pillars.ts'
import { jqYearTerms } from '../../calendar/terms.ts'
import { type Wx, wxOf } from '../../engine/elements.ts'

/** A solar term within three days of a date. */
export interface SolarTermWindow {
  name: string
  /** Days until it begins; negative when it has begun. */
  off: number
  /** Its three pentads. */
  hou: string
  /** From spring to winter, 0 to 3. */
  season: number
}

export interface DailyContext {
  /** YYYY-MM-DD. */
  date: string
  gz: Pillar
  /** The element of the day's stem. */
  wx: Wx
  nayin: string
  /** The day of the lunar month, by which the moon is drawn; 0 outside the lunar calendar. */
  moon: number
  /** 2026年12月23日　农历冬月十五　周三. */
  dateLine: string
  /** The solar term that begins on this day, or the empty text. */
  jieqiToday: string
}

export function dayCtx(day: Day): DailyContext {
  const { y, m, d } = day
  const gz = dayPillar(y, m, d)
  const lunar = lunarOf(y, m, d)
  const lunarText = lunar.month ? `农历${monthName(lunar.month, lunar.leap)}月${dayName(lunar.day)}` : ''
  const term = jieqiWindow(day)
  return {
    date: ymd(day),
    gz,
    wx: wxOf(gz.charAt(0))!,
    nayin: nayin(gz),
    moon: lunar.day,
    dateLine: `${y}年${m}月${d}日\u3000${lunarText}\u3000周${weekdayName(day)}`,
    jieqiToday: term?.off === 0 ? term.name : '',
  }
}

const BEIJING = 8 * 3_600_000

/** The term that begins within three days of a date, before or after it. No year's first or last term is so near another year. */
export function jieqiWindow({ y, m, d }: Day): SolarTermWindow | null {
  const today = dayNumber(y, m, d)
  for (const { i, name, ms } of jqYearTerms(y)) {
    const off = Math.floor((ms + BEIJING) / DAY_MS) - today
    if (Math.abs(off) <= 3) return { name, off, hou: PENTADS[i]!.join(' · '), season: Math.floor(i / 6) }
  }
  return null
}

/** A number that rises by one from day to day within a month: what it picks is the same for everybody. */
export function celebSeedFor({ y, m, d }: Day): number {
  return y * 1000 + (m - 1) * 31 + d
}
