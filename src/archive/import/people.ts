/** Parts free text into people: each birth with the words that belong to it, whether in a list, a chat or one sentence. */
import { headName, headsOf, withoutStamp } from './chat.ts'
import { clausesOf, RATHER } from './clauses.ts'
import { EVENT } from './events.ts'
import { gendersOf } from './genders.ts'
import { type Line, lineOf, nameOf, namesIn, tells, isSomebody as tellsOfSomebody } from './lines.ts'
import { BORN, has, isBorn, isSomebody, isTold, type Person } from './persons.ts'
import { compares, yearOf } from './relative.ts'
import type { ImportDeps } from './shapes.ts'
import { adopted } from './sharing.ts'
import type { Progress } from './steps.ts'
import { personsOf, SEX_ALONE } from './telling.ts'
import { type Fold, LUNAR, SOLAR } from './texts.ts'

export interface PersonText {
  text: string
  /** The calendar that a line for several people names. */
  cal?: '农历' | '公历'
  gender?: '男' | '女'
  /** What the text says that they are called, should their own words not tell it. */
  name?: string
  who?: string
  /** Names in the text that nobody has; one of them may be theirs. */
  free?: string[]
  /** Somebody of whose birth something is told. */
  born?: true
  /** Perhaps only a day on which something else happened. */
  maybe?: true
  /** The year in the text was reckoned from an age. */
  about?: true
}

/** A line about the calendar of others: 以上都是农历. */
const ABOUT_ALL =
  /以[上下]|[上下]面|都|均|全部?|所有|这个|生日|日期|出生|注|[是为的按用算(),.:\s]|all|dates?|are|is|in|the|above|below/gi

/** Between the days of a chat: —— 2024年2月10日 —— */
const DIVIDER =
  /^[-—–=~*·•\s]{2,}(?:\d{4}[-/.年])?\d{1,2}[-/.月]\d{1,2}日?(?:\s*(?:星期|周).)?(?:\s*\d{1,2}:\d\d)?[-—–=~*·•\s]{2,}$/

/** A longer line is no list of people. */
const LONGEST = 20_000

/** Lines that are looked at between two steps; longer lists are parted where each line is a person. */
const STEP = 30
const MOST_PARTS = 200
/** In a long story nobody is told of over so many characters. */
const MOST_TOGETHER = 4000

export function* peopleIn(text: string, deps: ImportDeps, fold: Fold): Generator<Progress, PersonText[]> {
  const given = text.split(/\r\n?|\n/)
  const lines: Line[] = []
  for (const line of given) {
    const whole = lineOf(line.trim().slice(0, LONGEST), fold)
    const parts = whole.text.split(/[;；]/, MOST_PARTS).map(part => lineOf(part.trim(), fold))
    const persons =
      parts.length > 1 ? parts.filter(part => part.dates.length || tellsOfSomebody(part.text, deps, fold)) : []
    const isOne = parts.slice(1).some(part => RATHER.test(part.plain))
    if (!isOne && persons.length > 1 && persons.some(({ dates }) => dates.length))
      lines.push(...parts.filter(part => part.text))
    else lines.push(whole)
    if (lines.length % STEP === 0) yield { done: lines.length, all: given.length * 4 }
  }
  const people: PersonText[] = []
  yield { done: 0, all: 1 }
  const heads = headsOf(lines, deps, fold)
  yield { done: 0, all: 1 }
  let cal: PersonText['cal']
  let block: Line[] = []
  let size = 0
  let writer = ''
  // a long list is taken in parts: what its heading says of the calendar holds for all of them, and so does its last line
  let [since, heading]: [number, PersonText['cal']] = [0, undefined]
  const end = (goesOn = false) => {
    const found = peopleOf(block, deps)
    // both lunar? no, both solar
    const all =
      found.length > 1
        ? block
            .map(({ plain }) => plain)
            .join('\n')
            .match(CALENDAR_OF_ALL)
            ?.pop()
        : undefined
    const [first] = found
    // whoever writes in a chat and tells of 我 is called what stands above
    if (writer && first && !first.name && /^(?:本人|Me)?$/.test(first.who ?? '')) first.name = writer
    const said = all ? nameOfCalendar(all) : (heading ?? cal)
    if (all) for (const person of people.slice(since)) person.cal ??= said
    for (const person of found) people.push({ ...(said && { cal: said }), ...person })
    heading = goesOn ? (found[found.length - 1]?.cal ?? heading) : undefined
    if (!goesOn) since = people.length
    block = []
    writer = ''
  }
  for (const [i, line] of lines.entries()) {
    if (line.text.startsWith('#') && !line.dates.length) continue
    if (DIVIDER.test(line.plain)) {
      end()
      continue
    }
    const said = calendarOfAll(line.plain)
    if (said) {
      const above = block.length > 0 || people.length > 0
      end()
      if (!above || /以下|下面|below|:$/i.test(line.plain)) cal = said
      else
        for (const person of /都|均|全|以上|上面|all/i.test(line.plain) ? people : people.slice(-1)) person.cal = said
    } else if (!line.text) {
      // a greeting, or what somebody adds, belongs to the birth beside it
      const next = lines.findIndex((one, at) => at > i && !one.text)
      const below = lines.slice(i + 1, next < 0 ? undefined : next)
      if ([block, below].every(part => part.some(({ dates }) => dates.length))) end()
    } else if (heads.has(line)) {
      const name = headName(line.plain)
      // whoever goes on without another date speaks of the same person
      if (name && name === writer && block.length && !lines[i + 1]?.dates.length) continue
      end()
      writer = name
    } else {
      const last = block[block.length - 1]
      const isListed = () => [last!, line].every(one => one.dates.length && nameOf(one.text, deps, fold))
      size = last ? size + line.text.length : 0
      if (last && (size > MOST_TOGETHER || (block.length >= STEP && isListed()))) {
        end(true)
        yield { done: people.length, all: lines.length * 4 }
      }
      block.push(withoutStamp(line, deps, fold))
    }
  }
  end()
  yield { done: 1, all: 4 }
  const isBirth = ({ born, text }: PersonText) => (born && !heads.size) || tells(text, fold)
  const born = people.filter(isBirth)
  if (!born.length) return people
  // somebody in a list may lack a day; in a chat they are only spoken of
  const isMissing = ({ text }: PersonText) => !heads.size && tellsOfSomebody(text, deps, fold)
  return people.filter(person => born.includes(person) || isMissing(person))
}

