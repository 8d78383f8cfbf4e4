/** What a report is written from, beside the match itself. */
import type { Markup } from '../../base/html.ts'
import type { LuckStep } from '../../engine/match/luck_steps.ts'
import type { HePanPerson } from '../../engine/match/types.ts'
import type { ShenShaStar } from '../../engine/stars.ts'

export interface HePanReportContext {
  en: boolean
  /** The first of the thirty years that are compared. */
  year: number
  /** The day it is written on, as 2026-03-07. */
  date: string
  /** Everybody's luck pillars, in the order of the people. */
  dy: readonly (readonly LuckStep[])[]
  /** The stars that a person's pillars are for another one; null when that one has no birth hour. */
  starsFor(base: HePanPerson, other: HePanPerson): ShenShaStar[][] | null
  /** Stands in the place of the title. */
  mast?: Markup
  /** For paper: the contents lead nowhere. */
  print?: boolean
}
