/** How strong the day master stands, what favours it, and what weighs how much. All sums are whole numbers. */
import { HIDDEN_STEMS, isBranch, type Stem } from '../calendar/ganzhi.ts'
import { QN_WX, type ShiShen, shiShen, WX_KE, WX_SHENG, type Wx, wxOf } from '../engine/elements.ts'

/** In tenths, by how many stems a branch hides. */
const WEIGHTS: readonly (readonly number[])[] = [[], [10], [7, 3], [6, 3, 1]]

/** The hidden stems of a branch with their weights in tenths, the main one first; none for any other text. */
export function hiddenOf(branch: string | undefined): (readonly [stem: Stem, tenths: number])[] {
  const stems = branch && isBranch(branch) ? HIDDEN_STEMS[branch] : []
  return stems.map((stem, i) => [stem, WEIGHTS[stems.length]![i]!])
}

/** How an element stands to the day master's. */
export type Tie = 'same' | 'feeds' | 'fed' | 'controls' | 'controlled'

export function tieOf(day: Wx, other: Wx): Tie {
  if (other === day) return 'same'
  if (WX_SHENG[other] === day) return 'feeds'
  if (WX_SHENG[day] === other) return 'fed'
  return WX_KE[other] === day ? 'controls' : 'controlled'
}

/** The element that generates another; the same for the one that controls it. */
const elemShengMe = (wx: string): Wx | '' => QN_WX.find(other => WX_SHENG[other] === wx) ?? ''
const elemKeMe = (wx: string): Wx | '' => QN_WX.find(other => WX_KE[other] === wx) ?? ''

export type StrengthLevel = '偏强' | '中和偏强' | '中和' | '中和偏弱' | '偏弱'

export const LEVEL_EN: Readonly<Record<StrengthLevel, string>> = {
  偏强: 'strong',
  中和偏强: 'fairly strong',
  中和: 'balanced',
  中和偏弱: 'fairly weak',
  偏弱: 'weak',
}

export interface DayMasterStrength {
  /** With one decimal. */
  score: number
  level: StrengthLevel
  abbr: '强' | '中强' | '中' | '中弱' | '弱'
  strong: boolean
  /** What the month says, when it is known. */
  factors: string[]
  favorGroup: SsGroup[]
  favorWx: Wx[]
}

/** In hundredths, with the reason that is told. */
const MONTH: Readonly<Record<Tie, readonly [score: number, factor: (branch: string, wx: Wx) => string]>> = {
  same: [300, x => `生于${x}月,月令同我(旺),得令`],
  feeds: [200, (x, wx) => `月令${x}(${wx})生我(相),气势有源`],
  fed: [-100, x => `月令${x}我所生(休),精力外泄`],
  controls: [-200, x => `月令${x}克我(死),当令受制`],
  controlled: [-100, x => `月令${x}我所克(囚),用力在外`],
}
/** In hundredths for a stem, and for each tenth of a hidden one. */
const STEM: Readonly<Record<Tie, number>> = { same: 100, feeds: 100, controls: -100, fed: -50, controlled: 0 }
const HIDDEN: Readonly<Record<Tie, number>> = { same: 12, feeds: 10, controls: -10, fed: -6, controlled: -4 }

/** From this many hundredths on. */
const LEVELS = [
  [350, '偏强', '强'],
  [100, '中和偏强', '中强'],
  [-100, '中和', '中'],
  [-300, '中和偏弱', '中弱'],
  [-Infinity, '偏弱', '弱'],
] as const

/** Stems and branches stand in the order of the pillars; missing ones are passed over. */
export function strength(dayGan: string, gans: readonly string[], zhis: readonly string[]): DayMasterStrength {
  const day = wxOf(dayGan)!
  let hundredths = 0
  const factors: string[] = []

  const month = zhis[1] ? wxOf(zhis[1]) : undefined
  if (month) {
    const [score, factor] = MONTH[tieOf(day, month)]
    hundredths += score
    factors.push(factor(zhis[1]!, month))
  }
  for (const i of [0, 1, 3]) {
    const wx = gans[i] ? wxOf(gans[i]) : undefined
    if (wx) hundredths += STEM[tieOf(day, wx)]
  }
  for (const i of [0, 2, 3]) {
    for (const [stem, tenths] of hiddenOf(zhis[i])) hundredths += HIDDEN[tieOf(day, wxOf(stem)!)] * tenths
  }

  const [, level, abbr] = LEVELS.find(([from]) => hundredths >= from)!
  const strong = hundredths >= 100
  return {
    // halves go up; adding 0 makes of -0 a plain 0
    score: Math.floor((hundredths + 5) / 10) / 10 + 0,
    level,
    abbr,
    strong,
    factors,
    favorGroup: strong ? ['食伤', '财', '官杀'] : ['印', '比劫'],
    favorWx: strong ? [WX_SHENG[day], WX_KE[day], elemKeMe(day) as Wx] : [elemShengMe(day) as Wx, day],
  }
}

