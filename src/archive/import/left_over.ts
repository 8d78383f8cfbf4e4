/**
 * What the reading of a text has not used. Whatever could be a birth of somebody else, or the right one of the same
 * person, is told, so that nothing gets lost in silence.
 */
import { two } from '../../base/text.ts'
import { CORRECTED, isAmended } from './amended.ts'
import { isBirth, isNote } from './birth.ts'
import { isOfDate, meantTimes } from './birth_time.ts'
import type { DateHints } from './date_forms.ts'
import { type Dates, type Day, datesIn, plainText } from './dates.ts'
import { EVENT } from './events.ts'
import { readNames } from './name_reader.ts'
import { cnMonth } from './numerals.ts'
import { ANIMALS, isOfYear, PILLAR } from './pillars.ts'
import { exactOf, grouped } from './same_time.ts'
import type { ImportDeps, ImportedRecord } from './shapes.ts'
import { TAKEN, taken } from './taking.ts'
import { attempt, type Fold, LUNAR } from './texts.ts'
import { branchOf, type TimeAt } from './time_forms.ts'
import { timesIn } from './times.ts'
import { marksIn } from './who.ts'

export interface Left {
  kind: 'date' | 'year' | 'time' | 'age' | 'animal' | 'calendar' | 'name' | 'words'
  from: number
  to: number
}

export interface Reading {
  rec: ImportedRecord
  /** What is asked already needs no second question. */
  dateAsked: boolean
  timeAsked: boolean
}

/** A text on its way through the searches: what dates and times it has, and what is left without them. */
interface Sought extends Reading, Dates {
  text: string
  isMine(day: Day): boolean
  solar?: { y: number; m: number; d: number }
}

/** A year that stands alone, with its month. */
const YEAR =
  /(?:^|[^\d.:/-])((?:1[89]|20)\d\d|\d\d(?=\s?年)|(?:光绪|宣统|民国|昭和|大正)[^\d\s,]{1,4}(?=年))(?![\d.:/-])\s?年?(?:\s?\d{1,2}月份?)?/g
const BORN = /(?:^|[^先女男学医])生(?![病意活]|[了的]?(?:孩子|[一两二三]|儿子|女儿|娃|宝))|出世|属|born/i
/** Numbers with the sign of a day or an hour that no reading has understood. */
const NUMBER =
  /(\d{1,2}|[正冬腊]|十?[一二三四五六七八九十](?=月))\s?(?:点(?!\d?斤)|日|号(?=[晚早凌夜]|还是)|月(?!子|龄|大)|:\d\d)/
/** Somebody takes back what stands there, or doubts it. */
const TAKEN_BACK =
  /更正|非说|硬说|一会儿?说|真.{0,4}生日.{0,3}不|到底|对不上|不一致|拿不准|随便[写填]|[瞎乱][写填]|(?:日子|日期|哪[一]?天)(?:不知道?|不清楚|不确定|不准|忘了?|记不)|(?:^|[^没有])[说写记打]错|改[成为]|[表钟][快慢]了?|不太?准/
const ANIMAL = new RegExp(`属([${ANIMALS}])`)
const AGE = /(?:^|[^大小差长\d])(\d{1,2})\s?(?:周?岁|years? old)(?![时那就的生])/i

/** The words around a place, from sign to sign. */
const clauseAt = (text: string, from: number, to: number) =>
  `${/[^,;。；\n!?]*$/.exec(text.slice(0, from))![0]}${TAKEN}${/^[^,;。；\n!?]*/.exec(text.slice(to))![0]}`

const spanOf = (kind: Left['kind'], match: RegExpExecArray | null): Left | undefined =>
  match ? { kind, from: match.index, to: match.index + match[0].length } : undefined

