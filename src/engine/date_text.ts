/** Dates and times in figures. */
import type { DateFace, Day } from '../calendar/dates.ts'

const padded = (n: number, digits = 2) => String(n).padStart(digits, '0')

/** YYYY-MM-DD. */
export function ymd({ y, m, d }: Day): string {
  return `${padded(y, 4)}-${padded(m)}-${padded(d)}`
}

/** HH:MM:SS. */
export function hms({ h, mi, s }: Pick<DateFace, 'h' | 'mi' | 's'>): string {
  return `${padded(h)}:${padded(mi)}:${padded(s)}`
}
