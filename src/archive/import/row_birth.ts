/** Date and time of birth of one row, from the cells in which they may stand. */
import { type Birth, type BirthContext, birthIn } from './birth.ts'
import { type DateHints, monthOf } from './date_forms.ts'
import { type DateAt, type Day, datesIn, plainText } from './dates.ts'
import type { Field } from './fields.ts'
import type { FieldSet, ImportDeps } from './shapes.ts'
import { attempt, type Fold, halfWidth } from './texts.ts'
import { isPartOfDay } from './time_forms.ts'
import { PLAIN_TIME, parseTime, type TimeReading } from './times.ts'
import { type Calendar, monthLength, parseCal, parseFlag } from './words.ts'

/** The year of the import; an import without a time is one of these years. */
export const thisYear = (now = 0) => Math.max(2026, new Date(now).getFullYear())

/** A year of two digits. */
const SHORT_YEAR =
  /(?:^|\D)(?:\d{2}\s?年|\d{2}[-/.]\d{1,2}[-/.]\d{1,2}(?!\d))|[一二三四五六七八九]十?[一二三四五六七八九]?年/
const TAIWAN = /[台臺][北中南東灣]|高雄|新竹|屏東|彰化|花蓮|嘉義|基隆|桃園|苗栗|南投|雲林|宜蘭|澎湖|金門/

/** In Hong Kong they write the same characters, and count as everybody does. */
const HONG_KONG = /[係喺嘅唔咗佢哋]|朝早|[下晏]晝|夜晚|香港|九龍|新界|荃灣|屯門|元朗|沙田|澳門/

/** Whether years may count from 1911, as they do in Taiwan. */
export function republicOf(fields: FieldSet, fold: Fold, isTraditional = false): DateHints['republic'] {
  const { sdate = '', ldate = '', date = '', y = '', place = '', name = '', time = '' } = fields
  const text = [sdate, ldate, date, y && `${y}年`, place, name, time].join(' ')
  if (!SHORT_YEAR.test(text)) return undefined
  const [traditional, there] = [isTraditional || fold(text) !== text, TAIWAN.test(text)]
  if (/民國|國曆/.test(text)) return 'all'
  if (traditional && there) return 'written'
  return there || (traditional && !HONG_KONG.test(text)) ? 'maybe' : undefined
}

export type Get = (field: Field) => string

/** The calendar of a row: by its name, or by the answer to 是否农历 or 公历？. */
export function calendarOf(folded: Get): Calendar {
  const named = parseCal(folded('cal'))
  if (named) return named
  for (const [field, yes, no] of [
    ['ldate', 'lunar', 'solar'],
    ['sdate', 'solar', 'lunar'],
  ] as const) {
    if (parseFlag(folded(field))) return yes
    if (/^(?:否|不是|非|no?|false|0|×)$/i.test(folded(field))) return no
  }
  return ''
}

/** Date and time of a row, from the cells in which they may stand. */
export function birthOf(get: Get, context: BirthContext, given: Calendar): Birth {
  const cells = (['sdate', 'ldate', 'date', 'y'] as const).map(field => {
    const found = get(field) ? birthIn(get(field), context) : {}
    // what a cell says of itself holds over its header
    const calendar = field === 'sdate' ? 'solar' : field === 'ldate' ? 'lunar' : given
    return { ...found, date: found.date && inCalendar(found.date, calendar) }
  })
  const [first, second] = cells.filter(({ date }) => date)
  const parts = first ? undefined : birthOfParts(get, context, given)
  const inTime = first || parts ? undefined : birthIn(get('time'), context)
  const date = first?.date ?? parts ?? (inTime?.date && inCalendar(inTime.date, given))
  const time = date && timeOf(get, context, date, !!inTime)
  const beside = inTime?.time ?? cells.find(cell => cell.time)?.time
  return { date: date && second?.date ? bothDates(date, second.date, context) : date, time: time ?? beside }
}

function inCalendar(date: DateAt, calendar: Calendar): DateAt {
  if (date.named || (calendar !== 'solar' && calendar !== 'lunar')) return date
  const lunar = calendar === 'lunar'
  // 都是阳历, and 正月初六 or 三月十八 among them
  if (!lunar && !date.doubt && date.days.every(day => day.lunar)) {
    if (date.surely) return date
    return { ...date, days: date.days.flatMap(day => [day, { ...day, lunar }]), doubt: 'calendar' }
  }
  if (date.doubt !== 'calendar') return { ...date, days: date.days.map(day => ({ ...day, lunar })) }
  return { ...date, days: date.days.filter(day => day.lunar === lunar), doubt: undefined }
}