/** The first thing in a text that its reading does not account for. */
export function leftOver(
  source: string,
  reading: Reading,
  { solarDay, findPlace }: ImportDeps,
  fold: Fold,
  hints: DateHints & { year: number },
): Left | undefined {
  const { rec } = reading
  const { y = 0, m = 0, d = 0, leap = false } = rec
  if (!y) return undefined
  const text = plainText(source, fold)
  const solar = (day: Day) => (day.lunar ? attempt(() => solarDay?.(day), undefined) : day)
  const mine = solar({ y, m, d, leap, lunar: rec.cal === 'lunar' })
  const isMine = (day: Day) => {
    const other = day.y === y && day.m === m && day.d === d ? mine : solar(day)
    return other === mine || (!!other && other.y === mine?.y && other.m === mine.m && other.d === mine.d)
  }
  const sought: Sought = { ...reading, ...datesIn(text, hints), text, isMine, solar: mine }
  const { times, rest } = timesIn(sought.rest)
  return (
    (reading.dateAsked ? undefined : (dateLeft(sought) ?? signLeft(sought, rest, hints.year))) ??
    yearLeft(sought) ??
    (reading.timeAsked ? undefined : timeLeft(sought, times)) ??
    (reading.timeAsked ? undefined : partLeft(rest, fold(rec.name), rec)) ??
    wordsLeft(sought, rest) ??
    nameLeft(rest, fold(rec.name), word => !!attempt(() => findPlace?.(word), undefined))
  )
}

/** 三月初三，不对，是三月初四 */
const isCorrected = (text: string, { to }: { to: number }) => {
  const behind = text.slice(to)
  return (
    CORRECTED.test(/^[^\d一二三四五六七八九十正冬腊初]{0,16}/.exec(behind)![0]) ||
    /(?:其实|实际|真[实正]?的?)[^,;。\d]{0,8}\d/.test(behind)
  )
}

function dateLeft({ text, dates, days, rec, isMine }: Sought): Left | undefined {
  const { y = 0, m = 0, d = 0, leap = false } = rec
  const date = dates.find((one, i) => {
    const next = dates[i + 1]
    return (
      !one.weak &&
      !isCorrected(text, one) &&
      !isAmended(text, one, { y, m, d }) &&
      isBirth(one, text) &&
      !one.days.some(isMine) &&
      !(next && isNote(one, next, text))
    )
  })
  if (date) return { kind: 'date', from: date.from, to: date.to }
  // the same birthday in the other calendar, or without its year
  const isSame = (day: (typeof days)[number]) =>
    [y - 1, y, y + 1].some(year =>
      [true, false].some(lunar =>
        [leap, day.leap, true].some(isLeap => isMine({ y: year, m: day.m, d: day.d, lunar, leap: isLeap })),
      ),
    )
  const day = days.find(
    one =>
      !(one.m === m && one.d === d) &&
      !isCorrected(text, one) &&
      !EVENT.test(clauseAt(text, one.from, one.to)) &&
      !isSame(one),
  )
  return day && { kind: 'date', from: day.from, to: day.to }
}

function yearLeft({ rest, rec }: Sought): Left | undefined {
  const { y = 0, cal } = rec
  YEAR.lastIndex = 0
  for (let match = YEAR.exec(rest); match; match = YEAR.exec(rest)) {
    const year = Number(match[1])
    // 19950927 2030 is half past eight
    if (!rec.hu && match[1] === `${two(rec.h!)}${two(rec.mi!)}`) continue
    if ([y, y + (cal === 'lunar' ? 1 : -1)].some(one => one === year || one % 100 === year)) continue
    const [from, to] = [match.index + match[0].indexOf(match[1]!), match.index + match[0].length]
    // 1976年参军 1980年退伍
    if (EVENT.test(/^[^\s\d,;。]{0,8}/.exec(rest.slice(to))![0])) continue
    const clause = clauseAt(rest, from, to)
    // nobody takes 1963 for 2023
    if (Math.abs(year - y) > 5 && !BORN.test(clause) && !marksIn(clause).marks.length) continue
    if (BORN.test(clause) || !EVENT.test(clause)) return { kind: 'year', from, to }
  }
  return undefined
}

