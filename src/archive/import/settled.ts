/**
 * Whom a free text tells of, when two readers have looked at it: the trained one (`told.ts`) decides who is there, and
 * nobody is lost whom the rules (`people.ts`) have found by name.
 */
import { REALLY } from './amended.ts'
import { before } from './birth_time.ts'
import type { Day } from './dates.ts'
import { thisYear } from './row_birth.ts'
import { sexesSaid } from './sex_said.ts'
import type { FieldSet, ImportDeps, ImportedRecord } from './shapes.ts'
import { attempt } from './texts.ts'
import { saysNoTime } from './times.ts'
import type { Told } from './told.ts'
import { dayOf, daysOf, isSameDay, isSurelyBorn, type Person, type Ruled, weighed } from './weighed.ts'
import { familyGender } from './who.ts'

/** Another day that is less likely a birth is passed over. */
const PERHAPS = 0.15

/** A passage of a text, and who is told of there. */
export interface Read {
  text: string
  told: readonly Told[]
}

/** Gives a day in the calendar of the sun. */
type Solar = (day: Day) => { y: number; m: number; d: number } | undefined

/** The people of a text; `ruled` are those whom the rules have found in the whole of it. */
export function settled(passages: readonly Read[], ruled: readonly Ruled[], deps: ImportDeps): FieldSet[] {
  const solar: Solar = day => (day.lunar ? attempt(() => deps.solarDay?.(day), undefined) : day)
  const isPlace = (name: string) => !!attempt(() => deps.findPlace?.(name), undefined)
  const free = new Set(ruled)
  const rows = passages.flatMap(({ text, told: all }) => {
    const isReal = all.some(({ at }) => REALLY.test(before(text, at.is.from)))
    const told = all.filter(({ at }) => !isReal || !ON_PAPER.test(before(text, at.is.from)))
    const [likely, others] = [told.filter(isBorn), told.filter(one => !isBorn(one))]
    const found = personsOf(likely.length ? likely : others.slice(0, 1), ruled, solar).map((person, _, all) => {
      person.sharesTime = all.some(other => other !== person && other.time.is?.from === person.time.is?.from)
      person.mayHaveNoTime = (all.length < 2 || person.sharesTime) && saysNoTime(text, person.sharesTime)
      const same = ruledOf(person, Array.from(free), solar)
      if (same) free.delete(same)
      // of triplets the rules may know but one, and with them the day of all
      return weighed(text, person, same, isPlace, same ?? ruledOf(person, ruled, solar))
    })
    sexesSaid(
      text,
      found.map(({ name = '' }) => name),
    ).forEach((gender, i) => {
      if (gender) Object.assign(found[i]!, { gender, sex: undefined })
    })
    // another day that may be a birth is asked about
    const unused = likely.length ? others.find(({ at }) => at.sure > PERHAPS) : undefined
    if (unused) found[found.length - 1]!.unused = text.slice(unused.at.is.from, unused.at.is.to)
    return found
  })
  // whoever is alone may be called 老公, but 朋友 or 本人 tells nothing
  const [{ who = '' } = {}] = rows
  if (rows.length === 1 && !familyGender(who)) rows[0]!.who = ''

  const left = Array.from(free)
  const isDated = ({ outcome: { rec } }: Ruled) => !!rec && rec.cal !== 'ganzhi'
  // somebody with a name and a day is asked about before they are left out
  const unlikely = passages.flatMap(({ told }) => told.filter(one => !isBorn(one)))
  const names = new Set(rows.flatMap(({ name, names = [] }) => [name, ...names]))
  const isThere = (rec: ImportedRecord) =>
    rows.some(({ birth }) => birth?.date?.days.some(day => isSameDay(solar(day), solar(dayOf(rec)))))
  const missed = left.filter(one => {
    const { rec } = one.outcome
    if (!rec || !isDated(one)) return false
    // 他1990年出生，她1992年出生，都是5月6日
    const isUnlikely = unlikely.some(other => ruledOf(other, [one], solar))
    // We adopted Lily on 14 October 1997, her birthday is …
    if (rec.name && names.has(rec.name) && !isUnlikely) return false
    if (rows.length && rec.y! <= thisYear(deps.now) && !isThere(rec)) return true
    return rec.name && !names.has(rec.name) && isUnlikely
  })
  // births that are told by their pillars, and people without a day
  const undated = left.filter(one => !isDated(one)).slice(0, Math.max(0, ruled.length - rows.length - missed.length))
  return [
    ...rows,
    ...missed.map(({ fields }) => ({ ...fields, maybe: true as const })),
    ...undated.map(({ fields }) => fields),
  ]
}

/** 真实生日1990年5月6日，身份证写的1990年8月1日: beside the true day the one on paper is nobody's. */
const ON_PAPER = /(?:^我?|[,，。;；\s](?:但是?)?)(?:身[份分]证|户口|证件|护照|passport|id )/i

const isBorn = ({ at }: Told) => at.sure >= 0.5

/** What the rules say of a person. They may have taken a lunar day for a solar one. */
function ruledOf(person: Told, ruled: readonly Ruled[], solar: Solar): Ruled | undefined {
  const [day, ...ways] = daysOf(person)
  const inSun = solar(day)
  return (
    ruled.find(({ outcome: { rec } }) => rec && isSameDay(solar(dayOf(rec)), inSun)) ??
    ruled.find(({ outcome: { rec } }) => rec && isSameDay(dayOf(rec), day)) ??
    // 84.10.10 is in 1984 or in 1995
    ruled.find(({ outcome: { rec } }) => rec && ways.some(way => isSameDay(dayOf(rec), way)))
  )
}

/** Each person once: a day may be told in both calendars, and a wrong one beside the right one. */
function personsOf(told: readonly Told[], ruled: readonly Ruled[], solar: Solar): Person[] {
  const isSure = (one: Told) => isSurelyBorn(one, !!ruledOf(one, ruled, solar))
  const people: Person[] = []
  for (const one of told) {
    const [day] = daysOf(one)
    const name = one.names[0].is?.from
    const isOnDay = (other: Person) => isSameDay(solar(daysOf(other)[0]), solar(day))
    const isTheirs = (other: Person) => {
      const [sameTime, sameName] = [other.time.is?.from === one.time.is?.from, other.names[0].is?.from === name]
      if (isOnDay(other)) return sameName && (sameTime || !one.time.is || !other.time.is)
      // two who share a name or an hour are both sure to be somebody
      const isDoubtful = !isSure(one) || !isSure(other)
      return isDoubtful && sameName && (name !== undefined || (sameTime && other.gender.is === one.gender.is))
    }
    const known = people.find(isTheirs)
    if (!known) {
      people.push({ ...one, others: [] })
      continue
    }
    if (isOnDay(known)) {
      if (one.at.sure > known.at.sure) known.at = { ...known.at, sure: one.at.sure }
      continue
    }
    const [own] = daysOf(known)
    if (one.at.sure > known.at.sure) Object.assign(known, { ...one, others: [...known.others, own] })
    else known.others.push(day)
  }
  return people
}
