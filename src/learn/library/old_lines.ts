/** Lines of old books break where the sense pauses: upright in columns, or lying. */
import { html, type Markup } from '../../base/html.ts'

const clauses = (line: string) => line.match(/[^，。；：？！]+[，。；：？！]*/g) ?? [line]

/** Parts a line into at most `most` columns, no longer than they need to be. */
export function columns(line: string, most: number): string[] {
  for (let length = 9; ; length++) {
    const parts: string[] = []
    for (const clause of clauses(line)) {
      const last = parts[parts.length - 1]
      if (last !== undefined && last.length + clause.length <= length) parts[parts.length - 1] = last + clause
      else parts.push(clause)
    }
    if (parts.length <= Math.max(1, most)) return parts
  }
}

/** A lying line whose clauses are parted only where they are too wide alone. */
export function lying(line: string): Markup {
  return html`${clauses(line).map(clause => html`<span class="word">${clause}</span>`)}`
}
