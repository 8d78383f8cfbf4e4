/**
 * One person as both readers take them: what the trained reader (`told.ts`) says stands when it is sure enough, which
 * depends on what the rules say of the same; else it becomes a question.
 */
import { hasSurname, isNeverName, isNoName, isOfDay, isProvince, withoutTitle } from './called.ts'
import type { DateAt, Day } from './dates.ts'
import { BRANCHES, STEMS } from './pillars.ts'
import type { RowOutcome } from './record.ts'
import type { FieldSet, ImportedRecord } from './shapes.ts'
import { branchOf, isPartOfDay, type Time } from './time_forms.ts'
import { readingOf, type TimeReading } from './times.ts'
import type { Told } from './told.ts'
import { familyGender, marksIn, sexOfCard } from './who.ts'
import { monthLength } from './words.ts'

/** A row of the rules, with what it was built from. */
export interface Ruled {
  fields: FieldSet
  outcome: RowOutcome
}

export interface Person extends Told {
  /** Other days on which the text says that they were born. */
  others: Day[]
  /** The same time is told of somebody else, too. */
  sharesTime?: boolean
  /** The text says that somebody's time is not known, and it may be theirs. */
  mayHaveNoTime?: boolean
}

/** What the rules say of something: the same, the same with a question, something else, or nothing. */
type Second = 'same' | 'asked' | 'other' | 'none'

/** However sure the trained reader is, the user is asked. */
const ASK = Number.POSITIVE_INFINITY
/** How sure the trained reader must be of something, by what the rules say of it. */
const ENOUGH = {
  day: { same: 0.3, asked: 0.9995, other: 0.3, none: ASK },
  calendar: { same: 0.3, asked: 0.993, other: ASK, none: 0.997 },
  time: { same: 0.3, asked: 0.993, other: 0.997, none: 0.72 },
  gender: { same: 0.5, asked: 0.993, other: 0.997, none: 0.8 },
  name: { same: 0.3, asked: 0.4, other: 0.96, none: 0.3 },
  // where the rules have found nobody's name, or are in doubt whether it is one
  newName: { same: 0.3, asked: 0.62, other: 0.88, none: 0.3 },
  nameless: { same: 0.82, asked: 0.9, other: 0.99, none: 0.96 },
} satisfies Record<string, Record<Second, number>>
/** The same of whether somebody was born at all, by whether the rules know them. */
const BORN = { known: 0.6, unknown: 0.985 }

/** The same of whether the text tells no time though the rules have read one. */
const TIMELESS = 0.997

const isSure = (what: keyof typeof ENOUGH, sure: number, second: Second) => sure >= ENOUGH[what][second]
export const isSurelyBorn = ({ at }: Told, isKnown: boolean) => at.sure >= (isKnown ? BORN.known : BORN.unknown)

/** Compares something with what the rules say, who may ask about it by these codes. */
type Compare = (isSame: (rec: ImportedRecord) => boolean, ...codes: string[]) => Second

const comparing =
  ({ rec, issues }: RowOutcome): Compare =>
  (isSame, ...codes) => {
    if (!rec) return 'none'
    if (!isSame(rec)) return 'other'
    return issues.some(({ code }) => code === 'left_over' || codes.includes(code)) ? 'asked' : 'same'
  }

/** `ruled` is what the rules say of the same person, `sameDay` of somebody who was born on the same day. */
export function weighed(
  text: string,
  person: Person,
  ruled: Ruled | undefined,
  isPlace: (name: string) => boolean,
  sameDay = ruled,
): FieldSet {
  const { at, others } = person
  const outcome = ruled?.outcome ?? { issues: [], lv: 'ok' }
  const compare = comparing(outcome)
  // 2024年12月25日聚餐 is said of nobody
  const isSomebody = !!(person.names[0].is || person.gender.is || ruled?.fields.who)
  const called = nameOf(text, person, ruled, compare, isPlace)
  const sex = genderOf(text, person, ruled, compare)
  // 刘女士（代儿子问）：儿子…
  const { name } = called
  const title = name && !called.names ? TITLED.exec(name)?.[1] : undefined
  const isOfOther = !!title && !!sex.gender && familyGender(title) !== sex.gender
  const told = beside(ruled?.fields)
  // Ali bin Hassan is not from 阿里
  const isPartOfName = !!told.place && /^[a-z]+$/i.test(told.place) && called.name?.split(' ').includes(told.place)
  return {
    ...told,
    ...(isPartOfName && { place: undefined }),
    ...called,
    ...(isOfOther && { name: '', names: ['', name!] }),
    ...sex,
    date: text.slice(at.is.from, at.is.to),
    birth: {
      date: dateOf(person, sameDay ? comparing(sameDay.outcome) : compare, leapOf(person, sameDay?.outcome)),
      time: timeOf(person, outcome.rec, compare),
    },
    ...(!isSurelyBorn(person, !!outcome.rec && isSomebody) && !others.length && { maybe: true as const }),
  }
}

