/** What a text says once for several people, or of one person in several places. */
import type { Clause, Span } from './clauses.ts'
import { CALENDAR } from './date_forms.ts'
import { conflicts, FACTS, type Fact, has, isBorn, isTold, newPerson, type Person } from './persons.ts'

/** Said of several people: of those whom it names, or of all. */
export interface Common {
  clause: Clause
  of?: readonly Person[]
}

/** Born of one mother on one day. */
export const TOGETHER = /双胞胎|龙凤胎|[三多]胞胎|孪生|同年同月同日|twin|triplets/i
/** 他同桌也是那天生的 */
const SAME_DAY = /同一?天|那天|当天|同日|同年同月|same day/i

/** Joins two halves of one birth. */
export function completed(persons: readonly Person[]): Person[] {
  // 生日是三月十五，我是九七年的: what nobody is named for belongs to the only one who lacks it
  const [half, ...others] = persons.filter(({ anonymous }) => anonymous)
  if (!half || others.length || has(half, 'dates') || !isBorn(half)) return [...persons]
  const [one, ...more] = persons.filter(
    person => person !== half && !has(person, 'dates') && !half.clauses.some(clause => conflicts(person, clause)),
  )
  return one && !more.length ? joined(persons, half, one) : [...persons]
}

function joined(persons: readonly Person[], half: Person, whole: Person): Person[] {
  whole.clauses.push(...half.clauses)
  return persons.filter(person => person !== half)
}

/** What is said of several people is given to those of whom it is not said otherwise. */
export function shareOut(persons: readonly Person[], common: readonly Common[], text: string): Person[] {
  const group = groupOf(persons, text)
  const people = persons.filter(person => person !== group && (!person.anonymous || isBorn(person)))
  shareDays(people, text)
  const all: Common[] = [...common, ...(group?.clauses ?? []).map(clause => ({ clause }))]
  const others: Person[] = []
  for (const { clause, of: named } of all) {
    // 婆婆…，公公…，都是农历，我…: said of those before
    const areTwo = /\bboth\b|[两俩]个?人?都/i.test(text.slice(clause.from, clause.to))
    const before = people.filter(({ clauses: [first] }) => first && first.from < clause.from).slice(areTwo ? -2 : 0)
    const of =
      named ??
      (before.length > 1 && !isTold(clause) && !clause.times.length && !clause.genders.length ? before : undefined)
    const born = of ?? people.filter(isBorn)
    const list = [clause.dates, clause.times].find(({ length }) => length > 1)
    // 时间依次是早7点、晚9点、中午12点
    const isEach = list?.length === born.length
    // 两个儿子一个女儿，分别是…: as many people as there are dates, whoever they are
    if (list && !isEach && list === clause.dates) {
      others.push(...list.map(date => newPerson({ clauses: [only(clause, date, text)], anonymous: true })))
      continue
    }
    for (const [i, person] of (isEach ? born : (of ?? people)).entries()) {
      if (isEach) person.shared.push(only(clause, list![i]!, text))
      else if (lacks(person, clause)) person.shared.push(clause)
    }
  }
  // nobody took it: somebody was born then
  const taken = [...people.flatMap(({ shared }) => shared), ...others.flatMap(({ clauses }) => clauses)]
  const lost = all.filter(
    ({ clause: { dates, from, to } }) => dates.length > 0 && !taken.some(one => one.from >= from && one.from < to),
  )
  return [...people, ...others, ...lost.map(({ clause }) => newPerson({ clauses: [clause], anonymous: true }))]
}

/** 双胞胎，2021年8月18日，哥哥9:08，妹妹9:10: who stands for all of them. */
function groupOf(persons: readonly Person[], text: string): Person | undefined {
  const isGroup = ({ anonymous, clauses: [first] }: Person) =>
    anonymous || /胎|俩/.test(text.slice(first!.from, first!.to))
  const [group, ...others] = persons.filter(person => has(person, 'dates') && !has(person, 'times') && isGroup(person))
  const members = persons.filter(person => !has(person, 'dates') && !has(person, 'days') && has(person, 'times'))
  return others.length || members.length < 2 ? undefined : group
}

/** Gives the day of somebody to those who were born on the same. */
function shareDays(people: readonly Person[], text: string): void {
  const dated = people.flatMap(({ clauses }) => clauses.find(({ dates }) => dates.length) ?? [])
  const areTwins = TOGETHER.test(text) && dated.length === 1
  let day = areTwins ? dated[0] : undefined
  for (const person of people) {
    const { clauses, shared } = person
    const isSame = clauses.some(({ from, to }) => SAME_DAY.test(text.slice(from, to)))
    if (day && (isSame || (areTwins && has(person, 'times'))) && !clauses.some(isTold))
      shared.push(only(day, day.dates[0]!, text))
    day = clauses.find(({ dates }) => dates.length > 0) ?? day
  }
}

const isDated = (person: Person) =>
  person.shared.some(isTold) || (['dates', 'days', 'years'] as const).some(fact => has(person, fact))

/**
 * 我问了我妈，她说是早上8点，我是1988年10月23日的: nobody asks for somebody of whom no date is told. What is said there goes to
 * the one beside them who lacks it.
 */
export function adopted(persons: readonly Person[], isOwn: (person: Person) => boolean): Person[] {
  const at = ({ clauses }: Person) => clauses[0]?.from ?? 0
  const dated = persons.filter(person => isDated(person) || isOwn(person))
  const lacksTime = (person: Person) => ![...person.clauses, ...person.shared].some(({ times }) => times.length)
  return persons.filter(person => {
    if (dated.includes(person)) return true
    const before = dated.filter(other => at(other) < at(person)).pop()
    // what somebody else says tells nothing of the gender
    const isSomebody = !!person.gender || person.isMe
    const after = dated.find(other => at(other) > at(person))
    const host =
      [before, after].find(other => other && lacksTime(other)) ??
      (person.gender && !person.isMe ? (before ?? after) : undefined)
    host?.shared.push(
      ...person.clauses
        .filter(({ times }) => times.length || !isSomebody)
        .map(clause => (isSomebody ? { ...clause, genders: [] } : clause)),
    )
    return !host
  })
}

/** Whether a clause tells something that is not known of somebody. */
function lacks(person: Person, clause: Clause): boolean {
  const isOpen = (fact: Fact) => !has(person, fact) && (fact === 'times' || fact === 'genders' || !has(person, 'dates'))
  const facts = FACTS.filter(fact => clause[fact].length)
  return !facts.length || facts.some(isOpen)
}

const BEFORE = new RegExp(`(?:${CALENDAR})[^\\d,;。)和与跟及、]{0,3}$`, 'i')
const BEHIND = new RegExp(`^\\s?[(]?(?:${CALENDAR})[)]?`, 'i')

/** A clause with one of its dates or times, and the calendar that is named beside it. */
function only(clause: Clause, { from, to }: Span, text: string): Clause {
  const [before = ''] = BEFORE.exec(text.slice(Math.max(clause.from, from - 12), from)) ?? []
  const [behind = ''] = BEHIND.exec(text.slice(to, to + 12)) ?? []
  return { ...clause, from: from - before.length, to: to + behind.length }
}
