/** Whoever is told by four pillars beside others, each in a sentence of their own: 吕布 女 甲子 丙寅 甲子 甲子. */
import { yearPillar } from './date_forms.ts'
import { datesIn, plainText } from './dates.ts'
import { lineFields } from './free_line.ts'
import { whoIn } from './lines.ts'
import { BRANCHES, parsePillars, STEMS } from './pillars.ts'
import type { FieldSet, ImportDeps } from './shapes.ts'
import type { Fold } from './texts.ts'

const PILLARS = `(?:[${STEMS}][${BRANCHES}][年月日时柱\\s,，、]{0,3}){4}`
const HOLDS = new RegExp(PILLARS)
/** 四柱：庚午 辛巳 辛未 壬辰, in a line below the date. */
const BELOW = new RegExp(`\\n\\s*(?:四柱|八字|命盘|干支)?[:：\\s]*(?=${PILLARS}\\s*(?:\\n|$))`, 'g')

/** These people, and the text of all others. */
export function byPillars(text: string, deps: ImportDeps, fold: Fold): { others: string; people: FieldSet[] } {
  if (!HOLDS.test(text)) return { others: text, people: [] }
  const { dates } = datesIn(plainText(text, fold))
  // the pillars of a date may stand beside it
  const years = dates.flatMap(({ days }) => days.flatMap(({ y }) => [yearPillar(y), yearPillar(y - 1)]))
  const parts = text.split(/([\n;；。]+)/)
  const own = parts.map(part => {
    const pillars = parsePillars(part)
    const plain = plainText(part, fold)
    if (!pillars || datesIn(plain).dates.length || years.includes(pillars.gan[0]! + pillars.zhi[0]!)) return undefined
    const { marks } = whoIn(plain, deps)
    return (
      marks.find(({ kind }) => kind !== 'pronoun') && { part, who: marks.find(({ kind }) => kind === 'role')?.text }
    )
  })
  const people = own.flatMap(one => (one ? { who: one.who, ...lineFields(one.part, deps, fold) } : []))
  // a text about one person may tell of them in several lines
  if (!dates.length && people.length < 2) return { others: text, people: [] }
  const others = parts.filter((_, i) => !own[i]).join('')
  return { others: dates.length ? others.replace(BELOW, ' ') : others, people }
}
