/**
 * Two readers look at a free text: the trained one (`told.ts`) and the rules (`people.ts`). The first decides; where the
 * second agrees it may be less sure, and what stays doubtful becomes a question.
 */
import { withoutTitle } from './called.ts'
import type { DateAt, Day } from './dates.ts'
import type { RowOutcome } from './record.ts'
import type { FieldSet, ImportDeps, ImportedRecord } from './shapes.ts'
import { attempt } from './texts.ts'
import { readingOf, type TimeReading } from './times.ts'
import type { Told } from './told.ts'
import { familyGender } from './who.ts'
import { monthLength } from './words.ts'

/**
 * How sure the trained reader must be of something, by what the rules say of it: the same, the same with a question,
 * something else, or nothing.
 */
const ENOUGH = {
  born: { same: 0.6, asked: 0.92, other: 0.92, none: 0.985 },
  day: { same: 0.3, asked: 0.9995, other: 1.01, none: 1.01 },
  calendar: { same: 0.3, asked: 0.993, other: 0.94, none: 0.997 },
  time: { same: 0.3, asked: 0.993, other: 0.997, none: 0.72 },
  gender: { same: 0.5, asked: 0.993, other: 0.997, none: 0.8 },
  name: { same: 0.3, asked: 0.4, other: 0.96, none: 0.3 },
  nameless: { same: 0.82, asked: 0.9, other: 0.99, none: 0.96 },
}
/** Another day that is less likely a birth is passed over. */
const PERHAPS = 0.15

/** A row of the rules, with what it was built from. */
export interface Ruled {
  fields: FieldSet
  outcome: RowOutcome
}

/** A piece of a text, and who is told of there. */
export interface Piece {
  text: string
  told: readonly Told[]
}

interface Person extends Told {
  /** The same day in the calendar of the sun. */
  day: SolarDay
  /** Other days on which the text says that they were born. */
  others: Day[]
}

type SolarDay = { y: number; m: number; d: number } | undefined
const isSame = (a: SolarDay, b: SolarDay) => !!a && !!b && a.y === b.y && a.m === b.m && a.d === b.d

/** The people of a text; `ruled` are those whom the rules have found in the whole of it. */
export function settled(pieces: readonly Piece[], ruled: readonly Ruled[], deps: ImportDeps): FieldSet[] {
  const solar = (day: Day): SolarDay => (day.lunar ? attempt(() => deps.solarDay?.(day), undefined) : day)
  const isPlace = (name: string) => !!attempt(() => deps.findPlace?.(name), undefined)
  const free = new Set(ruled)
  const rows = pieces.flatMap(({ text, told }) => {
    const [likely, others] = [told.filter(isBorn), told.filter(one => !isBorn(one))]
    const found = personsOf(likely.length ? likely : others.slice(0, 1), solar).map(person => {
      const all = Array.from(free)
      const [digits] = daysOf(person)
      // the rules may have taken a lunar day for a solar one
      const same =
        all.find(({ outcome: { rec } }) => rec && isSame(solar(dayOf(rec)), person.day)) ??
        all.find(({ outcome: { rec } }) => rec && isSame(dayOf(rec), digits))
      if (same) free.delete(same)
      return fieldsOf(text, person, same, isPlace)
    })
    // another day that may be a birth is asked about
    const unused = likely.length ? others.find(({ at }) => at.sure > PERHAPS) : undefined
    if (unused) found[found.length - 1]!.unused = text.slice(unused.at.is.from, unused.at.is.to)
    return found
  })
  // whoever is alone may be called 老公, but 朋友 or 本人 tells nothing
  const [{ who = '' } = {}] = rows
  if (rows.length === 1 && !familyGender(who)) rows[0]!.who = ''
  // births that are told by their pillars, and people without a day
  const undated = Array.from(free).filter(({ outcome: { rec } }) => !rec || rec.cal === 'ganzhi')
  return [...rows, ...undated.slice(0, Math.max(0, ruled.length - rows.length)).map(({ fields }) => fields)]
}

const isBorn = ({ at }: Told) => at.sure >= 0.5

const dayOf = ({ cal, y = 0, m = 0, d = 0, leap = false }: ImportedRecord): Day => ({
  ...{ y, m, d, leap, lunar: cal === 'lunar' },
})

/** The readings of a day in the calendar that it is in. */
function daysOf({ days, calendar }: Told): Day[] {
  const lunar = calendar.is === 'lunar'
  return days.is.map(day => ({ ...day, lunar, leap: lunar && day.leap }))
}

/** Each person once: a day may be told in both calendars, and a wrong one beside the right one. */
function personsOf(told: readonly Told[], solar: (day: Day) => SolarDay): Person[] {
  const people: Person[] = []
  for (const one of told) {
    const [first] = daysOf(one) as [Day]
    const day = solar(first)
    const name = one.names[0].is?.from
    const isTheirs = (other: Person) => {
      const [sameTime, sameName] = [other.time.is?.from === one.time.is?.from, other.names[0].is?.from === name]
      if (isSame(other.day, day)) return sameName && (sameTime || !one.time.is || !other.time.is)
      // two who were born at the same hour are both sure to be somebody
      const isDoubtful = Math.min(one.at.sure, other.at.sure) < ENOUGH.born.none
      return sameName && (name !== undefined || (sameTime && isDoubtful && other.gender.is === one.gender.is))
    }
    const known = people.find(isTheirs)
    if (!known) {
      people.push({ ...one, day, others: [] })
      continue
    }
    if (!known.time.is && one.time.is) known.time = one.time
    if (isSame(known.day, day)) continue
    const [own] = daysOf(known) as [Day]
    if (one.at.sure > known.at.sure) Object.assign(known, { ...one, day, others: [...known.others, own] })
    else known.others.push(first)
  }
  return people
}

