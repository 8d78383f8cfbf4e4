/** Symbolic stars that one person's pillars are for another. */
import { guard } from '../base/guard.ts'
import { ppSsOpts } from '../chart/stars_card.ts'
import type { HePanPerson } from '../engine/match/types.ts'
import { QWShenSha, type ShenShaStar } from '../engine/stars.ts'

/** The stars that speak of how people get on. */
export const HP_SS_KEEP: readonly string[] = [
  'tianyi',
  'taiji',
  'tiande',
  'yuede',
  'tiandehe',
  'yuedehe',
  'wenchang',
  'guoyin',
  'lushen',
  'tianchu',
  'taohua',
  'hongluan',
  'tianxi',
  'hongyan',
  'yima',
  'jiangxing',
  'huagai',
  'guchen',
  'guaxiu',
  'yangren',
]

/** For each counted pillar of `other` the stars that it is for `base`; null without the hour of `base`. */
export function starsFor(base: HePanPerson, other: HePanPerson): ShenShaStar[][] | null {
  if (base.hu) return null
  const options = { ...ppSsOpts(), gender: base.gender ? 'M' : 'F' }
  const stars = guard('stars', () => QWShenSha.calcExtra(base.gz, other.gz.slice(0, other.n), options), null)
  return stars?.map(list => list.filter(({ id }) => HP_SS_KEEP.includes(id))) ?? null
}
