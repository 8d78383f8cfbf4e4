/** The eight trigrams and the 64 hexagrams that they make. */
import { QN_WX, type Wx } from '../../engine/elements.ts'
import names from './names.txt?raw'

/** In the order of Fu Xi, which is that of all tables. */
export const YI_ORD = ['乾', '兑', '离', '震', '巽', '坎', '艮', '坤'] as const
export type Trigram = (typeof YI_ORD)[number]

export interface TrigramInfo {
  /** Its image in nature. */
  readonly nat: string
  readonly wx: Wx
  /** Its number in the order of Fu Xi. */
  readonly xt: number
  /** Its lines from the bottom up: 1 is yang, 0 is yin. */
  readonly b: readonly number[]
  /** Member of the family, part of the body, animal, temper. */
  readonly lx: readonly string[]
  /** Image and what belongs to it in English. */
  readonly en: readonly [nat: string, ...lx: string[]]
}

const FACTS = `
天 金 父 首 马 刚健
泽 金 少女 口 羊 喜悦
火 火 中女 目 雉 附丽
雷 木 长男 足 龙 奋动
风 木 长女 股 鸡 谦顺
水 水 中男 耳 豕 险陷
山 土 少男 手 狗 静止
地 土 母 腹 牛 柔顺`
  .trim()
  .split('\n')
  .map(line => line.split(' '))

const ENGLISH = `
Heaven Father Head Horse Firm
Lake Youngest_daughter Mouth Sheep Joyful
Fire Middle_daughter Eyes Pheasant Clinging
Thunder Eldest_son Feet Dragon Stirring
Wind Eldest_daughter Thighs Rooster Gentle
Water Middle_son Ears Pig Perilous
Mountain Youngest_son Hands Dog Still
Earth Mother Belly Ox Yielding`
  .trim()
  .split('\n')
  .map(line => line.replace(/_/g, ' ').split(/ (?=[A-Z])/) as [string, ...string[]])

export const YI_BA = new Map<Trigram, TrigramInfo>(
  YI_ORD.map((name, i) => {
    const [nat = '', wx, ...lx] = FACTS[i]!
    // the order counts down in twos from three yang lines, the bottom line first
    const b = [4, 2, 1].map(bit => (i & bit ? 0 : 1))
    return [name, { nat, wx: QN_WX.find(known => known === wx)!, xt: i + 1, b, lx, en: ENGLISH[i]! }]
  }),
)

export interface Hexagram {
  /** Its place in the book. */
  readonly number: number
  readonly name: string
  readonly lower: Trigram
  readonly upper: Trigram
  readonly pinyin: string
  /** Its English name. */
  readonly en: string
}

export const YI_BASE: readonly Hexagram[] = names
  .trim()
  .split('\n')
  .map((line, i) => {
    const [name = '', trigrams = '', pinyin = '', en = ''] = line.split(' | ')
    const [lower, upper] = Array.from(trigrams) as [Trigram, Trigram]
    return { number: i + 1, name, lower, upper, pinyin, en }
  })

/** How a trigram is read: that of the hexagram of the same name, in which it is doubled. */
export function readingOf(trigram: Trigram): string {
  return YI_BASE.find(({ name }) => name === trigram)!.pinyin
}

export function yiFind(lower: Trigram, upper: Trigram): Hexagram {
  return YI_BASE.find(hexagram => hexagram.lower === lower && hexagram.upper === upper)!
}

/** The six lines from the bottom up. */
export function linesOf({ lower, upper }: Hexagram): readonly number[] {
  return [...YI_BA.get(lower)!.b, ...YI_BA.get(upper)!.b]
}

/** The number in the order of Fu Xi, 1 to 64. */
export function yiXt64({ lower, upper }: Hexagram): number {
  return 8 * YI_ORD.indexOf(lower) + YI_ORD.indexOf(upper) + 1
}

/** The name with its images: 水雷屯, 乾为天. */
export function yiFullName({ name, lower, upper }: Hexagram): string {
  const above = YI_BA.get(upper)!.nat
  return lower === upper ? `${name}为${above}` : above + YI_BA.get(lower)!.nat + name
}
