/**
 * What a text holds that may be part of somebody's birth: dates, days, months and years that stand alone, times of day.
 * Each is read exactly, and as many as possible are found; which of them belong to a birth is decided elsewhere.
 */
import { DAY_ALONE, type DateHints, LONE_YEAR, MONTH_ALONE, yearsOf } from './date_forms.ts'
import { datePieces, type FoundAt, IN_TEMPLES } from './dates.ts'
import { evenText } from './even_text.ts'
import { likeliest } from './likelier.ts'
import {
  BARE_DAY,
  BARE_YEAR,
  FEAST_DAYS,
  LOOSE_DATES,
  LOOSE_DAYS,
  LOOSE_MONTH_DAYS,
  LOOSE_MONTHS,
  LOOSE_YEARS,
  type LooseForm,
} from './loose_dates.ts'
import { LONE_HOUR, LOOSE_TIMES, TIMES_BEHIND_DATES } from './loose_times.ts'
import { beside } from './next_day.ts'
import { cnMonth, cnNum } from './numerals.ts'
import type { Part, Way } from './part.ts'
import { BRANCHES, STEMS } from './pillars.ts'
import { take } from './taking.ts'
import { LUNAR, SOLAR } from './texts.ts'
import { timesIn } from './times.ts'

export type { Part } from './part.ts'

/** Only where somebody counts from 1911, a year may be one of the republic; 四十三年 is not said of others. */
const REPUBLIC =
  /民国|国历|民\d|1[012]\d年|年次|台[北中南东]|高雄|新竹|桃园|嘉义|屏东|宜兰|彰化|基隆|花莲|苗栗|云林|南投|[二三四五六七八九]十[一二三四五六七八九]?年.{0,6}月/
const DAY_FIRST = /\bdd?\W?mm|day first|先日后月/i

const OF_PILLAR = new RegExp(`^[${STEMS}][${BRANCHES}]年`)

/** What a date may mean; none for 1963. 8-45. */
function waysOf({ from, to, ways: written, script }: FoundAt, text: string, year: number): Way[] {
  let ways = written.filter(([, m, d]) => m > 0 && m < 13 && d > 0 && d < 32)
  // 己巳年五月二十七 of somebody who is very old
  if (OF_PILLAR.test(text.slice(from, to))) {
    const before = ways.map(([y, m, d]): Way => [y - 60, m, d])
    ways = [...ways, ...before.filter(([y]) => y > year - 110 && !ways.some(([own]) => own === y))]
  }
  // 端午节后一天
  return beside(ways, script === 'lunar', text.slice(to, to + 8))
}

/** Whether nothing in the text tells in which calendar a day is. */
const isOpen = ({ script }: FoundAt, text: string) =>
  (script === 'open' || (script !== 'lunar' && IN_TEMPLES.test(text))) && !LUNAR.test(text) && !SOLAR.test(text)

/** The parts of a text that `plainText` has given, in its order. `year` is the present one, `known` what the whole text tells of its dates. */
export function partsIn(written: string, year: number, known: DateHints = {}): Part[] {
  const text = evenText(written)
  const hints: DateHints = {
    year,
    republic: REPUBLIC.test(text) ? 'maybe' : known.republic,
    order: DAY_FIRST.test(text) ? 'day' : known.order,
  }
  const parts: Part[] = []
  const count = (kind: Part['kind']) => parts.filter(part => part.kind === kind).length
  const { found, days, rest } = datePieces(text, hints)
  let left = rest
  const takeAll = (...forms: readonly LooseForm[]) => {
    for (const [form, read] of forms)
      left = take(left, form, (groups, from, to) => {
        const isBehindDate = () => parts.some(part => part.kind === 'date' && part.to <= from && from - part.to < 8)
        const held = read(groups, hints, isBehindDate)
        return !!held && parts.push({ ...held, from, to }) > 0
      })
  }

  for (const date of found) {
    const { from, to, leap = false, isEve, feastIn } = date
    const ways = waysOf(date, text, year)
    if (ways.length)
      parts.push({ kind: 'date', from, to, ways, leap, isEve, feastIn, ...(isOpen(date, text) && { isOpen: true }) })
    else left = left.slice(0, from) + text.slice(from, to) + left.slice(to)
  }
  for (const { from, to, m, d, leap } of days) parts.push({ kind: 'day', from, to, m, d, leap })
  takeAll(...LOOSE_DATES, ...TIMES_BEHIND_DATES)
  if (!count('date') && !count('day')) takeAll(...LOOSE_DAYS)
  takeAll(...FEAST_DAYS)
  takeAll([LONE_YEAR, ([, , number = '']) => ({ kind: 'year', years: yearsOf(number, hints) })])
  // 不到六点五点五十: the second pass finds what stands right behind the first
  for (let pass = 0; pass < 2 && (!pass || /[\d一二三四五六七八九十]点/.test(left)); pass++) {
    const { times: found, rest } = timesIn(left)
    for (const { from, to, times } of found) if (times.length) parts.push({ kind: 'time', from, to, times })
    left = rest
  }
  takeAll(...LOOSE_TIMES, ...LOOSE_YEARS)
  if (count('year') < count('day')) takeAll(BARE_YEAR)
  if (!count('time')) takeAll(LONE_HOUR)
  takeAll(
    [MONTH_ALONE, ([, , month = '']) => ({ kind: 'month', m: cnMonth(month) })],
    ...LOOSE_MONTHS,
    [DAY_ALONE, ([, , ...days]) => ({ kind: 'dayOfMonth', d: cnNum(days.find(Boolean)) })],
    ...LOOSE_MONTH_DAYS,
  )
  if (count('month') && !count('dayOfMonth')) takeAll(BARE_DAY)
  for (const part of parts) {
    // 七夕前一天
    if (part.kind === 'day')
      [[, part.m, part.d]] = beside([[year, part.m, part.d]], true, text.slice(part.to, part.to + 8)) as [Way]
    while (/[\s,:]/.test(text.charAt(part.from))) part.from++
    while (/[\s,(]/.test(text.charAt(part.to - 1))) part.to--
  }
  return likeliest(
    parts.sort((a, b) => a.from - b.from),
    text,
    !!hints.republic,
  )
}
