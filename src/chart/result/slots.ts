/** Blocks that other parts of the app add to the result. One that nobody provides draws nothing. */
import { html, type Markup } from '../../base/html.ts'
import { port } from '../../base/port.ts'
import type { AnyChart, PlaceSummary } from '../../engine/birth_chart.ts'

export const slots = port({
  /** The button that asks the assistant about the chart. */
  qwAiChartBtnHtml: (): Markup => html``,
  /** The reading services; with `deep` the deep reading is among them. */
  qwSvcHtml: (_options: { deep: boolean }): Markup => html``,
  /** The expert's entry at the foot of the luck pillars. */
  ppDtXpHtml: (): Markup => html``,
  /** Loads the list of reports again. */
  qwMyReportsLoad: (): void => {},
  /** What is said under a famous person's chart, and their birthplace in English. */
  ppFamNoteHtml: (_core: AnyChart): Markup => html``,
  ppFamPlaceEn: (): string => '',
  /** The time row of a famous person's circulated chart. */
  famousClkRowHtml: (_place: PlaceSummary, _time: string): Markup => html``,
})
