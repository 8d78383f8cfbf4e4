/** Markup that can be put into the page: every value in it is escaped unless it is markup itself. */

const ENTITY: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' }

/** The text of `value`, safe inside markup text and quoted attributes; nothing for null and undefined. */
export function esc(value: unknown): string {
  return value == null ? '' : String(value).replace(/[&<>"']/g, c => ENTITY[c]!)
}

/** Text that is known to be markup. Only `html` and `raw` make it. */
export class Markup {
  constructor(private readonly text: string) {}
  toString(): string {
    return this.text
  }
}

type Value = Markup | string | number | boolean | null | undefined | readonly Value[]

function part(value: Value): string {
  if (value instanceof Markup) return value.toString()
  if (Array.isArray(value)) return value.map(part).join('')
  return value === false || value === true ? '' : esc(value)
}

/**
 * Markup from a template. Lists are joined, `null`, `undefined` and booleans give nothing, so that
 * `${on && html`…`}` works; all other values are escaped.
 */
export function html(strings: TemplateStringsArray, ...values: Value[]): Markup {
  let text = strings[0]!
  values.forEach((value, i) => {
    text += part(value) + strings[i + 1]
  })
  return new Markup(text)
}

/** Declares a text of our own (an icon, a file of fixed markup) to be markup. Never for text from outside. */
export function raw(text: string): Markup {
  return new Markup(text)
}

/** Replaces what is inside an element. A missing element is passed over. */
export function setHtml(el: Element | null | undefined, markup: Markup): void {
  if (el) el.innerHTML = markup.toString()
}
