/** A line in clauses: who each of them speaks of, and what it tells of a birth. */
import { birthsAmong, isNote } from './birth.ts'
import { isOfDate, isTimeOfElse } from './birth_time.ts'
import { DAY_ALONE, LONE_YEAR, MONTH_ALONE } from './date_forms.ts'
import { type Day, datePieces, type FoundAt } from './dates.ts'
import { EVENT } from './events.ts'
import { whoInRest } from './lines.ts'
import { type Mention, mentionsIn } from './mentions.ts'
import { cnMonth } from './numerals.ts'
import { PILLAR, parsePillars } from './pillars.ts'
import type { ImportDeps } from './shapes.ts'
import { take, taken } from './taking.ts'
import { attempt } from './texts.ts'
import { timesIn } from './times.ts'
import type { Mark } from './who.ts'

export interface Span {
  from: number
  to: number
}

export interface Clause extends Span {
  /** What stands before it: the start of a line, a full stop or the like, a comma, nothing. */
  after: 'line' | 'stop' | 'comma' | ''
  mentions: Mention[]
  genders: Mark[]
  /** Whole dates of births, days and years that stand alone, times of day. */
  dates: (Span & { y: number; m: number; d: number })[]
  days: Span[]
  years: Span[]
  times: Span[]
}

/** What was said is put right, or left open. */
const DOUBTED =
  /不对|不是|[写说记打填弄搞]错|更正|改[成为]|应该|其实|实际|真[实的那]|身份证|户口|证件|或者?|还是|要么|生日是|也就是|好像|可能|说不定|说是|写的?是|记得是|前一天|后一天|actually|sorry|\bor\b/i
/** The same person's date once more: right, wrong, or by another calendar. */
export const AGAIN = new RegExp(`${DOUBTED.source}|[农阴旧公阳新]历|lunar|solar`, 'i')
/** The same at the beginning of a clause: what follows is said of whoever was spoken of. */
export const RATHER =
  /^[\s,]?(?:但是?|那|而)?(?:其实|实际|真[实的那正]|不对|更正|应该|就|[哦啊呃]不|[^,;。\d]{0,4}错了|[写说记打填弄搞]错|(?:sorry|correction|actually|no|typo|wait|oops|i mean|make that)\b|→)/i
const STOP = /[;。!！?？|]/
const COMMA = /[,、]/
/** The clauses of a line; their places count from `start`. */
export function clausesOf(plain: string, start: number, deps: ImportDeps): Clause[] {
  const pieces = datePieces(plain)
  const byPlace = (a: Span, b: Span) => a.from - b.from
  pieces.found.sort(byPlace)
  const dates = ownDates(pieces.found, plain, deps)
  const years: Span[] = []
  const days: Span[] = [...pieces.days]
  let rest = take(pieces.rest, LONE_YEAR, (_, from, to) => years.push({ from, to }) > 0)
  // 大宝是1月份生的，2016年1月9日
  const isSaid = (month: string) => pieces.found.some(({ ways }) => ways.some(([, m]) => m === cnMonth(month)))
  rest = take(rest, MONTH_ALONE, ([, , month = ''], from, to) => isSaid(month) || days.push({ from, to }) > 0)
  rest = take(rest, DAY_ALONE, (_, from, to) => days.push({ from, to }) > 0)
  const found = timesIn(parsePillars(plain) ? rest.replace(PILLAR, taken) : rest)
  // the moment of a note is nobody's birth
  const own = new Set(dates.map(({ from }) => from))
  const noted = pieces.found.filter(({ from }) => !own.has(from))
  const times = found.times.filter(
    time => !noted.some(date => isOfDate(time, date, plain)) && !isTimeOfElse(rest, time),
  )
  const marks = whoInRest(found.rest, deps)
  days.sort(byPlace)
  const facts = [...pieces.found, ...pieces.days, ...years, ...found.times].sort(byPlace)

  const signs = signsOf(plain, facts)
  const isSign = (at: number) => signs.has(at)
  const mentions = mentionsIn(found.rest, marks, isSign)
  const genders = marks.filter(({ kind }) => kind === 'gender')
  const cuts = cutsOf(plain, signs, mentions, genders, dates, facts)
  const starts = cuts.map(({ at }) => at)
  const within = <T extends Span>(spans: readonly T[]) =>
    parted(
      spans.map(span => ({ ...span, from: span.from + start, to: span.to + start })),
      starts.map(at => at + start),
    )
  const [who, sexes, births, clocks] = [within(mentions), within(genders), within(dates), within(times)]
  const [monthDays, loneYears] = [within(days), within(years)]
  return cuts.map(({ at, after }, i): Clause => {
    const isOwn = (span: Span) => !isOfElse(plain, span.from - start, span.to - start)
    return {
      ...{
        from: start + at,
        to: start + (starts[i + 1] ?? plain.length),
        after,
        mentions: who[i]!,
        genders: sexes[i]!,
        times: clocks[i]!,
      },
      dates: births[i]!.map(({ from, to, ways: [[y, m, d] = [0, 0, 0]] }) => ({ from, to, y, m, d })),
      days: monthDays[i]!.filter(isOwn),
      years: loneYears[i]!.filter(isOwn),
    }
  })
}

