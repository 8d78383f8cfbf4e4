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

/** The name without outer blanks, and with one blank for each run of white space. */
export function ppNameTidy(name: unknown): string {
  return name == null ? '' : String(name).trim().replace(/\s+/g, ' ')
}

/** Names with equal keys are the same name: width, case and spacing do not count. Empty for no name. */
export function ppNameKey(name: unknown): string {
  return ppNameTidy(name == null ? '' : String(name).normalize('NFKC')).toLowerCase()
}
