/** Finds the times of day in a text as people write them: 14:20, 下午3点半, 8:05 pm, 辰时, a quarter past six. */
import { isTimeOfElse } from './birth_time.ts'
import { datesIn, plainText } from './dates.ts'
import { BRANCHES } from './pillars.ts'
import { grouped, isSame } from './same_time.ts'
import { TAKEN, take } from './taking.ts'
import { type Fold, remembered, t2s, textOf } from './texts.ts'
import {
  between,
  branchOf,
  clock,
  doubleHour,
  EARLY,
  HOUR_PINYIN,
  LATE,
  PART,
  TIME_FORMS,
  type Time,
  type TimeAt,
} from './time_forms.ts'

export type TimeReading =
  | (Time & {
      /** Other ways to read it. */ also?: Time[] /** The text itself says that it may be wrong. */
      unsure?: true
    })
  | { unknown: true }
  | { bad: true }

/** The English name of a double hour, such as Chen. */
export function hourName(branch: string): string {
  const name = HOUR_PINYIN[BRANCHES.indexOf(branch)] ?? ''
  return name.charAt(0).toUpperCase() + name.slice(1)
}

const GREETING =
  /()(?:(?:早上|上午|中午|下午|晚上|早|晚)好|[早午晚]安|good (?:morning|afternoon|evening|night)|[准细快大小多早晚高低]一点(?![半钟\d]))/gi
/** 六点多一点 is six. */
const A_LITTLE = /(点钟?)[多过]一点(?![半钟\d])/g
const UNKNOWN =
  '不详|未知|不知道?|不晓得|不明|不清楚|不记得|不确定|记不清|忘了|忘记|没人记得|unknown|not known|n/a|don.?t know|not sure'
/** That nobody knows the time, beside what is said of it. */
const TIME_UNKNOWN = new RegExp(
  `(?:时间|时辰|时候|几点|钟点|hour|time)[^,;。；\\n]{0,8}(?:${UNKNOWN})|(?:${UNKNOWN})[^,;。；\\n${TAKEN}]{0,6}(?:时间|时辰|几点|钟点|hour|time)`,
  'i',
)

/** 时辰没留下, 几点生的我忘了, 時間搵唔返, hour not recorded: in such a text any other time may be that of a visit. */
const NOT_TOLD = `${UNKNOWN}|[没無无][人有留记記问問谱说說讲講告]|没谱|[唔冇][知记記有]|搵唔|查不到|看不清|空[着缺白]|[忘漏]|not (?:recorded|written|told|given)|(?:don.?t|doesn.?t|didn.?t) (?:have|say|remember)|no one|nobody`
const HOUR = '时间|时辰|时候|几点|钟点|生时|生辰|hour|time'
const HOUR_NOT_TOLD = new RegExp(
  `(?:${HOUR})[^,;。；\\n\\d]{0,10}(?:${NOT_TOLD})|(?:${NOT_TOLD})[^,;。；\\n\\d]{0,6}(?:${HOUR})`,
  'i',
)
const SOME_NOT_TOLD = new RegExp(NOT_TOLD, 'i')

/** Whether a text says that a time of birth is not known; `ofSome`: that of one among several. */
export const saysNoTime = (text: string, ofSome: boolean) => (ofSome ? SOME_NOT_TOLD : HOUR_NOT_TOLD).test(text)

export interface Times {
  times: TimeAt[]
  /** The text says that the time is not known. */
  unknown: boolean
  rest: string
}

/** All times of a text whose dates were taken out. */
export const timesIn = remembered((text: string): Times => {
  const times: TimeAt[] = []
  const unknown = TIME_UNKNOWN.test(text)
  if (!/[\d点时nm子丑寅卯辰巳午未申酉戌亥]|hour|clock|past/i.test(text)) return { times, unknown, rest: text }
  let rest = take(
    take(text, GREETING, () => true),
    A_LITTLE,
    () => true,
  )
  // 寅时末卯时初: the last form finds what stands right behind itself in a second pass
  for (const [form, read] of [...TIME_FORMS, TIME_FORMS[TIME_FORMS.length - 1]!]) {
    rest = take(rest, form, (groups, from, to) => {
      const found = read(groups)
      if (!found) return false
      const { h = 24, part = '' } = found
      return (
        times.push({
          from,
          to,
          times: found.times,
          loose: !part && h > 0 && h <= 12 && !/^\s?0\d/.test(text.slice(from, to)),
        }) > 0
      )
    })
  }
  times.sort((a, b) => a.from - b.from)
  pastMidnight(times, text)
  // 天擦黑的时候生的，六点过: the part of the day stands apart
  const own = times.filter(time => !isTimeOfElse(text, time))
  const loose = own.filter(time => time.loose)
  const part = loose.length === 1 && own.length === 1 ? PART_APART.exec(rest) : undefined
  if (part) {
    const [time] = loose as [TimeAt]
    const [first] = time.times
    const clocks = first ? clock(first.h, first.mi, part[2]) : []
    // 下午，3点到5点
    const others = first?.zhi ? clocks.map(time => doubleHour(BRANCHES.charAt(branchOf(time)))) : clocks
    // it may be part of a name, or of another sentence: 何夜里, 晚上再聊; 晚上生的 is neither
    const at = part.index + (part[1] ?? '').length
    const isOfBirth =
      /^(?:的?时候|里)?出?生的?(?=$|[\s,;。])/.test(rest.slice(at + part[2]!.length)) ||
      /(?:大[概约]|应该|好像)是?在?$/.test(rest.slice(0, at))
    const all = isOfBirth ? others : [...others, ...time.times]
    time.times = all.filter((one, i) => all.findIndex(same => isSame(one, same)) === i)
  }
  const [half, ...more] = own
  const [one] = half?.times ?? []
  // 9点，上午还是晚上不知道
  if (half && one && !one.zhi && !more.length && EITHER_HALF.test(text))
    half.times = [one, { ...one, h: (one.h + 12) % 24 }]
  for (const time of times) {
    const [first] = time.times
    // 不到5点 is still the double hour before
    const isBefore =
      first &&
      first.h % 2 === 1 &&
      !first.mi &&
      !first.zhi &&
      (/^钟?(?:还?[不没]到)/.test(text.slice(time.to)) ||
        /(?:不到|没到|快|将近)$/.test(
          text.slice(0, time.from + text.slice(time.from, time.to).search(/[\d一二两三四五六七八九十]/)),
        ))
    if (isBefore) time.times.unshift({ h: first.h - 1, mi: 50 })
    // 早上8点前
    if (first && /^[之以]?前(?![后面天夜\d妻夫男女任]|算)/.test(text.slice(time.to))) {
      const own = branchOf(first)
      time.times = [own, own + 11].map(branch => doubleHour(BRANCHES.charAt(branch % 12)))
    }
  }
  return { times, unknown, rest }
})

