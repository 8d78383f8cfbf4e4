/** Lines of old books in upright columns, which end where the sense pauses. */

const PAUSES = /[^，。；：？！、]+[，。；：？！、]*/g

/** Parts a line into at most `most` columns, no longer than they need to be. */
export function columns(line: string, most: number): string[] {
  const clauses = line.match(PAUSES) ?? [line]
  for (let length = 9; ; length++) {
    const parts: string[] = []
    for (const clause of clauses) {
      const last = parts[parts.length - 1]
      if (last !== undefined && last.length + clause.length <= length) parts[parts.length - 1] = last + clause
      else parts.push(clause)
    }
    if (parts.length <= Math.max(1, most)) return parts
  }
}
