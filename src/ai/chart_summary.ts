/** What the assistant is told of a chart: its pillars and what follows from them, nothing of the person. */
import { guard } from '../base/guard.ts'
import { isBranch, isStem, pillarIndex, yearPillar } from '../calendar/ganzhi.ts'
import type { ShownChartData } from '../chart/result/shown_data.ts'
import type { AiChartSummary } from '../cloud/wire.ts'
import { QN_WX, wxOf } from '../engine/elements.ts'

/** Null without a chart of four whole pillars. */
export function qwAiChartCtx(data: ShownChartData, now = new Date()): AiChartSummary | null {
  const { gans, zhis, dayGan, south, hu, daYun } = data
  if (gans.length !== 4 || zhis.length !== 4 || !gans.every(isStem) || !zhis.every(isBranch)) return null
  const wx = Object.fromEntries(QN_WX.map(element => [element, 0]))
  for (const sign of [...gans, ...zhis]) wx[wxOf(sign)!]!++
  const summary: AiChartSummary = { gans: [...gans], zhis: [...zhis], dayGan, wx, south }
  if (hu) summary.hourUnknown = true
  const year = now.getFullYear()
  guard('luck of the chart', () => {
    const luck = daYun.find(pillar => pillar.getStartYear() <= year && year <= pillar.getEndYear())
    const gz = luck?.getGanZhi() ?? ''
    if (pillarIndex(gz) >= 0) summary.dayun = gz
  })
  // the years of a luck pillar go by their numbers too
  summary.liunian = yearPillar(year)
  return summary
}
