/** Four pillars written as text, and in which of the two southern ways a month pillar is written. */
import { t2s, textOf } from './texts.ts'

export const STEMS = '甲乙丙丁戊己庚辛壬癸'
export const BRANCHES = '子丑寅卯辰巳午未申酉戌亥'
/** Their animals. */
export const ANIMALS = '鼠牛虎兔龙蛇马羊猴鸡狗猪'
export const IN_ENGLISH = 'rat ox tiger rabbit dragon snake horse goat|sheep|ram monkey rooster dog pig'.split(' ')

/** The place of an animal among them; -1 for none. */
export function animalAt(name: string): number {
  const english = IN_ENGLISH.findIndex(names => names.split('|').includes(name.toLowerCase()))
  return english < 0 ? ANIMALS.indexOf(name) : english
}

/** Whether an animal is that of a year. */
export const isOfYear = (animal: string, year: number) => animalAt(animal) === (year + 8) % 12

/** A stem with the branch behind it. */
export const PILLAR = new RegExp(`[${STEMS}][${BRANCHES}]`, 'g')

export interface Pillars {
  /** Year, month, day, hour. */
  gan: string[]
  zhi: string[]
  /** They can stand together, as written in the north. */
  ok: boolean
  /** The same without asking about the month's stem, which the south writes differently. */
  okx: boolean
}

/** Pillars that stand side by side. */
const ROW = new RegExp(`(?:[${STEMS}][${BRANCHES}][年月日时柱\\s,，、]{0,3})+`, 'g')

/** 大运：丁卯 戊辰 己巳 庚午 */
const LUCK = /(?:大运|流年|小运)[^\n]*/g

/** The four pillars of a text; undefined unless it holds exactly four, or four side by side among others. */
export function parsePillars(value: unknown): Pillars | undefined {
  const text = textOf(value)
  const all = text.trim() ? t2s(text).match(PILLAR) : null
  if (!all || all.length < 4) return undefined
  // 癸亥 丙辰 丙戌 甲午, and behind them 辛酉运
  const found = all.length > 4 ? (t2s(text).replace(LUCK, '').match(ROW) ?? []) : []
  const rows = found.length ? found.map(row => row.match(PILLAR)!) : [all]
  const [pairs, ...more] = rows.filter(({ length }) => length === 4)
  if (!pairs || more.length) return undefined
  const gan = pairs.map(pair => pair.charAt(0))
  const zhi = pairs.map(pair => pair.charAt(1))
  const stems = gan.map(stem => STEMS.indexOf(stem))
  const branches = zhi.map(branch => BRANCHES.indexOf(branch))
  const okx =
    stems.every((stem, i) => stem % 2 === branches[i]! % 2) && stems[3] === ((stems[2]! % 5) * 2 + branches[3]!) % 10
  return { gan, zhi, okx, ok: okx && stems[1] === monthStem(stems[0]!, branches[1]!) }
}

/** A line of nothing but such characters, as they stand in a chart. */
const signsOf = (line = '') => (line.length < 60 ? t2s(line).replace(/天干|地支|四?柱|[\s:：|｜,，、]/g, '') : '')
const [FOUR_STEMS, FOUR_BRANCHES] = [new RegExp(`^[${STEMS}]{4}$`), new RegExp(`^[${BRANCHES}]{4}$`)]

/** The stems of a chart with the branches below them as pillars in one line. */
export function withPillarsInLine(text: string): string {
  const lines = text.split('\n')
  for (let at = 0; at + 1 < lines.length; at++) {
    const [stems, branches] = [signsOf(lines[at]), signsOf(lines[at + 1])]
    if (!FOUR_STEMS.test(stems) || !FOUR_BRANCHES.test(branches)) continue
    const pillars = Array.from(stems, (stem, i) => stem + branches.charAt(i))
    const head = at ? signsOf(lines[at - 1]) : ''
    // older charts are read from the right
    if (head === '时日月年') pillars.reverse()
    const isHead = /^(?:年月日时|时日月年)$/.test(head)
    lines.splice(isHead ? at - 1 : at, isHead ? 3 : 2, pillars.join(' '))
  }
  return lines.join('\n')
}

/** The stem that a month has in a year, both as numbers. */
function monthStem(year: number, branch: number): number {
  return ((year % 5) * 2 + 2 + ((branch + 10) % 12)) % 10
}

/**
 * How a southern birth's month pillar is written: `new` with the northern stem and the opposite branch, `old` with both
 * moved by six; empty for neither.
 */
export function southWriting(pillars: { gan?: readonly string[]; zhi?: readonly string[] }): 'new' | 'old' | '' {
  const year = STEMS.indexOf(pillars.gan?.[0] || '-')
  const stem = STEMS.indexOf(pillars.gan?.[1] || '-')
  const branch = BRANCHES.indexOf(pillars.zhi?.[1] || '-')
  if (year < 0 || stem < 0 || branch < 0 || stem % 2 !== branch % 2) return ''
  const northern = monthStem(year, (branch + 6) % 12)
  if (stem === northern) return 'new'
  return (stem + 4) % 10 === northern ? 'old' : ''
}
