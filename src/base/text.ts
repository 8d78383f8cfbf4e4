/** Texts in general. */

/** The first `units` UTF-16 units of a text; a character that would be cut in half is left out. */
export function cut(text: string, units: number): string {
  return text.slice(0, units).replace(/[\uD800-\uDBFF]$/, '')
}

/** A text on one line with single blanks, cut to a length. */
export function oneLine(text: string, units: number): string {
  return cut(text.replace(/\s+/g, ' ').trim(), units).trim()
}

/** A number in at least two digits, as dates and times have them. */
export function two(n: number | string = 0): string {
  return String(n).padStart(2, '0')
}
