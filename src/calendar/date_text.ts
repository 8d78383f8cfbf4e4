/** Dates, times and offsets of clocks in figures. */
import { two } from '../base/text.ts'
import { type DateFace, type Day, localDay } from './dates.ts'

/** YYYY-MM-DD. */
export function ymd({ y, m, d }: Day): string {
  return `${String(y).padStart(4, '0')}-${two(m)}-${two(d)}`
}

/** HH:MM. */
export function hm({ h, mi }: Pick<DateFace, 'h' | 'mi'>): string {
  return `${two(h)}:${two(mi)}`
}

/** HH:MM:SS. */
export function hms(face: Pick<DateFace, 'h' | 'mi' | 's'>): string {
  return `${hm(face)}:${two(face.s)}`
}

/** Today as 20260307, for the names of files. */
export function ppDateStamp(): string {
  return ymd(localDay()).replace(/-/g, '')
}

/** A correction in seconds, such as −12分34秒 (−12m34s in English); without hours, however long it is. */
export function ppCorrLab(seconds: number, english: boolean): string {
  const s = Math.round(seconds)
  const [minutes, rest] = [Math.floor(Math.abs(s) / 60), Math.abs(s) % 60]
  const sign = s < 0 ? '−' : '+'
  if (english) {
    return `${sign}${minutes ? `${minutes}m${rest ? `${two(rest)}s` : ''}` : `${rest}s`}`
  }
  return `${sign}${minutes ? `${minutes}分${rest ? `${rest}秒` : ''}` : `${rest}秒`}`
}

/** An offset in minutes, such as UTC+8 or UTC−3:30. */
export function ppUtcLab(minutes: number): string {
  const offset = Math.round(minutes)
  const rest = Math.abs(offset) % 60
  const hours = Math.floor(Math.abs(offset) / 60)
  return `UTC${offset < 0 ? '−' : '+'}${hours}${rest ? `:${two(rest)}` : ''}`
}
