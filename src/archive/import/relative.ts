/** Years that are told by somebody else's: 同年9月9日, 比我小两岁. */
import type { Clause } from './clauses.ts'
import { cnNum } from './numerals.ts'
import type { Person } from './persons.ts'

const NUMBER = '\\d{1,2}|[一二两三四五六七八九十]{1,3}'
/** 大我妈三岁, 比我小两岁, 差5岁 */
const AGE = new RegExp(
  `([大小长差])[^\\d,;。\\s]{0,4}?(${NUMBER})岁|(${NUMBER}) years? (older|younger)|[早晚][了生]?(${NUMBER})年`,
  'i',
)
/** 妹妹晚我5分钟 */
const LATER = new RegExp(`[早晚差][了生我他她]{0,2}(?:${NUMBER})(?:分钟?|个?小时|天)`)
/** 二毛晚他3分钟: somebody is named but here. */
export const ANOTHER_LATER = new RegExp(
  `^\\s*(?![比就只我他她你才都也又])\\p{L}{1,4}[早晚][了我他她]{1,2}(?:${NUMBER})(?:分钟?|个?小时)`,
  'u',
)
const SAME_YEAR = /同一?年(?!级)|same year/i

/** Whether a clause tells how much older somebody is than somebody else. */
export const compares = (words: string) => AGE.test(words) || LATER.test(words)

export interface YearOf {
  year: number
  /** Reckoned from an age, and so perhaps the one before or behind. */
  isAbout: boolean
}

/** The year of somebody of whom only a day is told. */
export function yearOf({ clauses }: Person, others: readonly Person[], plain: string): YearOf | undefined {
  const [day] = clauses.flatMap(({ days }) => days)
  if (!day || clauses.some(({ dates, years }) => dates.length || years.length)) return undefined
  const said = clauses.map(({ from, to }) => plain.slice(from, to)).join()
  const known = others.flatMap(other => datedOf(other.clauses) ?? [])
  const before = known.filter(({ from }) => from < day.from).pop() ?? known[0]
  if (!before) return undefined
  if (SAME_YEAR.test(said)) return { year: before.y, isAbout: false }
  const [, way = '', years, english, older] = AGE.exec(said) ?? []
  const age = cnNum(years ?? english)
  if (Number.isNaN(age) || way === '差') return undefined
  return { year: before.y + (way === '小' || /younger/i.test(older ?? '') ? age : -age), isAbout: true }
}

const datedOf = (clauses: readonly Clause[]) => clauses.flatMap(({ dates }) => dates)[0]
