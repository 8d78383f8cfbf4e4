/** Tables with several people in each row, such as a couple: every one of them gets a row of their own. */
import { datesIn, plainText } from './dates.ts'
import { type Column, SYN } from './fields.ts'
import { fieldOf, normKey } from './headers.ts'
import type { Fold } from './texts.ts'
import { familyGender } from './who.ts'

interface Head {
  gender?: string
  /** Whose column it is: 男方, 孩子, 2; empty when it is said of all. */
  who: string
  /** The header without the person. */
  header: string
}

const PERSON =
  /^(男方?|女方?|丈夫|妻子|夫|妻|老公|老婆|先生|太太|新郎|新娘|父亲?|母亲?|爸爸?|妈妈?|儿子|女儿|孩子|宝宝|本人|对方|配偶|伴侣|客户|甲方?|乙方?|(?:groom|bride|husband|wife|father|mother|partner|child|his|her)(?:'?s)?)[\s的_-]*(.+)$/i
const NUMBERED = /^(.{2,}?)[\s_-]*([\dab甲乙一二三])$/i

const DATES: ReadonlySet<Column> = new Set<Column>(['date', 'sdate', 'ldate', 'y'])

function headsOf(headers: readonly string[], first: readonly string[], fold: Fold): Head[] {
  const seen = new Map<string, number>()
  const keys = headers.map(header => normKey(header, fold))
  // 男方, 生日, 女方, 生日: their names stand below; 丈夫, 妻子: their dates
  const alone = keys.filter(key => isPerson(key, fold))
  const isOwn = keys.some(key => /^本人./.test(key))
  const repeats = keys.some((key, i) => key && isKnown(key, fold) && keys.indexOf(key) < i)
  return keys.map((key, i) => {
    const header = headers[i]!
    if (alone.length > 1 && isPerson(key, fold)) {
      const field = datesIn(plainText(first[i], fold)).dates.length ? 'date' : 'name'
      return { who: repeats ? `#${alone.indexOf(key) + 1}` : key, header: SYN[field][0]!, gender: familyGender(key) }
    }
    const [, person = '', rest = ''] = PERSON.exec(key) ?? []
    if (rest && isKnown(rest, fold)) return { who: person, header: rest }
    const [, front = '', number = ''] = NUMBERED.exec(key) ?? []
    if (front && isKnown(front, fold)) return { who: number, header: front }
    // 姓名, 配偶, 本人生日, 配偶生日
    if (isOwn && isKnown(key, fold)) return { who: '本人', header }
    if (isOwn && isPerson(key, fold)) return { who: key, header: SYN.name[0]! }
    // 姓名, 生日, 姓名, 生日
    const times = (seen.get(key) ?? 0) + 1
    seen.set(key, times)
    return { who: key && isKnown(key, fold) ? `#${times}` : '', header }
  })
}

/** 男方, and not 男方时辰. */
const isPerson = (key: string, fold: Fold) =>
  !isKnown(key, fold) && !isKnown(PERSON.exec(key)?.[2] ?? '', fold) && !!familyGender(key)
const isKnown = (header: string, fold: Fold) => !['', 'skip'].includes(fieldOf(header, fold))

/** 姓名：查良、查玉 and 生日：1981.9.26、1984.2.18: a row with a list in each cell, as one row for each person. */
export function listedApart(row: readonly string[], mapping: readonly Column[]): string[][] {
  const lists = row.map((cell = '') => cell.split(/[、;；]/).map(part => part.trim()))
  const size = Math.max(...lists.map((list, i) => (DATES.has(mapping[i]!) ? list.length : 0)))
  const isListed = size > 1 && lists.some((list, i) => mapping[i] === 'name' && list.length === size)
  if (!isListed) return [[...row]]
  return Array.from({ length: size }, (_, at) => lists.map((list, i) => (list.length === size ? list[at]! : row[i]!)))
}

/** The same table with one person in each row; as it was when it has no dates for more than one. */
export function onePersonRows(table: string[][], fold: Fold): string[][] {
  const [top = [], ...rows] = table
  const heads = headsOf(top, rows[0] ?? [], fold)
  const people = Array.from(
    new Set(heads.filter(({ header }) => DATES.has(fieldOf(header, fold))).map(({ who }) => who)),
  )
  if (people.length < 2 || people.includes('')) return table
  const names = people.map(who => heads.find(head => head.who === who && fieldOf(head.header, fold) === 'name'))
  // 生日 and 公历生日 of one person
  if (people.some(who => who.startsWith('#')) && !names.every(Boolean)) return table
  const shared = heads.flatMap(({ who }, i) => (people.includes(who) ? [] : i))
  const columns = Array.from(
    new Set(heads.filter(({ who }) => people.includes(who)).map(({ header }) => fieldOf(header, fold))),
  )
  const gender = columns.includes('gender') ? [] : [SYN.gender[0]!]
  const headers = columns.map(
    field => heads.find(({ header, who }) => people.includes(who) && fieldOf(header, fold) === field)!.header,
  )
  const below = rows.flatMap(row =>
    people.flatMap(who => {
      const own = columns.map(
        field => row[heads.findIndex(head => head.who === who && fieldOf(head.header, fold) === field)] ?? '',
      )
      if (!own.some(Boolean)) return []
      return [
        [
          ...own,
          ...gender.map(() => heads.find(head => head.who === who && head.gender)?.gender ?? familyGender(who)),
          ...shared.map(i => row[i] ?? ''),
        ],
      ]
    }),
  )
  return [[...headers, ...gender, ...shared.map(i => top[i]!)], ...below]
}
