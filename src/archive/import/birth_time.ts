/** Which of the times in a text is the hour of a birth: by the words around them, and by what they say of each other. */
import { CORRECTED } from './amended.ts'
import { exactOf, nearTo, together } from './same_time.ts'
import { TAKEN } from './taking.ts'
import type { TimeAt } from './time_forms.ts'

interface Span {
  from: number
  to: number
}

/** What else a time of day may be said of. */
const OF_ELSE =
  /预约|[想可]约|默认|定在|[上下这本]周|占位|联系|咨询|回访|到店|见面|方便|有空|今天|明天|后天|昨天|[今昨]$|上班|下班|吃(?=.)|睡|户口|身份证|证上|appoint|call|meeting/i
const ELSE_THEN =
  /^\s?(?:面试|[上下]班|开[会始席]|见面?|起床|睡|醒|到[店家]|有[空课]|出[门发]|集合|发[来给的])|^(?:可以|[才就再]?能(?!确)|要|抽|约)/
const OF_BIRTH = /生日|出生|生于|真实|实际|其实|正确|生辰|born|birth|dob|[问说讲]/i
/**
 * An appointment: no word for it is said of a birth, wherever it stands in the sentence. 王明晚上9点 and 周一鸣 8点 begin
 * with names.
 */
const APPOINTED =
  /(?:[明后]天|今晚|(?:^|[^清小晓王李张刘陈杨赵黄周吴徐孙胡朱高林何])明[早晚](?!上)|周[一二三四五六日末](?=[早晚上中下我您你见]|[^\u4e00-\u9fff]|$)|星期[一二三四五六日天]|礼拜[一二三四五六日天]|每天|每晚|天天)[^,;。；!?\n]{0,8}$|(?:tomorrow|tonight|every day|next (?:week|mon|tues|wednes|thurs|fri|satur|sun)[a-z]*|see you|be there|we (?:meet|talk|speak))[^,;.!?\n]{0,14}$/i
const APPOINTED_THEN =
  /^[^,;。；!?\n生]{0,6}(?:(?:给|跟|和)?[您你老师我]{0,2}(?:打电话|联系|语音|视频|通话|连线|面谈|直播|开播)|有[空课]|方便|过[去来]找?|见面?(?:$|[,;。吧吗])|到(?:$|[,;。吧您你店]))|^[^,;.!?\n]{0,12}(?:tomorrow|tonight|call me|works for me|suits me)/i
const BORN_IN_CLAUSE = /^[^,;。；!?\n]*(?:生(?![日意病活辰])|born|arriv|deliver)/i
/** 2021年8月18日 星期三 9:08 */
const WEEKDAY_OF_DATE = new RegExp(`[\\d日号${TAKEN}]\\s?[(,]?\\s?(?:周|星期|礼拜).[)]?[^,;。\\d]{0,4}$`)
const DATE_BEFORE = new RegExp(`(?:[\\d号${TAKEN}]|[^周期拜]日)\\s?$`)

/** Whether a time is that of an appointment or a habit: 明早10点给您打电话, 我每天6点起床. */
export function isAppointed(text: string, { from, to }: Span): boolean {
  const [front, behind] = [text.slice(Math.max(0, from - 24), from), text.slice(to, to + 24)]
  // the part of the day is part of the time, and of 明早
  const whole = front + text.slice(from, from + 2)
  if (BORN_IN_CLAUSE.test(behind) || /生(?![日意病活辰])[^,;。；!?\n]{0,6}$|born[^,;.!?\n]{0,12}$/i.test(front))
    return false
  const isNamed = [front, whole].some(words => APPOINTED.test(words)) && !WEEKDAY_OF_DATE.test(front)
  return isNamed || (APPOINTED_THEN.test(behind) && !DATE_BEFORE.test(front))
}

/** 8点进的手术室, 下午2点开始阵痛 */
const DONE_THEN =
  /^(?:左右|多|就|才|钟)?(?:进|开始|破|送|去|住|办|做|有|上|下|打|见|看|发现|不见|走丢|在)[^,;。生]{0,8}/
