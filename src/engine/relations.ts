/** The relations between the stems and branches of a chart, as short texts such as 子午相冲. */
import { BRANCHES, STEMS } from '../calendar/ganzhi.ts'
import {
  ANHE,
  BANHE,
  CHONG6,
  findPair,
  GANCHONG,
  GANHE,
  HAI6,
  HE6,
  hasPair,
  PO6,
  QN_WX_EN,
  SANHE3,
  SANHUI3,
  WX_KE,
  type Wx,
  wxOf,
  XING_PAIRS,
} from './elements.ts'

export interface Relations {
  /** Among the branches. */
  zhi: string[]
  /** Among the stems. */
  gan: string[]
  /** Within single pillars. */
  zhu: string[]
}

/** All relations in the order in which they are told; the hour is left out by leaving out its stem and branch. */
export function relationsOf(stems: readonly string[], branches: readonly string[]): Relations {
  const count = Math.min(stems.length, branches.length)
  const pillars = stems.slice(0, count).map((stem, i) => [stem, branches[i]!] as const)
  return { zhi: unique(amongBranches(branches, count)), gan: unique(amongStems(stems, count)), zhu: within(pillars) }
}

function amongBranches(branches: readonly string[], count: number): string[] {
  const has = (branch: string) => branches.includes(branch)
  const texts: string[] = []
  for (const [a, b, c, wx] of SANHUI3) if (has(a) && has(b) && has(c)) texts.push(`${a}${b}${c}会${wx}局`)
  const triads = SANHE3.filter(([a, b, c]) => has(a) && has(b) && has(c))
  for (const [a, b, c, wx] of triads) texts.push(`${a}${b}${c}三合${wx}局`)
  for (const [a, b, wx] of BANHE) {
    if (has(a) && has(b) && !triads.some(triad => triad[3] === wx)) texts.push(`${inOrder(BRANCHES, a, b)}半合${wx}`)
  }
  for (const [a, b] of pairs(branches, count)) {
    const both = inOrder(BRANCHES, a, b)
    const harmony = findPair(HE6, a, b)
    if (harmony) texts.push(`${both}六合${harmony[2] && `化${harmony[2]}`}`)
    if (hasPair(CHONG6, a, b)) texts.push(`${both}相冲`)
    if (hasPair(XING_PAIRS, a, b)) texts.push(`${both}相刑`)
    if (hasPair(HAI6, a, b)) texts.push(`${both}相害`)
    if (hasPair(PO6, a, b)) texts.push(`${both}相破`)
    if (hasPair(ANHE, a, b)) texts.push(`${both}暗合`)
  }
  for (const branch of ['辰', '午', '酉', '亥']) {
    if (branches.indexOf(branch) !== branches.lastIndexOf(branch)) texts.push(`${branch}${branch}自刑`)
  }
  return texts
}

function amongStems(stems: readonly string[], count: number): string[] {
  const texts: string[] = []
  for (const [a, b] of pairs(stems, count)) {
    const both = inOrder(STEMS, a, b)
    const combination = findPair(GANHE, a, b)
    if (combination) texts.push(`${both}合化${combination[2]}`)
    if (hasPair(GANCHONG, a, b)) texts.push(`${both}相冲`)
  }
  return texts
}

function within(pillars: readonly (readonly [string, string])[]): string[] {
  return pillars.flatMap(([stem, branch]) => {
    const [above, below] = [wxOf(stem), wxOf(branch)]
    if (!above || !below) return []
    if (WX_KE[above] === below) return [`${stem}${branch}盖头`]
    return WX_KE[below] === above ? [`${stem}${branch}截脚`] : []
  })
}

/** Every two of the first `count`, the earlier one first. */
function pairs(chars: readonly string[], count: number): [string, string][] {
  const first = chars.slice(0, count)
  return first.flatMap((a, i) => first.slice(i + 1).map((b): [string, string] => [a, b]))
}

function inOrder(order: readonly string[], a: string, b: string): string {
  return order.indexOf(a) <= order.indexOf(b) ? a + b : b + a
}

function unique(texts: readonly string[]): string[] {
  return Array.from(new Set(texts))
}

/** English names by the word behind the stems and branches. */
const KIND_EN = new Map([
  ['会', 'directional frame'],
  ['三合', 'trine'],
  ['半合', 'half combination'],
  ['六合', 'six harmonies'],
  ['合', 'stem combination'],
  ['相冲', 'clash'],
  ['相刑', 'punishment'],
  ['自刑', 'self-punishment'],
  ['相害', 'harm'],
  ['相破', 'break'],
  ['暗合', 'hidden combination'],
  ['盖头', 'covered head'],
  ['截脚', 'cut foot'],
])
const RELATION = new RegExp(`^([${STEMS.join('')}${BRANCHES.join('')}]+)(.+?)化?([木火土金水]?)局?$`)

/** A relation in English, such as 子丑 six harmonies (Earth); a text that is none stays as it is. */
export function relationInEnglish(text: string): string {
  const [, chars, word = '', wx] = RELATION.exec(text) ?? []
  const kind = KIND_EN.get(word)
  if (!kind) return text
  return `${chars} ${kind}${wx ? ` (${QN_WX_EN[wx as Wx]})` : ''}`
}