/** The same at the end of the persons' own line: …，都是阴历. */
const CALENDAR_OF_ALL = new RegExp(
  `(?:^|[,;。!?])[^\\d,;。!?:]{0,8}(?:${LUNAR.source}|${SOLAR.source})(?:生日|日期)?\\s?:|(?:都|均|全|以上)(?:部|是|为|按|用|的|报|算|生日){0,4}(?:${LUNAR.source}|${SOLAR.source})|(?:all|both)(?: dates)?(?: are)?(?: in)?(?: the)? (?:lunar|solar)`,
  'gim',
)
const nameOfCalendar = (text: string) => (LUNAR.test(text) ? '农历' : '公历')

function calendarOfAll(plain: string): PersonText['cal'] {
  if (plain.length > 24 || /\d/.test(plain) || !(LUNAR.test(plain) || SOLAR.test(plain))) return undefined
  const words = new RegExp(`${LUNAR.source}|${SOLAR.source}`, 'gi')
  if (plain.replace(words, '').replace(ABOUT_ALL, '').trim() || (LUNAR.test(plain) && SOLAR.test(plain)))
    return undefined
  return nameOfCalendar(plain)
}

/** The people of lines that stand together. */
function peopleOf(lines: readonly Line[], deps: ImportDeps): PersonText[] {
  if (!lines.length) return []
  const text = lines.map(line => line.text).join('\n')
  const plain = lines.map(line => line.plain).join('\n')
  let start = 0
  const clauses = lines.flatMap(line => {
    const found = clausesOf(line.plain, start, deps)
    start += line.plain.length + 1
    return found
  })
  const persons = personsOf(clauses, plain)
  const isCompared = ({ clauses: own }: Person) => own.some(({ from, to }) => compares(plain.slice(from, to)))
  const born = persons.filter(person => isBorn(person) || (isCompared(person) && persons.some(isBorn)))
  const all = adopted(born, isCompared)
  const nobody = nobodies(all, plain)
  const told = all.filter(person => !nobody.get(person))
  if (!told.length) {
    const sexes = new Set(gendersOf(persons, plain).values())
    return [{ text, ...(sexes.size === 1 && { gender: Array.from(sexes)[0] }) }]
  }
  const genders = gendersOf(persons, plain)
  // folding keeps the places of the characters
  const written = (name = '') => {
    const at = name ? plain.indexOf(name) : -1
    return at < 0 || plain.length !== text.length ? name : text.slice(at, at + name.length)
  }
  const claimed = new Set(told.flatMap(person => [...person.clauses, ...person.shared]).map(({ from }) => from))
  const headings = clauses
    .filter(clause => !claimed.has(clause.from) && !isTold(clause) && !clause.times.length)
    .flatMap(({ from, to }): Heading[] => {
      const words = plain.slice(from, to)
      const [lunar, solar] = [LUNAR.test(words), SOLAR.test(words)]
      return lunar === solar ? [] : [{ from, cal: lunar ? '农历' : '公历' }]
    })
  const free = born.length > 1 ? namesIn(plain, deps).filter(name => !told.some(one => one.name?.includes(name))) : []
  // 女：, and below it several women
  const sexes = clauses.filter(({ from, to, genders }) => genders.length === 1 && SEX_ALONE.test(plain.slice(from, to)))
  const first = (person: Person) =>
    (person.clauses.find(({ dates }) => dates.length) ?? person.clauses.find(isTold) ?? person.clauses[0])?.from ?? 0
  return told
    .sort((a, b) => first(a) - first(b))
    .map(person => {
      const gender = genders.get(person) ?? sexes.filter(({ from }) => from < first(person)).pop()?.genders[0]?.gender
      const own = born.length > 1 ? wordsOf(person, text) : text
      const year = yearOf(person, persons, plain)
      const [day] = person.clauses.flatMap(({ days }) => days.map(({ from, to }) => text.slice(from, to)))
      const cal = born.length > 1 && calendarAt(first(person), headings)
      return {
        ...(nobody.has(person) && { maybe: true as const }),
        ...(cal && { cal }),
        ...{
          text: year ? own.replace(day!, `${year.year}年${day}`) : own,
          name: written(person.name),
          who: written(roleOf(person, plain)),
          born: true,
        },
        ...(!person.name && free.length > 0 && { free: free.map(written) }),
        ...(gender && { gender }),
        ...(year?.isAbout && { about: true as const }),
      }
    })
}

