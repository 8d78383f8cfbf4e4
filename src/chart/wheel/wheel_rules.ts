/** The arithmetic of the wheels: how they run on, jumps to a decade, typed numbers. */
import { mod } from '../../calendar/ganzhi.ts'

/** Height of a row in px; the style sheet has the same. */
export const WS_RH = 40
export const DECADES = [1940, 1950, 1960, 1970, 1980, 1990, 2000, 2010, 2020] as const

export function limit(value: number, least: number, most: number): number {
  return Math.max(least, Math.min(most, value))
}

/** Where a pulled wheel stands: past its end (`last` and 0; no `last` means none) it follows ever less. */
export function pulled(at: number, last?: number): number {
  if (last === undefined) return at
  const end = limit(at, 0, last)
  return end + (at - end) / 3
}

/** The row that a wheel let go at this speed (rows per ms) runs on to, and how many ms it takes. */
export function runOn(at: number, speed: number, last = Infinity): { goal: number; ms: number } {
  const free = Math.round(at + speed * 300)
  const goal = last === Infinity ? free : limit(free, 0, last)
  // the wheel slows down with the fourth power, so this goes on at the speed of the hand
  const ms = speed ? (4 * (goal - at)) / speed : 0
  return { goal, ms: limit(ms, 200, 1500) }
}

/** The speed of a hand in px per ms over its last tenth of a second; 0 when it had come to rest. */
export function speedOf(moves: readonly { y: number; at: number }[], now: number): number {
  const recent = moves.filter(move => now - move.at < 100)
  const [first, last] = [recent[0], recent[recent.length - 1]]
  return first && last && last.at > first.at ? (last.y - first.y) / (last.at - first.at) : 0
}

/** An option's text as a wheel shows it: without what follows in brackets. */
export function wheelLabel(text: string): string {
  return text.split('（')[0]!.trim()
}

/** Whether these are years, and enough of them to need jumps. */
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

/** Whether a wheel event is a notch of a mouse; a trackpad reports three times its way in px there. */
export function isNotch(event: { deltaMode: number; deltaY: number; wheelDeltaY?: number }): boolean {
  const { deltaMode, deltaY, wheelDeltaY = 0 } = event
  return deltaMode === 1 || (wheelDeltaY !== 0 && wheelDeltaY % 120 === 0 && wheelDeltaY !== -3 * deltaY)
}
