/** Charts from entered pillars: cast for a birth that has them, or for the pillars alone. */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { ppNameTidy } from '../../base/text.ts'
import { ppPillarsAt, qwTstOn } from '../../engine/birth_chart.ts'
import type { ChartInput, NotedPlace } from '../../engine/chart_input.ts'
import { ppGZMonthKey } from '../../engine/cycle.ts'
import { UNKNOWN_REGION } from '../../engine/places.ts'
import { qnT } from '../../i18n/lang.ts'
import { segVal } from '../../shell/segments.ts'
import { appToast } from '../../shell/toast.ts'
import { ppFormPlace, select } from '../form/fields.ts'
import { ppFormFav, ppFormRelV } from '../form/marks.ts'
import { ppGZGet, ppGZParts, ppGZSouth, ppGZUpdate } from '../form/pillars.ts'
import { ppNameReqOK } from '../form/required.ts'
import { chartCalls } from '../ports.ts'
import { castNew } from './cast.ts'
import { ppGZOpenDates, ppGZResults, ppGZSel, ppReverseLookup } from './pillar_births.ts'

/** The button below the births: casts the chosen one. */
function ppGZStart(): void {
  if (!ppNameReqOK()) return
  if (ppGZResults[ppGZSel]) {
    ppPickDate(ppGZSel)
  } else if (ppGZResults.length) {
    appToast(qnT('请先选择出生时间', 'Pick a birth time first'))
    ppGZOpenDates()
  } else {
    appToast(qnT('请先选齐年、月、日柱', 'Pick the year, month and day pillars first'))
  }
}

/** Casts a birth of the list as a chart with a date, on Beijing's clock. */
function ppPickDate(i: number): void {
  const birth = ppGZResults[i]
  if (!birth) return
  const { y, m, d, h, mi, hu } = birth
  const pillars = ppGZGet().p.slice(0, hu ? 3 : 4)
  const input: ChartInput = {
    ...formInput(pillars),
    cal: 'solar',
    y,
    m,
    d,
    h,
    mi,
    leap: false,
    prov: UNKNOWN_REGION,
    place: '',
    dst: false,
    src: 'ganzhi',
    tstMode: qwTstOn() ? 'solar' : 'clock',
  }
  if (hu) input.hu = hu
  const northern = pillars.map((pillar, at) => (at === 1 ? ppGZMonthKey(pillar, ppGZSouth) : pillar))
  if (ppPillarsAt(input)?.slice(0, pillars.length).join() !== northern.join()) {
    ppGZUpdate()
    appToast('这个日期与所填四柱对不上，请重新选择')
    return
  }
  castNew(input)
}

/** Casts the pillars on the form without a date. */
function ppPillarOnly(): void {
  if (ppNameReqOK()) castNew(enteredInput())
}

/** The pillars on the form as a chart without a date; some may be missing. */
export function enteredInput(): ChartInput {
  return { ...formInput(ppGZGet().p), cal: 'ganzhi' }
}

/** What charts from pillars take from the form. */
function formInput(pillars: readonly string[]): ChartInput {
  const input: ChartInput = {
    name: ppNameTidy(byId<HTMLInputElement>('pp-name')?.value),
    gender: segVal('gender') === '1' ? 1 : 0,
    fav: ppFormFav,
    rel: ppFormRelV,
    ...ppGZParts(pillars),
  }
  if (ppGZSouth) input.south = true
  const np = ppGZNotePlace()
  if (np) input.np = np
  return input
}

/** The birthplace on the form, which such a chart only notes. */
function ppGZNotePlace(): NotedPlace | undefined {
  const { place, dist } = ppFormPlace()
  return place ? { prov: select('pp-prov')?.value ?? '', place, dist } : undefined
}

/** Plugs charts from pillars in. Called once. */
export function startPillarCast(): void {
  chartCalls.provide({ ppGZStart, ppReverseLookup })
  actions('tap', { ppGZStart, ppPillarOnly })
}
