/** Which reading of a part is the likeliest, by what the rest of the text tells. */
import type { Part } from './part.ts'
import { branchOf, clock, type Time } from './time_forms.ts'

const LATE =
  /下[午昼晡]|午后|后半?晌|傍晚|黄昏|[晚夜]|擦黑|天黑|中午|p\.?\s?m(?![a-z])|evening|noon|night|arvo|tarde|noche|soir|mlm/i
const TELLS_HALF = /[早晚晨朝夜午晌黑晡]|[ap]\.?\s?m|ing|noon|night|nite|arvo|\d\s?[ap]$|tarde|no[ci]|soir|midi|mlm/i
/** 2009年10月29号下午，姐姐三点差五分 */
const APART = /(下午|晚上|夜里|傍晚)[^点:\d早晨上]*$/
const HAN = /[\u4e00-\u9fff]/
const IN_24 = /1[3-9]|2[0-4]|十[三四五六七八九]点|二十/

const minutes = ({ h, mi }: Time) => h * 60 + mi
/** So many minutes lie at most between times that tell of one event: 老大晚上八点零一，老二八点零四. */
const NEAR = 180
const isNear = (time: Time, last: Time | undefined) => {
  const away = last && last.h > 11 ? Math.abs(minutes(time) - minutes(last)) : 720
  return Math.min(away, 1440 - away) <= NEAR
}

/** A time with all its readings: 夜里十二点四十 is 0:40, and where a text speaks of the evening, 八点 may be 20:00. */
function timesOf({ from, to }: Part, times: Time[], text: string, last?: Time, hour?: Time): Time[] {
  const [first] = times
  const written = text.slice(from, to)
  const [, apart] = APART.exec(text.slice(Math.max(0, from - 30), from)) ?? []
  if (first?.turn) return [{ h: 0, mi: first.turn }, ...times]
  if (!first || first.zhi || times.length > 1 || TELLS_HALF.test(written) || /^0/.test(written)) return times
  // 9:00, and 晚上 stands somewhere else
  if (first.h > 12) return IN_24.test(written) ? times : [first, { ...first, h: first.h - 12 }]
  const later = { ...first, h: (first.h + 12) % 24 }
  const [then] = apart ? clock(first.h, first.mi, apart) : []
  if (then?.h === later.h && !then.zhi) return [later, first]
  const within = hour && [first, later].find(way => branchOf(way) === branchOf(hour))
  if (within) return [within]
  // 晚上八点零一 … 八点零四
  if (first.h && isNear(later, last)) return [later, first]
  return first.h && LATE.test(text) ? [first, later] : times
}

const isBeside = (a: Part, b: Part, text: string) =>
  /^[\s,(]{0,2}$/.test(text.slice(Math.min(a.to, b.to), Math.max(a.from, b.from)))

/** Whether a time lies in a double hour, and is more than its beginning. */
const isWithin = (time: Time, hour: Time) =>
  !time.zhi &&
  branchOf(time) === branchOf(hour) &&
  (time.h !== hour.h || time.mi > 0) &&
  (time.h === hour.h || !(hour.early || hour.late))

/** 23:30（夜子时）, 早子时 0:30: the time says all that the double hour beside it does. */
function exactly(parts: readonly Part[], text: string): void {
  const times = parts.filter((part): part is Part & { kind: 'time' } => part.kind === 'time')
  for (const part of times) {
    const [hour] = part.times
    if (!hour?.zhi) continue
    for (const other of times) {
      const exact = isBeside(part, other, text) && other.times.find(time => isWithin(time, hour))
      if (exact) part.times = other.times = [exact]
    }
  }
}

/** The ways with those first of which something is true. */
function first<T>(ways: T[], isTold: (way: T) => boolean): T[] {
  return ways.length > 1 ? [...ways.filter(isTold), ...ways.filter(way => !isTold(way))] : ways
}

/** 79年 beside 民国 is 1990. */
const ofRepublic = (years: readonly number[]) => (y: number) => years.some(own => y - own === 11 || y - own === -89)

/** The parts of a text in their order, each with its likeliest reading first. */
export function likeliest(parts: Part[], text: string, isOfRepublic: boolean): Part[] {
  const days = parts.filter(part => part.kind === 'day')
  const years = parts.flatMap(part => (part.kind === 'year' && part.years.length === 1 ? part.years : []))
  let last: Time | undefined
  for (const part of parts) {
    const written = text.slice(part.from, part.to)
    if (part.kind === 'time') {
      // 酉时6点10分, 3点半申时
      const hour = parts.find(other => other.kind === 'time' && other.times[0]?.zhi && isBeside(other, part, text)) as
        | typeof part
        | undefined
      part.times = timesOf(part, part.times, text, last, hour?.times[0])
      last = IN_24.test(written) ? undefined : part.times[0]
    }
    if (part.kind === 'year' && isOfRepublic) part.years = first(part.years, ofRepublic(part.years))
    if (part.kind !== 'date') continue
    last = undefined
    const isRepublican = ofRepublic(part.ways.map(([y]) => y))
    if (isOfRepublic) part.ways = first(part.ways, ([y]) => isRepublican(y))
    // where nobody writes Chinese, the year comes last: 12/3/08
    const [, year] = HAN.test(text) ? [] : (/^\d{1,2}\D\d{1,2}\D(\d\d)$/.exec(written) ?? [])
    if (year) part.ways = first(part.ways, ([y]) => y % 100 === Number(year))
    // what another part tells, too: 7/11/1990 (7 November); 庚午年八月十五, 1930年
    part.ways = first(part.ways, ([, m, d]) => days.some(day => day.m === m && day.d === d))
    part.ways = first(part.ways, ([y]) => years.includes(y))
  }
  exactly(parts, text)
  return parts
}
