/** What several times in a text say of each other: one may be rough and the other exact, or they contradict each other. */
import { BRANCHES } from './pillars.ts'
import { branchOf, doubleHour, type Time, type TimeAt } from './time_forms.ts'

export const isSame = (a: Time, b: Time) => a.h === b.h && a.mi === b.mi && a.turn === b.turn

/** Two times that stand side by side: one says what the other leaves open, or they contradict each other. */
export function together(a: TimeAt, b: TimeAt): TimeAt {
  const [x, y] = [a.times[0], b.times[0]]
  const span = { from: a.from, to: b.to, loose: false }
  if (!x || !y) return { ...(x ? a : b), ...span }
  // 子时（0点到1点）, 夜里12点半（早子时）
  if (x.zhi === '子' && y.early) return { ...span, times: [x.turn ? { h: 0, mi: x.turn } : y] }
  const [branch, exact, isFirst] = x.zhi && x.turn === undefined ? [x, b, true] : [y, a, false]
  if (branch.zhi && branch.turn === undefined && !exact.times[0]?.zhi) {
    const inside = (time: Time) => branchOf(time) === BRANCHES.indexOf(branch.zhi!)
    const whole = exact.times.find(inside)
    if (whole) return { ...span, times: [whole] }
    const [time] = exact.times
    if (exact.loose && time) {
      const later = { ...time, h: (time.h + 12) % 24 }
      // 戌时 8点 is said of the evening; 8点（戌时） may be a mistake in either
      if (inside(later)) return { ...span, times: isFirst ? [later] : [later, time] }
    }
    return { ...span, times: [...exact.times, branch] }
  }
  const all = [...a.times, ...b.times]
  return { ...span, times: all.filter((time, i) => all.findIndex(other => isSame(time, other)) === i) }
}

/** What may stand between two times that belong together. */
const BESIDE = /^(?:[\s,、()/]|或者?|还是|[也不]?就是|要么|即|大概|大约|约|左右|多|钟|生|出生|or){0,4}$/

/** 19:00-19:30 lies within one double hour, 11 pm - 1 am is one, and 7:30-9:30 may be either of two. */
function spanOf(a: TimeAt, b: TimeAt, text: string): TimeAt | undefined {
  let [from, to] = [a.times[0], b.times[0]]
  if (!from || !to || from.zhi || to.zhi || !/^\s?[-—–~至到]+\s?$/.test(text.slice(a.to, b.from))) return undefined
  // in 7:30-8:30 pm, and in 晚上7:30-8:30, the part of the day is said of both
  if (a.loose && !b.loose && from.h < 12 && from.h + 12 <= to.h) from = { ...from, h: from.h + 12 }
  if (b.loose && !a.loose && to.h < Math.min(from.h, 12) && to.h + 12 >= from.h) to = { ...to, h: to.h + 12 }
  const span = { from: a.from, to: b.to, loose: a.loose && b.loose }
  const isWhole = from.h % 2 === 1 && !from.mi && !to.mi && (to.h - from.h + 24) % 24 === 2
  if (isWhole) return { ...span, times: [doubleHour(BRANCHES.charAt(branchOf(from)))] }
  const isWithin = branchOf(from) === branchOf(to) && (from.h < 23 || to.h === 23)
  return { ...span, times: isWithin ? [from] : [from, to] }
}

/** The times of a text in groups that say one thing. */
export function grouped(times: readonly TimeAt[], text: string): TimeAt[] {
  const groups: TimeAt[] = []
  for (const time of times) {
    const last = groups[groups.length - 1]
    const isBeside = last && time.from - last.to < 12 && BESIDE.test(text.slice(last.to, time.from))
    const span = last && spanOf(last, time, text)
    if (span) groups[groups.length - 1] = span
    else if (isBeside) groups[groups.length - 1] = exactOf(last, time, text) ?? together(last, time)
    else groups.push(time)
  }
  return groups
}

const minutesOf = ({ h, mi, turn }: Time) => (turn === undefined ? h * 60 + mi : 0)
const EITHER = /^\s?[-—–~至到]|还是|或|要么|[一另]个|\bor\b/

/** 早上不到8点，7点50吧: the exact time of two that tell the same. `undefined` when they tell of different ones. */
export function exactOf(a: TimeAt, b: TimeAt, text = ''): TimeAt | undefined {
  const isExact = ({ times: [time] }: TimeAt) => !!time?.mi && !time.zhi
  if (EITHER.test(text.slice(a.to, b.from))) return undefined
  // 11点，是晚上的11点
  const [x, y] = [a.times[0], b.times[0]]
  if (x && y && a.loose !== b.loose && x.h % 12 === y.h % 12 && x.mi === y.mi && !x.zhi && !y.zhi)
    return a.loose ? b : a
  if (isExact(a) === isExact(b)) return undefined
  const [rough, exact] = isExact(a) ? [b, a] : [a, b]
  const [about] = rough.times
  if (!about || (about.zhi && about.turn === undefined)) return undefined
  // 过12点，0点半
  const times = nearTo(about, exact) ?? (rough.loose ? nearTo({ ...about, h: (about.h + 12) % 24 }, exact) : undefined)
  return times && { ...exact, loose: exact.loose && rough.loose, times }
}

/** The reading of a time within the hour that a rough one names, or just before it; one without a half of the day may be in either. */
export function nearTo(about: Time, { times, loose }: TimeAt): Time[] | undefined {
  const near = times
    .flatMap(time => (loose ? [time, { ...time, h: (time.h + 12) % 24 }] : time))
    .find(way => {
      const later = (minutesOf(way) - minutesOf(about) + 1440) % 1440
      return later < 60 || later >= 1420
    })
  return near && [near]
}
