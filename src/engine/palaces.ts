/** The life palace (命宫) and the body palace (身宫). */
import { BRANCHES, isBranch, isStem, STEMS } from '../calendar/ganzhi.ts'
import { ppFiveHu } from './cycle.ts'

/** The palace pillar of a year stem, month branch and hour branch; empty when one of them is unknown. */
export function gzPalace(yearStem: string, monthBranch: string, hourBranch: string, body: boolean): string {
  if (!isStem(yearStem) || !isBranch(monthBranch) || !isBranch(hourBranch)) return ''
  // months count from 寅 = 1; hours from 寅 for the life palace, from 子 for the body palace
  const month = ((BRANCHES.indexOf(monthBranch) + 10) % 12) + 1
  const hour = body ? BRANCHES.indexOf(hourBranch) + 1 : ((BRANCHES.indexOf(hourBranch) + 10) % 12) + 1
  const sum = month + hour
  const place = body ? sum : 26 - sum
  const branch = BRANCHES[(place + 1) % 12]!
  return ppFiveHu(STEMS.indexOf(yearStem), branch) + branch
}
