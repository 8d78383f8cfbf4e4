/** Which parts of a labelled text belong to whose birth: what the label tells is looked for among the parts found. */
import type { Part, Way } from '../../src/archive/import/part.ts'
import { BRANCHES } from '../../src/archive/import/pillars.ts'
import type { Time } from '../../src/archive/import/time_forms.ts'
import { type Person, solarDay } from './labels.ts'

/** Parts are named by their places in the list of all parts. */
export interface Day {
  /** The date, or the day or day of a month that stands apart from its year. */
  at: number
  calendar: 'solar' | 'lunar' | '?'
  /** Which of its readings is right; 2 when the text leaves it open. */
  way: number
  years: number[]
  months: number[]
}

export interface Owned extends Omit<Day, 'at'> {
  person: Person
  /** Where somebody has only a time or a year of their own: the day that they share. */
  days: number[]
  /** Undefined when one is told but was not found. */
  times: number[] | undefined
}

export interface Owners {
  /** By the part that nobody else has; undefined where it can't be said whose it is. */
  births: Map<number, Owned | undefined>
  /** Whether somebody is told of whose birth was not found. */
  isMissing: boolean
}

interface Candidate {
  person: Person
  days: Day[]
  times: number[]
}

export function ownersOf(parts: readonly Part[], people: readonly Person[]): Owners {
  const candidates = people.map(person => ({ person, days: daysOf(person, parts), times: timesOf(person, parts) }))
  takeLeftDate(candidates, parts)
  const found = candidates.filter(({ days }) => days.length)
  const owners: Owners = { births: new Map(), isMissing: found.length < candidates.length }
  const sharing = new Map<string, Candidate[]>()
  for (const candidate of found) {
    const key = candidate.days.map(({ at }) => at).join()
    sharing.set(key, [...(sharing.get(key) ?? []), candidate])
  }
  for (const group of sharing.values()) share(group, owners)
  return owners
}

/** Gives each of those who were born on the same day what is theirs alone. */
function share(group: readonly Candidate[], owners: Owners): void {
  const give = (at: number, { person, times }: Candidate, { at: _, ...day }: Day, days: number[] = []) =>
    owners.births.set(at, { ...day, person, days, times: times.length || !person.time ? times : undefined })
  const { days } = group[0]!
  const each = days.length / group.length
  // they have dates of their own, which look alike
  if (Number.isInteger(each)) {
    group.forEach((one, i) => {
      for (const day of one.days.slice(i * each, (i + 1) * each)) give(day.at, one, day)
    })
    return
  }
  const places = days.map(({ at }) => at)
  // twins have only their hours, and others their years
  for (const own of [group.map(({ times }) => times[0]), group.map(one => one.days[0]!.years[0])]) {
    if (own.includes(undefined) || new Set(own).size < own.length) continue
    group.forEach((one, i) => {
      give(own[i]!, one, one.days[0]!, places)
    })
    return
  }
  owners.isMissing = true
  for (const at of places) owners.births.set(at, undefined)
}

/** The only date that is left belongs to the only one whose birth must be asked. */
function takeLeftDate(candidates: readonly Candidate[], parts: readonly Part[]): void {
  const taken = new Set(candidates.flatMap(({ days }) => days.map(({ at }) => at)))
  const left = placesOf(parts, (part, at) => part.kind === 'date' && !taken.has(at))
  const open = candidates.filter(({ person }) => !person.born)
  if (left.length === 1 && open.length === 1)
    open[0]!.days = [{ at: left[0]!, calendar: '?', way: 2, years: [], months: [] }]
}

const placesOf = (parts: readonly Part[], isOne: (part: Part, at: number) => boolean): number[] =>
  parts.flatMap((part, at) => (isOne(part, at) ? at : []))

function daysOf({ born }: Person, parts: readonly Part[]): Day[] {
  if (!born) return []
  const whole = parts.flatMap((part, at) => {
    const read = part.kind === 'date' && readingOf(born, part)
    return read ? { ...read, at, years: [], months: [] } : []
  })
  return whole.length ? whole : daysApart(born, parts)
}

type Born = NonNullable<Person['born']>

/** By which calendar and reading a date is that day. */
function readingOf({ day, solar, isLunar }: Born, { ways, leap }: Part & { kind: 'date' }) {
  const [own, other] = isLunar ? (['lunar', 'solar'] as const) : (['solar', 'lunar'] as const)
  const placeOf = (wanted: Way, among: readonly (Way | undefined)[]) =>
    among.findIndex(way => way?.join() === wanted.join())
  const way = placeOf(day, ways)
  if (way >= 0) return { calendar: own, way }
  const otherWay = placeOf(solar, isLunar ? ways : ways.map(one => solarDay(one, leap)))
  return otherWay >= 0 ? { calendar: other, way: otherWay } : undefined
}

/** A day that stands apart from its year or month: 我和妹妹都是三月的,我5号,她9号 */
function daysApart({ day: [y, m, d], isLunar }: Born, parts: readonly Part[]): Day[] {
  const yearsOf = (part: Part) =>
    part.kind === 'year' ? part.years : part.kind === 'date' ? part.ways.map(([year]) => year) : []
  /** Those of one kind, or else all. */
  const first = (kind: Part['kind'], all: number[]) => {
    const own = all.filter(at => parts[at]!.kind === kind)
    return own.length ? own : all
  }
  const years = first(
    'year',
    placesOf(parts, part => yearsOf(part).includes(y)),
  )
  if (!years.length) return []
  const calendar = isLunar ? ('lunar' as const) : ('solar' as const)
  const about = { calendar, way: yearsOf(parts[years[0]!]!).indexOf(y), years }
  const days = placesOf(parts, part => part.kind === 'day' && part.m === m && part.d === d)
  if (days.length) return days.map(at => ({ at, ...about, months: [] }))
  const hasMonth = (part: Part) => ('ways' in part ? part.ways.some(way => way[1] === m) : 'm' in part && part.m === m)
  const months = first('month', placesOf(parts, hasMonth))
  const ofMonth = placesOf(parts, part => part.kind === 'dayOfMonth' && part.d === d)
  return months.length ? ofMonth.map(at => ({ at, ...about, months })) : []
}

function timesOf({ time }: Person, parts: readonly Part[]): number[] {
  if (!time) return []
  const timesAt = (readings?: number) =>
    placesOf(
      parts,
      part => part.kind === 'time' && part.times.slice(0, readings).some(reading => isTime(time, reading)),
    )
  const likeliest = timesAt(1)
  return likeliest.length ? likeliest : timesAt()
}

function isTime(told: string, { h, mi, zhi }: Time): boolean {
  if (told.includes(':')) return told === [h, mi].map(number => String(number).padStart(2, '0')).join(':')
  if (told === '早子') return h === 0
  if (told === '夜子') return h === 23
  return told === zhi || told === BRANCHES.charAt(((h + 1) >> 1) % 12)
}
