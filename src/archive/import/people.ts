/** Parts free text into people: each birth with the words that belong to it, whether in a list, a chat or one sentence. */
import { isBirth, isNote } from './birth.ts'
import { type DateAt, datesIn, plainText } from './dates.ts'
import { PILLAR, parsePillars } from './pillars.ts'
import type { ImportDeps } from './record.ts'
import type { Progress } from './steps.ts'
import { attempt, type Fold, LUNAR, SOLAR } from './texts.ts'
import { timesIn } from './times.ts'
import { CHINESE_NAME, LATIN_WORD, type Mark, marksIn, wordsIn } from './who.ts'

export interface PersonText {
  text: string
  /** The calendar that a line for several people names. */
  cal?: '农历' | '公历'
}

const DAY =
  '(?:\\d{4}[-/.年]\\d{1,2}[-/.月]\\d{1,2}日?|\\d{1,2}[-/.]\\d{1,2}[-/.]\\d{2,4}|\\d{1,2}[-/月]\\d{1,2}日?|[昨今]天|(?:星期|周)[一二三四五六日天])'
/** When a message was sent. */
const STAMP = `\\[?(?:(${DAY}),?\\s*)?(?:[上下]午|凌晨|早上|晚上)?\\s?\\d{1,2}:\\d\\d(?::(\\d\\d))?(?:\\s?[ap]m)?\\]?`
/** A line of its own that tells who writes and when, or only who. */
const HEAD = new RegExp(`^([^\\d\\s:\\[][^:\\[\\n]{0,24}?)?[\\s,—-]*${STAMP}\\s*([^\\d\\s:][^:\\n]{0,20})?:?$`, 'i')
const MOMENT = new RegExp(STAMP, 'i')
const WRITER = /^[^\s:\d]{1,20}:$/
/** The same at the beginning of a message. */
const BEFORE_MESSAGE = new RegExp(
  `^([^\\d\\s:\\[]{1,20}\\s)?${STAMP}(?::|\\s*-)?\\s+(?=\\S)|^([^\\d\\s:\\[]{1,20})\\s${STAMP}:`,
  'i',
)

/** A line about the calendar of others: 以上都是农历. */
const ABOUT_ALL =
  /以[上下]|[上下]面|都|均|全部?|所有|这个|生日|日期|出生|注|[是为的按用算(),.:\s]|all|dates?|are|is|in|the|above|below/gi

interface Line {
  text: string
  plain: string
  dates: DateAt[]
}

/** A longer line is no list of people. */
const LONGEST = 20_000

function lineOf(text: string, fold: Fold): Line {
  const plain = plainText(text, fold)
  const { dates } = datesIn(plain)
  const births = dates.filter(date => isBirth(date, plain))
  // 930417 is a date where there is no other
  return { text, plain, dates: births.length ? births : dates.filter(({ weak }) => weak) }
}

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
  const sent = new Set(lines.filter((line, i) => isHead(line) && tellsBelow(lines, i, deps, fold)).map(momentForm))
  let cal: PersonText['cal']
  let block: Line[] = []
  let writer = ''
  const end = () => {
    const found = peopleOf(block, deps, fold)
    const [first] = found
    if (writer && first && !nameOf(first, deps, fold)) found[0] = `${writer} ${first}`
    for (const person of found) people.push({ text: person, ...(cal && { cal }) })
    block = []
    writer = ''
  }
  for (const line of lines) {
    if (line.text.startsWith('#')) continue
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
      end()
      writer = headName(line.plain)
    } else {
      const last = block[block.length - 1]
      if (last && block.length >= STEP && [last, line].every(one => one.dates.length && nameOf(one.text, deps, fold))) {
        end()
        yield { done: people.length, all: lines.length * 4 }
      }
      block.push(withoutStamp(line, fold))
    }
  }
  end()
  const born = people.filter(({ text: person }) => tells(person, fold))
  return born.length ? people.filter(person => born.includes(person) || isSomebody(person.text, deps, fold)) : people
}

