/** The bar that asks for the birthplace of a chart that was cast without one. */
import { html, type Markup } from '../base/html.ts'
import type { PlaceSummary } from '../engine/adapter.ts'
import type { ChartInput } from '../engine/chart_input.ts'
import { qnT } from '../i18n/lang.ts'
import { ppFamousView } from './state.ts'
import { ppUtcLab } from './time_labels.ts'

/** Whether a chart has a date and lacks its birthplace. One that was found from pillars needs none. */
export function ppRecNoPlace(input: ChartInput | null | undefined): boolean {
  return !!input && !input.place && input.cal !== 'ganzhi' && input.src !== 'ganzhi'
}

/** The bar for the chart on screen; nothing when it has a birthplace. */
export function ppNoPlaceBar(input: ChartInput | null, place: PlaceSummary | null): Markup {
  if (ppFamousView || !ppRecNoPlace(input)) return html``
  const zone = place && place.off !== 480 ? ppUtcLab(place.off) : ''
  const text = qnT(
    `缺出生地：现在按${zone ? ` ${zone} ` : '东八区'}钟表时间排，可能有偏差`,
    `Birthplace missing: charted on ${zone || 'UTC+8'} clock time for now, which may be off`,
  )
  return html`<p class="pp-noplace note"><span>${text}</span><button class="btn low" data-tap="ppPlaceFix">${qnT('补填出生地', 'Add birthplace')}</button></p>`
}
