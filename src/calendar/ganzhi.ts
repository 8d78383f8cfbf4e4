/** The sixty-cycle: stems, branches, pillars, their hidden stems and nayin. */

/** The ten stems and the twelve branches in their order. */
export const STEMS = ['甲', '乙', '丙', '丁', '戊', '己', '庚', '辛', '壬', '癸'] as const
export const BRANCHES = ['子', '丑', '寅', '卯', '辰', '巳', '午', '未', '申', '酉', '戌', '亥'] as const

export type Stem = (typeof STEMS)[number]
export type Branch = (typeof BRANCHES)[number]
/** Stem and branch of equal parity, written one behind the other. */
export type Pillar = `${Stem}${Branch}`

/** The remainder that is never negative. */
export function mod(n: number, by: number): number {
  return ((n % by) + by) % by
}

/** The sixty pillars from 甲子 on. */
export const PILLARS: readonly Pillar[] = Array.from(
  { length: 60 },
  (_, i): Pillar => `${STEMS[i % 10]!}${BRANCHES[i % 12]!}`,
)

/** The pillar at a place of the cycle; any whole number counts, 0 is 甲子. */
export function pillarAt(index: number): Pillar {
  return PILLARS[mod(index, 60)]!
}

/** The pillar of a year, which begins at 立春. */
export function yearPillar(year: number): Pillar {
  return pillarAt(year - 4)
}

/** The pillar of a solar month, 0 being the 寅 month that 立春 begins; 甲 and 己 years begin with 丙寅. */
export function monthPillar(year: number, index: number): Pillar {
  return pillarAt((year - 4) * 12 + 2 + index)
}

/** The place of a pillar in the cycle, or -1 for a text that is no pillar. */
export function pillarIndex(pillar: string): number {
  return PILLARS.indexOf(pillar as Pillar)
}

/** The place of a stem or a branch in its order, or -1 for any other text. */
export const stemIndex = (stem: string): number => STEMS.indexOf(stem as Stem)
export const branchIndex = (branch: string): number => BRANCHES.indexOf(branch as Branch)

export const isStem = (text: string): text is Stem => stemIndex(text) >= 0
export const isBranch = (text: string): text is Branch => branchIndex(text) >= 0

/** What stands above and below in a pillar. */
export const stemOf = (pillar: Pillar) => pillar.charAt(0) as Stem
export const branchOf = (pillar: Pillar) => pillar.charAt(1) as Branch

/** The stems hidden in each branch, the main one first. */
export const HIDDEN_STEMS: Readonly<Record<Branch, readonly Stem[]>> = {
  子: ['癸'],
  丑: ['己', '癸', '辛'],
  寅: ['甲', '丙', '戊'],
  卯: ['乙'],
  辰: ['戊', '乙', '癸'],
  巳: ['丙', '庚', '戊'],
  午: ['丁', '己'],
  未: ['己', '丁', '乙'],
  申: ['庚', '壬', '戊'],
  酉: ['辛'],
  戌: ['戊', '辛', '丁'],
  亥: ['壬', '甲'],
}

const NAYIN_OF_TWO = (
  '海中金 炉中火 大林木 路旁土 剑锋金 山头火 涧下水 城头土 白蜡金 杨柳木 泉中水 屋上土 霹雳火 松柏木 长流水 ' +
  '沙中金 山下火 平地木 壁上土 金箔金 覆灯火 天河水 大驿土 钗钏金 桑柘木 大溪水 沙中土 天上火 石榴木 大海水'
).split(' ')

/** The nayin of a pillar, such as 海中金; the empty text for a text that is no pillar. */
export function nayin(pillar: string): string {
  return NAYIN_OF_TWO[pillarIndex(pillar) >> 1] ?? ''
}
