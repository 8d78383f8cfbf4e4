/** What the sections of a guide are written from. */
import type { Markup } from '../../base/html.ts'
import type { ResultRenderState, ShownChartData } from '../../chart/result/shown_data.ts'

export interface Book {
  data: ShownChartData
  state: ResultRenderState
  /** How many pillars count: an unknown hour does not. */
  n: 3 | 4
  /** The year in force, from 立春 to 立春. */
  year: number
  /** The heading of the next section; those that are left out take no number. */
  heading(title: string, subtitle?: string): Markup
}
