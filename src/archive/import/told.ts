/**
 * Whose births a free text tells, as the trained reader takes it: `parts.ts` has found and read what may be part of a
 * birth, the network says which of it belongs to whom, what they are called, and how sure all that is.
 */
import { isAppointed } from './birth_time.ts'
import { type DateHints, evesOf } from './date_forms.ts'
import { type Part, partsIn } from './parts.ts'
import { SOLAR } from './texts.ts'
import type { Time } from './time_forms.ts'
import { EITHER_HALF } from './times.ts'
import { type Answer, ask, chance, memorise, type Signs, shares, type Trained } from './trained.ts'
import { isRole } from './who.ts'

/** Something that was read, and how sure it is, from 0 to 1. */
export interface Sure<T> {
  is: T
  sure: number
}

export interface Told {
  /** Where the text tells of their birth, and how sure it is that it does. */
  at: Sure<Part>
  /** The readings of the day, the likeliest first: years may count from 1911, and 3/4 is in March or in April. */
  days: Sure<{ y: number; m: number; d: number; leap: boolean }[]> & {
    /** 除夕 of one year or the other. */ areEves?: true
    /** The calendar of the feast by which it is called. */ feastIn?: 'lunar' | 'solar'
  }
  calendar: Sure<'solar' | 'lunar' | undefined>
  /** Undefined when the text doesn't tell it. Several readings are in different halves of the day. */
  time: Sure<{ times: Time[]; from: number } | undefined> & { /** The hours that may be theirs. */ all: Time[] }
  gender: Sure<'男' | '女' | undefined>
  /** Where their name stands; undefined when nobody has said it. The second one is the next likely. */
  names: [Sure<Place | undefined>, Sure<Place | undefined>]
}

interface Place {
  from: number
  to: number
}
type PartOf<Kind extends Part['kind']> = Part & { kind: Kind }

const KINDS: readonly Part['kind'][] = ['date', 'day', 'year', 'time', 'month', 'dayOfMonth']

