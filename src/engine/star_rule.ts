/** What a rule of a symbolic star (神煞) is, with short ways to write its table. */
import { BRANCHES, type Branch, mod, type Pillar } from '../calendar/ganzhi.ts'

/** Schools differ. Each of these choices reshapes one or more rules; other values than the known ones act as the default. */
export const VARIANT_DEFAULTS = {
  /** 羊刃 and 飞刃 of the yin stems: `diwang`, `luqian`, or `none`. */
  yangren: 'diwang',
  /** 灾煞 from the branch of the year `y`, the day `d`, both `yd`, or the month `m`. */
  zaisha: 'y',
  /** 天乙 太极 文昌 国印 天厨 金舆 from the stems of year and day `yd`, or of the day alone `d`. */
  ganBasis: 'yd',
  /** 福星 from the stems of year and day `yd`, or of the year alone `y`. */
  fuxing: 'yd',
  /** 孤辰 寡宿 红鸾 天喜 from the branch of the year `y`, or of year and day `yd`. */
  guaxi: 'y',
  /** 九丑: `9` pillars, or `10` with 乙卯. */
  jiuchou: '9',
  /** A star found from two stems: one entry `merge`, or one for each `per`. */
  ganDual: 'merge',
  /** 学堂 and 词馆 by the year's nayin, and also by the day stem's pillar `nayin_zheng` or its branch `nayin_dg`. */
  xuetang: 'nayin_zheng',
  /** 三奇 in sequence `strict`, or anywhere `loose`. */
  sanqi: 'strict',
  /** 白虎 against the general star of year, day, month or both: `sanhe_y` `sanhe_d` `sanhe_m` `sanhe_yd`; `chong_y`; `sui8`; `dz2`. */
  baihu: 'sanhe_y',
  /** 隔角 two branches on: `dz2_h`, `dz2_all`, `mz2_h`, `dh2`. */
  gejiao: 'dz2_h',
  /** 天罗地网 by branches `pair`, by the year's `nayin`, or `both`. */
  tianluo: 'both',
}
export type VariantKey = keyof typeof VARIANT_DEFAULTS

/** Positions of the natal pillars: 0 year, 1 month, 2 day, 3 hour. */
export type Position = 0 | 1 | 2 | 3
/** A part of the chart that a lookup starts from: y m d h for the pillar, g its stem, z its branch. */
export type BasisKey = 'yg' | 'mg' | 'dg' | 'hg' | 'yz' | 'mz' | 'dz' | 'hz'
export type Tone = '吉' | '凶' | '中'
export type CustomName =
  | 'xuetang'
  | 'ciguan'
  | 'sanqi'
  | 'dexiu'
  | 'yuanchen'
  | 'goujiao'
  | 'gonglu'
  | 'baihu'
  | 'gejiao'
  | 'tianluo'
  | 'tongzi'

interface Star {
  /** Place in the lists of stars. */
  ord: number
  id: string
  name: string
  /** English name. */
  en: string
  tone: Tone
  /** An extra rule, off unless it is enabled. */
  tier?: 'ext'
  /** Where the rule comes from; remarks behind "；". */
  src: string
  /** The choice that reshapes this rule. */
  vkey?: VariantKey
}

/** From a stem (`g2z`) or branch (`z2z`) to branches, or from the month's branch to a stem or branch (`m2x`). */
export interface LookupRule extends Star {
  kind: 'g2z' | 'z2z' | 'm2x'
  basis: readonly BasisKey[]
  tgt: readonly Position[]
  /** The pillar that the lookup starts from may carry the star itself. */
  self?: true
  /** Finds from two stems are one star with two reasons. */
  dual?: true
  tbl: Readonly<Record<string, string>>
  /** What changes for a value of `vkey`. */
  forms?: Readonly<Record<string, Partial<Pick<LookupRule, 'basis' | 'tgt' | 'tbl'>>>>
}
/** Whole pillars that carry the star. */
export interface PillarRule extends Star {
  kind: 'gz'
  tgt: readonly Position[]
  list: readonly Pillar[]
  forms?: Readonly<Record<string, Pick<PillarRule, 'list'>>>
}
/** Whole pillars by the season of the month: spring, summer, autumn, winter. */
export interface SeasonRule extends Star {
  kind: 'season'
  tgt: readonly Position[]
  tbl: readonly (readonly Pillar[])[]
}
/** A rule with a function of its own. */
export interface CustomRule extends Star {
  kind: 'fn'
  fn: CustomName
}
export type ShenShaRule = LookupRule | PillarRule | SeasonRule | CustomRule

/** A table written as `申子辰→子 寅午戌→午`: every character before an arrow takes the text behind it. */
export function table(text: string): Record<string, string> {
  const entries: Record<string, string> = {}
  for (const entry of text.split(' ')) {
    const [keys = '', value = ''] = entry.split('→')
    for (const key of keys) entries[key] = value
  }
  return entries
}

/** The branch that stands `steps` after another. */
export function branchAfter(branch: Branch, steps: number): Branch {
  return BRANCHES[mod(BRANCHES.indexOf(branch) + steps, 12)]!
}

/** A table from every branch to the one that stands `steps` after it. */
export function steps(count: number): Record<string, string> {
  return table(BRANCHES.map(branch => `${branch}→${branchAfter(branch, count)}`).join(' '))
}