/** What rules or labels tell beside the birth itself. */
function beside(fields: FieldSet = {}): FieldSet {
  const { who = '', prov, city, place, dist, rel, dst, fav, notes, pillars, tagged } = fields
  return { who, prov, city, place, dist, rel, dst, fav, notes, pillars, tagged }
}

/** The readings of a day in the calendar that it is in. */
export function daysOf({ days, calendar }: Told): [Day, ...Day[]] {
  const lunar = calendar.is === 'lunar'
  return days.is.map(day => ({ ...day, lunar, leap: lunar && day.leap })) as [Day, ...Day[]]
}

export const dayOf = ({ cal, y = 0, m = 0, d = 0, leap = false }: ImportedRecord): Day => ({
  ...{ y, m, d, leap, lunar: cal === 'lunar' },
})
export const isSameDay = (a?: Omit<Day, 'lunar' | 'leap'>, b?: Omit<Day, 'lunar' | 'leap'>) =>
  !!a && !!b && a.y === b.y && a.m === b.m && a.d === b.d

/** Of a month that the year has twice the rules know which one is meant, or that nobody knows. */
function leapOf(person: Person, { rec, issues }: RowOutcome = { issues: [], lv: 'ok' }): Day[] | undefined {
  const [day] = daysOf(person)
  if (!day.lunar || day.leap) return undefined
  const asked = issues.flatMap(({ ways = [] }) => ways.flatMap(way => way.day ?? []))
  const all = asked.length ? asked : rec ? [dayOf(rec)] : []
  return all.some(({ leap }) => leap) && all.every(one => one.lunar && isSameDay(one, day)) ? all : undefined
}

function dateOf(person: Person, compare: Compare, inLeapMonth: Day[] | undefined): DateAt {
  const { at, days, calendar, others } = person
  const [day, ...ways] = daysOf(person)
  // where the rules have another day, it is the same one in the other calendar
  const second = compare(
    rec => (rec.cal === 'lunar') === day.lunar || !isSameDay(dayOf(rec), day),
    ...['date_amb', 'date_which', 'cal_amb', 'year_amb'],
  )
  const date: DateAt = { from: at.is.from, to: at.is.to, named: calendar.is ?? '', days: [day] }
  if (others.length) return { ...date, days: [day, ...others], doubt: 'which' }
  if (inLeapMonth) return { ...date, days: inLeapMonth, ...(inLeapMonth.length > 1 && { doubt: 'which' as const }) }
  if (days.areEves)
    return { ...date, days: [day, ...ways], doubt: ways.some(({ y }) => y !== day.y) ? 'year' : undefined }
  if (!isSure('day', days.sure, second)) {
    const isInYears = ways.length > 0 && ways.every(({ m, d }) => m === day.m && d === day.d)
    const doubt = ways.some(({ m }) => m !== day.m) ? 'order' : isInYears ? 'year' : 'which'
    return { ...date, days: [day, ...ways], doubt }
  }
  // 一九九三年十一月七日十六时二十五分: whoever tells the minute has read a clock, as the rules know
  const isOpen = !calendar.is || (at.is.kind === 'date' && at.is.isOpen && second !== 'same')
  if (!isOpen && isSure('calendar', calendar.sure, second)) return date
  // 2月30日 is a lunar day or a mistake
  const isDay = day.lunar || day.d <= monthLength(day.y, day.m)
  return { ...date, days: [day, { ...day, lunar: !day.lunar }], doubt: isDay ? 'calendar' : 'which' }
}

