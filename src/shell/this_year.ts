/** The year pillar in force now. Brings the table of solar terms with it, so home's first part must not import it. */
import { type Branch, mod, type Pillar, pillarAt, type Stem } from '../calendar/ganzhi.ts'
import { termsOfYear } from '../calendar/terms.ts'

export interface YearPillar {
  /** The year that the pillar names: the one before until the moment of 立春. */
  year: number
  gan: Stem
  zhi: Branch
  gz: Pillar
  /** The calendar year in China. */
  solarYear: number
}

const START_OF_SPRING = 2

/** The year pillar of this moment, by China's calendar. */
export function qwLiuNianYear(now = Date.now()): YearPillar {
  const solarYear = new Date(now + 8 * 3_600_000).getUTCFullYear()
  const year = now < termsOfYear(solarYear)[START_OF_SPRING]! ? solarYear - 1 : solarYear
  const gz = pillarAt(mod(year - 4, 60))
  return { year, gan: gz[0] as Stem, zhi: gz[1] as Branch, gz, solarYear }
}
