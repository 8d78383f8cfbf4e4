/** A date from elsewhere goes into the form of a new chart. */
import type { Day } from '../../calendar/dates.ts'
import { qnT } from '../../i18n/lang.ts'
import { appToast } from '../../shell/toast.ts'
import { ppReplaceGuard } from '../keep/leave_guard.ts'
import { chartCalls } from '../ports.ts'
import { changed } from '../wheel/wheel.ts'
import { ppSyncDateTxt } from './date_field.ts'
import { select } from './fields.ts'
import { buildPPSelects } from './form.ts'

/** Opens the form with a Gregorian date; time and place are still to come. */
export function ppPrefillDate(day: Day): void {
  if (ppReplaceGuard(() => ppPrefillDate(day))) return
  const { y, m, d } = day
  chartCalls.beginChart()
  buildPPSelects()
  const years = select('pp-y')
  if (years && !Array.from(years.options).some(({ value }) => value === String(y))) {
    years.prepend(new Option(qnT(`${y}年`, String(y)), String(y)))
  }
  for (const [id, value] of [
    ['pp-y', y],
    ['pp-m', m],
    ['pp-d', d],
  ] as const) {
    const list = select(id)
    if (!list) continue
    list.value = String(value)
    if (list.selectedIndex < 0) list.selectedIndex = 0
    changed(list)
  }
  ppSyncDateTxt()
  appToast(
    qnT(
      `已带入 ${y}-${m}-${d}，补上出生时间与地点更准`,
      `Date ${y}-${m}-${d} filled in. Add time and place of birth for an exact chart.`,
    ),
  )
}
