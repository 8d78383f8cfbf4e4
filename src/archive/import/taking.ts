/** Reads a text piece by piece: what is understood is taken out, and the rest keeps its places. */

/** Stands in for a character that was understood. */
export const TAKEN = '\ue000'

export const taken = (text: string) => TAKEN.repeat(text.length)

/**
 * The text without the matches of a form that `see` understands. The first group of the form is what must stand before
 * a match and does not belong to it.
 */
export function take(
  text: string,
  form: RegExp,
  see: (groups: string[], from: number, to: number) => boolean | undefined,
): string {
  let left = ''
  let end = 0
  form.lastIndex = 0
  for (let match = form.exec(text); match; match = form.exec(text)) {
    const from = match.index + match[1]!.length
    const to = match.index + match[0].length
    if (!match[0]) form.lastIndex++
    if (!see(match, from, to)) continue
    left += text.slice(end, from) + taken(text.slice(from, to))
    end = to
  }
  return end ? left + text.slice(end) : text
}
