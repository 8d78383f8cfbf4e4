/** Times of day as people write them: 14:20, 下午3点半, 8:05 pm, 辰时, 早子时. */
import { cnNum } from './dates.ts'
import { BRANCHES } from './pillars.ts'
import { type Fold, halfWidth, t2s, textOf } from './texts.ts'

export type TimeReading =
  /** `zhi`: given as this double hour, of which it is the start; `early`: the hour after midnight of 子. */
  { h: number; mi: number; zhi?: string; early?: true } | { unknown: true } | { bad: true }

const HOUR_PINYIN = ['zi', 'chou', 'yin', 'mao', 'chen', 'si', 'wu', 'wei', 'shen', 'you', 'xu', 'hai']

/** The English name of a double hour, such as Chen. */
export function hourName(branch: string): string {
  const name = HOUR_PINYIN[BRANCHES.indexOf(branch)] ?? ''
  return name.charAt(0).toUpperCase() + name.slice(1)
}

/** am and pm, which count only as words beside the time: many names hold these letters. */
const HALF = '([ap])\\.?m(?![a-z])\\.?'
const CLOCK = new RegExp(`(?:\\b${HALF}\\s*)?(\\d{1,2}):(\\d{1,2})(?::[\\d.]+)?(?:\\s*${HALF})?`, 'i')
const HOUR = /(\d{1,2})\s*(?:[时点]|h(?![a-z]))(?:\s*(\d{1,2})\s*分|(\d{1,2})(?!\d)|(半)|(一刻)|(三刻))?/i
const MARKED = new RegExp(`(\\d{1,2})\\s*${HALF}|\\b${HALF}\\s*(\\d{1,2})`, 'i')

const NUMERAL = '[一二两三四五六七八九十零〇]{1,3}'
/** What may stand right before an hour. */
const PART = `(?:[上下中]午|午后|[半深午]夜|夜[里间晚]|晚[上间]|[早清凌]晨|早上|傍晚|[早晚夜](?=\\d|${NUMERAL}))?`

/** All that says the time within a longer text, for `replace`. */
export const TIME_TEXTS = new RegExp(
  [
    `${PART}${CLOCK.source}`,
    `${PART}(?:\\d{1,2}|${NUMERAL})\\s*[时点][钟整]?(?:\\s*(?:\\d{1,2}|${NUMERAL})\\s*分|\\d{1,2}(?!\\d)|半|[一三]刻|${NUMERAL})?`,
    MARKED.source,
    `[早晚夜]?[${BRANCHES}]时`,
  ].join('|'),
  'gi',
)

/** From one full hour to another: 7-9点, 07:00-08:59. */
const SPAN = /(?:^|[^\d:/.-])(\d{1,2})(?::00|[时点])?\s*[-–—~至到]\s*(\d{1,2})(?::00|(:59)|[时点])?(?![\d:/.-])/

const DOUBLE_HOUR = new RegExp(`([${BRANCHES}])时|^([${BRANCHES}])$`)

/** Undefined when the text holds no time. */
export function parseTime(value: unknown, fold: Fold = t2s): TimeReading | undefined {
  const text = numbered(halfWidth(fold(textOf(value))).trim())
  if (!text) return undefined
  if (/不详|未知|不知道|不清楚|不记得|unknown|n\/a/i.test(text) || /^[?\s]+$/.test(text)) return { unknown: true }

  const span = SPAN.exec(text)
  // 3-5 within a longer text may be anything
  if (span && (/[:时点]/.test(span[0]) || span[0] === text)) return atSpan(span, text)
  const clock = CLOCK.exec(text)
  if (clock) return atClock(Number(clock[2]), Number(clock[3]), text, clock[1] ?? clock[4])
  const hour = HOUR.exec(text)
  if (hour) {
    const [, h, minutes, short, half, first, third] = hour
    return atClock(Number(h), Number(minutes ?? short ?? 0) || (half ? 30 : first ? 15 : third ? 45 : 0), text)
  }
  const marked = MARKED.exec(text)
  if (marked) return atClock(Number(marked[1] ?? marked[4]), 0, text, marked[2] ?? marked[3])

  if (text.includes('早子')) return { h: 0, mi: 0, zhi: '子', early: true }
  const branch = DOUBLE_HOUR.exec(text)
  if (branch) return doubleHour((branch[1] ?? branch[2])!)
  if (/^\d{1,2}$/.test(text)) return Number(text) > 23 ? { bad: true } : { h: Number(text), mi: 0 }
  const name = /^([a-z]+)(?:\s*(?:hour|shi))?$/i.exec(text)?.[1]?.toLowerCase()
  const named = name ? HOUR_PINYIN.indexOf(name) : -1
  return named < 0 ? undefined : doubleHour(BRANCHES.charAt(named))
}

/** 下午三点二十 with its numbers in digits. */
function numbered(text: string): string {
  return text.replace(IN_WORDS, (all, hour = '', minute = all) => {
    const number = cnNum(minute.replace(/^[零〇](?=.)/, ''))
    return Number.isNaN(number) ? all : `${hour}${number}`
  })
}
const IN_WORDS = new RegExp(`${NUMERAL}(?=\\s*[时点分])|([时点])(${NUMERAL})(?!刻)`, 'g')

function doubleHour(zhi: string): TimeReading {
  return { h: (BRANCHES.indexOf(zhi) * 2 + 23) % 24, mi: 0, zhi }
}

/** The beginning of a span of hours; mostly it is a double hour. */
function atSpan([, from, to, last]: RegExpExecArray, text: string): TimeReading {
  const start = atClock(Number(from), 0, text)
  const hours = (Number(to) - Number(from) + (last ? 25 : 24)) % 12
  const isDouble = 'h' in start && start.h % 2 === 1 && hours === 2
  return isDouble ? doubleHour(BRANCHES.charAt(((start.h + 1) / 2) % 12)) : start
}

/** A clock time of which the text may say the half of the day: by am and pm beside it, else by words anywhere. */
function atClock(hour: number, mi: number, text: string, mark?: string): TimeReading {
  let h = hour
  if (mark) {
    if (/p/i.test(mark) && h < 12) h += 12
    else if (/a/i.test(mark) && h === 12) h = 0
  } else if (/[半深午]夜|夜[里间晚]|晚[上间]|[晚夜]\d/.test(text)) {
    // twelve at night is midnight: the hour of 子 that begins on that evening
    if (h === 12) return doubleHour('子')
    // after midnight the hours are small; only an evening has a fifth one
    if (h > 5 || (h === 5 && text.includes('晚'))) h += h < 12 ? 12 : 0
  } else if (/下午|午后|傍晚/.test(text)) {
    if (h < 12) h += 12
  } else if (text.includes('中午')) {
    if (h < 6) h += 12
  } else if (/上午|早上|[早清凌]晨/.test(text)) {
    if (h === 12) h = 0
  }
  return h > 23 || mi > 59 ? { bad: true } : { h, mi }
}
