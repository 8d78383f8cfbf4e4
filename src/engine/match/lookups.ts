/** What two stems, two branches or three branches are to each other. Characters of other kinds have no relation. */
import { type Branch, isBranch, isStem, type Pillar, pillarAt, pillarIndex } from '../../calendar/ganzhi.ts'
import {
  ANHE,
  BANHE,
  CHONG6,
  findPair,
  GAN_WX,
  GAN_YY,
  GANCHONG,
  GANHE,
  HAI6,
  HE6,
  hasPair,
  PO6,
  SANHE3,
  SANHUI3,
  WX_KE,
  WX_SHENG,
  type Wx,
  XING_PAIRS,
  ZHI_WX,
} from '../elements.ts'
import type { HePanPerson, HePanPosRow, HePanRelTag } from './types.ts'

/** Punishments of three branches, with their names. */
export const XING3: readonly (readonly [Branch, Branch, Branch, string])[] = [
  ['寅', '巳', '申', '无恩之刑'],
  ['丑', '戌', '未', '恃势之刑'],
]

/** The branches that punish themselves. */
const ALONE: readonly string[] = ['辰', '午', '酉', '亥']

/** Whether two branches are one and the same that punishes itself. */
export const selfPunishing = (x: string, y: string): boolean => x === y && ALONE.includes(x)

type Element = Wx | undefined

/** How two elements go together. */
export function flow(a: Element, b: Element): HePanRelTag[] {
  if (!a || !b) return []
  if (a === b) return [{ t: 'bi' }]
  if (WX_SHENG[a] === b) return [{ t: 'sheng', dir: 'ab' }]
  if (WX_SHENG[b] === a) return [{ t: 'sheng', dir: 'ba' }]
  return [{ t: 'ke', dir: WX_KE[a] === b ? 'ab' : 'ba' }]
}

const stemWx = (char: string): Element => (isStem(char) ? GAN_WX[char] : undefined)
const branchWx = (char: string): Element => (isBranch(char) ? ZHI_WX[char] : undefined)

export function ganRel(x: string, y: string): HePanRelTag[] {
  const combination = findPair(GANHE, x, y)
  if (combination) return [{ t: 'he', hua: combination[2] }]
  const tags: HePanRelTag[] = hasPair(GANCHONG, x, y) ? [{ t: 'chong' }] : []
  return [...tags, ...(x === y ? [{ t: 'same' } as const] : flow(stemWx(x), stemWx(y)))]
}

export function zhiRel(x: string, y: string): HePanRelTag[] {
  const tags: HePanRelTag[] = []
  const harmony = findPair(HE6, x, y)
  if (harmony) tags.push({ t: 'liuhe', hua: harmony[2] })
  const half = findPair(BANHE, x, y)
  if (half) tags.push({ t: 'banhe', hua: half[2] })
  if (hasPair(CHONG6, x, y)) tags.push({ t: 'chong' })
  if (hasPair(XING_PAIRS, x, y)) tags.push({ t: 'xing' })
  if (hasPair(HAI6, x, y)) tags.push({ t: 'hai' })
  if (hasPair(PO6, x, y)) tags.push({ t: 'po' })
  if (hasPair(ANHE, x, y)) tags.push({ t: 'anhe' })
  if (x === y) tags.push({ t: selfPunishing(x, y) ? 'zixing' : 'same' })
  return tags.length ? tags : flow(branchWx(x), branchWx(y))
}

/** The groups that three branches make, in whatever order they stand. */
export function zhi3(x: string, y: string, z: string): HePanRelTag[] {
  const makes = (row: readonly string[]) =>
    row.slice(0, 3).every(branch => branch === x || branch === y || branch === z)
  return [
    ...SANHE3.filter(makes).map(([, , , wx]): HePanRelTag => ({ t: 'sanhe', wx })),
    ...SANHUI3.filter(makes).map(([, , , wx]): HePanRelTag => ({ t: 'sanhui', wx })),
    ...XING3.filter(makes).map(([, , , type]): HePanRelTag => ({ t: 'xing3', type })),
  ]
}

/** Every two of a list, the earlier one first. */
export function everyTwo<T>(list: readonly T[]): [T, T][] {
  return list.flatMap((first, i) => list.slice(i + 1).map((second): [T, T] => [first, second]))
}

/** The charts pillar by pillar, the stem before the branch. */
export function posTable(people: readonly HePanPerson[]): HePanPosRow[] {
  return [0, 1, 2, 3].flatMap(pos =>
    (['g', 'z'] as const).map((kind): HePanPosRow => {
      const places = people.map(person => ({ key: person.key, ch: person[kind][pos] ?? '' }))
      const vals = places.map(({ ch }) => ch)
      const rel = kind === 'g' ? ganRel : zhiRel
      const met = everyTwo(places).filter(([a, b]) => a.ch && b.ch)
      const [x, y, z] = vals
      return {
        pos,
        kind,
        vals,
        pairs: met.map(([a, b]) => ({ a: a.key, b: b.key, rel: rel(a.ch, b.ch) })),
        trio: kind === 'z' && x && y && z ? zhi3(x, y, z) : [],
      }
    }),
  )
}

export type GodGroup = '比劫' | '食伤' | '财' | '官杀' | '印'

/** What an element is to a day master of element `day`. */
export function wxGroup(day: Wx, wx: Wx): GodGroup {
  if (wx === day) return '比劫'
  if (WX_SHENG[day] === wx) return '食伤'
  if (WX_KE[day] === wx) return '财'
  return WX_KE[wx] === day ? '官杀' : '印'
}

/** The luck pillars that follow a month pillar; none for a text that is no pillar. */
export function dayunSeq(month: string, yearStem: string, male: unknown, count = 8): Pillar[] {
  const at = pillarIndex(month)
  if (at < 0) return []
  const yang = (GAN_YY as Readonly<Record<string, 0 | 1>>)[yearStem] === 1
  const step = yang === !!male ? 1 : -1
  return Array.from({ length: count || 8 }, (_, i) => pillarAt(at + step * (i + 1)))
}
