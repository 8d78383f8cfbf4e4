/** Gives each clause of a text to the person of whom it tells, as a reader does who keeps in mind who is spoken of. */
import { AGAIN, type Clause, type Span } from './clauses.ts'
import type { Mention } from './mentions.ts'

export interface Person {
  key: string
  name?: string
  /** By the words for them: 老公, 妹妹, 她. */
  gender?: '男' | '女'
  /** Two words for them say different things. */
  mixed?: true
  word: string
  of?: string
  clauses: Clause[]
  /** Clauses that are also about others. */
  shared: Clause[]
  /** Nobody has said who it is. */
  anonymous?: true
  /** Whoever writes. */
  isMe?: true
}

export const has = (person: Person, kind: 'dates' | 'days' | 'years' | 'times' | 'genders') =>
  person.clauses.some(clause => clause[kind].length > 0)
const isTold = (clause: Clause) => clause.dates.length + clause.days.length + clause.years.length > 0

/** Said of all who are spoken of. */
const OF_ALL =
  /(?:^|[^\u4e00-\u9fff]|[们俩个人])(?:都|均|全[是部为])|[都均]是|一样|同一[天日年]|同[年月日]|分别|依次|俩|双胞胎|龙凤胎|[三多]胞胎|孪生|both|twins|all /i
