/** Gets what can still be read out of a damaged list. */
import { isRecord, parseJson } from '../base/storage.ts'

export interface Salvaged {
  records: Record<string, unknown>[]
  /** The text without them. */
  rest: string
}

/**
 * The whole objects of a text that is no list any more, as far as `fits` takes them for records: what a record holds
 * inside is an object too.
 */
export function salvage(text: string, fits: (value: Record<string, unknown>) => boolean): Salvaged {
  const records: Record<string, unknown>[] = []
  const rest: string[] = []
  // a text of nothing but brackets must not be gone through again from each of them
  const budget = { steps: 20 * text.length }
  let done = 0
  let from = text.indexOf('{')
  while (from >= 0 && budget.steps > 0) {
    const end = objectEnd(text, from, budget)
    const value = end ? parseJson(text.slice(from, end)) : undefined
    if (isRecord(value) && fits(value)) {
      records.push(value)
      rest.push(text.slice(done, from))
      done = end
    }
    from = text.indexOf('{', Math.max(done, from + 1))
  }
  return { records, rest: rest.join('') + text.slice(done) }
}

/** Where the object that begins at `from` ends; 0 when it does not. */
function objectEnd(text: string, from: number, budget: { steps: number }): number {
  let depth = 0
  let inText = false
  for (let at = from; at < text.length && budget.steps-- > 0; at++) {
    const char = text[at]
    if (inText) {
      if (char === '\\') at++
      else if (char === '"') inText = false
    } else if (char === '"') inText = true
    else if (char === '{') depth++
    else if (char === '}' && --depth === 0) return at + 1
  }
  return 0
}
