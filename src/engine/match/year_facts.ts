/** What a year does to one chart: its pillar, and the luck pillar in force, against the four pillars of the birth. */
import { yearPillar } from '../../calendar/ganzhi.ts'
import { ganRel, zhiRel } from './lookups.ts'
import { type LuckStep, luckIndexAt } from './luck_steps.ts'
import type { HePanRelTag } from './types.ts'

/** What is told in short, the weightiest first. */
const RANK = ['bingling', 'benming', 'fuyin', 'fanyin', 'chong', 'xing', 'he', 'hai', 'po'] as const
export type FactType = (typeof RANK)[number]

export interface Fact {
  t: FactType
  /** The natal pillar that is met, 0 for the year to 3 for the hour; none for what concerns the whole chart. */
  at?: number
}

/** Of the same weight, the day comes first. */
const PLACE = [2, 1, 0, 3]

const TOLD: Readonly<Partial<Record<HePanRelTag['t'], FactType>>> = {
  he: 'he',
  liuhe: 'he',
  chong: 'chong',
  xing: 'xing',
  zixing: 'xing',
  hai: 'hai',
  po: 'po',
}

const stemsAndBranches = (one: string, other: string) =>
  [ganRel(one.charAt(0), other.charAt(0)), zhiRel(one.charAt(1), other.charAt(1))] as const

const clashes = (tags: readonly HePanRelTag[]) => tags.some(({ t }) => t === 'chong')

const met = new Map<string, readonly FactType[]>()

/** What a pillar is to a natal one, each kind once. */
function meeting(pillar: string, natal: string): readonly FactType[] {
  const known = met.get(pillar + natal)
  if (known) return known
  const types = new Set<FactType>()
  const [stems, branches] = stemsAndBranches(pillar, natal)
  if (pillar === natal) types.add('fuyin')
  if (clashes(stems) && clashes(branches)) types.add('fanyin')
  for (const { t } of [...stems, ...branches]) {
    const type = TOLD[t]
    // the whole pillar comes back or is struck: its parts need not be told
    if (type && !(type === 'chong' && types.has('fanyin')) && !(type === 'xing' && types.has('fuyin'))) types.add(type)
  }
  const found = [...types]
  met.set(pillar + natal, found)
  return found
}

const weight = ({ t, at }: Fact) => RANK.indexOf(t) * 5 + (at === undefined ? 0 : PLACE.indexOf(at) + 1)
const sorted = (facts: readonly Fact[]) => [...facts].sort((a, b) => weight(a) - weight(b))

/** What a pillar does to a chart, the weightiest first. Pillars that are none, such as an unknown hour, meet nothing. */
export function factsOf(pillar: string, natal: readonly string[]): Fact[] {
  return sorted(natal.flatMap((own, at) => (own.length === 2 ? meeting(pillar, own).map(t => ({ t, at })) : [])))
}

export interface Met {
  t: HePanRelTag['t']
  /** The character of the pillar, and the natal one that it meets. */
  chars: string
  at: number
  of: 'stem' | 'branch'
}

const IN_FULL: readonly HePanRelTag['t'][] = ['he', 'chong', 'liuhe', 'banhe', 'xing', 'zixing', 'hai', 'po', 'anhe']

/** The same in full, also half and hidden combinations: each stem and branch that a pillar meets. */
export function meetings(pillar: string, natal: readonly string[]): Met[] {
  return natal.flatMap((own, at) => {
    if (own.length !== 2) return []
    const [stems, branches] = stemsAndBranches(pillar, own)
    const meets = (tags: readonly HePanRelTag[], i: number, of: Met['of']) =>
      tags
        .filter(({ t }) => IN_FULL.includes(t))
        .map(({ t }): Met => ({ t, chars: pillar.charAt(i) + own.charAt(i), at, of }))
    return [...meets(stems, 0, 'stem'), ...meets(branches, 1, 'branch')]
  })
}

/** Somebody's chart with the luck pillars of their life. */
export interface Life {
  gz: readonly string[]
  luck: readonly LuckStep[]
  /** The year of birth; null for a chart that is known by its pillars alone. */
  born: number | null
}

/** Why no luck pillar is in force: the chart has no years, or they are unborn, before the first or past the last one. */
export type NoLuck = 'nob' | 'unborn' | 'pre' | 'beyond'

/** Whether years can be told of somebody. */
export const hasYears = ({ luck, born }: Life): boolean => born !== null && luck[0] != null && luck[0].y !== null

/** The place of the luck pillar that is in force, or why there is none. */
export function luckAt(life: Life, year: number): number | NoLuck {
  if (!hasYears(life)) return 'nob'
  if (year < life.born!) return 'unborn'
  if (year < life.luck[0]!.y!) return 'pre'
  const at = luckIndexAt(life.luck, year)
  return at < 0 ? 'beyond' : at
}

export interface YearFacts {
  year: number
  /** The pillar of the year. */
  gz: string
  step: number | NoLuck
  /** The luck pillar in force. */
  luck: LuckStep | null
  /** The nominal age: one in the year of birth. */
  age: number | null
  ofYear: Fact[]
  ofLuck: Fact[]
}

export function yearFacts(life: Life, year: number): YearFacts {
  const { gz: natal, born } = life
  const gz = yearPillar(year)
  const step = luckAt(life, year)
  const luck = typeof step === 'number' ? life.luck[step]! : null
  const whole: Fact[] = []
  if (luck?.g === gz) whole.push({ t: 'bingling' })
  if (natal[0]?.charAt(1) === gz.charAt(1)) whole.push({ t: 'benming' })
  return {
    year,
    gz,
    step,
    luck,
    age: born === null ? null : year - born + 1,
    ofYear: [...whole, ...factsOf(gz, natal)],
    ofLuck: luck ? factsOf(luck.g, natal) : [],
  }
}
