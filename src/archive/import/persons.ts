/** Somebody of whom a text tells, and the clauses that are about them. */
import { FIRST_NOTES } from './birth.ts'
import { hasSurname } from './called.ts'
import type { Clause } from './clauses.ts'
import type { Mention } from './mentions.ts'

export interface Person {
  /** Mentions with the same key are the same person. */
  key: string
  name?: string
  /** The word for them, and whose relative they are: 老公 of 闺蜜. */
  word: string
  of?: string
  /** By the words for them: 老公, 妹妹, 她. */
  gender?: '男' | '女'
  /** Two words for them say different things. */
  mixed?: true
  clauses: Clause[]
  /** Clauses that are also about others. */
  shared: Clause[]
  /** Nobody has said who it is. */
  anonymous?: true
  /** Whoever writes. */
  isMe?: true
}

const BIRTH = ['dates', 'days', 'years', 'times'] as const
/** What a clause may tell of somebody. */
export const FACTS = [...BIRTH, 'genders'] as const
export type Fact = (typeof FACTS)[number]

export const newPerson = (one: Partial<Person>): Person => ({ key: '', word: '', clauses: [], shared: [], ...one })

export const has = ({ clauses }: Person, fact: Fact) => clauses.some(clause => clause[fact].length > 0)

/** Whether a clause tells of a date, or of a part of one. */
export const isTold = ({ dates, days, years }: Clause) => dates.length + days.length + years.length > 0

/** Whether anything of their birth is told. */
export const isBorn = (person: Person) => BIRTH.some(fact => has(person, fact)) || person.shared.some(isTold)

/** Whether what a clause tells of a date does not fit beside what is known of somebody. */
export const conflicts = (person: Person, { dates, days, years }: Clause) =>
  (dates.length > 0 && (has(person, 'dates') || has(person, 'days'))) ||
  (days.length > 0 && has(person, 'dates')) ||
  (years.length > 0 && (has(person, 'dates') || has(person, 'years')))

/** Adds what a mention says of somebody. */
export function describe(person: Person, { gender, name, word, of, kind }: Mention): Person {
  if (gender && person.gender && gender !== person.gender) person.mixed = true
  if (gender) person.gender ??= gender
  if (name) person.name ??= name
  if (kind === 'me') person.isMe = true
  if (kind === 'role' && !person.word) Object.assign(person, { word, of })
  return person
}

export const BORN = /(?:^|[^先女男学医民花])生(?![病意活效])|出世|诞|娩|born|birth|\bb\./i

const NICKNAME = /^[小阿老大].$|^(.)\1$/

/** Whether a text speaks of somebody, and not only of a day: 入院 2022-07-18 has but a date. */
export function isSomebody(person: Person, text: string): boolean {
  const { clauses, shared, gender, isMe, name = '', word } = person
  if (gender || isMe || (word && word !== name) || (hasSurname(name) && name.length < 5 && !/^[上下]/.test(name)))
    return true
  if (NICKNAME.test(name) || (/^\p{Lu}/u.test(name) && has(person, 'times'))) return true
  return [...clauses, ...shared].some(
    ({ genders, from, to, dates }) =>
      genders.length > 0 ||
      BORN.test(text.slice(from, to)) ||
      dates.some(({ y }) => y < FIRST_NOTES && has(person, 'times')),
  )
}
