/** The five elements: of stems and branches, their colours, the ten gods, the growth stages and who meets whom. */
import { BRANCHES, type Branch, isBranch, isStem, type Stem } from '../calendar/ganzhi.ts'

/** Each element produces the next one. */
export const QN_WX = ['木', '火', '土', '金', '水'] as const
export type Wx = (typeof QN_WX)[number]
export const QN_WX_EN: Readonly<Record<Wx, string>> = { 木: 'Wood', 火: 'Fire', 土: 'Earth', 金: 'Metal', 水: 'Water' }

const ANIMALS = 'Rat Ox Tiger Rabbit Dragon Snake Horse Goat Monkey Rooster Dog Pig'.split(' ')
/** The English name of a branch, of its month and of its double hour. */
export const animalOf = (branch: string): string => ANIMALS[BRANCHES.indexOf(branch as Branch)] ?? ''

export const GAN_WX: Readonly<Record<Stem, Wx>> = {
  甲: '木',
  乙: '木',
  丙: '火',
  丁: '火',
  戊: '土',
  己: '土',
  庚: '金',
  辛: '金',
  壬: '水',
  癸: '水',
}
export const ZHI_WX: Readonly<Record<Branch, Wx>> = {
  子: '水',
  丑: '土',
  寅: '木',
  卯: '木',
  辰: '土',
  巳: '火',
  午: '火',
  未: '土',
  申: '金',
  酉: '金',
  戌: '土',
  亥: '水',
}
/** 1 for the yang stems, 0 for the yin stems. */
export const GAN_YY: Readonly<Record<Stem, 0 | 1>> = {
  甲: 1,
  乙: 0,
  丙: 1,
  丁: 0,
  戊: 1,
  己: 0,
  庚: 1,
  辛: 0,
  壬: 1,
  癸: 0,
}

/** Which element each one produces. */
export const WX_SHENG: Readonly<Record<Wx, Wx>> = { 木: '火', 火: '土', 土: '金', 金: '水', 水: '木' }
/** Which element each one controls. */
export const WX_KE: Readonly<Record<Wx, Wx>> = { 木: '土', 土: '水', 水: '火', 火: '金', 金: '木' }

/** Fixed colours, for drawings that no theme reaches (posters, cards, diagrams). */
export const WX_COLOR: Readonly<Record<Wx, string>> = {
  木: '#2E8B57',
  火: '#C0392B',
  土: '#8B6B3D',
  金: '#C49A3A',
  水: '#2D6E9E',
}
/** Colours of the screens; inside `.wx` they are readable as text by day and by night. */
export const WX_VAR: Readonly<Record<Wx, string>> = {
  木: 'var(--wx-mu)',
  火: 'var(--wx-huo)',
  土: 'var(--wx-tu)',
  金: 'var(--wx-jin)',
  水: 'var(--wx-shui)',
}

/** The element of a stem or branch; undefined for any other text. */
export function wxOf(char: string): Wx | undefined {
  if (isStem(char)) return GAN_WX[char]
  return isBranch(char) ? ZHI_WX[char] : undefined
}

/** The theme colour of a stem or branch, the ink for any other text. */
export function wxColor(char: string): string {
  const wx = wxOf(char)
  return wx ? WX_VAR[wx] : 'var(--ink)'
}

export type ShiShen = '比肩' | '劫财' | '食神' | '伤官' | '偏财' | '正财' | '七杀' | '正官' | '偏印' | '正印'

/** The ten god of a stem seen from the day stem; the empty text when either is no stem. */
export function shiShen(dayStem: Stem, other: Stem): ShiShen
export function shiShen(dayStem: string, other: string): ShiShen | ''
export function shiShen(dayStem: string, other: string): ShiShen | '' {
  if (!isStem(dayStem) || !isStem(other)) return ''
  const day = GAN_WX[dayStem]
  const wx = GAN_WX[other]
  const same = GAN_YY[dayStem] === GAN_YY[other]
  if (wx === day) return same ? '比肩' : '劫财'
  if (WX_SHENG[day] === wx) return same ? '食神' : '伤官'
  if (WX_KE[day] === wx) return same ? '偏财' : '正财'
  if (WX_KE[wx] === day) return same ? '七杀' : '正官'
  return same ? '偏印' : '正印'
}

/** The twelve growth stages in their order. */
export const SHENG12 = ['长生', '沐浴', '冠带', '临官', '帝旺', '衰', '病', '死', '墓', '绝', '胎', '养'] as const

