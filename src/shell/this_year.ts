/** The year pillar in force now. Brings the table of solar terms with it, so home's first part must not import it. */
import { BEIJING_MS } from '../calendar/dates.ts'
import { type Branch, branchOf, type Pillar, type Stem, stemOf, yearPillar } from '../calendar/ganzhi.ts'
import { termMoment } from '../calendar/terms.ts'

export interface YearPillar {
  /** The year that the pillar names: the one before until the moment of 立春. */
  year: number
  gan: Stem
  zhi: Branch
  gz: Pillar
  /** The calendar year in China. */
  solarYear: number
}

/** The year pillar of this moment, by China's calendar. */
export function qwLiuNianYear(now = Date.now()): YearPillar {
  const solarYear = new Date(now + BEIJING_MS).getUTCFullYear()
  const year = now < termMoment(solarYear, 0) ? solarYear - 1 : solarYear
  const gz = yearPillar(year)
  return { year, gan: stemOf(gz), zhi: branchOf(gz), gz, solarYear }
}
