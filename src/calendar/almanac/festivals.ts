/** Festivals that a calendar prints under its days. */
import { type Day, weekday } from '../dates.ts'
import { type LunarDate, monthDays } from '../lunar.ts'

/** By lunar month and day. */
const LUNAR: Readonly<Record<string, string>> = {
  '1-1': '春节',
  '1-15': '元宵节',
  '2-2': '龙抬头',
  '3-3': '上巳节',
  '5-5': '端午节',
  '7-7': '七夕节',
  '7-15': '中元节',
  '8-15': '中秋节',
  '9-9': '重阳节',
  '10-1': '寒衣节',
  '10-15': '下元节',
  '12-8': '腊八节',
  '12-23': '小年',
}

/** The festival of a lunar date. A leap month has none but the year's last evening. */
export function lunarFestival({ year, month, leap, day }: LunarDate): string | undefined {
  const last = month === 12 && day === monthDays(year, month, leap)
  return last ? '除夕' : leap ? undefined : LUNAR[`${month}-${day}`]
}

/** By month and day, with the first year that has it. */
const SOLAR: Readonly<Record<string, readonly [name: string, since: number]>> = {
  '1-1': ['元旦', 1912],
  '2-14': ['情人节', 1950],
  '3-8': ['妇女节', 1950],
  '3-12': ['植树节', 1979],
  '4-1': ['愚人节', 1950],
  '5-1': ['劳动节', 1950],
  '5-4': ['青年节', 1950],
  '6-1': ['儿童节', 1950],
  '7-1': ['建党节', 1950],
  '8-1': ['建军节', 1950],
  '9-10': ['教师节', 1985],
  '10-1': ['国庆节', 1950],
  '12-24': ['平安夜', 1950],
  '12-25': ['圣诞节', 1950],
}
/** By the week of a month: month, which one, weekday (0 is Sunday). */
const WEEKLY: readonly (readonly [month: number, week: number, weekday: number, name: string])[] = [
  [5, 2, 0, '母亲节'],
  [6, 3, 0, '父亲节'],
  [11, 4, 4, '感恩节'],
]

/** The festival of a Gregorian date. */
export function solarFestival(day: Day): string | undefined {
  const { y, m, d } = day
  const [name, since] = SOLAR[`${m}-${d}`] ?? ['', 0]
  if (name && y >= since) return name
  const today = weekday(day)
  return WEEKLY.find(([month, week, on]) => y >= 1950 && month === m && on === today && Math.ceil(d / 7) === week)?.[3]
}
