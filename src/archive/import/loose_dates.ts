/**
 * Forms of dates that mean something only where somebody else decides whether they belong to a birth: numbers in
 * columns, 12/19, feasts, years of two digits. The first group is what stands before a match.
 */
import {
  CN_DAY,
  type DateHints,
  dayAndMonth,
  EVE,
  MONTH,
  MONTH_NUMBER,
  monthOf,
  NO_HOUR,
  yearPillar,
  yearsOf,
} from './date_forms.ts'
import { dayOfFeast, ENGLISH_FEASTS, FEAST } from './feasts.ts'
import { cnMonth, cnNum } from './numerals.ts'
import type { PartHeld } from './part.ts'
import { BRANCHES, STEMS } from './pillars.ts'
import { TAKEN } from './taking.ts'

export type LooseForm = readonly [
  RegExp,
  (
    groups: (string | undefined)[],
    hints: DateHints,
    /** Whether a whole date stands right before it. */ isBehindDate: () => boolean,
  ) => PartHeld | undefined,
]

const isDay = (m: number, d: number) => m >= 1 && m <= 12 && d >= 1 && d <= 31
const date = (years: readonly number[], m: number, d: number, leap = false): PartHeld | undefined =>
  isDay(m, d) ? { kind: 'date', ways: years.map((y): [number, number, number] => [y, m, d]), leap } : undefined
const day = (m: number, d: number, leap = false): PartHeld | undefined =>
  isDay(m, d) ? { kind: 'day', m, d, leap } : undefined
const dayOfMonth = (d: number): PartHeld | undefined => (isDay(1, d) ? { kind: 'dayOfMonth', d } : undefined)
const month = (m: number): PartHeld | undefined => (isDay(m, 1) ? { kind: 'month', m } : undefined)

const YEAR = '(?:1[89]|20)\\d\\d'
const SEP = '[\\s,;|/.、-]{1,3}'
const CN = '[零〇一二三四五六七八九]'
/** What stands between the name of a column and its number, and between two columns. */
export const IS = '[\\s:=是]{0,3}'
export const NEXT = '[^\\d年月日时分]{1,12}?'

export const LOOSE_DATES: readonly LooseForm[] = [
  // 年:1980 月:12 日:27; year 1984, month of May, day 27
  [
    new RegExp(
      `(^|[^a-z])(?:年份?|year|y)${IS}(\\d{4}|\\d\\d)${NEXT}(?:月份?|month|m)${IS}(?:of )?(闰?)(?:(${MONTH_NUMBER})月?|${MONTH})${NEXT}(?:日子?|day|d)${IS}(${CN_DAY}|初?\\d{1,2})(?!\\d)`,
      'gi',
    ),
    ([, , y = '', leap, m = '', name, d], hints) =>
      date(yearsOf(y, hints), name ? monthOf(name) : cnMonth(m), cnNum(d), !!leap),
  ],
  // 1982 year 12 month 6 day
  [
    new RegExp(`(^|\\D)(${YEAR})(?: year)? (\\d{1,2}) month (\\d{1,2})(?: day)?`, 'gi'),
    ([, , y, m, d]) => date([Number(y)], Number(m), Number(d)),
  ],
  // 1995年/8月/17日, 1984年10月闰月初八
  [
    new RegExp(
      `(^|\\D)(${YEAR}|\\d\\d)年[\\s/,]{0,2}(闰?)(${MONTH_NUMBER})月[\\s/,]{0,2}(闰月)?(${CN_DAY}|\\d{1,2}(?=[日号]))[日号]?`,
      'g',
    ),
    ([, , y = '', leap, m = '', behind, d], hints) => date(yearsOf(y, hints), cnMonth(m), cnNum(d), !!(leap || behind)),
  ],
  // 1985 7 18; 1990\t12\t14; 1963.6.初九
  [
    new RegExp(
      `(^|[^\\d./-]|\\D[./-])(${YEAR})${SEP}(\\d{1,2}|[一二三四五六七八九十](?=,))${SEP}(\\d{1,2}|初[一二三四五六七八九十])(?!点)${NO_HOUR}`,
      'gi',
    ),
    ([, , y, m = '', d]) => date([Number(y)], cnMonth(m), cnNum(d)),
  ],
  // 23 07 1983; 15,4,1979; 12.1 2002; 3/22 1975
  [
    new RegExp(`(^|[^\\d./:-])(\\d{1,2})${SEP}(\\d{1,2})${SEP}(${YEAR})(?!\\d|[./:-]\\d)`, 'g'),
    ([, , a, b, y], hints) =>
      isDay(Number(a), Number(b)) || isDay(Number(b), Number(a))
        ? { kind: 'date', ways: dayAndMonth(Number(a), Number(b), [Number(y)], hints).ways, leap: false }
        : undefined,
  ],
]

const FEASTS: Readonly<Record<string, readonly [month: number, day: number]>> = {
  ...{
    双十: [10, 10],
    光棍: [11, 11],
    香港回归: [7, 1],
    年初一: [1, 1],
    五四青年节: [5, 4],
    青年节: [5, 4],
    植树节: [3, 12],
  },
}