/** The people of clauses, in the order in which they are first spoken of. `text` is the whole that the clauses are of. */
export function personsOf(clauses: readonly Clause[], text: string): Person[] {
  const persons: Person[] = []
  let topic: Person[] = []
  const common: Clause[] = []
  let listed: readonly Clause[] = []

  const add = (one: Partial<Person>): Person => {
    const person: Person = { key: '', word: '', clauses: [], shared: [], ...one }
    persons.push(person)
    return person
  }
  /** Whether what a clause tells of a date does not fit what is known of somebody. */
  const conflicts = (person: Person, clause: Clause) =>
    (clause.dates.length > 0 && (has(person, 'dates') || has(person, 'days'))) ||
    (clause.days.length > 0 && has(person, 'dates')) ||
    (clause.years.length > 0 && (has(person, 'dates') || has(person, 'years')))

  const describe = (person: Person, { gender, name, word, of, kind }: Mention) => {
    if (gender && person.gender && gender !== person.gender) person.mixed = true
    if (gender) person.gender ??= gender
    if (name) person.name ??= name
    if (kind === 'me') person.isMe = true
    if (kind === 'role' && !person.word) Object.assign(person, { word, of })
    return person
  }

  /** 他 and 她: whoever was spoken of last and can be meant, rather somebody of whom this is not told yet. */
  const antecedent = (mention: Mention, clause: Clause): Person | undefined => {
    const fits = persons.filter(
      ({ isMe, gender }) => !isMe && (!gender || !mention.gender || gender === mention.gender),
    )
    fits.sort((a, b) => lastOf(b) - lastOf(a))
    return fits.find(person => !isTold(clause) || !conflicts(person, clause))
  }
  const lastOf = (person: Person) => person.clauses[person.clauses.length - 1]?.from ?? -1

  const resolve = (mention: Mention, clause: Clause): Person => {
    const { kind, key, name } = mention
    const last = topic.length === 1 ? topic[0]! : undefined
    if (kind === 'they') {
      const meant = antecedent(mention, clause)
      if (meant) return describe(meant, mention)
    }
    const known = persons.find(
      person =>
        (kind !== 'they' && person.key === key) ||
        // 我前夫和他现任，现任1990年
        (kind === 'role' && person.word === mention.word && !person.clauses.some(isTold)) || (!!name && person.name === name && (kind === 'name' || !person.word)),
    )
    if (known && !(isTold(clause) && conflicts(known, clause) && !AGAIN.test(text.slice(clause.from, clause.to)))) {
      return describe(known, mention)
    }
    // 1990年5月6日早上8点，男，张三
    const isNamed = last?.anonymous && !TOGETHER.test(text) && !isTold(clause) && !toldAhead(clause)
    if (isNamed && (kind !== 'role' || !last.gender || last.gender === mention.gender)) {
      last.anonymous = undefined
      last.key = key
      return describe(last, mention)
    }
    return describe(add({ key }), mention)
  }

  /** Whether a clause goes on with a date of its own before somebody else is spoken of. */
  const toldAhead = (clause: Clause): boolean => {
    for (let i = clauses.indexOf(clause) + 1; i < clauses.length; i++) {
      const next = clauses[i]!
      if (next.after === 'line') return false
      if (next.mentions.some(({ way, predicate }) => way === 'subject' && !predicate)) return false
      if (isTold(next)) return true
    }
    return false
  }

  /** 婷婷2001.6.30: a word right before a date, where somebody has one already. */
  const isNamedBefore = (clause: Clause) => {
    const [date] = clause.dates
    const words = date ? text.slice(clause.from, date.from) : ''
    return /^\s*[\p{L}]{1,6}[\s:]*$/u.test(words) && !AGAIN.test(words) && !/[日号天时候生期]\s*$/.test(words)
  }

  /** Somebody of whom nobody says who it is begins at a new line or sentence, or with a gender, when another birth follows. */
  const beginsAnother = (clause: Clause, last: Person): boolean => {
    if (!has(last, 'dates') && !has(last, 'years')) return false
    const isGender = clause.genders.length > 0 && has(last, 'genders')
    if (clause.after === 'comma' && !isGender && !isNamedBefore(clause)) return false
    const next = clauses.slice(clauses.indexOf(clause)).find((one, i) => isTold(one) || (i > 0 && (one.after === 'line' || one.mentions.length > 0)))
    if (!next || !isTold(next) || (next !== clause && next.mentions.length > 0) || !conflicts(last, next)) return false
    const between = text.slice(clause.from, next.to)
    return clause.after === 'line' || isGender || !AGAIN.test(between)
  }

  for (const clause of clauses) {
    if (listed.includes(clause)) continue
    const words = text.slice(clause.from, clause.to)
    const whole = clause.mentions.filter(({ way, predicate }) => way === 'subject' && !predicate)
    // 我妈早上8点生的我
    const subjects = whole.some(({ born }) => born) ? whole.filter(({ born }) => born) : whole
    const said = clause.mentions.filter(({ predicate }) => predicate)
    const weak = clause.mentions.filter(({ way }) => way === 'weak')
    const [last] = topic
    if (subjects.some(({ plural }) => plural)) {
      common.push(clause)
      topic = []
      continue
    }
    // 2023年5月8日，上午9点，女儿
    const isOnlySaid =
      subjects.length === 1 &&
      subjects[0]!.kind === 'role' &&
      !persons.some(person => person !== last && person.key === subjects[0]!.key) &&
      topic.length === 1 &&
      !last!.gender &&
      !has(last!, 'genders') &&
      has(last!, 'dates') &&
      !isTold(clause) &&
      !clause.times.length &&
      !toldAhead(clause)
    if (isOnlySaid) {
      describe(last!, { ...subjects[0]!, kind: 'they' }).clauses.push(clause)
      continue
    }
    if (subjects.length) {
      topic = Array.from(new Set(subjects.map(subject => resolve(subject, clause))))
      for (const { gender } of said) if (gender && topic.length === 1) topic[0]!.gender = gender
    } else if (weak.length && (!topic.length || weak.some(({ kind }) => kind !== 'me'))) {
      topic = weak.map(mention => resolve(mention, clause))
    } else if (IN_ORDER.test(words) && persons.length > 1) {
      const end = clauses.findIndex((one, i) => i > clauses.indexOf(clause) && (one.after !== 'comma' || one.mentions.length > 0))
      const list = clauses.slice(clauses.indexOf(clause), end < 0 ? undefined : end)
      common.push({ ...clause, times: list.flatMap(({ times }) => times), dates: list.flatMap(({ dates }) => dates) })
      listed = list
      continue
    } else if (OF_ALL.test(words) && (persons.length !== 1 || /胎|twins/i.test(words))) {
      common.push(clause)
      if (isTold(clause)) topic = []
      continue
    } else if (!topic.length) {
      topic = [add({ anonymous: true })]
    } else if (topic.length === 1 && beginsAnother(clause, last!)) {
      topic = [add({ anonymous: true })]
    }
    if (said.length && topic.length === 1 && !subjects.length) describe(topic[0]!, { ...said[0]!, kind: 'they' })
    if (topic.length === 1) topic[0]!.clauses.push(clause)
    else if (isTold(clause) || clause.times.length || clause.genders.length) common.push(clause)
  }
  return shareOut(joined(persons, conflicts), common, text)
}

