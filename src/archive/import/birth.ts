/** Which of the dates and times in a text are those of a birth: by the words around them, and by where they stand. */
import { amended, CORRECTED, inLeapMonth, OR, REALLY, UNSURE_DAY } from './amended.ts'
import { before, birthTime, isOfDate, MOMENT_OF_BIRTH } from './birth_time.ts'
import type { DateHints } from './date_forms.ts'
import { type DateAt, type Dates, type Day, type DayAt, datesIn, plainText } from './dates.ts'
import { DONE_THEN } from './events.ts'
import { grouped } from './same_time.ts'
import { type Fold, textOf } from './texts.ts'
import { readingOf, type TimeReading, timesIn } from './times.ts'

export interface Birth {
  date?: DateAt
  time?: TimeReading
}

/** What the choice needs to know beside the text. */
export interface BirthContext extends DateHints {
  fold: Fold
  /** The solar day of a lunar one; undefined when nobody can tell. */
  solarDay?(day: Day): { y: number; m: number; d: number } | undefined
}

/** What a date is called, right before it or right behind it. */
const OF_BIRTH = /生日|出生|生于|真实|实际|其实|正确|生辰|born|birth|dob/i
const BORN_THEN = /^[^,;。；\n]{0,12}?(?:出生|出世|生(?!日|肖|[了的]?(?:儿子|女儿|孩子|娃|宝宝|老[大二三])))/
/** The word must stand right before the date: in 登记：冷月 F 1987.2.4 it is said of the paper. */
const OF_ELSE =
  /(?:上次|上回|那次|在一起|登记|创建|修改|导出|更新|排盘|高考|中考|面试|考试|纪念日?|动[土工]|[订单编工]号|[定选约]在|结婚|离婚|领证|订婚|入职|离职|毕业|搬家|预产|预约|来访|办理|(?:去世|过世|[已病身]故|[亡殁])(?!前)|到期|[婚佳吉]期|婚[礼宴]|节气|办酒|购买|下单|成立|注册|开业|填表|更新|咨询|appoint|married|wedding|regist|order|expir|due|intake)[^\s\d,;。():】我你他她]{0,6}】?[\s:]{0,2}(?:on |in |is )?[#＃]?$|[#№]\s?$|[^\d一二三四五六七八九十廿初证]号码?[\s:]{0,2}$/i
/** 入学日期, 移植日, 退伍时间: a moment is that of the birth only when it is called so. */
const SOME_MOMENT = /([\u4e00-\u9fff]{2})(?:日期|时间|日)[\s:是为]{0,2}$/
/** Papers are often wrong, yet the only thing that some people write. */
const OF_PAPERS = /(?:身[份分]证|户口|证件|证上|护照|passport|\bic|\bid)[^\d,;。():]{0,10}[\s:]{0,2}$/i
const ELSE_THEN =
  /^(?:以[后前]|之[后前]|起(?![床来]))|^\s?[^\s,;。；]{0,4}?(?:[结离订][的了过]?婚|[领扯][的了]?证|办[的了]?(?:酒|婚礼)|搬|来的|到家|毕业|高考|参加|开学|手术|退休|入伍|当兵|认识|分手|入职|成立|注册|开业|来过|来访|登记|到期|生[了的]?(?:儿子|女儿|孩子|娃|宝宝|老[大二三]))|^(?!时[辰间])[^\s,;。；]{0,2}?(?:[去过逝]世|没了|走的)/
/** 卒于, 认识是在, 过身那天是, died */
const DONE_ON =
  /(?:^|[^\u4e00-\u9fff])[^\s,;。:\d生日]{2,8}[那当][天日](?:是|系|在)?\s?$|(?:^|[^出生])(?:[^\s,;。:\d生日历]{1,4}是?[于在自到至从]|\b(?!born|arriv|deliver)[a-z]*(?:ed|met|began|left|got)(?: away| out| back| in| up)? (?:on |in |at )?)\s?$/i
/** Notes of a practice: 2024.9.1 18:00 收到 */
const NOTED_THEN =
  /^\s*(?:(?:[早晚]上|[上中下]午|凌晨)?\d{1,2}(?::\d\d(?::\d\d)?|点(?:半|\d\d分?)?))?[\s,:]*已?(?:收到|收款|付款|付清|转账|回复|下单|发货|完成|预约|预产|咨询|来电|来访|更新|登记|录入|导出|整理|备份|打印|paid|received|replied)/i
/** Nobody keeps older notes in a phone. */
export const FIRST_NOTES = 2009
const ON_PAPER = -2

/** How well a date's surroundings speak for a birth. */
function weigh({ from, to, weak, days }: DateAt, text: string): number {
  const [front, behind] = [before(text, from), text.slice(to, to + 20)]
  if (OF_ELSE.test(front) && !/出生|真实|实际|生日是?\s?$/.test(front)) return -3
  const [, moment] = SOME_MOMENT.exec(front) ?? []
  if (moment && !MOMENT_OF_BIRTH.test(moment)) return ON_PAPER
  if (OF_PAPERS.test(front) && !/出生|真实|实际/.test(front)) return ON_PAPER
  if (NOTED_THEN.test(behind) && days[0]!.y >= FIRST_NOTES) return -3
  const isBorn = BORN_THEN.test(behind)
  if ((DONE_THEN.test(behind) || DONE_ON.test(front)) && !isBorn) return -3
  // 9月3日开学第三天生的
  if (ELSE_THEN.test(behind) && !isBorn && !/^[^,;。；\n]{0,8}(?:[那当]天|第一天|日\))/.test(behind)) return -3
  return (OF_BIRTH.test(front) || BORN_THEN.test(behind) ? 2 : 0) - (weak ? 1 : 0)
}

