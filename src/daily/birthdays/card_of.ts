/** What the card of one person says and shows. */
import { guard } from '../../base/guard.ts'
import { local } from '../../base/storage.ts'
import { localDay } from '../../calendar/dates.ts'
import { yearPillar } from '../../calendar/ganzhi.ts'
import { lunarOf } from '../../calendar/lunar.ts'
import { QC } from '../../cloud/qc.ts'
import { serviceTime } from '../../cloud/service_time.ts'
import { type Wx, wxOf } from '../../engine/elements.ts'
import { qnT } from '../../i18n/lang.ts'
import { type PosterChartData, ppChartData } from '../chart/chart_data.ts'
import { celebSeedFor } from '../sign/day.ts'
import type { BirthdayEntry } from './list.ts'
import { type BirthdayTexts, birthdayTexts } from './texts_of.ts'

export interface BirthdayCard extends BirthdayTexts {
  name: string
  gender: 0 | 1
  rel: string
  isSelf: boolean
  /** Nothing when the chart cannot be cast. */
  chart: PosterChartData | null
  /** The element of its day master. */
  dayWx: Wx | undefined
  /** For the user: how many days they have had the app. */
  days: number
}

/** What stands before two of the texts; these themselves are Chinese only. */
export const labelOf = {
  wxLine: () => qnT('五行气象 · ', 'Your Wu Xing · '),
  liu: () => qnT('流年寄语 · ', 'This year · '),
}

/** `place`: of the card among today's. */
export function cardOf({ rec, name, isSelf }: BirthdayEntry, place: number): BirthdayCard {
  const today = localDay()
  const chart = guard('birthday chart', () => ppChartData(rec), null)
  const dayWx = chart ? wxOf(chart.dayGan) : undefined
  const { year } = lunarOf(today.y, today.m, today.d)
  const ruler = year ? wxOf(yearPillar(year).charAt(0)) : undefined
  return {
    name,
    isSelf,
    chart,
    dayWx,
    gender: chart?.gender ?? (Number(rec.gender) === 1 ? 1 : 0),
    rel: rec.rel ?? '',
    ...birthdayTexts(chart && dayWx ? { wx: dayWx, cnt: chart.cnt } : null, ruler, {
      place,
      id: rec.id,
      seed: celebSeedFor(today),
    }),
    days: isSelf ? celebDays() : 0,
  }
}

/** Whole days since the account was made, else since the app was first opened. */
function celebDays(now = Date.now()): number {
  const since = (text: string) => Math.floor((now - serviceTime(text)) / 86_400_000)
  return [QC.user()?.joinedAt, local.read('qc_first_seen')].map(text => since(text ?? '')).find(days => days > 0) ?? 0
}