/** 生日是三月十五，我是九七年的: what nobody is named for completes the only birth that lacks it. */
function joined(persons: Person[], conflicts: (person: Person, clause: Clause) => boolean): Person[] {
  // 你是1998年生的 answers what 我 has asked
  const [me, you] = [persons.find(({ isMe }) => isMe), persons.find(({ key }) => key === '你')]
  if (me && you && !me.clauses.some(isTold) && you.clauses.some(isTold)) {
    you.clauses.push(...me.clauses)
    return persons.filter(person => person !== me)
  }
  const nameless = persons.filter(({ anonymous }) => anonymous)
  const [one] = nameless
  if (nameless.length !== 1 || has(one!, 'dates')) return persons
  const lacking = persons.filter(
    person => person !== one && !has(person, 'dates') && !one!.clauses.some(clause => conflicts(person, clause)),
  )
  if (lacking.length !== 1 || !(has(one!, 'days') || has(one!, 'years') || has(one!, 'times'))) return persons
  lacking[0]!.clauses.push(...one!.clauses)
  return persons.filter(person => person !== one)
}

/** Born of one mother on one day. */
const TOGETHER = /双胞胎|龙凤胎|[三多]胞胎|孪生|twin|triplets/i

/** 他同桌也是那天生的 */
const SAME_DAY = /同一?天|那天|当天|同日|同年同月|same day/i
/** 时间依次是早7点、晚9点、中午12点 */
const IN_ORDER = /依次|分别|respectively/i

const KINDS = ['dates', 'days', 'years', 'times', 'genders'] as const

/** What is said of several people is given to those of whom it is not said otherwise. */
function shareOut(persons: Person[], common: readonly Clause[], text: string): Person[] {
  // 双胞胎，2021年8月18日，哥哥9:08，妹妹9:10
  const isGroup = ({ anonymous, clauses: [first] }: Person) => anonymous || /胎|俩/.test(text.slice(first!.from, first!.to))
  const nameless = persons.filter(person => has(person, 'dates') && !has(person, 'times') && isGroup(person))
  const dateless = persons.filter(person => !has(person, 'dates') && !has(person, 'days') && has(person, 'times'))
  const all = [...common]
  let people = persons.filter(person => !person.anonymous || isBorn(person))
  if (nameless.length === 1 && dateless.length > 1) {
    people = people.filter(person => person !== nameless[0])
    all.push(...nameless[0]!.clauses)
  }
  people.forEach((person, i) => {
    const isSame =
      person.clauses.some(({ from, to }) => SAME_DAY.test(text.slice(from, to))) ||
      (TOGETHER.test(text) && has(person, 'times') && people.filter(one => has(one, 'dates')).length === 1)
    if (!isSame || person.clauses.some(isTold)) return
    const clause = people.slice(0, i).reverse().flatMap(({ clauses }) => clauses.find(({ dates }) => dates.length) ?? [])[0]
    if (clause) person.shared.push(only(clause, clause.dates, 0))
  })
  for (const clause of all) {
    const spans = (['dates', 'times'] as const).map(kind => clause[kind]).find(({ length }) => length > 1)
    const real = people.filter(isBorn)
    // 时间依次是早7点、晚9点、中午12点
    if (spans && spans.length === real.length) {
      real.forEach((person, i) => person.shared.push(only(clause, spans, i)))
      continue
    }
    const kinds = KINDS.filter(kind => clause[kind].length)
    for (const person of people) {
      if (!kinds.length || kinds.some(kind => !has(person, kind) && !(kind !== 'times' && kind !== 'genders' && has(person, 'dates'))))
        person.shared.push(clause)
    }
  }
  // nobody took it: somebody was born then
  const lost = all.filter(
    clause => clause.dates.length > 0 && !people.some(({ shared }) => shared.some(({ from }) => from >= clause.from && from < clause.to)),
  )
  return [...people, ...lost.map((clause): Person => ({ ...{ key: '', word: '' }, clauses: [clause], shared: [], anonymous: true }))]
}

/** Whether anything of their birth is told. */
export const isBorn = (person: Person) =>
  KINDS.slice(0, 4).some(kind => has(person, kind)) || person.shared.some(isTold)

/** A clause with one of its dates or times. */
function only(clause: Clause, spans: readonly Span[], i: number): Clause {
  return { ...clause, from: spans[i]!.from, to: spans[i]!.to }
}
