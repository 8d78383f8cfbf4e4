/** Gives each clause of a text to the person of whom it tells, as a reader does who keeps in mind who is spoken of. */
import { AGAIN, type Clause, RATHER } from './clauses.ts'
import type { Mention } from './mentions.ts'
import { cnNum } from './numerals.ts'
import { conflicts, describe, has, isBorn, isTold, newPerson, type Person } from './persons.ts'
import { ANOTHER_LATER } from './relative.ts'
import { type Common, completed, shareOut, TOGETHER } from './sharing.ts'

/** Said of all who are spoken of. */
const OF_ALL =
  /(?:^|[^\u4e00-\u9fff]|[们俩个人])(?:都|均|全[是部为])|[都均]是|一样|同一[天日年]|同[年月日]|分别|依次|俩|双胞胎|龙凤胎|[三多]胞胎|孪生|both|twins|all /i
/** 时间依次是早7点、晚9点、中午12点 */
const IN_ORDER = /依次|分别|一个[^,;。]+一个|respectively/i
const GROUP =
  /([两俩二三四五])个?(?:姐妹|兄弟|兄妹|姐弟|孩子|女儿|儿子|女孩|男孩|娃|人)|(?:姐妹|兄弟|兄妹|姐弟)([俩两三四五])/
/** More names in a row are no family. */
const MOST_NAMED = 12
/** 女：, and below it several women. */
export const SEX_ALONE = /^\s*[男女][生士方性的]?\s?:\s*$/
/** Beside the word for somebody: 是个女儿哦. */
const ONLY_SAID = /^(?:就?是|一?个|我?家的?|的|小|大|宝宝?|第[一二三四]|[哈哦呀啊呢吧]|[\s,;。.!~()])*$/

/** The people of clauses, in the order in which they are first spoken of. `text` is the whole that the clauses are of. */
export function personsOf(clauses: readonly Clause[], text: string): Person[] {
  const { persons, common } = new Telling(clauses, text)
  return shareOut(completed(persons.flatMap(person => apart(person, text))), common, text)
}

/** Two whole births are those of two people, unless the second puts the first right. */
function apart(person: Person, text: string): Person[] {
  const { clauses } = person
  const [first, second] = clauses.flatMap(({ dates }, i) => (dates.length ? [i] : []))
  if (first === undefined || second === undefined) return [person]
  // B: female, 1987-02-21
  const isSaid = clauses.slice(0, second - 1).some(({ genders }) => genders.length)
  const at = second - Number(isSaid && clauses[second - 1]!.genders.length > 0)
  const [own, others] = [clauses.slice(0, at), clauses.slice(at)]
  const isWhole = (part: readonly Clause[]) => part.some(({ times }) => times.length)
  if (!isWhole(own) || !isWhole(others)) return [person]
  return [{ ...person, clauses: own }, ...apart(newPerson({ anonymous: true, clauses: others }), text)]
}

class Telling {
  readonly persons: Person[] = []
  readonly common: Common[] = []
  /** Who is spoken of. */
  private topic: Person[] = []

  constructor(
    private readonly clauses: readonly Clause[],
    private readonly text: string,
  ) {
    for (let at = 0; at < clauses.length; at++) at += this.read(clauses[at]!, at)
  }

  /** Gives a clause to somebody; answers how many of the next ones went with it. */
  private read(clause: Clause, at: number): number {
    const words = this.text.slice(clause.from, clause.to)
    if (clause.after === 'line' && SEX_ALONE.test(words)) {
      this.topic = []
      return 0
    }
    const subjects = subjectsOf(clause)
    const weak = clause.mentions.filter(({ way }) => way === 'weak')
    const [said] = clause.mentions.filter(({ predicate }) => predicate)
    const last = this.topic.length === 1 ? this.topic[0]! : undefined
    if (last && this.isOnlySaid(clause, at, subjects, last)) {
      describe(last, { ...subjects[0]!, kind: 'they' }).clauses.push(clause)
      return 0
    }
    if (this.isGroup(clause, at)) return this.inOrder(clause, at)
    if (subjects.some(({ plural }) => plural)) return this.ofAll(clause, true)
    const named = this.named(at)
    if (named.length) {
      this.topic = named.flatMap(one => subjectsOf(one).map(subject => this.resolve(subject, one, at)))
      const last = named[named.length - 1]!
      return named.length - 1 + (isTold(last) ? this.inOrder(last, at + named.length - 1, this.topic) : 0)
    }
    if (subjects.length) {
      this.topic = Array.from(new Set(subjects.map(subject => this.resolve(subject, clause, at))))
      if (said?.gender && this.topic.length === 1) this.topic[0]!.gender = said.gender
    } else if (weak.length && (!this.topic.length || weak.some(({ kind }) => kind !== 'me'))) {
      this.topic = weak.map(mention => this.resolve(mention, clause, at))
    } else if (OF_ALL.test(words) && (this.persons.length !== 1 || TOGETHER.test(words))) {
      return this.ofAll(clause, isTold(clause))
    } else if (
      !this.topic.length ||
      (last && has(last, 'times') && ANOTHER_LATER.test(words)) ||
      (last && (this.beginsAnother(clause, at, last) || this.isNamedBehind(clause, at, last)))
    ) {
      this.topic = [this.add({ anonymous: true })]
    }
    const [one, ...others] = this.topic
    if (others.length) {
      // 胡师傅，胡师母，1960年8月2日和1962年9月10日
      if (isTold(clause) || clause.times.length) return this.inOrder(clause, at, this.topic)
      if (clause.genders.length) this.common.push({ clause })
    } else {
      // 是个女孩
      if (said && !subjects.length) describe(one!, { ...said, kind: 'they' })
      one!.clauses.push(clause)
    }
    return 0
  }

