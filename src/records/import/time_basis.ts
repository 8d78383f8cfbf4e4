/** By which time an imported chart is cast: what its source tells, and what the form would find by itself. */
import type { ImportResult } from '../../archive/import/analyze.ts'
import { ownExport } from '../../archive/import/headers.ts'
import type { ChartRecord } from '../../archive/record.ts'
import { ppRecPillars } from '../../archive/summary.ts'
import { ppCoreOf } from '../../engine/birth_chart.ts'
import type { MarkedRow } from './questions.ts'

type Source = Pick<ImportResult, 'headers' | 'mapping'>

/** Columns of a table that shows how its charts were cast. */
const CAST = ['dst', 'pillars', 'py', 'pm', 'pd', 'ph']

export function timeBasis(row: MarkedRow, source: Source): Pick<ChartRecord, 'tstMode' | 'dst'> {
  if (namesHour(row, source)) return { tstMode: 'clock' }
  const { rec } = row
  const core = !rec?.hu && !source.mapping.some(column => CAST.includes(column)) && ppCoreOf(rec!)
  // clocks in China were an hour ahead in the summers of 1986 to 1991, and that is how people remember their time
  return core && !core.legacy && core.autoDst ? { dst: true } : {}
}

/**
 * Who gives a double hour instead of a time has named the hour pillar. Its first minute stands for it, which by the sun
 * belongs to the hour before nearly everywhere in China: such charts are cast by the clock. So are those that the app's own
 * sheet shows as they were cast by it.
 */
function namesHour({ issues, rec }: MarkedRow, { headers }: Source): boolean {
  const byClock = () => ppRecPillars({ ...rec!, tstMode: 'clock' })?.join(' ')
  return issues.some(
    ({ code, v }) =>
      code === 'shichen' || code === 'zi_amb' || (code === 'pillars_mis' && ownExport(headers) && v === byClock()),
  )
}