// ---- What weighs how much ----

const GROUPS = ['比劫', '食伤', '财', '官杀', '印'] as const
export type SsGroup = (typeof GROUPS)[number]

export const SS_GROUP: Readonly<Record<ShiShen, SsGroup>> = {
  比肩: '比劫',
  劫财: '比劫',
  食神: '食伤',
  伤官: '食伤',
  偏财: '财',
  正财: '财',
  七杀: '官杀',
  正官: '官杀',
  偏印: '印',
  正印: '印',
}

const inTens = <K extends string>(tenths: Record<K, number>) =>
  Object.fromEntries(Object.entries<number>(tenths).map(([key, n]) => [key, n / 10])) as Record<K, number>

/** Greatest first; equal ones keep their order. */
const sorted = <K extends string>(keys: readonly K[], tenths: Record<K, number>) =>
  [...keys].sort((a, b) => tenths[b] - tenths[a])

export interface ElementShares {
  /** By the eight characters alone. */
  count: Record<Wx, number>
  /** The one that the eight characters show most of, as the chart's own page names it. */
  seen: Wx
  /** With the hidden stems. */
  weight: Record<Wx, number>
  order: Wx[]
  /** Not among the characters, though a hidden stem may have it. */
  missing: Wx[]
  strongest: Wx
  weakest: Wx
  total: number
}

export function wuxingDist(gans: readonly string[], zhis: readonly string[]): ElementShares {
  const count = { 木: 0, 火: 0, 土: 0, 金: 0, 水: 0 }
  const tenths = { ...count }
  for (const char of [...gans, ...zhis]) {
    const wx = char && wxOf(char)
    if (wx) count[wx]++
  }
  const stems = [...gans.filter(Boolean).map(stem => [stem, 10] as const), ...zhis.flatMap(hiddenOf)]
  for (const [stem, weight] of stems) tenths[wxOf(stem)!] += weight
  const order = sorted(QN_WX, tenths)
  return {
    count,
    seen: sorted(QN_WX, count)[0]!,
    order,
    weight: inTens(tenths),
    missing: QN_WX.filter(wx => !count[wx]),
    strongest: order[0]!,
    weakest: order[4]!,
    total: QN_WX.reduce((sum, wx) => sum + tenths[wx], 0) / 10,
  }
}

/** The ten gods among the stems and hidden stems with their weights in tenths; the day stem is none. */
export function ssPresent(dayGan: string, gans: readonly string[], zhis: readonly string[]): Map<ShiShen, number> {
  const found = new Map<ShiShen, number>()
  const shown = gans.filter((stem, i) => stem && i !== 2).map(stem => [stem, 10] as const)
  for (const [stem, weight] of [...shown, ...zhis.flatMap(hiddenOf)]) {
    const god = shiShen(dayGan, stem)
    if (god) found.set(god, (found.get(god) ?? 0) + weight)
  }
  return found
}

/** The weightiest of some ten gods, the earlier one of equals; undefined when none is there. */
export function pickTop(present: Map<ShiShen, number>, candidates: readonly ShiShen[]): ShiShen | undefined {
  const weight = (god: ShiShen) => present.get(god) ?? 0
  const [top] = [...candidates].sort((a, b) => weight(b) - weight(a))
  return top && weight(top) > 0 ? top : undefined
}

export interface GodTally {
  group: Record<SsGroup, number>
  order: SsGroup[]
  /** Those that come near the weightiest. */
  dominant: SsGroup[]
  top: SsGroup
}

export function ssTally(dayGan: string, gans: readonly string[], zhis: readonly string[]): GodTally {
  const tenths = { 比劫: 0, 食伤: 0, 财: 0, 官杀: 0, 印: 0 }
  for (const [god, weight] of ssPresent(dayGan, gans, zhis)) tenths[SS_GROUP[god]] += weight
  const order = sorted(GROUPS, tenths)
  const top = order[0]!
  const dominant = order.filter(group => tenths[group] > 0 && tenths[group] * 4 >= tenths[top] * 3)
  return { group: inTens(tenths), order, dominant, top }
}