  private add(one: Partial<Person>): Person {
    const person = newPerson(one)
    this.persons.push(person)
    return person
  }

  private ofAll(clause: Clause, endsTopic: boolean): number {
    this.common.push({ clause })
    if (endsTopic) this.topic = []
    return 0
  }

  /** A list with something for each. */
  private inOrder(clause: Clause, at: number, of?: readonly Person[]): number {
    let end = at + 1
    const isMore = (next?: Clause) =>
      !!next &&
      !next.mentions.length &&
      (/^(?:comma)?$/.test(next.after) || (!!of && end - at < of.length && isTold(next)))
    while (isMore(this.clauses[end])) end++
    const list = this.clauses.slice(at, end)
    const [dates, times] = [list.flatMap(one => one.dates), list.flatMap(one => one.times)]
    const isList = dates.length > 1 || times.length > 1
    this.common.push({ clause: isList ? { ...clause, dates, times } : clause, of })
    return isList ? list.length - 1 : 0
  }

  /** 2023年5月8日，上午9点，女儿: the word for somebody says what the one just spoken of is. */
  private isOnlySaid(clause: Clause, at: number, [subject, ...others]: readonly Mention[], last: Person): boolean {
    if (
      !subject ||
      others.length ||
      (last.isMe && clause.after === 'line') ||
      subject.kind !== 'role' ||
      isTold(clause) ||
      clause.times.length
    )
      return false
    const beside = this.text.slice(clause.from, subject.from) + this.text.slice(subject.to, clause.to)
    const isOpen = !last.gender && !has(last, 'genders') && has(last, 'dates')
    const isKnown = this.persons.some(person => person !== last && person.key === subject.key)
    return isOpen && !isKnown && ONLY_SAID.test(beside) && !this.toldAhead(at)
  }

  /** Who is meant by a mention: somebody known, the one of whom nobody said yet who it is, or somebody new. */
  private resolve(mention: Mention, clause: Clause, at: number): Person {
    const { kind, key, name, word } = mention
    const meant = kind === 'they' && this.antecedent(mention, clause)
    if (meant) return describe(meant, mention)
    const known = this.persons.find(
      person =>
        (kind !== 'they' && person.key === key) ||
        // 我前夫和他现任，现任1990年
        (kind === 'role' && person.word === word && !person.clauses.some(isTold)) ||
        (!!name && person.name === name && (kind === 'name' || !person.word)),
    )
    const isAgain = () => AGAIN.test(this.text.slice(clause.from, clause.to))
    // Candidate A: male, and then Candidate B: female
    const isOther = clause.genders.some(({ gender }) =>
      known?.clauses.some(one => one.genders.some(mark => mark.gender !== gender)),
    )
    if (known && !isOther && (!isTold(clause) || !conflicts(known, clause) || isAgain()))
      return describe(known, mention)

    const last = this.topic.length === 1 ? this.topic[0]! : undefined
    if (last?.anonymous && !TOGETHER.test(this.text)) {
      // 新生儿，女，杨氏，2025年; 1990年5月6日早上8点，男，张三
      const isHim = (!isBorn(last) && has(last, 'genders')) || (!isTold(clause) && !this.toldAhead(at))
      const said =
        last.gender ?? last.clauses.flatMap(({ genders }) => genders.flatMap(({ gender }) => gender ?? []))[0]
      if (isHim && (kind !== 'role' || !said || !mention.gender || said === mention.gender)) {
        last.anonymous = undefined
        last.key = key
        return describe(last, mention)
      }
    }
    return describe(this.add({ key }), mention)
  }

  /** 他 and 她: whoever was spoken of last and can be meant, rather somebody of whom this is not told yet. */
  private antecedent(mention: Mention, clause: Clause): Person | undefined {
    const lastOf = ({ clauses }: Person) => clauses[clauses.length - 1]?.from ?? -1
    return this.persons
      .filter(({ isMe, gender }) => !isMe && (!gender || !mention.gender || gender === mention.gender))
      .sort((a, b) => lastOf(b) - lastOf(a))
      .find(person => !isTold(clause) || !conflicts(person, clause))
  }

