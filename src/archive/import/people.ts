/** Parts free text into people: each birth with the words that belong to it, whether in a list, a chat or one sentence. */
import { isBirth, isNote } from './birth.ts'
import { chatsBelow, headName, isHead, momentForm, tellsBelow, withoutStamp } from './chat.ts'
import { LONE_YEAR } from './date_forms.ts'
import { type DateAt, datesIn, plainText } from './dates.ts'
import { lineFields } from './free_line.ts'
import { isSomebody, kindsOf, type Line, lineOf, nameOf, tells, whoIn } from './lines.ts'
import { parsePillars } from './pillars.ts'
import { bornTogether, genderOfAll, sayingWhoIAm, written } from './said_of_all.ts'
import type { ImportDeps } from './shapes.ts'
import type { Progress } from './steps.ts'
import { take } from './taking.ts'
import { type Fold, LUNAR, SOLAR } from './texts.ts'
import type { Mark } from './who.ts'

export interface PersonText {
  text: string
  /** The calendar that a line for several people names. */
  cal?: '农历' | '公历'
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
const STEP = 100
const MOST_PARTS = 200

export function* peopleIn(text: string, deps: ImportDeps, fold: Fold): Generator<Progress, PersonText[]> {
  const given = text.split(/\r\n?|\n/)
  const lines: Line[] = []
  for (const line of given) {
    const whole = lineOf(line.trim().slice(0, LONGEST), fold)
    const parts = whole.text.split(/[;；]/, MOST_PARTS).map(part => lineOf(part.trim(), fold))
    const persons = parts.length > 1 ? parts.filter(part => part.dates.length || isSomebody(part.text, deps, fold)) : []
    if (persons.length > 1 && persons.some(({ dates }) => dates.length)) lines.push(...parts.filter(part => part.text))
    else lines.push(whole)
    if (lines.length % STEP === 0) yield { done: lines.length, all: given.length * 4 }
  }
  const people: PersonText[] = []
  // all moments of a chat are written alike; births in it are not
  const sent = new Set(
    lines
      .filter((line, i) => isHead(line) && (chatsBelow(lines, i) || tellsBelow(lines, i, deps, fold)))
      .map(momentForm),
  )
  let cal: PersonText['cal']
  let block: Line[] = []
  let writer = ''
  const end = () => {
    const found = peopleOf(block, deps, fold)
    const all = found.length > 1 ? CALENDAR_OF_ALL.exec(block.map(({ plain }) => plain).join('\n')) : null
    const [first] = found
    if (writer && first && !nameOf(first, deps, fold)) found[0] = `${writer} ${first}`
    for (const person of found)
      people.push({ text: person, ...((all || cal) && { cal: all ? nameOfCalendar(all[0]) : cal }) })
    block = []
    writer = ''
  }
  for (const [i, line] of lines.entries()) {
    if (line.text.startsWith('#')) continue
    if (DIVIDER.test(line.plain)) {
      end()
      continue
    }
    const said = calendarOfAll(line.plain)
    if (said) {
      const above = block.length > 0 || people.length > 0
      end()
      if (!above || /以下|下面|below/i.test(line.plain)) cal = said
      else
        for (const person of /都|均|全|以上|上面|all/i.test(line.plain) ? people : people.slice(-1)) person.cal = said
    } else if (!line.text) {
      end()
    } else if (sent.size && isHead(line) && sent.has(momentForm(line))) {
      const name = headName(line.plain)
      // whoever goes on without another date speaks of the same person
      if (name && name === writer && block.length && !lines[i + 1]?.dates.length) continue
      end()
      writer = name
    } else {
      const last = block[block.length - 1]
      if (last && block.length >= STEP && [last, line].every(one => one.dates.length && nameOf(one.text, deps, fold))) {
        end()
        yield { done: people.length, all: lines.length * 4 }
      }
      block.push(withoutStamp(line, fold, last))
    }
  }
  end()
  const born = people.filter(({ text: person }) => tells(person, fold))
  return born.length ? people.filter(person => born.includes(person) || isSomebody(person.text, deps, fold)) : people
}

/** The same at the end of the persons' own line: …，都是阴历. */
const CALENDAR_OF_ALL = new RegExp(
  `^[^\\d,:]{0,8}(?:${LUNAR.source}|${SOLAR.source})(?:生日|日期)?\\s?:|(?:都|均|全|以上)(?:部|是|为|按|用|的|报|算|生日){0,4}(?:${LUNAR.source}|${SOLAR.source})|(?:all|both)(?: dates)?(?: are)?(?: in)?(?: the)? (?:lunar|solar)`,
  'i',
)
const nameOfCalendar = (text: string) => (LUNAR.test(text) ? '农历' : '公历')

function calendarOfAll(plain: string): PersonText['cal'] {
  if (plain.length > 24 || /\d/.test(plain) || !(LUNAR.test(plain) || SOLAR.test(plain))) return undefined
  const words = new RegExp(`${LUNAR.source}|${SOLAR.source}`, 'gi')
  if (plain.replace(words, '').replace(ABOUT_ALL, '').trim() || (LUNAR.test(plain) && SOLAR.test(plain)))
    return undefined
  return nameOfCalendar(plain)
}

/** The births of all lines, or one that goes on from line to line, by their places in the whole. */
function birthsOf(lines: readonly Line[], plain: string): DateAt[] {
  let start = 0
  const births = lines.flatMap(line => {
    const from = start
    start += line.plain.length + 1
    return line.dates.map(date => ({ ...date, from: from + date.from, to: from + date.to }))
  })
  return births.length ? births : datesIn(plain).dates.filter(date => isBirth(date, plain))
}

/** The people of lines that stand together. */
function peopleOf(lines: readonly Line[], deps: ImportDeps, fold: Fold): string[] {
  if (!lines.length) return []
  const text = lines.map(line => line.text).join('\n')
  const plain = plainText(text, fold)
  const births = birthsOf(lines, plain)
  if (!births.length) return parsePillars(plain) ? [text] : lines.flatMap(line => byYears(line, deps))
  const cuts: number[] = [0]
  const owners = [0]
  if (births.length > 1) {
    const { marks, rest } = whoIn(plain, deps)
    births.slice(1).forEach((next, i) => {
      const cut = cutBetween(births[i]!, next, cuts[cuts.length - 1]!, births[i + 2]?.from ?? plain.length, marks, rest)
      if (!cut) return
      cuts.push(cut)
      owners.push(i + 1)
    })
  }
  // a line above that only says when the list was written
  const isTitle =
    births.length > 1 && !!cuts[1] && isNote(births[0]!, births[1]!, plain) && isBare(plain.slice(0, cuts[1]))
  // 12月5日，我1990年，她1993年: what they share stands with only one of them
  const own = (from: number, to?: number) => {
    const words = text.slice(from, to).trim()
    const birth = cuts.length > 1 && !tells(words, fold) && births[owners[cuts.indexOf(from)]!]
    return birth ? `${written(birth)} ${words}` : words
  }
  const parts = cuts.map((cut, i) => own(cut, cuts[i + 1]))
  const people = sayingWhoIAm(isTitle ? parts.slice(1) : parts).flatMap(part =>
    withoutOthers(part, deps, fold).flatMap(person => bornTogether(person, deps, fold)),
  )
  const gender = people.length > 1 && genderOfAll(plain)
  return gender
    ? people.map(person => (lineFields(person, deps, fold).gender ? person : `${person} ${gender}`))
    : people
}

/** 刘备 男 1961 张飞 男 1965: people of whom only the years are told are still apart. */
function byYears({ text, plain }: Line, deps: ImportDeps): string[] {
  const years: DateAt[] = []
  take(plain, LONE_YEAR, (_, from, to) => years.push({ from, to, days: [], named: '' }) > 0)
  if (years.length < 2) return [text]
  const { marks, rest } = whoIn(plain, deps)
  const cuts = [0]
  years.slice(1).forEach((next, i) => {
    const cut = cutBetween(years[i]!, next, cuts[cuts.length - 1]!, years[i + 2]?.from ?? plain.length, marks, rest)
    if (cut) cuts.push(cut)
  })
  return cuts.map((cut, i) => text.slice(cut, cuts[i + 1]).trim())
}

/** Whether a text is a date and nothing else. */
const isBare = (plain: string) => !/[\p{L}\d]/u.test(datesIn(plain).rest)

/** The first of the marks that stands at or behind a place. */
function firstFrom(marks: readonly Mark[], from: number): number {
  let [low, high] = [0, marks.length]
  while (low < high) {
    const middle = (low + high) >> 1
    if (marks[middle]!.from < from) low = middle + 1
    else high = middle
  }
  return low
}

/** Where one person ends and the next begins; 0 when both dates are of one person. */
function cutBetween(a: DateAt, b: DateAt, start: number, end: number, marks: readonly Mark[], text: string): number {
  const within = (from: number, to: number) => marks.slice(firstFrom(marks, from), firstFrom(marks, to))
  const between = text.slice(a.to, b.from)
  const [front, middle, behind] = [within(start, a.from), within(a.to, b.from), within(b.to, end)]
  const line = between.lastIndexOf('\n')
  if (line >= 0) {
    const from = a.to + line
    const lineEnd = text.indexOf('\n', b.to)
    const own = [...within(from, b.from), ...within(b.to, lineEnd < 0 ? end : Math.min(end, lineEnd))]
    if (own.length) return from
    // 张三 男, and the date below it
    const head =
      [...middle].reverse().find(({ kind }) => kind === 'name' || kind === 'role') ??
      (front.length ? middle[0] : undefined)
    if (head) return Math.max(a.to, text.lastIndexOf('\n', head.from))
    return a.named && b.named && a.named !== b.named ? 0 : from
  }
  // 两个孩子，1999年12月1日和2003年4月5日
  if (/^\s?生?的?\s?(?:和|与|跟|及|&|and)\s?$/.test(between)) return b.from
  const sign = Math.max(...[';', '。', '&', '|', '、', '. ', '!', '?'].map(one => between.lastIndexOf(one)))
  if (sign >= 0 && (within(a.to + sign, b.from).length || (behind.length && !front.length))) return a.to + sign + 1
  if (front.length) {
    const had = front.some(({ kind }) => kind === 'gender')
    const subject = front.filter(({ kind }) => kind !== 'gender' && kind !== 'name').pop()
    const next =
      // 我是女生 goes on about the one who said 我 before
      middle.find(({ kind, text: word }) => kind === 'role' || (kind === 'pronoun' && word !== subject?.text)) ??
      middle.find(({ kind }) => kind !== 'gender' || had)
    return next && !isSelf(next, text) ? nameBefore(next, middle, text) : 0
  }
  return middle.length && behind.length ? b.from : 0
}

/** Wei Ting (daughter) begins with the name. */
function nameBefore({ from }: Mark, marks: readonly Mark[], text: string): number {
  let start = from
  for (const { kind, from: before, to } of marks.filter(mark => mark.from < from).reverse()) {
    if (kind !== 'name' || !(start === from ? /^\s?\($/ : /^\s$/).test(text.slice(to, start))) break
    start = before
  }
  return start
}

/** 其实我是 goes on about the same person. */
const isSelf = ({ kind, from }: Mark, text: string) =>
  kind === 'pronoun' && /(?:其实|实际)$/.test(text.slice(Math.max(0, from - 2), from))

/** Parts off lines that name somebody else and have no date. */
function withoutOthers(text: string, deps: ImportDeps, fold: Fold): string[] {
  const lines = text.split('\n')
  if (lines.length < 2) return text ? [text] : []
  const dated = lines.filter(line => tells(line, fold))
  const kinds = new Set(dated.flatMap(line => kindsOf(line, deps, fold)))
  const others = lines.filter(line => {
    if (dated.includes(line) || !isSomebody(line, deps, fold)) return false
    // a year of their own, too, tells another person
    return kinds.has('name') || /\d年/.test(line) || (kinds.has('sex') && kindsOf(line, deps, fold).includes('sex'))
  })
  const first = lines.findIndex(line => dated.includes(line))
  const isAbove = (line: string) => lines.indexOf(line) < first
  const own = lines.filter(line => !others.includes(line)).join(' ')
  return [...others.filter(isAbove), own, ...others.filter(line => !isAbove(line))]
}
