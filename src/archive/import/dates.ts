/** Finds the dates in a text as people write them: 1988-11-23, 1988年冬月初三, 民國77年, Nov 23rd, 1988. */
import {
  CALENDAR,
  DATE_FORMS,
  DAY_FORMS,
  type DateHints,
  type Doubt,
  type Found,
  LONE_YEAR,
  yearsOf,
} from './date_forms.ts'
import { take } from './taking.ts'
import { type Fold, halfWidth, t2s, textOf } from './texts.ts'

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

/** A calendar's word, or its first character in brackets or right before a number. */
const NAMED = new RegExp(`${CALENDAR}|\\([农阴公阳]\\)|(?:^|[^\u4e00-\u9fff])[农阴阳](?=\\s?\\d)`, 'gi')
const NAMED_APART = new RegExp(`()(?:${NAMED.source})`, 'gi')
const IS_LUNAR = /[农阴旧老古夏]|lunar|chinese/i

/** A mark of its own beside the date; within a name the character says nothing. */
const LEAP_MARK = /(?:^|[^\u4e00-\u9fff])闰月?(?![\u4e00-\u9fff])/

/** The text as it is searched: simplified, half-width, and as long as it was. */
export function plainText(value: unknown, fold: Fold = t2s): string {
  return halfWidth(fold(textOf(value))).replace(/[∶﹕]/g, ':')
}

/** What may stand between a day and its year. */
const IN_YEAR = /^(?:[\s,()的生人]|属.|on|in|the){0,6}$/i

/** 他1月10日，我1月20日，都是1990年的 */
const ALL_IN_YEAR = /(?:都是?|同在?|全是?|均为?|both (?:born )?(?:in )?)\s?(\d{4}|\d{2}(?=年))/

/** Words of those who count in lunar months, as a rule. */
const OF_TEMPLES = /[建瑞]生|信[士女]|[乾坤]造/

const MAY_HOLD = /\d|年|月/

/** All dates of a text that `plainText` has given. */
export function datesIn(text: string, hints: DateHints = {}): Dates {
  if (!MAY_HOLD.test(text)) return { dates: [], days: [], rest: text }
  let rest = text
  const found: (Found & { from: number; to: number })[] = []
  for (const [form, read] of DATE_FORMS) {
    rest = take(rest, form, (groups, from, to) => {
      const date = read(groups, hints)
      return !!date && found.push({ ...date, from, to }) > 0
    })
  }
  let days: (DayAt & { script?: Found['script'] })[] = []
  for (const [form, read] of DAY_FORMS) {
    rest = take(rest, form, (groups, from, to) => days.push({ ...read(groups), from, to, named: '' }) > 0)
  }
  // 1934, lunar 8th month 15th day; 庚午年四月十二 属马 1990
  const [day] = days
  if (day && days.length === 1 && !found.some(({ weak }) => !weak)) {
    const years: { year: string; from: number; to: number }[] = []
    rest = take(rest, LONE_YEAR, ([, , year = ''], from, to) => years.push({ year, from, to }) > 0)
    for (const { year, from, to } of years) {
      // two people may share a birthday, each with a year of their own
      const span = years.length > 1 ? { from, to } : { from: Math.min(from, day.from), to: Math.max(to, day.to) }
      const ways = yearsOf(year, hints).map((y): [number, number, number] => [y, day.m, day.d])
      found.push({ ways, leap: day.leap, script: day.script, ...span })
    }
    if (years.length) days.pop()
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
    const [, year] = found.length ? [] : (ALL_IN_YEAR.exec(text) ?? [])
    if (year) {
      const [y = 0] = yearsOf(year, hints)
      for (const { m, d, leap, script, from, to } of days) found.push({ ways: [[y, m, d]], leap, script, from, to })
      days = []
    }
  }
  found.sort((a, b) => a.from - b.from)
  const isLeap = found.length === 1 && LEAP_MARK.test(rest)
  const dates = found.map(
    ({ from, to, weak }): DateAt => ({ ...{ from, to, days: [], named: '' }, ...(weak && { weak }) }),
  )
  const { open, used } = nameCalendars(text, dates, days)
  found.forEach(({ ways, doubt, script, leap = false }, i) => {
    const date = dates[i]!
    const lunar = date.named ? date.named === 'lunar' : script === 'lunar'
    const isOpen = script === 'open' || (script === 'solar' && OF_TEMPLES.test(text))
    const asked = open.has(date) || (!date.named && isOpen)
    const read = (isLunar: boolean) =>
      ways.map(([y, m, d]): Day => ({ y, m, d, lunar: isLunar, leap: leap || (isLeap && (isLunar || !asked)) }))
    date.days = asked ? [...read(false), ...read(true)] : read(lunar)
    if (asked || doubt) date.doubt = doubt ?? 'calendar'
  })
  return { dates, days, rest: take(rest, NAMED_APART, (_, from) => used.has(from)) }
}