/** Whether a day or a year is that of a wedding, a move and the like: the words beside it say so. */
function isOfElse(plain: string, from: number, to: number): boolean {
  const [before, behind] = [
    /[^\d\s,;。]{0,5}$/.exec(plain.slice(0, from))![0],
    /^[^\d\s,;。]{0,8}/.exec(plain.slice(to))![0],
  ]
  const words = `${before} ${behind}`
  return EVENT.test(words) && !/生(?![病的]?[了孩])/.test(words)
}

/** Spans in the order of a text, parted where its pieces start. */
function parted<T extends Span>(spans: readonly T[], starts: readonly number[]): T[][] {
  const groups: T[][] = starts.map(() => [])
  let i = 0
  for (const span of spans) {
    while (i + 1 < starts.length && starts[i + 1]! <= span.from) i++
    groups[i]!.push(span)
  }
  return groups
}

/** 2012年3月4日生了儿子 */
export const BORE = /^[^,;。\n]{0,6}生[了下]?(?:一?个)?(?=儿子|女儿|闺女|老[大二三]|男|女|小公主)/

/** The dates that tell a birth of their own: none that only says when a note was written, or repeats the last in the other calendar. */
function ownDates(found: readonly FoundAt[], plain: string, deps: ImportDeps): FoundAt[] {
  const all = found.map(date => ({ ...date, days: readingsOf(date), named: '' as const }))
  const told = birthsAmong(all, plain)
  const dates = all.filter(date => told.includes(date) || BORE.test(plain.slice(date.to, date.to + 16)))
  const solar = (day: Day) => {
    const found = day.lunar ? attempt(() => deps.solarDay?.(day), undefined) : day
    return found && [found.y, found.m, found.d].join('-')
  }
  const births: typeof dates = []
  dates.forEach((date, i) => {
    const [last, next] = [births[births.length - 1], dates[i + 1]]
    if (next && isNote(date, next, plain)) return
    const near = last && date.from - last.to < 12
    const isSame =
      near && date.days.some(day => last.days.some(other => day.lunar !== other.lunar && solar(day) === solar(other)))
    // 昭和62年9月23日 = 1987/9/23
    const isEqual =
      near &&
      /^\s?(?:=|即|也?就是|\()\s?$/.test(plain.slice(last.to, date.from)) &&
      solar(date.days[0]!) === solar(last.days[0]!)
    if (!isSame && !isEqual) births.push(date)
  })
  return births
}

/** A date as either calendar may read it. */
const readingsOf = ({ ways, leap = false }: FoundAt): Day[] =>
  ways.flatMap(([y, m, d]) => [false, true].map(lunar => ({ y, m, d, leap, lunar })))

/** Where signs part a line; those within a date or a time don't. */
function signsOf(plain: string, facts: readonly Span[]): Map<number, 'stop' | 'comma'> {
  const signs = new Map<number, 'stop' | 'comma'>()
  let next = 0
  let closed = -1
  for (let at = 0; at < plain.length; at++) {
    while (next < facts.length && facts[next]!.to <= at) next++
    const fact = facts[next]
    if (fact && fact.from <= at) {
      at = fact.to - 1
      continue
    }
    const char = plain.charAt(at)
    // 大宝(2012-10-11 12:13,男) is one
    if (char === '(') closed = plain.indexOf(')', at)
    if (at < closed && closed - at < 40 && COMMA.test(char)) continue
    if (STOP.test(char) || (char === '.' && /^\s\p{L}/u.test(plain.slice(at + 1, at + 3)))) signs.set(at, 'stop')
    else if (COMMA.test(char)) signs.set(at, 'comma')
    else if (/[/&]/.test(char) && plain.charAt(at - 1) === ' ' && plain.charAt(at + 1) === ' ') signs.set(at, 'stop')
  }
  return signs
}

interface Cut {
  at: number
  after: Clause['after']
}

/** Where clauses begin: behind signs, and where without a sign somebody else is spoken of. */
function cutsOf(
  plain: string,
  signs: ReadonlyMap<number, 'stop' | 'comma'>,
  mentions: readonly Mention[],
  genders: readonly Mark[],
  dates: readonly Span[],
  facts: readonly Span[],
): Cut[] {
  const cuts: Cut[] = [{ at: 0, after: 'line' }]
  for (const [at, sign] of signs) cuts.push({ at: at + 1, after: sign })
  const heads = cuts.map(({ at }) => at)
  const subjects = mentions.filter(({ predicate, joined, way }) => !predicate && !joined && way !== 'aside')
  const [births, whos, sexes, said] = [dates, subjects, genders, facts].map(spans => parted(spans, heads)) as [
    Span[][],
    Mention[][],
    Mark[][],
    Span[][],
  ]
  heads.forEach((from, i) => {
    const [own, who] = [births[i]!, whos[i]!]
    const all = [...who, ...sexes[i]!].sort((a, b) => a.from - b.from)
    if (!all.length && own.length < 2) return
    const cut = (at: number) => cuts.push({ at, after: '' })
    // 曹静，1960.2.16 外婆 1973.10.14 老公何涛，1956.2.14: the first date is hers, the last word his
    const isAround =
      (cuts[i]!.after === 'comma' && !births[i - 1]!.length && whos[i - 1]!.length + sexes[i - 1]!.length > 0) ||
      (cuts[i + 1]?.after === 'comma' && births[i + 1]?.length === 1 && !whos[i + 1]!.length)
    // 1990-5-6 男 张三 1992-3-4 女 李四
    const isBehind =
      !isAround &&
      own.length > 1 &&
      all.length > 0 &&
      all[0]!.from > own[0]!.from &&
      all[all.length - 1]!.from > own[own.length - 1]!.from
    // 1969年4月1日 男 要和1973年8月8日的合伙人
    const isApart = (date: Span, at: number) =>
      !AGAIN.test(plain.slice(own[at]!.to, date.to + 4)) &&
      !all.some(one => one.from >= own[at]!.to && one.from < date.from)
    own.slice(1).forEach((date, at) => {
      if (isBehind || isApart(date, at)) cut(date.from)
    })
    if (isBehind) return
    let last = from
    let spoken = false
    let [fact, date, next] = [0, 0, 0]
    for (const one of all) {
      while (said[i]![fact] && said[i]![fact]!.from < one.from) fact++
      while (own[date] && own[date]!.from < one.from) date++
      while (who[next] && who[next]!.from <= one.from) next++
      const isAfter = fact > 0 && said[i]![fact - 1]!.from >= last
      const isWho = 'way' in one
      // 男 1978/12/03 戌时 女 1980/06/25 辰时; 母：… 父：… 女：韩冰
      const isBetween =
        date > 0 && own[date - 1]!.from >= last && (own[date]?.from ?? plain.length) < (who[next]?.from ?? plain.length)
      // 3月2日 大舅生日 1955年: a birth in two halves
      const isHalf = !spoken && last === from && !own.length && cuts[i]!.after === 'line'
      const begins = isHalf
        ? false
        : isWho
          ? !one.born && (isAfter || spoken)
          : isBetween || (isAfter && plain.charAt(one.to) === ':')
      if (begins) {
        cut(one.from)
        last = one.from
        spoken = false
      }
      spoken ||= isWho
    }
  })
  return cuts.sort((a, b) => a.at - b.at)
}
