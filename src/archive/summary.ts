/** What lists and the cloud show of a record: worked out when it is shown or sent, never when it is written. */
import { two } from '../base/text.ts'
import { ymd } from '../calendar/date_text.ts'
import { type Day, localDay, starSign } from '../calendar/dates.ts'
import { dayName, lunarOf, monthName, zodiac } from '../calendar/lunar.ts'
import { ppCoreOf } from '../engine/birth_chart.ts'
import type { ChartInput } from '../engine/chart_input.ts'
import { inputOf } from '../engine/record_input.ts'
import { type ChartRecord, madeAt } from './record.ts'

export interface RecordSummary {
  /** The four pillars with blanks between them; "—" for an unknown hour, and alone when there is no chart. */
  sz: string
  /** The animal of the lunar year; empty without a date. */
  sx: string
  /** The Gregorian date of birth as 1990-03-07; 干支盘 for a chart without a date. */
  date: string
  /** The western star sign without its 座. */
  xz?: string
  nl?: LunarDay
}

export interface LunarDay {
  m: number
  d: number
  leap: boolean
  /** The date in words, such as 闰六月初一. */
  zh: string
}

const NONE = '—'

/** Never fails: a chart that cannot be worked out gives "—". */
export function recSummary(record: ChartRecord): RecordSummary {
  try {
    return summary(inputOf(record))
  } catch {
    return { sz: NONE, sx: '', date: '' }
  }
}

function summary(record: ChartInput): RecordSummary {
  if (record.cal === 'ganzhi') return { sz: enteredPillars(record).join(' '), sx: '', date: '干支盘' }
  const core = ppCoreOf(record)
  const pillars = core && ppRecPillars(record, core)
  return pillars ? { sz: pillars.join(' '), ...dayTexts(core.clock) } : { sz: NONE, sx: '', date: '' }
}

/** The four pillars of a record: as they were entered when it was found from them, else as its chart has them. */
export function ppRecPillars(record: ChartInput, core = ppCoreOf(record)): string[] | null {
  if (record.src === 'ganzhi' && record.gan?.length === 4 && record.zhi?.length === 4) return enteredPillars(record)
  return core ? core.gz.map((pillar, i) => (i === 3 && record.hu ? NONE : pillar)) : null
}

export function enteredPillars({ gan = [], zhi = [] }: ChartInput): string[] {
  return gan.map((stem, i) => stem + (zhi[i] ?? ''))
}

function dayTexts(day: Day): Omit<RecordSummary, 'sz'> {
  const { y, m, d } = day
  return {
    sx: zodiac(lunarOf(y, m, d).year),
    date: ymd(day),
    xz: starSign(m, d).replace('座', ''),
    nl: recLunarOf(day) ?? undefined,
  }
}

/** The lunar date of a day, or null where the calendar has none. */
export function recLunarOf({ y, m, d }: Day): LunarDay | null {
  const { month, day, leap } = lunarOf(y, m, d)
  return month ? { m: month, d: day, leap, zh: `${monthName(month, leap)}月${dayName(day)}` } : null
}

export interface CloudExtra {
  bazi: string
  sx: string
  /** Date, time and place of birth in one line. */
  born: string
  /** When the record was made, in UTC; empty when its id does not tell. */
  createdAt: string
}

/** The fields laid over a record when it is sent to the cloud; none when they cannot be worked out. */
export function ppCloudExtra(record: ChartRecord): CloudExtra | Record<string, never> {
  try {
    const { sz, sx, date } = recSummary(record)
    const made = madeAt(record.id)
    const createdAt = made ? new Date(made).toISOString().slice(0, 16).replace('T', ' ') : ''
    return { bazi: sz, sx, born: date + bornTime(record) + bornPlace(record), createdAt }
  } catch {
    return {}
  }
}

function bornTime({ cal, h, mi, hu }: ChartInput): string {
  return cal !== 'ganzhi' && typeof h === 'number' && h >= 0 && !hu ? ` ${two(h)}:${two(mi ?? 0)}` : ''
}

function bornPlace({ prov, place }: ChartInput): string {
  if (!place) return ''
  return ` · ${prov && prov !== place ? prov : ''}${place}`
}

/** A time in ms as local date and time, such as 2026-03-07 09:05; "—" when there is none. */
export function ppFmtTime(ms: number | null | undefined): string {
  if (!ms) return NONE
  const at = new Date(ms)
  return `${ymd(localDay(at))} ${two(at.getHours())}:${two(at.getMinutes())}`
}
