/** Dates of birth as people write them: 1988-11-23, 1988年冬月初三, Nov 23rd, 1988. */
import { type Fold, halfWidth, LUNAR, SOLAR, t2s, textOf } from './texts.ts'

export interface DateReading {
  y: number
  m: number
  d: number
  /** It counts as a lunar date. */
  lunar: boolean
  leap: boolean
  /** Day and month may stand the other way round. */
  amb: boolean
  /** The text without the date: the time of day is read from it. */
  rest: string
}

const DIGITS = '〇一二三四五六七八九'

function digit(char: string): number {
  if (char === '零' || char === '○') return 0
  return char === '两' ? 2 : DIGITS.indexOf(char)
}

/** A number up to 99 in Chinese or ASCII digits; not-a-number for anything else. */
export function cnNum(value: unknown): number {
  const text = textOf(value)
    .trim()
    .replace(/^初/, '')
    .replace(/^廿/, '二十')
    .replace(/^卅/, '三十')
    .replace('十十', '十')
  if (/^\d+$/.test(text)) return Number(text)
  const [, tens, units] = /^([一二两三四五六七八九]?)十([一二两三四五六七八九]?)$/.exec(text) ?? []
  if (tens !== undefined) return (tens ? digit(tens) : 1) * 10 + (units ? digit(units) : 0)
  return /^[零○〇一二两三四五六七八九]$/.test(text) ? digit(text) : Number.NaN
}

/** Four digits of either kind; not-a-number for anything else. */
export function cnYear(text: string): number {
  if (/^\d{4}$/.test(text)) return Number(text)
  if (!/^[〇零○一二三四五六七八九]{4}$/.test(text)) return Number.NaN
  return Number(text.replace(/./g, char => String(digit(char))))
}

/** A month by its name, or by its number. */
export function cnMonth(text: string): number {
  return { 正: 1, 端: 1, 冬: 11, 腊: 12 }[text] ?? cnNum(text)
}

const MONTHS = ['jan', 'feb', 'mar', 'apr', 'may', 'jun', 'jul', 'aug', 'sep', 'oct', 'nov', 'dec']
const MONTH = `(${MONTHS.join('|')})[a-z]{0,6}`
const SEP = '\\s*[-/.]\\s*'

type Found = Pick<DateReading, 'y' | 'm' | 'd'> & { lunar?: boolean; amb?: boolean }

/** The forms in which a date is looked for, and how their groups are read. The first one is what stands before it. */
const FORMS: readonly [RegExp, (groups: string[]) => Found][] = [
  [
    /()(\d{4}|[〇零○一二三四五六七八九]{4})\s*年\s*(?:[农阴旧夏公阳新西]历\s*)?(闰?)\s*(正|端|冬|腊|十[一二]?|[一二三四五六七八九]|\d{1,2})\s*月\s*(初[一二三四五六七八九十]|[廿卅]十?[一二三四五六七八九]?|[一二三]?十[一二三四五六七八九]?|[一二三四五六七八九]|\d{1,2})\s*[日号]?/,
    ([, , y = '', leap, m = '', d = '']) => ({
      y: cnYear(y),
      m: cnMonth(m),
      d: cnNum(d),
      lunar: !!leap || !/^\d+$/.test(m + d),
    }),
  ],
  [new RegExp(`()(\\d{4})${SEP}(\\d{1,2})${SEP}(\\d{1,2})(?!\\d)`), ([, , y, m, d]) => numbers(y, m, d)],
  [/(^|\D)(\d{4})(\d\d)(\d\d)(?!\d)/, ([, , y, m, d]) => numbers(y, m, d)],
  [
    new RegExp(`()(\\d{1,2})${SEP}(\\d{1,2})${SEP}(\\d{4})(?!\\d)`),
    ([, , a, b, y]) =>
      Number(a) > 12 ? numbers(y, b, a) : { ...numbers(y, a, b), amb: Number(b) <= 12 && Number(a) !== Number(b) },
  ],
  [
    new RegExp(`(^|[^a-z])${MONTH}\\.?\\s*(\\d{1,2})(?:st|nd|rd|th)?[\\s,]+(\\d{4})(?!\\d)`, 'i'),
    ([, , m, d, y]) => numbers(y, monthOf(m), d),
  ],
  [
    new RegExp(`()(\\d{1,2})(?:st|nd|rd|th)?[\\s-]*${MONTH}[.,\\s-]*(\\d{4})(?!\\d)`, 'i'),
    ([, , d, m, y]) => numbers(y, monthOf(m), d),
  ],
]

/** A mark of its own beside the date; within a name the character says nothing. */
const LEAP_MARK = /(?:^|[^\u4e00-\u9fff])闰月?(?![\u4e00-\u9fff])/

const numbers = (y: unknown, m: unknown, d: unknown): Found => ({ y: Number(y), m: Number(m), d: Number(d) })
const monthOf = (name = '') => MONTHS.indexOf(name.slice(0, 3).toLowerCase()) + 1

const CALENDAR = new RegExp(`${LUNAR.source}|${SOLAR.source}`, 'gi')
/** The same day in the other calendar, which often stands beside a date without its year: 农历四月十二. */
export const OTHER_DATE = new RegExp(
  [
    `(?:${CALENDAR.source})(?:生日)?[\\s:(是为]*(?:\\d{4}\\s*[-/.年]\\s*|[^\\s\\d]{1,4}年\\s*)?闰?`,
    `(?:(?:[正端冬腊一二三四五六七八九十]{1,2}|\\d{1,2})\\s*月|\\d{1,2}\\s*[-/.]|${MONTH}\\.?)\\s*`,
    '(?:[初一二三四五六七八九十廿卅]{1,3}|\\d{1,2})[日号]?',
  ].join(''),
  'gi',
)

/** The calendar that a text names for the date that stands there. */
function calendarAt(text: string, from: number, to: number): FoundDate['named'] {
  const before = text.slice(0, from).replace(OTHER_DATE, '')
  const named = [
    text.slice(from, to),
    ...(before.match(CALENDAR) ?? []).reverse(),
    text.slice(to).replace(OTHER_DATE, ''),
  ]
  const word = named.find(part => part.search(CALENDAR) >= 0)
  return word === undefined ? '' : LUNAR.test(word) ? 'lunar' : 'solar'
}

export interface FoundDate extends DateReading {
  /** Where it stands. */
  from: number
  to: number
  /** The calendar that the text itself names for it. */
  named: 'lunar' | 'solar' | ''
}

export function findDate(value: unknown, fold: Fold = t2s): FoundDate | undefined {
  const text = halfWidth(fold(textOf(value)))
  if (!/[\d年]/.test(text)) return undefined
  for (const [form, read] of FORMS) {
    const match = form.exec(text)
    if (!match) continue
    const found = read(match)
    const from = match.index + match[1]!.length
    const to = match.index + match[0].length
    const named = calendarAt(text, from, to)
    return {
      y: found.y,
      m: found.m,
      d: found.d,
      // Chinese numbers speak for the lunar calendar, unless the text names the other one
      lunar: named ? named === 'lunar' : !!found.lunar,
      leap: match[0].includes('闰') || LEAP_MARK.test(text),
      amb: !!found.amb,
      rest: `${text.slice(0, from)} ${text.slice(to)}`,
      from,
      to,
      named,
    }
  }
  return undefined
}

/** Ranges are not checked here. */
export function parseDate(value: unknown, fold?: Fold): DateReading | undefined {
  const found = findDate(value, fold)
  if (!found) return undefined
  const { from, to, named, ...reading } = found
  return reading
}