/** A text with more dates is about something else. */
const MOST_DATES = 4

/** Whether a date may be that of a birth. */
export const isBirth = (date: DateAt, text: string) => weigh(date, text) >= 0

/** The dates of a text that may be those of births; what papers say counts where nothing else is told. */
export function birthsAmong<T extends DateAt>(dates: readonly T[], text: string): T[] {
  const births = dates.filter(date => isBirth(date, text))
  return births.length ? births : dates.filter(date => weigh(date, text) === ON_PAPER)
}

const isSame = (a: Day, b: Day) => a.y === b.y && a.m === b.m && a.d === b.d && a.lunar === b.lunar && a.leap === b.leap

/** Whether two days are the same one; undefined when that cannot be told. */
function agree(a: Day, b: Day, { solarDay }: BirthContext): boolean | undefined {
  if (a.lunar === b.lunar) return isSame(a, b)
  const [lunar, solar] = a.lunar ? [a, b] : [b, a]
  const day = solarDay?.(lunar)
  return solarDay && !!day && day.y === solar.y && day.m === solar.m && day.d === solar.d
}

/** The date of birth, with all readings that the text leaves open. */
function birthDate({ dates, days, rest }: Dates, text: string, context: BirthContext) {
  const weighed = dates.map(date => ({ date, weight: weigh(date, text) }))
  weighed.forEach((one, i) => {
    const last = weighed[i - 1]
    if (!last) return
    const between = text.slice(last.date.to, one.date.from)
    if (CORRECTED.test(between)) last.weight = -3
    else if (OR.test(between) && last.weight >= 0) one.weight = last.weight
  })
  const most = Math.max(...weighed.map(({ weight }) => weight))
  if (most < ON_PAPER && !weighed.some(({ date }) => date.weak)) return undefined
  const mine = weighed.filter(({ weight }) => weight === most).map(({ date }) => date)
  let [best, ...others] = mine
  if (!best) return undefined
  // a note such as 2024.10.5 stands before the person, a year in which others than children are born no more
  while (others.length && isNote(best, others[0]!, text)) [best, ...others] = others as [DateAt, ...DateAt[]]
  const own = [best, ...others]
  others = others.slice(0, MOST_DATES)
  let result = best
  for (const other of others) {
    const same = result.days.find(a => other.days.some(b => agree(a, b, context) !== false))
    if (same) result = { ...result, days: [same], doubt: undefined }
    else result = { ...result, days: [...result.days, ...other.days], doubt: 'which' }
  }
  const [{ lunar }] = result.days as [Day]
  const isMine = ({ named }: DayAt) => !named || (named === 'lunar') === lunar
  result = amended(result, days.filter(isMine), text, rest, context)
  for (const day of days) {
    const [first] = result.days
    if (!first || result.days.length > 1 || isMine(day)) continue
    const { m, d, leap } = day
    const inYear = (y: number, isLeap = leap): Day => ({ y, m, d, leap: isLeap, lunar: !first.lunar })
    const years = first.lunar ? [first.y, first.y + 1] : [first.y, first.y - 1]
    // many leave out that it was the leap month
    if (years.some(y => [leap, true].some(isLeap => agree(first, inYear(y, isLeap), context) !== false))) continue
    result = { ...result, days: [first, inYear(first.y)], doubt: 'which' }
  }
  const date = inLeapMonth(result, text, day => !!context.solarDay?.(day))
  return { date: !date.doubt && UNSURE_DAY.test(text) ? { ...date, doubt: 'which' as const } : date, mine: own }
}

