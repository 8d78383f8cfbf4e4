/** Lines of old books break where the sense pauses: upright in columns, or lying. */
import { html, type Markup, setHtml } from '../../base/html.ts'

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

/** Puts a line into a box: upright in as many columns as there is room for, or lying where they would grow too long. */
export function drawOldLine(box: HTMLElement, line: string, column = 2.15): void {
  const size = Number.parseFloat(getComputedStyle(box).fontSize) || 22
  const parts = columns(line, Math.min(6, Math.floor(box.clientWidth / (size * column)) || 6))
  const longest = Math.max(...parts.map(part => part.length))
  const lies = longest * size * 1.12 > window.innerHeight * 0.45
  const upright = html`<div class="upright">${parts.map(part => html`<p>${part}</p>`)}</div>`
  setHtml(box, lies ? html`<div class="lying">${lying(line)}</div>` : upright)
}
