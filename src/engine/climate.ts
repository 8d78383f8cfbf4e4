/** The climate stems of a chart. */
import { BRANCHES, isBranch, isStem, mod } from '../calendar/ganzhi.ts'
import { TIAOHOU } from './climate.data.ts'

/** The stems that balance a day stem in a month, such as 壬庚; the empty text when either is unknown. */
export function tiaoHou(dayStem: string, monthBranch: string): string {
  if (!isStem(dayStem) || !isBranch(monthBranch)) return ''
  return TIAOHOU[dayStem][mod(BRANCHES.indexOf(monthBranch) - BRANCHES.indexOf('寅'), 12)]!
}