/** What the rules say of something that the trained reader has found. */
type Second = 'same' | 'asked' | 'other' | 'none'

function fieldsOf(text: string, person: Person, same: Ruled | undefined, isPlace: (name: string) => boolean): FieldSet {
  const { at, time, gender, names, others, days, calendar } = person
  const rec = same?.outcome.rec
  const asks = (...codes: string[]) => !!same?.outcome.issues.some(({ code }) => codes.includes(code))
  /** What the rules say, where they have found the same person. */
  const second = (isSame: (rec: ImportedRecord) => boolean, ...codes: string[]): Second => {
    if (!rec) return 'none'
    if (!isSame(rec)) return 'other'
    return asks('left_over', ...codes) ? 'asked' : 'same'
  }

  const found = time.is && readingOf(time.is)
  const read = rec && !rec.hu && found ? exactly(found, rec) : found
  const isTimed = isSure(
    'time',
    time.sure,
    second(one => (one.hu ? !time.is : sameTime(one, read)), 'time_amb'),
  )

  const [name, other] = names.map(({ is }) => (is ? nameAt(text, is) : '')) as [string, string]
  const isCalled = name
    ? isSure(
        'name',
        names[0].sure,
        second(one => one.name === name && !isPlace(name), 'name_amb'),
      )
    : isSure(
        'nameless',
        names[0].sure,
        second(one => !one.name || one.name === same!.fields.who, 'name_amb'),
      )

  const sex = gender.is === '女' ? 0 : 1
  const isKnown = isSure(
    'gender',
    gender.sure,
    second(one => one.gender === sex || asks('gender_default'), 'gender_default'),
  )

  const [day, ...ways] = daysOf(person) as [Day, ...Day[]]
  const lunar = calendar.is === 'lunar'
  const agreed = second(
    one => (one.cal === 'lunar') === lunar || !isSame(dayOf(one), day),
    'date_amb',
    'date_which',
    'cal_amb',
    'year_amb',
  )
  const date: DateAt = { from: at.is.from, to: at.is.to, named: calendar.is ?? '', days: [day] }
  if (others.length) Object.assign(date, { days: [day, ...others], doubt: 'which' })
  else if (!isSure('day', days.sure, agreed))
    Object.assign(date, { days: [day, ...ways], doubt: ways.some(({ m }) => m !== day.m) ? 'order' : 'which' })
  else if (!calendar.is || (at.is.kind === 'date' && at.is.isOpen) || !isSure('calendar', calendar.sure, agreed))
    Object.assign(date, {
      days: [day, { ...day, lunar: !day.lunar }],
      // 2月30日 is a lunar day or a mistake
      doubt: day.lunar || day.d <= monthLength(day.y, day.m) ? 'calendar' : 'which',
    })

  return {
    ...beside(same?.fields),
    name,
    date: text.slice(at.is.from, at.is.to),
    birth: { date, time: read && 'h' in read && !isTimed ? { ...read, unsure: true } : read },
    ...(!isCalled && { names: Array.from(new Set([name, other, rec?.name ?? ''])) }),
    ...(isKnown && gender.is ? { gender: gender.is } : { sex }),
    ...(!isSure('born', at.sure, rec ? 'same' : 'none') && !others.length && { maybe: true as const }),
  }
}

/** What rules or labels tell beside the birth itself. */
function beside(fields: FieldSet = {}): FieldSet {
  const { who = '', prov, city, place, dist, rel, dst, fav, notes, pillars } = fields
  return { who, prov, city, place, dist, rel, dst, fav, notes, pillars }
}

const isSure = (what: keyof typeof ENOUGH, sure: number, second: Second) => sure >= ENOUGH[what][second]

/** 姓凌名志刚, 姓倪，单名一个虹字 */
const SURNAME = /姓([\u3400-\u9fff]{1,2}?)[,，\s]*(?:单?名|单字|名叫|名字叫?|叫)(?:一个|叫|是)?$/

function nameAt(text: string, { from, to }: { from: number; to: number }): string {
  const name = withoutTitle(text.slice(from, to))
  // J.J.
  if (/(?:^|[.\s])\p{Lu}$/u.test(name) && text.charAt(to) === '.') return `${name}.`
  const [, surname = ''] = SURNAME.exec(text.slice(Math.max(0, from - 12), from)) ?? []
  return name.startsWith(surname) ? name : surname + name
}

/** 未时2点: a double hour, and the time in it that the rules have read. */
function exactly(time: TimeReading, { h = 0, mi = 0 }: ImportedRecord): TimeReading {
  const branch = (hour: number) => (((hour + 1) / 2) | 0) % 12
  const isWithin = 'h' in time && time.zhi && !time.also && branch(time.h) === branch(h)
  return isWithin && (h !== time.h || mi !== time.mi) ? { h, mi } : time
}

function sameTime({ h, mi }: ImportedRecord, time: TimeReading | undefined): boolean {
  return !!time && 'h' in time && time.h === h && time.mi === mi
}