/** The branch where each stem is born, and the way it goes round: yang stems forward, yin stems back. */
const CHANG_SHENG: Readonly<Record<Stem, readonly [Branch, 1 | -1]>> = {
  甲: ['亥', 1],
  乙: ['午', -1],
  丙: ['寅', 1],
  丁: ['酉', -1],
  戊: ['寅', 1],
  己: ['酉', -1],
  庚: ['巳', 1],
  辛: ['子', -1],
  壬: ['申', 1],
  癸: ['卯', -1],
}

/** The growth stage of a stem in a branch; the empty text when either is unknown. */
export function diShi(stem: string, branch: string): (typeof SHENG12)[number] | '' {
  if (!isStem(stem) || !isBranch(branch)) return ''
  const [birth, way] = CHANG_SHENG[stem]
  return SHENG12[(12 + (BRANCHES.indexOf(branch) - BRANCHES.indexOf(birth)) * way) % 12]!
}

// Relations. A pair holds in either order: ask with hasPair and findPair.

type BranchPair = readonly [Branch, Branch]

/** Six harmonies, with the element they form; 午未 forms none. */
export const HE6: readonly (readonly [Branch, Branch, Wx | ''])[] = [
  ['子', '丑', '土'],
  ['寅', '亥', '木'],
  ['卯', '戌', '火'],
  ['辰', '酉', '金'],
  ['巳', '申', '水'],
  ['午', '未', ''],
]
/** Six clashes. */
export const CHONG6: readonly BranchPair[] = [
  ['子', '午'],
  ['丑', '未'],
  ['寅', '申'],
  ['卯', '酉'],
  ['辰', '戌'],
  ['巳', '亥'],
]
/** Six harms. */
export const HAI6: readonly BranchPair[] = [
  ['子', '未'],
  ['丑', '午'],
  ['寅', '巳'],
  ['卯', '辰'],
  ['申', '亥'],
  ['酉', '戌'],
]
/** Six breaks. */
export const PO6: readonly BranchPair[] = [
  ['子', '酉'],
  ['卯', '午'],
  ['寅', '亥'],
  ['巳', '申'],
  ['丑', '辰'],
  ['戌', '未'],
]
/** Hidden harmonies. */
export const ANHE: readonly BranchPair[] = [
  ['子', '巳'],
  ['丑', '寅'],
  ['卯', '申'],
  ['午', '亥'],
  ['子', '戌'],
]
/** Punishments between two branches; a branch that punishes itself (辰 午 酉 亥 twice) is no pair of this table. */
export const XING_PAIRS: readonly BranchPair[] = [
  ['寅', '巳'],
  ['巳', '申'],
  ['寅', '申'],
  ['丑', '戌'],
  ['戌', '未'],
  ['丑', '未'],
  ['子', '卯'],
]
/** Triple harmonies, with their element. */
export const SANHE3: readonly (readonly [Branch, Branch, Branch, Wx])[] = [
  ['申', '子', '辰', '水'],
  ['寅', '午', '戌', '火'],
  ['亥', '卯', '未', '木'],
  ['巳', '酉', '丑', '金'],
]
/** Seasonal unions, with their element. */
export const SANHUI3: readonly (readonly [Branch, Branch, Branch, Wx])[] = [
  ['寅', '卯', '辰', '木'],
  ['巳', '午', '未', '火'],
  ['申', '酉', '戌', '金'],
  ['亥', '子', '丑', '水'],
]
/** Half harmonies, with their element. */
export const BANHE: readonly (readonly [Branch, Branch, Wx])[] = [
  ['申', '子', '水'],
  ['子', '辰', '水'],
  ['寅', '午', '火'],
  ['午', '戌', '火'],
  ['亥', '卯', '木'],
  ['卯', '未', '木'],
  ['巳', '酉', '金'],
  ['酉', '丑', '金'],
]
/** Stem combinations, with the element they form. */
export const GANHE: readonly (readonly [Stem, Stem, Wx])[] = [
  ['甲', '己', '土'],
  ['乙', '庚', '金'],
  ['丙', '辛', '水'],
  ['丁', '壬', '木'],
  ['戊', '癸', '火'],
]
/** Stem clashes. */
export const GANCHONG: readonly (readonly [Stem, Stem])[] = [
  ['甲', '庚'],
  ['乙', '辛'],
  ['丙', '壬'],
  ['丁', '癸'],
]

/** The first row of a table that begins with these two, in either order. */
export function findPair<Row extends readonly string[]>(table: readonly Row[], a: string, b: string): Row | undefined {
  return table.find(([x, y]) => (x === a && y === b) || (x === b && y === a))
}

/** Whether a table holds these two as a pair, in either order. */
export function hasPair(table: readonly (readonly string[])[], a: string, b: string): boolean {
  return findPair(table, a, b) !== undefined
}