/** 子时，夜里十二点半，过了零点的: what is said of midnight tells on which side of it the others are. */
function pastMidnight(times: TimeAt[], text: string): void {
  const at = times.findIndex(
    ({ from, to }) => /过了?$/.test(text.slice(0, from)) && /^(?:零|0|十二|12)点$/.test(text.slice(from, to)),
  )
  // 晚上子时 says no more than 子时
  const isLate = ({ from, to, times: [first] }: TimeAt) => !!first?.late && !/^(?:晚上|夜里)/.test(text.slice(from, to))
  const nightly = times.filter((time, i) => i !== at && time.times[0]?.zhi === '子' && !isLate(time))
  if (at < 0 || !nightly.length) return
  times.splice(at, 1)
  for (const time of nightly) {
    const { turn } = time.times[0]!
    time.times = [turn === undefined ? EARLY : { h: 0, mi: turn }]
  }
}

/** A part of the day without a number; "am" is also a word. */
const PART_APART = new RegExp(
  `(^|[^\u4e00-\u9fff]|[是在约概的日号那天一十过完了])?(${PART.replace(/\|[ap]\\.[^|]*/g, '')})`,
)

/** 上午还是下午, 不是早上就是晚上, 上午下午不知道, am or pm */
export const EITHER_HALF = new RegExp(
  `(?:${PART}|[早晚]|白天)(?:的?时候)?(?:还是|或者?|或是|要么|就是|[\\s]or )(?:是|在)?(?:${PART}|[早晚]|白天)|上午?下午都?(?=[不没忘]|记不)|\\b(?:am or pm|(?:morning|day) or (?:evening|night|afternoon)|pm or am)`,
  'i',
)

export function readingOf({ times: [first, ...also] }: Pick<TimeAt, 'times'>): TimeReading {
  if (!first) return { bad: true }
  return also.length ? { ...first, also } : first
}

const ALL_UNKNOWN = new RegExp(`${UNKNOWN}|^[?\\s]+$`, 'i')
/** As sheets and programs write it. */
export const PLAIN_TIME = /^([01]?\d|2[0-3]):([0-5]\d)$/

/** The time that a cell holds; undefined when it holds none. */
export function parseTime(value: unknown, fold: Fold = t2s): TimeReading | undefined {
  const [, hour, minute] = PLAIN_TIME.exec(textOf(value)) ?? []
  if (hour) return { h: Number(hour), mi: Number(minute) }
  // 11:10p
  const text = plainText(value, fold)
    .trim()
    .replace(/(:\d\d\s?[ap])$/i, '$1m')
  if (!text) return undefined
  const cell = cellTime(text)
  if (cell) return cell
  const { rest } = datesIn(text)
  const [found] = grouped(timesIn(rest).times, rest)
  const time = found && readingOf(found)
  // 16:35（不确定）
  if (!ALL_UNKNOWN.test(text)) return time
  return time && 'h' in time ? { ...time, unsure: true } : { unknown: true }
}

/** What counts as a time only where nothing else can stand: 9, 0830, 8.30, 7-9, 子, Chen hour. */
function cellTime(text: string): TimeReading | undefined {
  const [, hour, minute = '0'] = /^(\d{1,2})(?:\.(\d\d))?$/.exec(text) ?? /^(\d\d)(\d\d)$/.exec(text) ?? []
  if (hour) return Number(hour) > 23 || Number(minute) > 59 ? { bad: true } : { h: Number(hour), mi: Number(minute) }
  const [, from, to] = /^(\d{1,2})\s*[-–—~至到]\s*(\d{1,2})$/.exec(text) ?? []
  if (from) {
    const span = between(Number(from), Number(to), '', { isSpan: true })
    return span && readingOf(span)
  }
  // 辰 (7-9)
  const word = text.replace(/[\s(]+\d{1,2}(?::00)?\s*[-–—~至到]\s*\d{1,2}(?::00|:59)?点?\)?$/, '')
  if (word.length === 1 && BRANCHES.includes(word)) return doubleHour(word)
  const half = /^([早夜晚])子$/.exec(word)
  if (half) return half[1] === '早' ? { ...EARLY } : { ...LATE }
  const name = /^([a-z]+)(?:\s*(?:hour|shi))?$/i.exec(word)?.[1]?.toLowerCase()
  const named = name ? HOUR_PINYIN.indexOf(name) : -1
  return named < 0 ? undefined : doubleHour(BRANCHES.charAt(named))
}
