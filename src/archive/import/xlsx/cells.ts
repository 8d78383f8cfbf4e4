/** Numbers in sheets that stand for dates and times. */
import { two } from '../../../base/text.ts'

/** What a number format shows: a date, a time, both, or the plain number. */
export type CellKind = 'd' | 't' | 'dt' | ''

/** The kind of a format, by its number and its code where it has one. */
export function numFmtKind(id: number, code?: string): CellKind {
  if ((id >= 14 && id <= 17) || (id >= 27 && id <= 31) || (id >= 34 && id <= 36) || (id >= 50 && id <= 58)) return 'd'
  if (id === 22) return 'dt'
  if ((id >= 18 && id <= 21) || id === 32 || id === 33 || (id >= 45 && id <= 47)) return 't'
  if (code === undefined) return ''
  const signs = code
    .slice(0, 255)
    .replace(/"[^"]*"|\\.|\[[^\]]*\]/g, '')
    .toLowerCase()
  if (!signs || signs === 'general' || signs === '@') return ''
  const time = /[hs]/.test(signs)
  const date = /[yd]/.test(signs) || (signs.includes('m') && !time)
  return date && time ? 'dt' : date ? 'd' : time ? 't' : ''
}

const DAY = 86_400

/** A serial number as 1988-11-23 14:20; seconds only where there are any. `from1904`: the days count from that year. */
export function serialText(value: string, kind: CellKind, from1904 = false): string {
  const days = value.trim() ? Number(value) : Number.NaN
  const at = new Date((from1904 ? Date.UTC(1904, 0, 1) : Date.UTC(1899, 11, 30)) + Math.round(days * DAY) * 1000)
  if (!Number.isFinite(at.getTime())) return value
  const date = `${at.getUTCFullYear()}-${two(at.getUTCMonth() + 1)}-${two(at.getUTCDate())}`
  const seconds = at.getUTCSeconds()
  const time = `${two(at.getUTCHours())}:${two(at.getUTCMinutes())}${seconds ? `:${two(seconds)}` : ''}`
  if (kind === 'd') return date
  return kind === 't' && days < 1 ? time : `${date} ${time}`
}
