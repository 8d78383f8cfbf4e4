/** What matching says of two or three charts. All of it is plain data, the same when it is stored and read again. */
import type { Branch, Stem } from '../../calendar/ganzhi.ts'
import type { ShiShen, Wx } from '../elements.ts'

/** One person handed to the engine. */
export interface HePanInput {
  /** Tells the people of one match apart: A, B, C. */
  key: string
  name: string
  gender: number
  /** Year, month, day and hour. */
  gz: readonly string[]
  /** The birth hour is unknown: three pillars count. */
  hu: boolean
}

export type WxCounts = Record<Wx, number>

export interface HePanPerson {
  key: string
  /** The key where there is no name. */
  name: string
  gender: 0 | 1
  /** All four as they were given, the hour also when it does not count. */
  gz: string[]
  hu: boolean
  /** How many pillars count, 3 or 4. */
  n: number
  /** Stems and branches of the pillars that count. */
  g: Stem[]
  z: Branch[]
  /** Day stem, day branch, year branch and its animal. */
  dg: Stem
  dz: Branch
  yz: Branch
  sx: string
  wx: WxCounts
  /** The element that occurs most often; of equals the first in the order 木火土金水. */
  dom: Wx
  lack: Wx[]
}

/** A place in somebody's chart. */
export interface HePanRef {
  k: string
  /** 0 to 3: year to hour. */
  pos: number
  ch: string
}

/** A relation of two characters. */
export type TwoCat = 'ganhe' | 'ganchong' | 'liuhe' | 'chong' | 'xing' | 'zixing' | 'hai' | 'po' | 'anhe' | 'banhe'
/** A group of three branches. */
export type GroupCat = 'sanhe' | 'sanhui'
export type PairCat = TwoCat | GroupCat

/**
 * What a character of one person does to a character of another. The same two characters are one relation, wherever
 * they meet; 子 with 午 and 午 with 子 are two.
 */
export interface TwoRelation {
  cat: TwoCat
  /** In Chinese, the first person's character first: 子午相冲. */
  label: string
  /** The element that 干合 and 六合 turn into; empty for 午未. */
  hua?: Wx | ''
  /** The element of 半合. */
  wx?: Wx
  /** Where they meet first. */
  a: HePanRef
  b: HePanRef
  /** All places where they meet: pillar of the first person, pillar of the second. */
  ps: [number, number][]
}

/** Three branches that two people have together. */
export interface GroupRelation {
  cat: GroupCat
  label: string
  wx: Wx
  /** Which of them each person holds. */
  a: { k: string; zs: Branch[] }
  b: { k: string; zs: Branch[] }
}

export type HePanRelation = TwoRelation | GroupRelation

/** Relations of each kind; `he` and `clash` add up those that hold and those that strain. */
export type HePanCounts = Record<PairCat | 'he' | 'clash', number>

export type Complement =
  /** `to` has none of an element that `from` has plenty of. */
  | { t: 'give'; from: string; to: string; e: Wx }
  /** Neither has any of it. */
  | { t: 'both'; e: Wx }

export interface HePanPair {
  a: string
  b: string
  day: {
    /** The ten god that the other's day stem is for one's own. */
    aSeesB: ShiShen
    bSeesA: ShiShen
    gan: 'he' | 'chong' | 'same' | ''
  }
  gan: TwoRelation[]
  zhi: TwoRelation[]
  combos: GroupRelation[]
  /** Those of `zhi` and `gan` that day meets day with, or year meets year: the same objects. */
  dayZhi: TwoRelation[]
  yearZhi: TwoRelation[]
  dayGan: TwoRelation[]
  comp: Complement[]
  counts: HePanCounts
}

/** Somebody's part in a group of three branches. */
export interface Part {
  k: string
  zh: Branch
}

/** What only three people have together. */
export interface HePanTrio {
  combos: { cat: GroupCat; label: string; wx: Wx; by: Part[] }[]
  xing: { cat: 'xing3'; label: string; type: string; by: Part[] }[]
  /** Two stems want to combine with one. */
  zhenghe: { cat: 'zhenghe'; target: HePanRef; by: [HePanRef, HePanRef] }[]
  /** The third person's branch holds one side of a clash (`hold`). */
  jiechong: { cat: 'jiechong'; chong: string; by: HePanRef; hold: HePanRef }[]
  /** `by` stands between `hi`, whose element controls, and `lo`, whose element is controlled. */
  tongguan: { cat: 'tongguan'; hi: string; lo: string; by: string; e: Wx; eh: Wx; el: Wx }[]
  wx: { sum: WxCounts; tot: number; dom: Wx; lack: Wx[]; weak: Wx[] }
}

export interface HePanResult {
  people: HePanPerson[]
  /** First and second, first and third, second and third. */
  pairs: HePanPair[]
  trio: HePanTrio | null
  /**
   * All pairs together. With three people `he` and `clash` also count what only three have, and `trio` is the number of all
   * that; the other keys stay with the pairs.
   */
  counts: HePanCounts & { trio?: number }
}

/** One thing that two characters, or three branches, are to each other. */
export interface HePanRelTag {
  t:
    | Exclude<TwoCat, 'ganhe' | 'ganchong'>
    | GroupCat
    | 'he'
    | 'same'
    /** Of the same element. */
    | 'bi'
    | 'sheng'
    | 'ke'
    | 'xing3'
  /** The element that they turn into; empty for 午未. */
  hua?: Wx | ''
  /** Which of the two produces or controls the other: `ab` is the first. */
  dir?: 'ab' | 'ba'
  wx?: Wx
  type?: string
}

export interface HePanPosRow {
  pos: number
  /** Stems or branches. */
  kind: 'g' | 'z'
  /** By person; empty where that pillar does not count. */
  vals: string[]
  pairs: { a: string; b: string; rel: HePanRelTag[] }[]
  trio: HePanRelTag[]
}