const tells = (text: string, fold: Fold) => {
  const plain = plainText(text, fold)
  return datesIn(plain).dates.length > 0 || !!parsePillars(plain)
}

function calendarOfAll(plain: string): PersonText['cal'] {
  if (plain.length > 24 || /\d/.test(plain) || !(LUNAR.test(plain) || SOLAR.test(plain))) return undefined
  const words = new RegExp(`${LUNAR.source}|${SOLAR.source}`, 'gi')
  if (plain.replace(words, '').replace(ABOUT_ALL, '').trim() || (LUNAR.test(plain) && SOLAR.test(plain)))
    return undefined
  return LUNAR.test(plain) ? '农历' : '公历'
}

/** Since when people have chatted on phones. */
const FIRST_CHATS = 2009

/** Whether a line may only say who wrote, or when. */
function isHead({ plain, dates }: Line): boolean {
  if (WRITER.test(plain)) return true
  const match = HEAD.exec(plain)
  // 20:05 alone is an answer, and with a word on either side it is a birth and its place
  if (!match || !(match[1] || match[2] || match[4]) || (match[1]?.trim() && match[4]?.trim())) return false
  if (dates.length > 1 || dates.some(({ days }) => days[0]!.y < FIRST_CHATS)) return false
  return !marksIn(plain).marks.some(({ kind }) => kind !== 'pronoun')
}

/** How a line writes its moment: 2024/3/5 14:22:31 is 0/0/0 0:0:0. */
function momentForm({ plain }: Line): string {
  return (MOMENT.exec(plain)?.[0] ?? '').replace(/\d+/g, '0').trim()
}

/** Whether the message below a line has a birth without a name of its own. */
function tellsBelow(lines: readonly Line[], at: number, deps: ImportDeps, fold: Fold): boolean {
  for (let i = at + 1; i < lines.length && i < at + 6; i++) {
    const { plain, dates, text } = lines[i]!
    if (!plain || isHead(lines[i]!)) return false
    if (dates.length) return !lines[at]!.dates.length || !nameOf(text, deps, fold)
  }
  return false
}

