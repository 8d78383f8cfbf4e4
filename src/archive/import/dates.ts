/** Finds the dates in a text as people write them: 1988-11-23, 1988年冬月初三, 民國77年, Nov 23rd, 1988. */
import {
  CALENDAR,
  DATE_FORMS,
  DAY_ALONE,
  DAY_FORMS,
  type DateHints,
  type Doubt,
  type Found,
  LONE_YEAR,
  MONTH_ALONE,
  yearsOf,
} from './date_forms.ts'
import { inDigits } from './english.ts'
import { DONE_THEN, EVENT } from './events.ts'
import { dayOfFeast, FEAST_ALONE, isOnFeast, isOnSolarFeast } from './feasts.ts'
import { NAMED_APART, nameCalendars } from './named_calendars.ts'
import { beside } from './next_day.ts'
import { cnMonth, cnNum } from './numerals.ts'
import { take, taken } from './taking.ts'
import { type Fold, halfWidth, remembered, t2s, textOf } from './texts.ts'

/** A day that a text may mean. */
export interface Day {
  y: number
  m: number
  d: number
  lunar: boolean
  leap: boolean
}

export interface DateAt {
  /** Where it stands. */
  from: number
  to: number
  /** The likeliest reading first. */
  days: Day[]
  doubt?: Doubt
  /** The calendar that the text itself names for it. */
  named: 'lunar' | 'solar' | ''
  /** It stands in a longer number and may be none. */
  weak?: true
  /** Nobody writes a solar date like this: 正月初六. */
  surely?: 'lunar'
}

/** A day without its year, such as the same birthday in the other calendar. */
export interface DayAt extends Omit<DateAt, 'days' | 'doubt' | 'weak'> {
  m: number
  d: number
  leap: boolean
}

export interface Dates {
  dates: DateAt[]
  /** Days without a year. */
  days: DayAt[]
  /** The text with all that stands for dates and calendars taken out, character by character. */
  rest: string
}

/** A mark of its own beside the date; within a name the character says nothing. */
const LEAP_MARK = /(?:^|[^\u4e00-\u9fff])闰月?(?![\u4e00-\u9fff])/

/** 不是农历, 不是13号, 不是早上8点, 不是晚上, 没写农历的, not lunar: what a text says is not so. */
const DENIED = new RegExp(
  `(?:(^|[^是])(?:不是|别[用按当]|不知道|不清楚|忘了|没[写标说]|[没未]注明)|(^|[^a-z])not (?:the )?)[^\\d\\s,;。是不吗]{0,3}?(?:(?:${CALENDAR})(?:\\d{1,2}[月/.-]\\d{1,2}[日号]?)?|闰月?|(?:\\d{4}[年/.-])?\\d{1,2}[月/.-]\\d{1,2}[日号]?|\\d{1,2}[号日]|\\d{2,4}年(?!\\d)|(?:\\d{1,2}|[一二两三四五六七八九十]{1,2})(?:点(?:半|\\d{1,2}分?)?|:\\d\\d)|[子丑寅卯辰巳午未申酉戌亥]时|[上中下]午|[早晚]上|凌晨|夜里|傍晚|白天)(?!吗|吧|[?？]|[^\\d,;。]{0,3}(?:还是|就是))`,
  'gi',
)

/** 阳历我不会算 */
const NOT_TOLD = new RegExp(
  `(^|[^是或历])(?:${CALENDAR})(?=(?:生日)?(?:我|我也|还)?(?:不会|不知(?!道?(?:几点|时|具体|钟))|不清(?!楚?(?:几点|时))|没查|没算|不记得|不详|未知|忘|[是在]?哪[天一]|怎么算|[是在]?几[号月]))`,
  'gi',
)

/** How people in Hong Kong write what they say, character by character. */
const SPOKEN: Readonly<Record<string, string>> = {
  ...{
    嘅: '的',
    嗰: '那',
    冇: '没',
    唔: '不',
    喺: '在',
    咗: '了',
    啲: '些',
    俾: '给',
    畀: '给',
    嚟: '来',
    哋: '们',
    睇: '看',
  },
  姊: '姐',
}
const HEARD = new RegExp(`[${Object.keys(SPOKEN).join('')}]|(?:^|[^關聯关联干体])係`, 'g')
const written = (text: string) => text.replace(HEARD, word => SPOKEN[word] ?? word.replace('係', '是'))