function timeOf(
  { time, sharesTime, mayHaveNoTime }: Person,
  rec: ImportedRecord | undefined,
  compare: Compare,
): TimeReading | undefined {
  const read = time.is && readingOf(time.is)
  // 早上7点20左右，也可能是8点: what the rules have read is not lost without a word
  if (!read && rec && !rec.hu && time.sure < TIMELESS) {
    const isTheirs = time.sure < 0.9 && compare(() => true, 'time_amb') === 'same'
    const ruled = { h: rec.h!, mi: rec.mi! }
    return isTheirs ? ruled : oneOf([ruled, ...time.all])
  }
  if (!read || !('h' in read)) return read
  const second = compare(one => !one.hu && one.h === read.h && one.mi === read.mi, 'time_amb')
  // 姐姐下午5点12，妹妹5点14: both readers take it for the evening
  if (read.also && second === 'same') return { h: read.h, mi: read.mi }
  // 老二是早上6点，老大的我忘了
  const isOfOther = mayHaveNoTime || (sharesTime && rec?.hu)
  return !isOfOther && isSure('time', time.sure, second) ? read : oneOf([read, ...(read.also ?? []), ...time.all])
}

/** Any of these hours; 申时 beside 3点半 is none of its own. */
const oneOf = ([first, ...more]: [Time, ...Time[]]): TimeReading => ({
  ...first,
  unsure: true,
  also: more.filter(time => !time.zhi || time.turn !== undefined || branchOf(time) !== branchOf(first)),
})

/** What may stand between a word for somebody and their birth: 我姨丈是1968年 … */
const SAID = /(?:的?(?:生日|出生|八字))?[\s:：,，是]*$/

/** Words that say of which sex somebody is, beside those for family. */
const OF_SEX =
  /[男女妈爸爷奶]|姑娘|婆娘|崽|哥|姐|弟|妹|仔|\b(?:grand(?:son|daughter)|s?he|her|hers|his|him|girls?|boys?|lady|lass|lad|guys?|gal|gentleman|m[ae]n|wom[ae]n|fe?male|m|f)\b/i
const NO_SEX = /处女座/g
const tellsSex = (text: string) => {
  const words = text.replace(NO_SEX, '')
  return OF_SEX.test(words) || marksIn(words).marks.some(mark => mark.gender)
}

const SENTENCE = /[^。;；!！?？\n]*$/
const OLDER = /^([^,，]{1,5}?)(?:比|[大小][他她我你])/
const MYSELF = /(?:^|[^\u4e00-\u9fffa-z])(?:我|本人|自己|me)$/i
const PARTNER =
  /老公|老婆|丈夫|妻子|先生|太太|爱人|[男女]朋?友|\b(?:husband|wife|hubby|(?:boy|girl)friend|fianc[eé]e?|partner)\b/i

function genderOf(text: string, person: Person, ruled: Ruled | undefined, compare: Compare): FieldSet {
  const { at, gender } = person
  const who = ruled?.fields.who
  const before = text.slice(0, at.is.from).replace(SAID, '')
  // 岳母小他两岁，1958年四月二十
  const [, beside = ''] = OLDER.exec(SENTENCE.exec(before)![0]) ?? []
  const isSpokenOf = !!who && (before.endsWith(who) || beside.endsWith(who))
  const own = isSpokenOf ? familyGender(who) : ''
  if (own) return { gender: own }
  const card = sexOfCard(text.slice(at.is.from, at.is.to))
  if (card) return { gender: card }
  const sex = gender.is === '女' ? 0 : 1
  const isAsked = !!ruled?.outcome.issues.some(({ code }) => code === 'gender_default')
  // 老公：…，我：…: whoever speaks of a husband may be either
  if (isAsked && MYSELF.test(before) && PARTNER.test(text)) return { sex }
  const second = compare(rec => rec.gender === sex || isAsked, 'gender_default')
  // where no word tells it, a stray one such as b'day must not
  const isTold = !isAsked || tellsSex(text)
  return gender.is && isTold && isSure('gender', gender.sure, second) ? { gender: gender.is } : { sex }
}

