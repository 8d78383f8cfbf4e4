/** What the characters of a chart do with each other, as readings count it; matches have rules of their own. */
import type { Branch } from '../calendar/ganzhi.ts'
import { CHONG6, findPair, GANCHONG, GANHE, HAI6, HE6, hasPair, type Wx, wxOf } from '../engine/elements.ts'
import { hiddenOf } from './strength.ts'

/** Two characters with the pillars that they stand in. */
export interface Pair {
  /**
   * `a` stands in the pillar labelled `la`, `b` in `lb`, and `a` comes first in the chart.
   */
  a: string
  b: string
  la: string
  lb: string
}
/**
 * `hua` is the element that the table gives for the pair.
 */
export type Joined = Pair & { hua: Wx }

/** Here 午未 forms earth. */
const LIUHE = HE6.map(([a, b, wx]) => [a, b, wx || '土'] as const)
const ANHE: readonly (readonly [Branch, Branch, string])[] = [
  ['寅', '丑', '丙辛·甲己暗合'],
  ['午', '亥', '丁壬暗合'],
  ['卯', '申', '乙庚暗合'],
  ['巳', '酉', '丙辛意合'],
  ['子', '戌', '戊癸暗合'],
  ['卯', '戌', '乙庚意'],
]
const SANHE: readonly (readonly [members: string, Wx])[] = [
  ['申子辰', '水'],
  ['亥卯未', '木'],
  ['寅午戌', '火'],
  ['巳酉丑', '金'],
]
const SANHUI: readonly (readonly [members: string, Wx])[] = [
  ['寅卯辰', '木'],
  ['巳午未', '火'],
  ['申酉戌', '金'],
  ['亥子丑', '水'],
]
const XING3 = [
  ['寅巳申', '无恩之刑'],
  ['丑戌未', '恃势之刑'],
] as const

export const liuheOf = (a: string, b: string) => findPair(LIUHE, a, b)
export const clash = (a: string, b: string) => hasPair(CHONG6, a, b)
export const harm = (a: string, b: string) => hasPair(HAI6, a, b)

/**
 * Each two positions meet once, the earlier first, so four characters give six pairs. Positions
 * count, not characters: 子子午午 holds the pair 子午 four times. Empty characters are passed over but
 * keep their place, so labels still fit.
 */
function pairs(chars: readonly string[], labels: readonly string[]): Pair[] {
  const found: Pair[] = []
  chars.forEach((a, i) => {
    for (let k = i + 1; k < chars.length; k++) {
      const b = chars[k]!
      if (a && b) found.push({ a, b, la: labels[i]!, lb: labels[k]! })
    }
  })
  return found
}

export interface StemRelations {
  he: Joined[]
  chong: Pair[]
}

export function scanGanRels(gans: readonly string[], labels: readonly string[]): StemRelations {
  const all = pairs(gans, labels)
  return {
    he: all.flatMap(pair => {
      const he = findPair(GANHE, pair.a, pair.b)
      return he ? [{ ...pair, hua: he[2] }] : []
    }),
    chong: all.filter(({ a, b }) => hasPair(GANCHONG, a, b)),
  }
}

export interface BranchRelations {
  liuhe: Joined[]
  chong: Pair[]
  hai: Pair[]
  anhe: (Pair & { note: string })[]
  xing: { members: string[]; type: string }[]
  /** Two of the three count as half. */
  sanhe: { members: string[]; full: boolean; ju: string }[]
  sanhui: { members: string[]; fang: Wx }[]
}

/**
 * Pairs are listed for each two pillars in which they stand, whereas groups of three and
 * punishments only ask which branches are present, and therefore carry no labels.
 */