export const FEAST_DAYS: readonly LooseForm[] = [
  // 除夕夜生，1985年; Chinese New Year's Eve 2004
  [
    new RegExp(`()(?:${EVE}|\\b(?:(?:chinese|lunar) new year|cny).?s? eve(?![a-z]))`, 'gi'),
    () => ({ kind: 'day', m: 12, d: 30, leap: false, isEve: true }),
  ],
  // 三月二十八八三年, 二月十八一九五七年
  [
    new RegExp(`(^|\\D)(闰?)(${MONTH_NUMBER})月(${CN_DAY})(?=${CN}{2}(?:${CN}{2})?年)`, 'g'),
    ([, , leap, m = '', d]) => day(cnMonth(m), cnNum(d), !!leap),
  ],
  [
    new RegExp(
      `(^|[^零〇一二三四五六七八九十])(${Object.keys(FEASTS).join('|')}|${FEAST})节?(?![零〇一二三四五六七八九十](?!天)|月)`,
      'g',
    ),
    ([, , word = '']) => {
      const { m, d } = FEASTS[word] ? { m: FEASTS[word][0], d: FEASTS[word][1] } : dayOfFeast(word)
      return day(m, d)
    },
  ],
  // 2nd day of Chinese New Year, CNY day 2
  [
    new RegExp(
      `(^|[^a-z\\d])(?:(\\d{1,2})(?:st|nd|rd|th)(?: day)? of )?(?:${ENGLISH_FEASTS.map(([word]) => `(${word})`).join('|')})(?: day(?: (\\d))?)?(?![a-z\\d])`,
      'gi',
    ),
    ([, , before, ...words]) => {
      const behind = words[ENGLISH_FEASTS.length]
      const [, m, d] = ENGLISH_FEASTS[words.findIndex(Boolean)]!
      return day(m, Number(before ?? behind ?? d))
    },
  ],
]

/** What is a day only where no other is told: 12/19, 06-15, 10.08, 0823. */
export const LOOSE_DAYS: readonly LooseForm[] = [
  [
    /(^|[^\d./:-])(\d{1,2})([./-])(\d{1,2})(?![\d./:-])/g,
    ([, , a, , b]) => day(Number(a), Number(b)) ?? day(Number(b), Number(a)),
  ],
  [/(^|[^\d./:-])(0[1-9]|1[0-2])([0-2]\d|3[01])(?!\d|年|[./:-]\d)/g, ([, , m, d]) => day(Number(m), Number(d))],
]

export const LOOSE_YEARS: readonly LooseForm[] = [
  // 1961.05; b.1981
  [
    new RegExp(`(^|[^\\d./:-]|\\D[.:])(${YEAR})(?!\\d|[./-]\\d{1,2}[./-]\\d)`, 'g'),
    ([, , y]) => ({ kind: 'year', years: [Number(y)] }),
  ],
  [/(^|[^a-z])(?:minguo|roc)(?: year)? (\d{2,3})(?!\d)/gi, ([, , y]) => ({ kind: 'year', years: [Number(y) + 1911] })],
  // 甲子年生
  [
    new RegExp(`()([${STEMS}][${BRANCHES}])年`, 'g'),
    ([, , pillar], { year = 2030 }) => {
      const years = Array.from({ length: 110 }, (_, i) => year - i).filter(y => yearPillar(y) === pillar)
      return years.length ? { kind: 'year', years } : undefined
    },
  ],
]
/** 我89，老公87: where days wait for their years; 今年35 and aged 35 are none. */
export const BARE_YEAR: LooseForm = [
  /(^|(今年|虚岁|周岁|年龄|\b(?:aged?|i.?m|am|is|turn(?:ed|ing|s)?)\b)[\s:是]{0,2}|[^\d.:/-])(\d\d)(?=$|[\s,;。的后属女男还])(?!\s?(?:years?|yrs?|yo)\b)/gi,
  ([, , age, y], hints) => (!age && Number(y) > 31 ? { kind: 'year', years: yearsOf(y!, hints) } : undefined),
]

export const LOOSE_MONTHS: readonly LooseForm[] = [
  [new RegExp(`(${TAKEN}[./-])(\\d{1,2})(?![\\d./:-])`, 'g'), ([, , m]) => month(Number(m))],
  [
    /(^|\D)(?:month (\d{1,2})|(\d{1,2})(?:st|nd|rd|th) (?:lunar |leap )?(?:month|moon))(?![a-z\d])/gi,
    ([, , behind, before]) => month(Number(behind ?? before)),
  ],
  [new RegExp(`(^|[^a-z])${MONTH}(?![a-z])`, 'gi'), ([, , name]) => month(monthOf(name))],
]

export const LOOSE_MONTH_DAYS: readonly LooseForm[] = [
  [/(^|[^a-z])day (\d{1,2})(?!\d)/gi, ([, , d]) => dayOfMonth(Number(d))],
  [/(^|[^\da-z])(?:the )?(\d{1,2})(?:st|nd|rd|th)(?![a-z])/gi, ([, , d]) => dayOfMonth(Number(d))],
]
/** 好像27; 对，二十一: where a month waits for its day. */
export const BARE_DAY: LooseForm = [
  /(^|[^\d零〇一二三四五六七八九十./:-])(\d{1,2}|二?十[一二三四五六七八九]|[二三]十)(?![\d./:岁点个月年几多来-])/g,
  ([, , d]) => dayOfMonth(cnNum(d)),
]
