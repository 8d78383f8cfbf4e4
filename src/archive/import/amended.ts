/** What a text puts right, or leaves open, of a date by naming only a part of it: 不对，是十三号; 初六还是初七; 更正：1973年. */
import { DAY_ALONE, type DateHints, LONE_YEAR, MONTH_ALONE, yearsOf } from './date_forms.ts'
import type { DateAt, Day, DayAt } from './dates.ts'
import { cnMonth, cnNum } from './numerals.ts'
import { take } from './taking.ts'

/** What stands between two dates or days of which one is right. */
export const OR =
  /(?:^[\s,]{0,2}(?:的?前一天|的?后一天|不对)?[\s,]{0,2}(?:也就是|不对|应该|其实|实际|or|no)|^[^\d。]{0,12}(?:或者?|还是|要么|也?可能|要不|不然就?))[\s,是在为算]{0,3}$/i

/** 身份证上是这个，其实是8月3日: what follows is right, and no less is what else was said. */
export const REALLY = /(?:其实|实际|真[实正]?的?)[^,;。\d]{0,8}$/

/** 我妈说也可能是6号, 我爸说是13号: somebody tells it otherwise. */
const CLAIMED = /(?:或者?|还是|要么|可能|也许|好像|说不定|[^是]说|写的?|记得|也就)(?:的?是|在|为|成)\s?$/

/** That nobody is sure of the day, in whatever words. */
export const UNSURE_DAY =
  /(?:生日|日期|日子|哪一?天|几[号月]|年份|月份)[^,;。\n\d]{0,5}(?:不太?(?:确定|清楚?|准|肯定|记得)|记不|拿不准|可能有误)/

/** What stands behind takes the place of what was said before: 写错了，是3月15日. */
export const CORRECTED =
  /(?:(?:不对|[哦啊呃]不(?=[,。!\s])|不是(?=[,。….])|(?:^|[^没不])错了?|更正|纠正|现在确定|改(?:[成为到是]|过?[来了]|(?=\s?$))|correction|typo|oops|make that|i mean|→)[^\d一二三四五六七八九十正冬腊初]{0,8}|(?:sorry|\bno\b)[^\d。.一二三四五六七八九十正冬腊初]{0,8})$/i

/** Whether a text takes back behind a date what it differs in from the right one: a part of it. */
export const isAmended = (text: string, { to, days }: DateAt, { y, m, d }: Pick<Day, 'y' | 'm' | 'd'>) =>
  /不对|[哦啊呃]不|不是|错|更正|纠正|改[成为]?|correction|sorry/i.test(text.slice(to)) &&
  days.some(day => Number(day.y !== y) + Number(day.m !== m) + Number(day.d !== d) === 1)

interface Part extends Partial<Pick<Day, 'y' | 'm' | 'd' | 'leap'>> {
  from: number
  to: number
}

/** The years, months and days that stand alone behind a place. */
function partsIn(rest: string, days: readonly DayAt[], { to: behind, days: [day] }: DateAt, hints: DateHints): Part[] {
  const isLunar = !!day?.lunar
  const parts: Part[] = days.map(({ from, to, m, d, leap }) => ({ from, to, m, d, leap }))
  let left = take(
    rest,
    LONE_YEAR,
    ([, , year = ''], from, to) => parts.push({ from, to, y: yearsOf(year, hints)[0]! }) > 0,
  )
  left = take(left, MONTH_ALONE, ([, , month = ''], from, to) => parts.push({ from, to, m: cnMonth(month) }) > 0)
  take(left, DAY_ALONE, (groups, from, to) => {
    const day = groups.slice(2).find(Boolean)!
    return (isLunar || !/[初廿卅]/.test(day)) && parts.push({ from, to, d: cnNum(day) }) > 0
  })
  return parts.filter(({ from }) => from >= behind).sort((a, b) => a.from - b.from)
}

const OR_THIS = /(?:^|\D)(\d{1,2})(?:st|nd|rd|th|[号日])?\s?(?:or|还是|或者?|\/)\s?$/i

/** The date with its right parts, or with both readings where they are left open. */
export function amended(date: DateAt, days: readonly DayAt[], text: string, rest: string, hints: DateHints): DateAt {
  let result = date
  // 15 or 16 Nov 1945
  const [, day] = OR_THIS.exec(text.slice(0, date.from)) ?? []
  if (day && date.days.length === 1)
    result = { ...date, days: [{ ...date.days[0]!, d: Number(day) }, date.days[0]!], doubt: 'which' }
  let last = date.to
  for (const { from, to, ...part } of partsIn(rest, days, date, hints)) {
    const [first] = result.days as [Day]
    const between = text.slice(last, from).replace(/一[下声]/g, '')
    last = to
    const other = { ...first, ...part }
    if (result.days.length > 1 || (other.y === first.y && other.m === first.m && other.d === first.d)) continue
    if (CORRECTED.test(between) || (REALLY.test(between) && !/历/.test(between))) result = { ...result, days: [other] }
    else if (OR.test(between) || CLAIMED.test(between)) result = { ...result, days: [first, other], doubt: 'which' }
  }
  return result
}

/** Two months with one number: 那年有两个六月, the leap one, 不是闰的那个. */
const TWO_MONTHS =
  /[两2二]个(?:[一二三四五六七八九十冬腊]|\d{1,2})月|闰|\bleap\b|前一?个|后一?个|\b(?:two|both) \w+ (?:lunar )?months/
const THE_LATER = /(?:是|就|按)[^,;。不]{0,4}(?:后[一面头]?个|后面的?那|闰)|\bthe leap\b|\bleap one\b/
const THE_FIRST = /(?:是|就|按)[^,;。不]{0,4}(?:前[一面头]?个|前面的?那|头一?个)|不闰|平月|\bnot the leap\b/

/** 是闰六月还是前面那个六月; 可能是闰五月 */
const EITHER_MONTH =
  /(?:月|闰的?|[前后][一面头]?个)[^,;。]{0,4}(?:还是|或者?|要么)[^,;。]{0,8}(?:月|闰|个)|(?:可能|也许|好像|说不定|是不是|算不算|是否)是?闰|哪一?个[^,;。]{0,2}月/

/** A lunar day in a year that has its month twice, as far as the text tells which one is meant. */
export function inLeapMonth(date: DateAt, text: string, isDay: (day: Day) => boolean): DateAt {
  const [day, ...more] = date.days
  const rest = `${text.slice(0, date.from)} ${text.slice(date.to)}`
  if (!day?.lunar || day.leap || more.length || !TWO_MONTHS.test(rest)) return date
  const later = { ...day, leap: true }
  if (!isDay(later)) return date
  const [isLater, isFirst] = [THE_LATER.test(rest), THE_FIRST.test(rest)]
  if (isLater === isFirst || EITHER_MONTH.test(rest)) return { ...date, days: [day, later], doubt: 'which' }
  return isLater ? { ...date, days: [later] } : date
}