interface Heading {
  from: number
  cal: NonNullable<PersonText['cal']>
}

/** What was said last of the calendar before a place in the text: it holds for all that follows. */
const calendarAt = (at: number, headings: readonly Heading[]) => headings.filter(({ from }) => from < at).pop()?.cal

/**
 * Who is but a day on which something else was done: it has no word for anybody, and the births beside it have. `true` when
 * that is sure, `false` when it may be a birth.
 */
function nobodies(persons: readonly Person[], plain: string): Map<Person, boolean> {
  const surely = persons.filter(person => isSomebody(person, plain))
  if (!surely.length) return new Map()
  const yearOf = ({ clauses, shared }: Person) => [...clauses, ...shared].flatMap(({ dates }) => dates)[0]?.y ?? 0
  const last = Math.max(...surely.slice(0, MOST_PARTS).map(yearOf))
  const others = persons.filter(person => !isSomebody(person, plain))
  // I moved to London in 2015: said beside a birth, and nobody's
  const isPast = (person: Person) =>
    (person.anonymous || person.isMe) &&
    !has(person, 'dates') &&
    !has(person, 'times') &&
    person.clauses.some(isTold) &&
    person.clauses.every(({ from, to }) => {
      const words = plain.slice(from, to)
      return EVENT.test(words) && !BORN.test(words)
    })
  const past = surely.some(person => has(person, 'dates')) ? persons.filter(isPast) : []
  // 2024.9.1 in front says when the others were written down
  const isTitle = (person: Person) =>
    person === persons[0] && !!person.anonymous && !has(person, 'times') && yearOf(person) - last > 5
  return new Map([
    ...others.map((person): [Person, boolean] => [person, isTitle(person)]),
    ...past.map((person): [Person, boolean] => [person, true]),
  ])
}

/** 爷爷, 闺蜜的老公: how somebody without a name is told from the others. */
function roleOf({ key, word, of, isMe, anonymous }: Person, plain: string): string {
  if (anonymous || /^(?:先生|女士|小姐|太太|夫人|mr|mrs|ms|miss|大人)$/i.test(word)) return ''
  if (isMe) return /[\u4e00-\u9fff]/.test(plain) ? '本人' : 'Me'
  if (/^[a-z]/.test(word)) return word.charAt(0).toUpperCase() + word.slice(1)
  return of && of !== '我' && !/^[他她]/.test(of) && key.length < 9
    ? key.replace('的的', '的')
    : word.replace(/^[我俺咱他她你](?=.)/, '')
}

/** So many characters are looked at of what a long story says of one person: those nearest to their birth. */
const MOST_WORDS = 1000

/** What a text says of one person. */
function wordsOf({ clauses, shared }: Person, text: string): string {
  const at = (clauses.find(({ dates, days }) => dates.length || days.length) ?? clauses[0])?.from ?? 0
  let left = MOST_WORDS
  const near = [...clauses, ...shared]
    .sort((a, b) => Math.abs(a.from - at) - Math.abs(b.from - at))
    .filter(({ from, to }) => {
      left -= to - from
      return left > 0 || from === at
    })
  const spans: { from: number; to: number }[] = []
  for (const { from, to } of near.sort((a, b) => a.from - b.from)) {
    const last = spans[spans.length - 1]
    if (last && from <= last.to) last.to = Math.max(last.to, to)
    else spans.push({ from, to })
  }
  return spans
    .map(({ from, to }) => text.slice(from, to).replace(/^[\s,，。;；、:：]+|[\s,，;；、]+$/g, ''))
    .join('，')
    .replace(/生[了下]?(?:一?个)?(?=儿子|女儿|闺女|老[大二三]|男|女|小公主)/, '生，')
}
