/** What time brings to a chart: the climate of its month, the present year, the luck pillar in force. */
import { type ShiShen, shiShen, type Wx, wxOf } from '../engine/elements.ts'
import { clash, harm, liuheOf, scanGanRels } from './relations.ts'
import { hiddenOf } from './strength.ts'

export interface Climate {
  qi: '偏寒' | '偏燥' | '平和'
  /** The element that balances it. */
  need: Wx | ''
  hint: string
}

const COLD: Climate = {
  qi: '偏寒',
  need: '火',
  hint: '生于寒月,命局喜一点温暖之气(火),向阳、热络、行动能让你更舒展。',
}
const DRY: Climate = {
  qi: '偏燥',
  need: '水',
  hint: '生于暑月,命局喜一点润泽之气(水),沉静、滋养、留白能让你更通畅。',
}
const MILD: Climate = { qi: '平和', need: '', hint: '生于不寒不燥之月,寒暖较为调和,重在五行流通顺畅。' }

export function tiaohou(monthBranch: string | undefined): Climate | null {
  if (!monthBranch) return null
  if ('亥子丑戌寅'.includes(monthBranch)) return COLD
  return '巳午未辰申'.includes(monthBranch) ? DRY : MILD
}

export interface YearReading {
  gz: string
  gan: string
  zhi: string
  ganWx: Wx | undefined
  zhiWx: Wx | undefined
  ss: ShiShen | ''
  ganSS: ShiShen | ''
  /** Of the main stem hidden in its branch. */
  zhiSS: ShiShen | ''
  zhiRels: { type: '冲' | '合' | '害'; zhi: string; label: string }[]
  ganRels: { type: '合' | '冲'; gan: string; label: string }[]
}

/** What two branches are to each other, the weightiest first. */
export function branchTie(a: string, b: string): '冲' | '合' | '害' | undefined {
  if (clash(a, b)) return '冲'
  if (liuheOf(a, b)) return '合'
  return harm(a, b) ? '害' : undefined
}

export const LABELS = ['年', '月', '日', '时'] as const

export function liunian(
  dayGan: string,
  gans: readonly string[],
  zhis: readonly string[],
  gan: string,
  zhi: string,
): YearReading {
  const ss = shiShen(dayGan, gan)
  return {
    gz: gan + zhi,
    gan,
    zhi,
    ganWx: wxOf(gan),
    zhiWx: wxOf(zhi),
    ss,
    ganSS: ss,
    zhiSS: shiShen(dayGan, hiddenOf(zhi)[0]?.[0] ?? ''),
    zhiRels: zhis.flatMap((natal, i) => {
      const type = natal && branchTie(natal, zhi)
      return type ? [{ type, zhi: natal, label: LABELS[i]! }] : []
    }),
    ganRels: gans.flatMap((natal, i) => {
      if (!natal || i === 2) return []
      const { he, chong } = scanGanRels([natal, gan], ['', ''])
      const type = he.length ? '合' : chong.length ? '冲' : undefined
      return type ? [{ type, gan: natal, label: LABELS[i]! } as const] : []
    }),
  }
}

export interface LuckReading {
  gz: string
  gan: string
  zhi: string
  startAge: number
  startYear?: number
  ss: ShiShen | ''
  /** Its place in the list, once it was found to be the present one. */
  _idx?: number
}

/** Before the first luck pillar. */
export interface BeforeLuck {
  pre: true
  first: LuckReading
}

/** The luck pillar of a year; the last one when all have passed. */
export function locateDaYun(
  list: readonly LuckReading[],
  year: number,
  birthYear: number | null,
): LuckReading | BeforeLuck | null {
  const first = list[0]
  if (!first) return null
  const byYear = list.every(({ startYear }) => typeof startYear === 'number')
  const keyOf = (luck: LuckReading) => (byYear ? luck.startYear! : luck.startAge)
  // the year of birth counts as one, as it does in `startAge`
  const target = byYear ? year : year - (birthYear ?? year) + 1
  if (target < keyOf(first)) return { pre: true, first }
  let at = list.length - 1
  while (at > 0 && keyOf(list[at]!) > target) at--
  return Object.assign(list[at]!, { _idx: at })
}