/** What may stand between a calendar's name and its date. */
const BEFORE = /^(?:[\s:,.是为的在出生日期历法时间于计算(]|birthday|date|was|is|on){0,12}$/i

/** Gives each calendar's name to the date that it speaks of; answers where it does, and the dates of which it is not clear. */
function nameCalendars(text: string, dates: readonly DateAt[], days: readonly DayAt[]) {
  const open = new Set<object>()
  const used = new Set<number>()
  const all: (DateAt | DayAt)[] = [...dates, ...days].sort((a, b) => a.from - b.from)
  let at = 0
  NAMED.lastIndex = 0
  for (let match = NAMED.exec(text); match; match = NAMED.exec(text)) {
    const [word] = match
    const { index } = match
    const end = index + word.length
    const named = IS_LUNAR.test(word) ? 'lunar' : 'solar'
    while (at < all.length && all[at]!.to <= end) at++
    const next = all[at]
    const before = all[at - 1]
    used.add(index)
    if (next && next.from <= index) next.named = named
    else if (next && next.from - end < 13 && BEFORE.test(text.slice(end, next.from))) next.named = named
    else if (word === '夏历') used.delete(index)
    else if (before && (!before.named || before.named === named)) before.named = named
    // 阴历还是阳历不记得了
    else if (before && index - before.to < 12) open.add(before)
    else if (next && !/[\u4e00-\u9fff]/.test(text.charAt(index - 1))) next.named ||= named
    else {
      // part of a name, perhaps
      used.delete(index)
      if (next) open.add(next)
    }
  }
  for (const date of open) (date as DateAt).named = ''
  return { open, used }
}

/** The first date of a text, as the likeliest reading; ranges are not checked. */
export function parseDate(value: unknown, fold: Fold = t2s) {
  const text = plainText(value, fold)
  const { dates } = datesIn(text)
  const date = dates.find(({ weak }) => !weak) ?? dates[0]
  const day = date?.days[0]
  if (!day) return undefined
  return { ...day, amb: date.doubt === 'order', rest: `${text.slice(0, date.from)} ${text.slice(date.to)}` }
}

const DAY_MONTH = /(?:^|[^\d./:-])(\d{1,2})([-/.])(\d{1,2})\2(?:\d{4}|\d{2})(?![\d./:-]?\d)/g

/** Whether day or month comes first in dates such as 05/03/1990, when one of them settles it for all. */
export function orderOf(texts: Iterable<string | undefined>): DateHints['order'] {
  const orders = new Set<'day' | 'month'>()
  for (const text of texts) {
    if (!text || !/[-/.]/.test(text)) continue
    DAY_MONTH.lastIndex = 0
    for (let match = DAY_MONTH.exec(text); match; match = DAY_MONTH.exec(text)) {
      const [a, b] = [Number(match[1]), Number(match[3])]
      if (a > 12 && a < 32 && b <= 12) orders.add('day')
      else if (b > 12 && b < 32 && a <= 12) orders.add('month')
    }
  }
  return orders.size === 1 ? Array.from(orders)[0] : undefined
}