function timeLeft({ text, dates, rest, rec, isMine }: Sought, times: Parameters<typeof grouped>[0]): Left | undefined {
  const read: TimeAt = { from: 0, to: 0, loose: false, times: [{ h: rec.h ?? 0, mi: rec.mi ?? 0 }] }
  const time = meantTimes(grouped(times, rest), rest).find(one => {
    const { from, to, times: ways } = one
    const isRead = ways.some(
      ({ h, mi, zhi }) => !rec.hu && (zhi ? branchOf({ h }) === branchOf({ h: rec.h! }) : h === rec.h && mi === rec.mi),
    )
    // right behind the date of something else
    const isOfOther = () => dates.some(date => isOfDate({ from }, date, text) && !date.days.some(isMine))
    return ways.length && !isRead && !isCorrected(rest, { to }) && !isOfOther() && !exactOf(one, read)
  })
  return time && { kind: 'time', from: time.from, to: time.to }
}

const EVENING = /(?:晚上?|夜里?|傍晚|黄昏|天黑)(?=$|[,;。\s的时]|evening|night)/i
const MORNING = /(?:早上|早晨|清早|上午|(?:^|[^还趁尽提及])早)(?=$|[,;。\s的时]|morning)/i

/** A part of the day that contradicts the hour, or a double hour that nobody has read. */
function partLeft(rest: string, name: string, { h = 0, hu }: ImportedRecord): Left | undefined {
  const words = name ? rest.replace(name, taken) : rest
  const branch = /[子丑寅卯辰巳午未申酉戌亥]时(?!间|候)/.exec(words)
  if (branch) return spanOf('time', branch)
  if (hu) return undefined
  const [evening, morning] = [EVENING.exec(words), MORNING.exec(words)]
  if (evening && !morning && h > 4 && h < 12) return spanOf('time', evening)
  return morning && !evening && h > 12 && h < 23 ? spanOf('time', morning) : undefined
}

/** An animal sign, an age or a calendar that contradicts the date. */
function signLeft({ text, rec }: Sought, rest: string, now: number): Left | undefined {
  const { y = 0, m = 0, cal } = rec
  const animal = ANIMAL.exec(text)
  const years = m < 3 && cal !== 'lunar' ? [y, y - 1] : [y]
  if (animal && !years.some(year => isOfYear(animal[1]!, year))) return spanOf('animal', animal)
  const age = AGE.exec(rest)
  if (age && Math.abs(now - y - Number(age[1])) > 3) return spanOf('age', age)
  return cal === 'lunar' ? undefined : spanOf('calendar', LUNAR.exec(rest))
}

function wordsLeft({ rec, dateAsked, timeAsked, solar }: Sought, rest: string): Left | undefined {
  if (dateAsked || timeAsked) return undefined
  const number = NUMBER.exec(rest)
  const isSaid = number && [rec.m, rec.d, solar?.m, solar?.d].includes(cnMonth(number[1]!)) && !number[0].includes('点')
  if (number && !isSaid && !EVENT.test(clauseAt(rest, number.index, number.index))) return spanOf('words', number)
  const back = TAKEN_BACK.exec(rest)
  if (!back) return undefined
  // what is told behind it is the right one
  const behind = rest.slice(back.index)
  const said = (behind.match(/\d+|[一二三四五六七八九十]+/g) ?? []).map(cnMonth)
  const isSettled = behind.includes(TAKEN) || said.some(number => [rec.y, rec.m, rec.d, rec.h].includes(number))
  return isSettled && !/准|[快慢]/.test(back[0]) ? undefined : spanOf('words', back)
}

/** A word like a name that is not that of the person. */
function nameLeft(rest: string, name: string, isPlace: (word: string) => boolean): Left | undefined {
  const text = rest.replace(PILLAR, taken)
  const other = readNames(text).names.find(({ from, to, sure }) => {
    const word = text.slice(from, to)
    return sure > 0.9 && !name.includes(word) && !(name && word.includes(name)) && !isPlace(word)
  })
  return other && { kind: 'name', from: other.from, to: other.to }
}
