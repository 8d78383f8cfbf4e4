/** The arithmetic of the wheels: endless lists, where a turn ends, jumps to a decade, typed numbers. */
import { mod } from '../../calendar/ganzhi.ts'

/** Height of a row in px; the style sheet has the same. */
export const WS_RH = 40
export const DECADES = [1940, 1950, 1960, 1970, 1980, 1990, 2000, 2010, 2020] as const

/** How often a wheel repeats its rows: an odd number for an endless one, so that there is a copy in the middle. */
export function copiesOf(rows: number, endless: boolean): number {
  if (!endless || rows < 5) return 1
  return Math.max(3, Math.ceil(150 / rows)) | 1
}

/** The place of a row in the middle copy. */
export function homePlace(row: number, rows: number, copies: number): number {
  return Math.floor(copies / 2) * rows + row
}

/** The place that a wheel let go at this speed (px per ms) comes to. It slows down as `SLOWING` says. */
export function landing(offset: number, speed: number, places: number): number {
  return limit(Math.round((offset + speed * SLOWING) / WS_RH), 0, places - 1)
}

/** The time in ms in which a wheel let go loses all but a third of its way. */
export const SLOWING = 200

/** An option's text as a wheel shows it: without what follows in brackets. */
export function wheelLabel(text: string): string {
  return text.split('（')[0]!.trim()
}

/** Whether a list of values is a list of years long enough to need jumps. */
export function areYears(values: readonly string[]): boolean {
  const four = (value = '') => /^\d{4}$/.test(value)
  return values.length >= 20 && four(values[0]) && four(values[values.length - 1])
}

/** The year of a decade with the last digit of the present one, kept within the list. */
export function yearInDecade(decade: number, year: number, first: number, last: number): number {
  return limit(decade + mod(year, 10), first, last)
}

/** The row whose number was typed, else the first whose number begins so; -1 for none. */
export function rowOfNumber(values: readonly string[], typed: string): number {
  const exact = values.findIndex(value => value !== '' && Number(value) === Number(typed))
  return exact < 0 ? values.findIndex(value => value.startsWith(typed)) : exact
}

/** Whether a wheel event is one notch of a mouse. What a trackpad sends is three times its way in px, or no notch at all. */
export function isNotch(event: { deltaMode: number; deltaY: number; wheelDeltaY?: number }): boolean {
  const { deltaMode, deltaY, wheelDeltaY = 0 } = event
  return deltaMode === 1 || (wheelDeltaY !== 0 && wheelDeltaY % 120 === 0 && wheelDeltaY !== -3 * deltaY)
}

export function limit(value: number, least: number, most: number): number {
  return Math.max(least, Math.min(most, value))
}