function headName(plain: string): string {
  const match = HEAD.exec(plain)
  const name = (match ? (match[1] ?? match[4] ?? '') : plain.replace(/:$/, '')).replace(/\(.*/, '').trim()
  return wordsIn(name).length ? name : ''
}

/** A message without the moment at which it was sent. */
function withoutStamp(line: Line, fold: Fold): Line {
  const match = BEFORE_MESSAGE.exec(line.plain)
  if (!match) return line
  const rest = line.plain.slice(match[0].length)
  const dates = datesIn(rest).dates.filter(date => isBirth(date, rest))
  // the only date of a line is that of a birth
  if (!dates.length || (dates.length > 1 && !/[[:]\s*$|- $/.test(match[0]) && !match[0].includes('['))) return line
  const name = match[1] ?? match[4] ?? ''
  return lineOf(`${name} ${line.text.slice(match[0].length)}`.trim(), fold)
}

/** What a text says of persons, with names that are no places. */
function whoIn(plain: string, deps: ImportDeps): { marks: Mark[]; rest: string } {
  const lines = plain.split('\n')
  if (lines.length > 1) {
    let start = 0
    const found = lines.map(line => {
      const { marks, rest } = whoIn(line, deps)
      const from = start
      start += line.length + 1
      return { rest, marks: marks.map(mark => ({ ...mark, from: from + mark.from, to: from + mark.to })) }
    })
    return { marks: found.flatMap(({ marks }) => marks), rest: found.map(({ rest }) => rest).join('\n') }
  }
  const { rest: untimed } = timesIn(datesIn(plain).rest.replace(PILLAR, all => '\ue000'.repeat(all.length)))
  const { marks, rest } = marksIn(untimed)
  for (const { text, at } of wordsIn(rest)) {
    if (!CHINESE_NAME.test(text) && !LATIN_WORD.test(text)) continue
    if (text.length > 1 && attempt(() => deps.findPlace?.(text), undefined)) continue
    // the 婆婆 of 哑婆婆 begins where the name does
    for (const mark of marks) if (mark.from > at && mark.from < at + text.length) mark.from = at
    marks.push({ from: at, to: at + text.length, kind: 'name', text })
  }
  return { marks: marks.sort((a, b) => a.from - b.from), rest: untimed }
}

const nameOf = (text: string, deps: ImportDeps, fold: Fold) =>
  whoIn(plainText(text, fold), deps).marks.some(({ kind }) => kind === 'name')

/** Somebody whose birth is missing, not just words between others. */
function isSomebody(text: string, deps: ImportDeps, fold: Fold): boolean {
  const { marks } = whoIn(plainText(text, fold), deps)
  const says = /\d/.test(text) || marks.some(({ kind }) => kind === 'gender' || kind === 'role')
  return says && marks.some(({ kind }) => kind === 'name')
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
  if (!births.length) return parsePillars(plain) ? [text] : lines.map(line => line.text)
  const cuts: number[] = [0]
  if (births.length > 1) {
    const { marks, rest } = whoIn(plain, deps)
    births.slice(1).forEach((next, i) => {
      const cut = cutBetween(births[i]!, next, cuts[cuts.length - 1]!, births[i + 2]?.from ?? plain.length, marks, rest)
      if (cut) cuts.push(cut)
    })
  }
  // a line above that only says when the list was written
  const isTitle =
    births.length > 1 && !!cuts[1] && isNote(births[0]!, births[1]!, plain) && isBare(plain.slice(0, cuts[1]))
  return cuts.flatMap((cut, i) =>
    isTitle && i === 0 ? [] : withoutOthers(text.slice(cut, cuts[i + 1]).trim(), deps, fold),
  )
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
  const sign = Math.max(...[';', '。', '&', '|', '、', '. ', '!', '?'].map(one => between.lastIndexOf(one)))
  if (sign >= 0 && (within(a.to + sign, b.from).length || (behind.length && !front.length))) return a.to + sign + 1
  if (front.length) {
    const had = front.some(({ kind }) => kind === 'gender')
    const next =
      middle.find(({ kind }) => kind === 'role' || kind === 'pronoun') ??
      middle.find(({ kind }) => kind !== 'gender' || had)
    return next && !isSelf(next, text) ? next.from : 0
  }
  return middle.length && behind.length ? b.from : 0
}

/** 其实我是 goes on about the same person. */
const isSelf = ({ kind, from }: Mark, text: string) =>
  kind === 'pronoun' && /(?:其实|实际)$/.test(text.slice(Math.max(0, from - 2), from))

/** What a line says of somebody: a name, a gender or a place in the family. */
const kindsOf = (text: string, deps: ImportDeps, fold: Fold) =>
  whoIn(plainText(text, fold), deps).marks.flatMap(({ kind }) =>
    kind === 'name' ? ['name'] : kind === 'pronoun' ? [] : ['sex'],
  )

/** Parts off lines that name somebody else and have no date. */
function withoutOthers(text: string, deps: ImportDeps, fold: Fold): string[] {
  const lines = text.split('\n')
  if (lines.length < 2) return text ? [text] : []
  const dated = lines.filter(line => tells(line, fold))
  const kinds = new Set(dated.flatMap(line => kindsOf(line, deps, fold)))
  const others = lines.filter(line => {
    if (dated.includes(line) || !isSomebody(line, deps, fold)) return false
    return kinds.has('name') || (kinds.has('sex') && kindsOf(line, deps, fold).includes('sex'))
  })
  return [lines.filter(line => !others.includes(line)).join(' '), ...others]
}
