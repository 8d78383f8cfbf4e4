/** By which time an imported chart is cast, where the source has told its hour pillar. */
import { ownExport } from '../../archive/import/headers.ts'
import type { ChartRecord } from '../../archive/record.ts'
import { ppRecPillars } from '../../archive/summary.ts'
import type { MarkedRow } from './questions.ts'

/**
 * Who gives a double hour instead of a time has named the hour pillar. Its first minute stands for it, which by the sun
 * belongs to the hour before nearly everywhere in China: such charts are cast by the clock. So are those that the app's own
 * sheet (`headers`) shows as they were cast by it.
 */
export function timeBasis({ issues, rec }: MarkedRow, headers: readonly string[]): Pick<ChartRecord, 'tstMode'> {
  const byClock = () => ppRecPillars({ ...rec!, tstMode: 'clock' })?.join(' ')
  const isClock = issues.some(
    ({ code, v }) => code === 'shichen' || (code === 'pillars_mis' && ownExport(headers) && v === byClock()),
  )
  return isClock ? { tstMode: 'clock' } : {}
}
