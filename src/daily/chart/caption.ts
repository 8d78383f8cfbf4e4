/** The line under a name: what the balance of the chart's elements looks like. */
import type { ElementCounts } from '../../chart/result/shown_data.ts'
import { wxOf } from '../../engine/elements.ts'
import { ORDER } from '../../engine/profiles.ts'
import { type Caption, QW_CHART_LINES } from '../texts/captions.ts'

/** Between equal elements the day master's is the strongest, then the earlier one. */
export function qwChartLine({ dayGan, cnt }: { dayGan: string; cnt: ElementCounts }): Caption {
  const most = Math.max(...ORDER.map(wx => cnt[wx]))
  const own = wxOf(dayGan)
  const dom = own && cnt[own] === most ? own : ORDER.find(wx => cnt[wx] === most)!
  const others = ORDER.filter(wx => wx !== dom)
  const weak = others.reduce((least, wx) => (cnt[wx] < cnt[least] ? wx : least))
  const balanced = most - cnt[weak] <= 1
  return QW_CHART_LINES.find(line =>
    balanced
      ? line.dom === dom && !line.weak
      : line.dom === dom && line.weak === weak && line.missing === (cnt[weak] === 0),
  )!
}