/** Said of a time that is told only to put it right, or that a program has made up. */
const NOT_MEANT = /(?:原来|本来|以为|上次|之前|先前|默认|太阳时|显示)[^,;。]{0,8}$/
/** Said of the time that counts in the end. */
const MEANT = /(?:就按|就算|还是按|按|实际|其实|准确|确切|最后)[^,;。说]{0,6}$/

/** 登记时间, 到达时间 */
const SOME_MOMENT = /([\u4e00-\u9fff]{2})时间[\s:是为]{0,2}(?:[上中下]午|[早晚]上)?$/
export const MOMENT_OF_BIRTH =
  /出生|生$|产$|年月|[公农阴阳新旧]历|夏令|钟表|八字|具体|准确|真实|实际|正确|大概|大约|那个|赶|[地约国京敦港洲坡湾]$|日期|^[的是]|[爸妈爷奶公婆哥姐弟妹儿女子娃宝他她我你家人]/

const CLAUSE = new RegExp(`[^,;。；!?\\n\\d${TAKEN}]*$`)
/** The words right before a place in the text, back to the last sign or to what was understood. */
export function before(text: string, at: number): string {
  return CLAUSE.exec(text.slice(Math.max(0, at - 24), at))![0]
}

/** Whether a time stands right behind a date, and is said of that day. */
export const isOfDate = ({ from }: { from: number }, { to }: { to: number }, text: string) =>
  from >= to && /^\s?(?:(?:at|around|about)\s)?$/i.test(text.slice(to, from))

/** Whether a time is said of an appointment, of sleep and the like. */
export function isTimeOfElse(text: string, { from, to }: Span): boolean {
  if (isAppointed(text, { from, to })) return true
  const front = before(text, from)
  const [, moment] = SOME_MOMENT.exec(front) ?? []
  if (moment && !MOMENT_OF_BIRTH.test(moment)) return true
  const isBorn = OF_BIRTH.test(front) || /^[^,;。]{0,4}(?:出生|生(?![日意病活]))/.test(text.slice(to))
  return (OF_ELSE.test(front) || ELSE_THEN.test(text.slice(to))) && !isBorn
}

/** The times that may be meant: none that was taken back, and what is said last where a text says what counts. */
export function meantTimes<T extends Span>(times: readonly T[], text: string): T[] {
  const own = times.filter((time, i) => {
    const next = times[i + 1]
    return !isTimeOfElse(text, time) && !(next && CORRECTED.test(text.slice(time.to, next.from)))
  })
  // 夏令时，实际9:30 may be meant either way
  if (own.length < 2 || /夏令时/.test(text)) return own
  const isSaid = (form: RegExp) => (time: T) => form.test(before(text, time.from))
  const meant = own.filter(isSaid(MEANT)).pop()
  if (meant) return own.slice(own.indexOf(meant))
  const left = own.filter(time => !isSaid(NOT_MEANT)(time) && !DONE_THEN.test(text.slice(time.to)))
  return left.length ? left : own
}

/** The time that stands nearest to the date, behind it rather than before. */
export function birthTime(groups: readonly TimeAt[], { from, to }: Span, text: string): TimeAt | undefined {
  const meant = meantTimes(groups, text)
  const away = (time: TimeAt) => (time.from >= to ? time.from - to : (from - time.to) * 2 + 30)
  const [best] = [...meant].sort((a, b) => away(a) - away(b))
  if (!best) return undefined
  const behind = meant.filter(time => time.from >= to)
  // 早上8点，不对，是晚上8点
  const others = (behind.length ? behind : meant).filter(time => time !== best && time.times.length)
  const time = others.reduce((one, other) => exactOf(one, other, text) ?? together(one, other), best)
  // 晚上7点差一点，就按6点58: the half of the day was said before
  const about = time.loose ? groups.find(one => !one.loose && !isTimeOfElse(text, one))?.times[0] : undefined
  return { ...time, times: (about && nearTo(about, time)) ?? time.times }
}