function nameOf(
  text: string,
  { at, names }: Person,
  ruled: Ruled | undefined,
  compare: Compare,
  isPlace: (name: string) => boolean,
): FieldSet {
  const who = ruled?.fields.who ?? ''
  const writer = writerAt(text, at.is.from)
  // 王姐：把我儿子的发给你
  const isNobodys = (called: string) =>
    isAddressed(text, called) || (called === writer && !!who && who !== called && !ME.test(who))
  const [name, other] = names.map(({ is }) => {
    const called = is ? nameAt(text, is) : ''
    return isOfDay(called) || ERA.test(called) || isNobodys(called) || (is && THEN.test(text.slice(is.to)))
      ? ''
      : called
  }) as [string, string]
  if (name && name === writer) return { name }
  // 7.8.1981 - 19h45 - Geneva, or 宜兰 at the end, is where somebody was born
  const place = ruled?.fields.place
  const isPlaceToo =
    isPlace(name) && (/^[a-z ]+$/i.test(name) ? (place ?? name) === name : place === name && !hasSurname(name))
  if (isPlaceToo && names[0].is!.from > at.is.from) return { name: '' }
  const isNew = !isPlace(name) && !ruled?.outcome.rec?.name
  const isKnown = (rec: ImportedRecord) => (isNew ? !!ruled?.fields.names?.includes(name) : isSameName(rec.name, name))
  const isCalled = name
    ? isSure(isNew ? 'newName' : 'name', names[0].sure, isPlace(name) ? 'other' : compare(isKnown, 'name_amb'))
    : isSure(
        'nameless',
        names[0].sure,
        compare(rec => !rec.name || rec.name === ruled!.fields.who, 'name_amb'),
      )
  if (isCalled) return { name }
  // 石家庄 where somebody was born there, 下午
  const isOther = (one: string) =>
    (one !== name && isNoName(one)) ||
    (/^[a-z]/.test(one) && USES_CAPITALS.test(text)) ||
    isNobodys(one) ||
    isPartOfDay(one) ||
    isProvince(one) ||
    isNeverName(one) ||
    !!ruled?.fields.place?.includes(one) ||
    // Garcia is a part of Angelica M. Garcia
    (one !== name && name.split(' ').includes(one))
  const others = [isPlace(other) ? '' : other, ruled?.outcome.rec?.name ?? '']
  const all = Array.from(new Set([name, ...others].map(one => (one && isOther(one) ? '' : one))))
  // one choice is none
  return all.length > 1 ? { name: all[0]!, names: all } : { name: all[0]! }
}

/** Christian D. Ramos, of whom the rules have read a part. */
const isSameName = (read: string, whole: string) =>
  read === whole ||
  (/ \p{Lu}\. /u.test(whole) && !!read && read.split(' ').every(word => whole.split(/[ .]+/).includes(word)))

/** 黎明前生的, 国庆之后 */
const THEN = /^[之以]?[前后](?=$|[\s,。生出])/

/** 民國 101/03/04; 男 研二; 辛巳月 */
const ERA = new RegExp(`^(?:民[国國]|[西公]元|[大研高][一二三四]|[${STEMS}][${BRANCHES}][年月日时時柱])$`)

/** 阿彬：97年11月23，早上10点40，男: who writes the line of a chat in which a day stands. */
function writerAt(text: string, at: number): string {
  const line = text.slice(text.lastIndexOf('\n', at - 1) + 1, at)
  return /^\s*([^\s:：,，]{1,12})\s?[:：]/.exec(line)?.[1] ?? ''
}
const ME = /^(?:本人|Me)$/

/** @小王子 哥，帮我看看: whose name stands only where somebody speaks to them. */
const SPOKEN_TO = /@[^\s@]{1,16}(?=\s+[^\s\d男女])/g
const isAddressed = (text: string, name: string) =>
  !!name && text.includes(name) && !text.replace(SPOKEN_TO, '').includes(name)

/** Whoever writes London does not write turns for a name. */
const USES_CAPITALS = /[a-z,] \p{Lu}\p{Ll}/u

const TITLED = /(先生|女士|小姐|太太|夫人)$/

/** 姓凌名志刚, 姓倪，单名一个虹字 */
const SURNAME = /姓([\u3400-\u9fff]{1,2}?)[,，\s]*(?:单?名|单字|名叫|名字叫?|叫)(?:一个|叫|是)?$/

/** 甜甜老是感冒, 小凯谈恋爱: what goes on behind a name begins with its last character. */
const GOES_ON =
  /^(?:老[是爱在要说]|谈[了恋对]|[今去明]年|现在|最近|一直|总是|刚[刚才]|还[没在是]|已经|目前|马上|上[学班课]|考[试上研大])/

function nameAt(text: string, place: { from: number; to: number }): string {
  const { from } = place
  const to = place.to - from > 2 && GOES_ON.test(text.slice(place.to - 1)) ? place.to - 1 : place.to
  // 李明（原名李大明
  const name = withoutTitle(text.slice(from, to).replace(/[(（][^)）]*$/, ''))
  // J.J.
  if (/(?:^|[.\s])\p{Lu}$/u.test(name) && text.charAt(to) === '.') return `${name}.`
  const [, surname = ''] = SURNAME.exec(text.slice(Math.max(0, from - 12), from)) ?? []
  return name.startsWith(surname) ? name : surname + name
}
