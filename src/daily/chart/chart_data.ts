/** What pictures show of a chart: its pillars and how its elements are shared out, and nothing of date, time or place. */
import { ppNoName } from '../../archive/names.ts'
import { enteredPillars, ppRecPillars } from '../../archive/summary.ts'
import { type Day, starSign } from '../../calendar/dates.ts'
import { branchIndex } from '../../calendar/ganzhi.ts'
import { lunarOf, zodiac } from '../../calendar/lunar.ts'
import { countElements } from '../../chart/result/chart_values.ts'
import type { ElementCounts } from '../../chart/result/shown_data.ts'
import { gzPillarCol, ppCoreOf, ppCoreSolar } from '../../engine/birth_chart.ts'
import type { ChartInput, Gender } from '../../engine/chart_input.ts'
import { inputOf } from '../../engine/record_input.ts'

export interface PosterPillar {
  /** "—" when the birth hour is missing. */
  gan: string
  zhi: string
  /** The ten god of the stem; on the day pillar 元男 or 元女. */
  star: string
  /** The hidden stems, each with its ten god. */
  hide: readonly (readonly [stem: string, god: string])[]
}

export interface PosterChartData {
  name: string
  gender: Gender
  /** Of year, month, day and hour. */
  pillars: readonly PosterPillar[]
  dayGan: string
  /** How many stems and branches belong to each element: eight in all, six without the hour. */
  cnt: ElementCounts
  /** The animal of the year. */
  sx: string
  /** The western star sign; empty without a date. */
  xz: string
}

const NO_HOUR: PosterPillar = { gan: '—', zhi: '—', star: '—', hide: [] }

/** From four pillars, or three when the hour is missing, and the clock's date where there is one. */
export function chartDataOf(
  pillars: readonly string[],
  { name = '', gender = 0 }: Pick<ChartInput, 'name' | 'gender'>,
  date: Day | null,
): PosterChartData {
  const dayGan = pillars[2]!.charAt(0)
  const shown = pillars.map((pillar, i): PosterPillar => {
    const [gan, zhi] = [pillar.charAt(0), pillar.charAt(1)]
    const { main, hide, hideStar } = gzPillarCol(dayGan, gan, zhi)
    const star = i === 2 ? (gender ? '元男' : '元女') : main
    return { gan, zhi, star, hide: hide.map((stem, k) => [stem, hideStar[k]!]) }
  })
  const lunarYear = date ? lunarOf(date.y, date.m, date.d).year : 0
  return {
    name: name || ppNoName(),
    gender,
    pillars: shown.length < 4 ? [...shown, NO_HOUR] : shown,
    dayGan,
    cnt: countElements(Array.from(pillars.join(''))),
    sx: zodiac(lunarYear || branchIndex(pillars[0]!.charAt(1)) + 4),
    xz: date ? starSign(date.m, date.d).replace('座', '') : '',
  }
}

/** The same of a saved chart; it fails when that cannot be cast. */
export function ppChartData(record: Readonly<ChartInput>): PosterChartData {
  const input = inputOf(record)
  if (input.cal === 'ganzhi') return chartDataOf(enteredPillars(input), input, null)
  const core = ppCoreOf(input)
  const pillars = core && ppRecPillars(input, core)
  if (!pillars) throw new Error('bad chart input')
  return chartDataOf(input.hu ? pillars.slice(0, 3) : pillars, input, ppCoreSolar(core, 'clock'))
}