  /** 胡师傅，胡师母，1960年8月2日，1962年9月10日: those who are named one after the other, when there is a date for each. */
  private named(at: number): readonly Clause[] {
    let end = at
    const isNext = (clause: Clause | undefined) => end === at || clause?.after === 'comma'
    while (end - at < MOST_NAMED && isBare(this.clauses[end]) && isNext(this.clauses[end])) end++
    const names = this.clauses.slice(at, end)
    let dates = this.clauses.slice(end, end + names.length)
    // 姐姐，哥哥生日依次是1987年3月4日、1984年5月6日
    const [last] = dates
    if (last?.mentions.length && isNext(last) && IN_ORDER.test(this.text.slice(last.from, last.to))) {
      names.push(last)
      dates = [{ ...last, mentions: [] }, ...this.clauses.slice(end + 1, end + names.length)]
    }
    const isEach =
      dates.length === names.length && dates.every(next => next.dates.length === 1 && !next.mentions.length)
    return names.length > 1 && isEach ? names : []
  }

  /** 三姐妹：1970.1.3、1972.5.8、1975.11.20: as many dates as people. */
  private isGroup(clause: Clause, at: number): boolean {
    const [, before, behind = ''] = GROUP.exec(this.text.slice(clause.from, clause.to)) ?? []
    const size = cnNum((before ?? behind).replace('俩', '二'))
    const list = this.clauses.slice(at, at + size)
    return size > 1 && list.length === size && list.every(isMereDate)
  }

  /** Whether a date comes behind a clause before somebody else is spoken of. */
  private toldAhead(at: number): boolean {
    for (let i = at + 1; i < this.clauses.length; i++) {
      const next = this.clauses[i]!
      if (next.after === 'line' || subjectsOf(next).length) return false
      if (isTold(next)) return true
    }
    return false
  }

  /** Somebody of whom nobody says who it is begins at a new line or sentence, or with a gender, when another birth follows. */
  private beginsAnother(clause: Clause, at: number, last: Person): boolean {
    // 我儿子配不配，女孩1998年11月26日
    const isOther = last.gender && clause.genders.some(({ gender }) => gender !== last.gender)
    if (isOther && isTold(clause)) return true
    if (
      (!has(last, 'dates') && !has(last, 'years')) ||
      [this.clauses[at - 1], clause].some(one => one && RATHER.test(this.text.slice(one.from, one.to)))
    )
      return false
    const isGender = clause.genders.length > 0 && has(last, 'genders')
    if (clause.after === 'comma' && !isGender && !this.isNamedBefore(clause)) return false
    let next = clause
    for (let i = at + 1; !isTold(next); i++) {
      const one = this.clauses[i]
      if (!one || one.after === 'line' || one.mentions.length) return false
      next = one
    }
    if (!conflicts(last, next)) return false
    return clause.after === 'line' || isGender || !AGAIN.test(this.text.slice(clause.from, next.to))
  }

  /** 我男朋友不想结婚。1933年2月12日寅时，外太婆: a new sentence that tells itself whose birth it is. */
  private isNamedBehind(clause: Clause, at: number, last: Person): boolean {
    if (
      TOGETHER.test(this.text) ||
      !/^(?:stop|line)$/.test(clause.after) ||
      !isTold(clause) ||
      isBorn(last) ||
      has(last, 'genders')
    )
      return false
    for (let i = at + 1; i < this.clauses.length; i++) {
      const next = this.clauses[i]!
      if (/^(?:stop|line)$/.test(next.after) || isTold(next)) return false
      const [subject] = subjectsOf(next)
      if (subject) return /^(?:role|me)$/.test(subject.kind) && subject.key !== last.key
    }
    return false
  }

  /** 婷婷2001.6.30: a word right before a date, where somebody has one already. */
  private isNamedBefore({ from, dates: [date] }: Clause): boolean {
    const words = date ? this.text.slice(from, date.from) : ''
    return (
      /^\s*[\p{L}]{1,6}[\s:]*$/u.test(words) && !AGAIN.test(words) && !/[日号天时候生期]\s*$|^\s*就?是\s*$/.test(words)
    )
  }
}

/** Whether a clause only says who is spoken of. */
const isBare = (clause: Clause | undefined) =>
  !!clause?.mentions.some(({ way }) => way === 'subject') &&
  !isTold(clause) &&
  !clause.times.length &&
  !clause.genders.length

const isMereDate = ({ dates, times, genders, mentions }: Clause) =>
  dates.length === 1 && !times.length && !genders.length && mentions.every(({ plural }) => plural)

/** Of whom a clause tells: 我 in 我妈早上8点生的我. */
function subjectsOf({ mentions }: Clause): Mention[] {
  const isSubject = ({ way, predicate }: Mention) => way === 'subject' && !predicate
  // 我和男朋友想合一下
  const subjects = mentions.filter(
    (one, i) => isSubject(one) || (one.joined && one.way !== 'aside' && mentions[i - 1] && isSubject(mentions[i - 1]!)),
  )
  const born = subjects.filter(one => one.born)
  return born.length ? born : subjects
}