/** Numbers for characters that the network doesn't know. */
const OTHERS = { han: 1, letter: 2, sign: 3 }
const HAN = /[\u3400-\u9fff]/
const LETTER = /\p{L}/u
/** Of two that make one sign, such as 😀. */
const HALF_SIGN = /[\ud800-\udfff]/
const WORD = /[a-zà-ɏ]+(?:['’-][a-zà-ɏ]+)*/g

/** One number for a word, which few others share. */
function numberOf(word: string, all: number): number {
  let hash = 0x811c9dc5
  for (let i = 0; i < word.length; i++) hash = Math.imul(hash ^ word.charCodeAt(i), 0x01000193) >>> 0
  return (((hash ^ (hash >>> 15)) >>> 0) % (all - 1)) + 1
}

/** What the network is told of a text. `known` has the characters that it knows. */
export function signsOf(
  text: string,
  parts: readonly Part[],
  known: ReadonlyMap<string, number>,
  words: number,
): Signs {
  const small = Array.from({ length: text.length }, (_, i) => {
    const char = text.charAt(i).toLowerCase()
    return HALF_SIGN.test(char) ? '□' : char.length === 1 ? char : text.charAt(i)
  })
  const chars = small.map(
    char => known.get(char) ?? (HAN.test(char) ? OTHERS.han : LETTER.test(char) ? OTHERS.letter : OTHERS.sign),
  )
  const none = () => new Array<number>(text.length).fill(0)
  const [kinds, after, before] = [none(), none(), none()]
  for (const { kind, from, to } of parts) {
    const number = (KINDS.indexOf(kind) + 1) * 2
    for (let i = from; i < Math.min(to, text.length); i++) kinds[i] = i === from ? number - 1 : number
  }
  for (let i = 0; i + 1 < text.length; i++) {
    if (HAN.test(small[i]!)) after[i] = before[i + 1] = numberOf(small[i]! + small[i + 1]!, words)
  }
  const whole = small.join('')
  WORD.lastIndex = 0
  for (let match = WORD.exec(whole); match; match = WORD.exec(whole)) {
    after.fill(numberOf(match[0], words), match.index, match.index + match[0].length)
  }
  return { chars, kinds, cases: small.map((char, i) => (char === text.charAt(i) ? 0 : 1)), after, before }
}

/** Where a person's birth may be found: by a day of their own, or by the year or the time that they don't share. */
const BEGINS: ReadonlySet<Part['kind']> = new Set(['date', 'day', 'dayOfMonth', 'year', 'time'])
/** What is hardly a birth needs no further questions. */
const HARDLY = 0.02

/** The places of the network's answers. */
const [BORN, GENDER, CALENDAR, LEAP, WAY, NAMELESS, TIMELESS, HALF] = [0, 1, 4, 7, 8, 11, 12, 13]
const [NAME_BEGINS, NAME_ENDS, TIME, LINK] = [1, 2, 3, 4]

const best = (chances: readonly number[]) => chances.indexOf(Math.max(...chances))

/** Those of whom a text that `plainText` has given tells, in its order, and what else may be a birth; in steps. */
export function* toldIn(text: string, trained: Trained, year: number, hints?: DateHints): Generator<void, Told[]> {
  const found = partsIn(text, year, hints)
  // the network is told of every part, and asked only about those that may be of a birth
  const parts = found.filter(part => part.kind !== 'time' || !isAppointed(text, part))
  if (!parts.some(({ kind }) => BEGINS.has(kind))) return []
  const { network, known } = trained
  const memory = yield* memorise(network, signsOf(text, found, known, network.words.rows))
  const told: Told[] = []
  for (const part of parts) {
    if (!BEGINS.has(part.kind)) continue
    yield
    const answer = ask(network, memory, part.from, Math.min(part.to, text.length))
    const born = chance(answer.about[BORN]!)
    const person = born < HARDLY ? undefined : personAt(part, born, answer, parts, text)
    if (person) told.push(person)
  }
  return told
}

function personAt(part: Part, born: number, answer: Answer, parts: readonly Part[], text: string): Told | undefined {
  const { about, points } = answer
  const one = <T>(from: number, all: readonly T[]): Sure<T> => {
    const chances = shares(Array.from(all, (_, i) => about[from + i]!))
    const i = best(chances)
    return { is: all[i]!, sure: chances[i]! }
  }
  /** The part of such a kind that belongs to this one. */
  const linked = <Kind extends Part['kind']>(...kinds: Kind[]): Sure<PartOf<Kind>> | undefined => {
    const all = parts.filter((other): other is PartOf<Kind> => other !== part && kinds.includes(other.kind as Kind))
    const chances = shares(all.map(({ from }) => points(LINK, from)))
    return all.length ? { is: all[best(chances)]!, sure: Math.max(...chances) } : undefined
  }
  const days = daysOf(part, linked, chance(about[LEAP]!) > 0.5)
  if (!days) return undefined
  if (days.is.length > 1 && !days.areEves) {
    const way = one(WAY, [0, 1, undefined])
    if (way.is === 1) days.is.unshift(...days.is.splice(1, 1))
    days.sure *= way.is === undefined ? 0 : way.sure
  }
  const isLunar = SURELY_LUNAR.test(text.slice(part.from, part.to)) && !SOLAR.test(text)
  const feastIn = days.feastIn ?? (isLunar ? 'lunar' : IN_CHINESE.test(text) ? undefined : 'solar')
  const times = parts.filter((other): other is PartOf<'time'> => other.kind === 'time')
  const chances = shares([...times.map(({ from }) => points(TIME, from)), about[TIMELESS]!])
  const time = best(chances)
  const said = times[time]
  return {
    at: { is: part, sure: born },
    days,
    calendar: feastIn ? { is: feastIn, sure: 1 } : one(CALENDAR, ['solar', 'lunar', undefined] as const),
    time: {
      is: said && {
        from: said.from,
        times: EITHER_HALF.test(text) ? said.times : inHalf(said, one(HALF, [false, true] as const)),
      },
      sure: chances[time]!,
      // among choices there is room for an unlikely one
      all: times.flatMap((one, i) => (chances[i]! > HARDLY / 20 ? one.times : [])),
    },
    gender: one(GENDER, ['男', '女', undefined] as const),
    names: namesOf(answer, text),
  }
}

/** 冬月11号, 三月初八 */
const SURELY_LUNAR = /[正冬腊]月|[初廿卅][一二三四五六七八九十]/

/** Nobody else counts by the moon. */
const IN_CHINESE = /[\u4e00-\u9fff]|lunar|moon|month|chinese|cny|new year|festival|autumn/i

/** Below this it is left open in which half of the day a clock showed 8. */
const SURE_HALF = 0.9

/** 晚上生的，大的8点01，小的8点04: where a time may be in either half of the day, the text around it tells which. */
function inHalf({ times }: PartOf<'time'>, isLate: Sure<boolean>): Time[] {
  const [first, second] = times
  const areHalves = !!first && !!second && Math.abs(first.h - second.h) === 12 && first.mi === second.mi
  if (!areHalves || isLate.sure < SURE_HALF) return times
  return [first.h > 11 === isLate.is ? first : second]
}

/** The readings of a day from the parts that belong to it. */
function daysOf(
  part: Part,
  linked: <Kind extends Part['kind']>(...kinds: Kind[]) => Sure<PartOf<Kind>> | undefined,
  isLeap: boolean,
): Told['days'] | undefined {
  const own = part.kind === 'year' || part.kind === 'time' ? linked('date', 'day', 'dayOfMonth') : { is: part, sure: 1 }
  const day = own?.is
  if (!day) return undefined
  if (day.kind === 'date') {
    const { ways, leap, isEve } = day
    const feastIn = isEve ? 'lunar' : day.feastIn
    return { is: ways.map(([y, m, d]) => ({ y, m, d, leap: leap || isLeap })), sure: own.sure, areEves: isEve, feastIn }
  }
  const year = part.kind === 'year' ? { is: part, sure: 1 } : linked('year', 'date')
  const month = day.kind === 'day' ? { is: day, sure: 1 } : linked('month', 'date', 'day')
  if (!year || !month) return undefined
  const m = month.is.kind === 'date' ? month.is.ways[0]![1] : month.is.m
  const leap = isLeap || (day.kind === 'day' && day.leap)
  const years = year.is.kind === 'date' ? year.is.ways.map(([y]) => y) : year.is.years
  if (day.kind === 'day' && day.isEve)
    return {
      is: evesOf(years).map(([y, m, d]) => ({ y, m, d, leap: false })),
      sure: year.sure,
      areEves: true,
      feastIn: 'lunar',
    }
  const { d } = day as PartOf<'day' | 'dayOfMonth'>
  return { is: years.map(y => ({ y, m, d, leap })), sure: own.sure * year.sure * month.sure }
}

/** No name begins or ends with these. */
const SIGN = /[\s,，.。、;；:：=()（）"“”'|/!！?？~～+&-]/
/** Longer names are none. */
const LONGEST = 24

function namesOf({ about, points }: Answer, text: string): Told['names'] {
  const begins = Array.from({ length: text.length }, (_, at) =>
    SIGN.test(text.charAt(at)) ? Number.NEGATIVE_INFINITY : points(NAME_BEGINS, at),
  )
  const chances = shares([...begins, about[NAMELESS]!])
  const read = (at: number): Sure<Place | undefined> => {
    const ends = shares(
      Array.from({ length: Math.min(LONGEST, text.length - at) }, (_, by) =>
        SIGN.test(text.charAt(at + by)) ? Number.NEGATIVE_INFINITY : points(NAME_ENDS, at + by),
      ),
    )
    const end = best(ends)
    return { is: { from: at, to: at + end + 1 }, sure: chances[at]! * ends[end]! }
  }
  // a name may stand there several times, and 嫂子 is none
  const found = new Map<string, Sure<Place | undefined>>([['', { is: undefined, sure: chances[text.length]! }]])
  chances.slice(0, -1).forEach((likely, at) => {
    if (likely < HARDLY) return
    const { is, sure } = read(at)
    const written = text.slice(is!.from, is!.to)
    const key = isRole(written) ? '' : written
    const known = found.get(key)
    if (known) known.sure += sure
    else found.set(key, { is, sure })
  })
  const [first, second = { is: undefined, sure: 0 }] = Array.from(found.values()).sort((a, b) => b.sure - a.sure)
  return [first!, second]
}