/** A row may have its birthday in both calendars; they must be the same day. */
function bothDates(a: DateAt, b: DateAt, { solarDay }: BirthContext): DateAt {
  const [x, y] = [a.days[0]!, b.days[0]!]
  if (x.lunar === y.lunar || a.doubt || b.doubt) return a
  const [lunar, solar] = x.lunar ? [x, y] : [y, x]
  const day = attempt(() => solarDay?.(lunar), undefined)
  const differ = day && (day.y !== solar.y || day.m !== solar.m || day.d !== solar.d)
  return differ ? { ...a, days: [x, y], doubt: 'which' } : a
}

/** A date whose year, month and day have columns of their own. */
function birthOfParts(get: Get, context: BirthContext, given: Calendar): DateAt | undefined {
  const parts = (['y', 'm', 'd'] as const).map(field => plainText(get(field), context.fold).trim())
  // 出生年月 1990.07 beside 日 15
  const [, inYear, inMonth] = /^(\d{4})\s?[-/.年]\s?(\d{1,2})月?$/.exec(get('date').trim()) ?? []
  const [year = inYear, month = inMonth, day] = parts.map(part => part || undefined)
  // 1990 beside 5月6日
  const [inWords] =
    year && !month ? datesIn(`${year.replace(/年$/, '')}年${plainText(get('date'), context.fold)}`, context).dates : []
  if (inWords) return inCalendar(inWords, given)
  if (!year || !month || !day) return undefined
  const text = `${year.replace(/年$/, '')}年${monthOf(month) || month.replace(/月$/, '')}月${day.replace(/[日号]$/, '')}日`
  const [date] = datesIn(text, context).dates
  const none = { y: Number.NaN, m: Number.NaN, d: Number.NaN, lunar: false, leap: false }
  return inCalendar(date ?? { from: 0, to: 0, named: '', days: [none] }, given)
}

function timeOf(get: Get, context: BirthContext, date: DateAt, inTime: boolean): TimeReading | undefined {
  const { fold } = context
  const text = get('time')
  const isPart = isPartOfDay(fold(text))
  // a time of another year tells when the row was written; sheets put mere times into 1899 or 1900
  const [day] = inTime || !text || PLAIN_TIME.test(text) ? [] : datesIn(plainText(text, fold)).dates
  const year = day?.days[0]?.y ?? 0
  const isOther = inTime || (year > 1900 && Math.abs(year - date.days[0]!.y) > 1)
  const time = isOther || isPart ? undefined : parseTime(text, fold)
  const written = isPart && /^\d+$/.test(get('h')) ? `${text}${get('h')}点` : get('h')
  const hour = time ?? (written ? parseTime(written, fold) : undefined)
  const minute = halfWidth(get('mi'))
  if (!hour || !('h' in hour) || hour.zhi || !minute) return hour
  // 14:20 and 2点半 are whole, whatever stands beside them
  if (time && (hour.mi > 0 || /\d\D+\d|\d{3}/.test(text) || !/^\d/.test(minute))) return hour
  const mi = Number.parseInt(minute, 10)
  if (!(mi >= 0 && mi <= 59)) return { bad: true }
  return { ...hour, mi, ...(hour.also && { also: hour.also.map(one => ({ ...one, mi })) }) }
}

/** Leaves out readings that no calendar has, as long as one remains. */
export function readable(date: DateAt, { lunarOk }: ImportDeps): DateAt {
  if (date.days.length < 2) return date
  const isDay = ({ y, m, d, lunar, leap }: Day) =>
    lunar ? !lunarOk || attempt(() => lunarOk(y, m, d, leap), false) : m <= 12 && d <= monthLength(y, m)
  // the last day of a lunar year is the 29th where there is no 30th
  const isBeforeLast = ({ y, m, d }: Day) =>
    d === 29 && date.days.some(day => day.d === 30 && day.y === y && day.m === m && isDay(day))
  const days = date.days.filter(day => isDay(day) && !isBeforeLast(day))
  return days.length
    ? { ...date, days, doubt: days.length > 1 || date.doubt === 'which' ? date.doubt : undefined }
    : date
}