/** Whether the first of two dates only says when something was written down. */
export function isNote(first: DateAt, next: DateAt, text: string): boolean {
  const [a, b] = [first.days[0]!, next.days[0]!]
  return a.y - b.y > 5 && !text.slice(0, first.from).trim() && !/^[\s,]*\d{1,2}:\d\d(?!:)/.test(text.slice(first.to))
}

/** What somebody is told in takes fewer characters. */
const LONGEST = 5000

/** As sheets and programs write them. */
const PLAIN = /^(\d{4})-(\d{1,2})-(\d{1,2})(?: (\d{1,2}):(\d\d))?$/

export function birthIn(value: unknown, context: BirthContext): Birth {
  const [whole, y, m, d, h = '', mi] = PLAIN.exec(textOf(value)) ?? []
  if (whole && Number(h) < 24 && Number(mi ?? 0) < 60) {
    const day = { y: Number(y), m: Number(m), d: Number(d), lunar: false, leap: false }
    const date: DateAt = { from: 0, to: whole.length, days: [day], named: '' }
    return { date, ...(h && { time: { h: Number(h), mi: Number(mi) } }) }
  }
  const text = plainText(textOf(value).slice(0, LONGEST), context.fold)
  const { dates, days, rest } = datesIn(text, context)
  const found = dates.length ? birthDate({ dates, days, rest }, text, context) : undefined
  const { times, unknown } = timesIn(rest)
  // a time right behind another date is said of that one, unless only the date was wrong
  const others = dates.filter((one, i) => {
    const between = text.slice(one.to, dates[i + 1]?.from ?? one.to)
    return !found?.mine.includes(one) && !CORRECTED.test(between) && !REALLY.test(between)
  })
  // 手术定在12月20日上午9点
  const isMine = ({ m, d }: DayAt) => found?.date.days.some(day => day.m === m && day.d === d)
  // 2016年2月8日大年初一早上6点
  const isBeside = ({ from }: DayAt) =>
    dates.some(({ to }) => from >= to && /^[\s,(是]{0,3}大?$/.test(text.slice(to, from)))
  const elsewhere = [...others, ...(found ? days.filter(day => !day.named && !isMine(day) && !isBeside(day)) : [])]
  const own = times.filter(time => !elsewhere.some(one => isOfDate(time, one, text)))
  const time = birthTime(grouped(own, rest), found?.date ?? { from: 0, to: 0 }, rest)
  const date = found?.date
  if (!time) return { date, time: unknown ? { unknown: true } : undefined }
  const reading = readingOf(time)
  return { date, time: unknown && 'h' in reading ? { ...reading, unsure: true } : reading }
}