/** Words of the Philippines in texts that are English otherwise, by others that are no longer: 7 ng gabi, lalaki. */
const IN_ENGLISH: Readonly<Record<string, string>> = {
  ...{ 'ng umaga': 'morning', 'ng hapon': 'arvo', 'ng gabi': 'evening', lalaki: 'male', babae: 'woman' },
}
const FILIPINO = new RegExp(`\\b(?:${Object.keys(IN_ENGLISH).join('|')})\\b`, 'gi')

/** 1989年1月，农历腊月初八: that lunar month belongs to 1988. */
const IN_NEXT_YEAR =
  /(\d{4})年([12]月份?)(?=[\s,(]{0,3}(?:[农阴旧]历(?:的|是|生日)*(?:[冬腊]|十[一二]|1[12])|[冬腊])月)/g

/** The text as it is searched: simplified, half-width, without what it denies, and as long as it was. */
export function plainText(value: unknown, fold: Fold = t2s): string {
  const text = inDigits(halfWidth(fold(written(textOf(value)))))
    .replace(/[∶﹕]/g, ':')
    .replace(/…/g, ',')
    .replace(/农民历/g, ' 农历')
    .replace(/👦|👨/g, '男 ')
    .replace(/👧|👩/g, '女 ')
    .replace(/♂/g, '男')
    .replace(FILIPINO, word => IN_ENGLISH[word.toLowerCase()]!.padEnd(word.length))
    .replace(/[一二][\d〇零一二三四五六七八九]{3}(?=年)/g, year =>
      year.replace(/\d/g, one => '〇一二三四五六七八九'.charAt(Number(one))),
    )
    .replace(IN_NEXT_YEAR, (_, year, month) => `${year - 1}年`.padEnd(5 + month.length))
    .replace(/大年初(?=[一二三四五六七八九十])/g, '正月初')
    .replace(/♀/g, '女')
  const told = /历/.test(text) ? take(text, NOT_TOLD, () => true) : text
  return /不是|别|不知道|不清楚|忘了|没[写标说]|注明|not/i.test(text)
    ? told.replace(DENIED, (all, a = '', b = '') => `${a}${b}${taken(all.slice(a.length + b.length))}`)
    : told
}

/** What may stand between a day and its year. */
const IN_YEAR = /^(?:[\s,()的生人]|属.|on|in|the){0,6}$/i

/** 酉時建生: what is written on lamps in temples, where no date is solar without a word. */
export const IN_TEMPLES = /[時时][建瑞]生/
/** Whoever reads the clock writes solar dates. */
const ON_THE_CLOCK = /[\d一二三四五六七八九十两]点|\d:\d\d|[时時][\d零〇一二三四五六七八九十]+分/

const MAY_HOLD = /\d|年|月/

export type FoundAt = Found & { from: number; to: number }
type FoundDay = DayAt & { script?: Found['script'] }

interface Pieces {
  found: FoundAt[]
  days: FoundDay[]
  rest: string
}

/** What a text that `plainText` has given writes of dates, piece by piece: nothing is joined yet. */
export function datePieces(text: string, hints: DateHints = {}): Pieces {
  if (!MAY_HOLD.test(text)) return { found: [], days: [], rest: text }
  const { found, days, rest } = piecesOf(text, [hints.order, hints.republic, hints.year].join(), hints)
  return { found: [...found], days: days.map(day => ({ ...day })), rest }
}

/** 属牛，62年: of two years the one of that animal; a year of animals begins in spring. */
function inAnimalYear({ ways }: Found, beside: string): Partial<Found> {
  const [, animal, ...more] = beside.split(/属(?=[鼠牛虎兔龙蛇马羊猴鸡狗猪])/)
  if (!animal || more.length || ways.length < 2) return {}
  const sign = '鼠牛虎兔龙蛇马羊猴鸡狗猪'.indexOf(animal.charAt(0))
  const own = ways.filter(([y, m]) => (y + 8) % 12 === sign || (m < 3 && (y + 7) % 12 === sign))
  return own.length === 1 ? { ways: own, doubt: undefined } : {}
}

const piecesOf = remembered((text: string, hints: DateHints = {}): Pieces => {
  const found: FoundAt[] = []
  const days: FoundDay[] = []
  let rest = text
  for (const [form, read] of DATE_FORMS) {
    rest = take(rest, form, (groups, from, to) => {
      const date = read(groups, hints)
      return (
        !!date &&
        found.push({ ...date, ...inAnimalYear(date, text.slice(Math.max(0, from - 6), to + 6)), from, to }) > 0
      )
    })
  }
  for (const [form, read] of DAY_FORMS) {
    rest = take(rest, form, (groups, from, to) => days.push({ ...read(groups), from, to, named: '' }) > 0)
  }
  return { found, days, rest }
})

/** The only day of a text that may be that of the birth, or the solar one of two in both calendars, and the other. */
function birthDays(days: readonly FoundDay[]): FoundDay[] {
  if (days.length < 2) return [...days]
  const isLunar = ({ script }: FoundDay) => script === 'lunar'
  const [solar, lunar] = [days.filter(day => !isLunar(day)), days.filter(isLunar)]
  return solar.length === 1 && lunar.length === 1 ? [...solar, ...lunar] : []
}

/** 1995年7月出生，女，具体7号: a date whose parts stand apart, where each stands there once. */
function dateApart(text: string, hints: DateHints): { date: FoundAt; rest: string } | undefined {
  const spans: { from: number; to: number }[] = []
  const parts: string[][] = [[], [], []]
  let rest = text
  ;[MONTH_ALONE, DAY_ALONE, LONE_YEAR].forEach((form, i) => {
    rest = take(rest, form, ([, , ...groups], from, to) => {
      spans.push({ from, to })
      return parts[i]!.push(groups.find(Boolean)!) > 0
    })
  })
  const [months, days, years] = parts as [string[], string[], string[]]
  if (months.length !== 1 || years.length !== 1 || !days.length || days.length > 3) return undefined
  const ways = days.map((day): [number, number, number] => [
    yearsOf(years[0]!, hints)[0]!,
    cnMonth(months[0]!),
    cnNum(day),
  ])
  const leap = /闰\s?(?:\d|[一二三四五六七八九十])+月/.test(text)
  const isLunar = leap || /[正冬腊]/.test(months[0]!) || /^[初廿]/.test(days[0]!)
  const date: FoundAt = {
    ways,
    from: Math.min(...spans.map(({ from }) => from)),
    to: Math.max(...spans.map(({ to }) => to)),
  }
  return {
    date: {
      ...date,
      leap,
      ...(isLunar && { script: 'lunar' as const }),
      ...(days.length > 1 && { doubt: 'which' as const }),
    },
    rest,
  }
}

/** All dates of a text that `plainText` has given. */
export function datesIn(text: string, hints: DateHints = {}): Dates {
  if (!MAY_HOLD.test(text)) return { dates: [], days: [], rest: text }
  const pieces = datePieces(text, hints)
  const { found } = pieces
  let { days, rest } = pieces
  // 1930 庚午年 腊八
  if (!found.length && !days.length)
    rest = take(
      rest,
      FEAST_ALONE,
      ([, , feast = ''], from, to) => days.push({ ...dayOfFeast(feast), from, to, named: '' }) > 0,
    )
  if (!found.some(({ weak }) => !weak) && !days.length) {
    const apart = dateApart(rest, hints)
    if (apart) {
      found.push(apart.date)
      rest = apart.rest
    }
  }
  // 1934, lunar 8th month 15th day; 庚午年四月十二 属马 1990
  const own = found.some(({ weak }) => !weak) ? [] : birthDays(days)
  const [day] = own
  if (day) {
    const years: { year: string; from: number; to: number }[] = []
    // 想问2026
    const isNow = (year: string) => Number(year) >= (hints.year ?? 2030)
    // 房子是2018年10月买的
    const isOfElse = (to: number) => {
      const behind = /^(?:\d{1,2}月份?)?([^\s,;。\d]{0,8}[,;。]?)/.exec(text.slice(to))![1]!
      return DONE_THEN.test(behind) || (EVENT.test(behind.slice(0, 4)) && !/生/.test(behind))
    }
    rest = take(
      rest,
      LONE_YEAR,
      ([, , year = ''], from, to) => !isNow(year) && !isOfElse(to) && years.push({ year, from, to }) > 0,
    )
    for (const { year, from, to } of years) {
      // two people may share a birthday, each with a year of their own
      const span =
        own.length > 1
          ? { from: day.from, to: day.to }
          : years.length > 1
            ? { from, to }
            : { from: Math.min(from, day.from), to: Math.max(to, day.to) }
      const ways = yearsOf(year, hints).map((y): [number, number, number] => [y, day.m, day.d])
      found.push({ ways, leap: day.leap, script: day.script, ...span })
    }
    if (years.length) days = own.slice(1)
  } else if (days.length) {
    // in 1952 on 9 December, and dates of others beside it
    rest = take(rest, LONE_YEAR, ([, , year = ''], from, to) => {
      const own = days.find(one => IN_YEAR.test(text.slice(Math.min(to, one.to), Math.max(from, one.from))))
      if (!own) return false
      days = days.filter(one => one !== own)
      const ways = yearsOf(year, hints).map((y): [number, number, number] => [y, own.m, own.d])
      const span = { from: Math.min(from, own.from), to: Math.max(to, own.to) }
      return found.push({ ways, leap: own.leap, script: own.script, ...span }) > 0
    })
  }
  found.sort((a, b) => a.from - b.from)
  const isLeap = found.length === 1 && LEAP_MARK.test(rest)
  const dates = found.map(
    ({ from, to, weak }): DateAt => ({ ...{ from, to, days: [], named: '' }, ...(weak && { weak }) }),
  )
  const { open, used } = nameCalendars(text, dates, days)
  // once for all dates of a long text
  const inTemple = IN_TEMPLES.test(text)
  const hasClock = ON_THE_CLOCK.test(text)
  found.forEach(({ ways, doubt, script: written, leap = false }, i) => {
    const date = dates[i]!
    const isSolarFeast = !date.named && isOnSolarFeast(ways[0]!, text.slice(date.to, date.to + 10))
    const script = isSolarFeast ? undefined : written
    const surely =
      (script === 'lunar' && /[初廿卅正冬腊闰]/.test(text.slice(date.from, date.to))) ||
      isOnFeast(ways[0]!, text.slice(date.to, date.to + 8))
    const lunar = surely || (date.named || script) === 'lunar'
    const isOpen = (script === 'open' && !hasClock) || (inTemple && script !== 'lunar')
    const asked = (open.has(date) && script !== 'lunar') || (!date.named && isOpen)
    const read = (isLunar: boolean) =>
      beside(ways, isLunar, text.slice(date.to, date.to + 8)).map(
        ([y, m, d]): Day => ({ y, m, d, lunar: isLunar, leap: leap || (isLeap && (isLunar || !asked)) }),
      )
    date.days = asked ? [...read(false), ...read(true)] : read(lunar)
    if (asked || doubt) date.doubt = doubt ?? 'calendar'
    if (surely) date.surely = 'lunar'
  })
  return { dates, days, rest: take(rest, NAMED_APART, (_, from) => used.has(from)) }
}

const DAY_MONTH = /(?:^|[^\d./:-])(\d{1,2})([-/.])(\d{1,2})\2(?:\d{4}|\d{2})(?![\d./:-]?\d)/g
/** Date of birth (dd/mm/yyyy), 生日（月/日/年） */
const DAY_FIRST = /dd ?[-/.] ?mm|日[-/.]月[-/.]年/i
const MONTH_FIRST = /mm ?[-/.] ?dd ?[-/.] ?yy|月[-/.]日[-/.]年/i

/** Whether day or month comes first in dates such as 05/03/1990, when a label or one of them settles it for all. */
export function orderOf(texts: Iterable<string | undefined>): DateHints['order'] {
  const orders = new Set<'day' | 'month'>()
  for (const text of texts) {
    if (!text || !/[-/.]/.test(text)) continue
    if (DAY_FIRST.test(text)) return 'day'
    if (MONTH_FIRST.test(text)) return 'month'
    DAY_MONTH.lastIndex = 0
    for (let match = DAY_MONTH.exec(text); match; match = DAY_MONTH.exec(text)) {
      const [a, b] = [Number(match[1]), Number(match[3])]
      if (a > 12 && a < 32 && b <= 12) orders.add('day')
      else if (b > 12 && b < 32 && a <= 12) orders.add('month')
    }
  }
  return orders.size === 1 ? Array.from(orders)[0] : undefined
}
