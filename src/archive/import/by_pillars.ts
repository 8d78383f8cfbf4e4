/** Whoever is told by four pillars beside others, each in a sentence of their own: 吕布 女 甲子 丙寅 甲子 甲子. */
import { yearPillar } from './date_forms.ts'
import { datesIn, plainText } from './dates.ts'
import { lineFields } from './free_line.ts'
import { whoIn } from './lines.ts'
import { BRANCHES, type Pillars, parsePillars, STEMS } from './pillars.ts'
import { hourIn } from './record.ts'
import type { FieldSet, ImportDeps } from './shapes.ts'
import type { Fold } from './texts.ts'

const PILLARS = `(?:[${STEMS}][${BRANCHES}][年月日时柱\\s,，、/]{0,3}){4}`
const HOLDS = new RegExp(PILLARS)
/** 四柱：庚午 辛巳 辛未 壬辰, in a line below the date. */
const BELOW = new RegExp(`\\n\\s*(?:四柱|八字|命盘|干支)?[:：\\s]*(?=${PILLARS}\\s*(?:\\n|$))`, 'g')

/** These people, and the text of all others. */
export function byPillars(text: string, deps: ImportDeps, fold: Fold): { others: string; people: FieldSet[] } {
  if (!HOLDS.test(text)) return { others: text, people: [] }
  const { dates } = datesIn(plainText(text, fold))
  // the pillars of a date may stand beside it, if only with a slip
  const days = dates.flatMap(date => date.days)
  const years = days.flatMap(({ y }) => [yearPillar(y), yearPillar(y - 1)])
  const isAlone = (word: string) => text.split(word).length === 2
  const isOfDate = (pillars: Pillars, words: string) =>
    days.some(day => hourIn(pillars, day, deps)) ||
    (years.includes(pillars.gan[0]! + pillars.zhi[0]!) &&
      !whoIn(words, deps).marks.some(mark => mark.kind === 'role' && isAlone(mark.text)))
  const parts = text.split(/([\n;；。]+)/).flatMap(part => apart(part, isOfDate, fold))
  const own = parts.map(part => {
    const pillars = parsePillars(part)
    const plain = plainText(part, fold)
    if (!pillars || datesIn(plain).dates.length || isOfDate(pillars, plain)) return undefined
    const { marks } = whoIn(plain, deps)
    const isSomebody = marks.some(({ kind }) => kind !== 'pronoun' || parts.length > 1)
    return isSomebody && { part, who: marks.find(({ kind }) => kind === 'role')?.text }
  })
  const people = own.flatMap(one => (one ? { who: one.who, ...lineFields(one.part, deps, fold) } : []))
  // a text about one person may tell of them in several lines
  if (!dates.length && people.length < 2) return { others: text, people: [] }
  const others = parts.filter((_, i) => !own[i]).join('')
  return { others: dates.length ? others.replace(BELOW, ' ') : others, people }
}

/** Four pillars with nothing of the kind before or behind them; 大运 are not a birth. */
const ALONE = new RegExp(`(?:大运|流年|小运)[^\\n\\d]*|(?:[${STEMS}][${BRANCHES}][年月日时柱\\s,，、/]{0,3})+`, 'g')

/**
 * A sentence that tells of several people as one part for each: 老公乙丑 戊子 甲辰 丙寅 我的1987年4月6日. Who it is stands before
 * all of them, or behind all.
 */
function apart(sentence: string, isOfDate: (pillars: Pillars, words: string) => boolean, fold: Fold): string[] {
  const births: { from: number; to: number }[] = []
  ALONE.lastIndex = 0
  for (let match = ALONE.exec(sentence); match; match = ALONE.exec(sentence)) {
    const pillars = /^[大流小]/.test(match[0]) ? undefined : parsePillars(match[0])
    if (!pillars || isOfDate(pillars, sentence)) continue
    births.push({ from: match.index, to: match.index + match[0].trimEnd().length })
  }
  const plain = plainText(sentence, fold)
  if (!births.length || plain.length !== sentence.length) return [sentence]
  births.push(...datesIn(plain).dates)
  births.sort((a, b) => a.from - b.from)
  const isBehind = !/[^\s（(]/.test(sentence.slice(0, births[0]!.from))
  const cuts = births.slice(1).map(({ from }, i) => {
    const { to } = births[i]!
    const between = sentence.slice(to, from)
    // what is said of a birth, such as its time, goes on to the last comma or blank before the next one
    const comma = between.search(/[,，、|｜][^,，、|｜]*$/)
    return isBehind ? from : to + Math.max(0, comma < 0 ? between.search(/\s\S+\s*$/) : comma)
  })
  return [0, ...cuts].map((from, i) => sentence.slice(from, cuts[i]))
}