export function scanZhiRels(zhis: readonly string[], labels: readonly string[]): BranchRelations {
  const all = pairs(zhis, labels)
  // Gives members in the table's order and each once, however often the chart has them: 辰, 申, 申
  // yields 申 and 辰 for 申子辰. Its length therefore tells how complete a group is.
  const present = (members: string) => members.split('').filter(branch => zhis.includes(branch))
  const xing: BranchRelations['xing'] = []
  // Two of the three are enough, and only those present are listed.
  for (const [triad, type] of XING3) if (present(triad).length > 1) xing.push({ members: present(triad), type })
  if (present('子卯').length > 1) xing.push({ members: ['子', '卯'], type: '无礼之刑' })
  // Only these four punish themselves. Three of the same still make one entry with two members.
  for (const branch of '辰午酉亥') {
    if (zhis.filter(other => other === branch).length > 1) xing.push({ members: [branch, branch], type: '自刑' })
  }
  return {
    liuhe: all.flatMap(pair => {
      const he = liuheOf(pair.a, pair.b)
      return he ? [{ ...pair, hua: he[2] }] : []
    }),
    chong: all.filter(({ a, b }) => clash(a, b)),
    hai: all.filter(({ a, b }) => harm(a, b)),
    anhe: all.flatMap(pair => {
      const hidden = findPair(ANHE, pair.a, pair.b)
      return hidden ? [{ ...pair, note: hidden[2] }] : []
    }),
    xing,
    sanhe: SANHE.map(([triad, wx]) => ({
      members: present(triad),
      full: present(triad).length > 2,
      ju: `${wx}局`,
    })).filter(({ members }) => members.length > 1),
    sanhui: SANHUI.filter(([triad]) => present(triad).length > 2).map(([triad, fang]) => ({
      members: triad.split(''),
      fang,
    })),
  }
}

export interface Root {
  zhi: string
  label: string
  cangGan: string
  /**
   * The hidden stem's share of its branch, in tenths turned into a fraction: 0.6 for 6.
   */
  weight: number
  type: '本气同干' | '本气根' | '中气根' | '余气根'
}

/** Where the day master has its own element below it. */
export function findRoots(dayGan: string, zhis: readonly string[], labels: readonly string[]): Root[] {
  // A branch can give several roots, one for each hidden stem of the day master's element. No such
  // stem anywhere gives an empty list.
  return zhis.flatMap((zhi, i) =>
    hiddenOf(zhi)
      .filter(([stem]) => wxOf(stem) === wxOf(dayGan))
      .map(([cangGan, tenths]): Root => {
        const byWeight = tenths >= 6 ? '本气根' : tenths >= 3 ? '中气根' : '余气根'
        // The very same stem outranks the weight: 甲 in 亥 is 本气同干 for a 甲 day, though it is not the
        // main stem there. For an 乙 day the weight would decide.
        const type = cangGan === dayGan ? '本气同干' : byWeight
        return { zhi, label: labels[i]!, cangGan, weight: tenths / 10, type }
      }),
  )
}

/**
 * `ganLabel` is the pillar where the stem stands openly, `zhiLabel` the one whose branch hides it;
 * they may be the same pillar.
 */
export interface Shown {
  gan: string
  fromZhi: string
  ganLabel: string
  zhiLabel: string
  weight: number
  /** The main hidden stem of its branch. */
  benqi: boolean
}

/** Stems that are hidden in a branch and stand in the open too. */
export function findTransparent(
  gans: readonly string[],
  zhis: readonly string[],
  ganLabels: readonly string[],
  zhiLabels: readonly string[],
): Shown[] {
  // One entry for each meeting of a hidden stem with an equal open one, the day stem included: in
  // 甲子 丙寅 甲午 乙亥 the 甲 in 寅 is listed for year and day. Entries follow the order of the branches.
  return zhis.flatMap((fromZhi, z) =>
    hiddenOf(fromZhi).flatMap(([hidden, tenths]) =>
      gans.flatMap((gan, g) =>
        gan === hidden
          ? [
              {
                gan,
                fromZhi,
                ganLabel: ganLabels[g]!,
                zhiLabel: zhiLabels[z]!,
                weight: tenths / 10,
                benqi: tenths >= 6,
              },
            ]
          : [],
      ),
    ),
  )
}
