/** Reads markup tag by tag, once from start to end: whatever a file holds, it takes no longer than its length. */

/** One tag: its name without prefix, its attributes as they are written. */
export interface Tag {
  name: string
  attributes: string
  kind: 'open' | 'close' | 'empty'
  /** Where it begins, and where what follows it begins. */
  from: number
  to: number
}

export class Tags {
  constructor(
    readonly text: string,
    private at = 0,
  ) {}

  /** The next tag. Remarks, declarations and instructions are passed over. */
  next(): Tag | undefined {
    const { text } = this
    for (;;) {
      const from = text.indexOf('<', this.at)
      if (from < 0 || from + 1 >= text.length) return undefined
      const sign = text.charCodeAt(from + 1)
      if (sign === 0x21 || sign === 0x3f) {
        const end = text.startsWith('<!--', from) ? '-->' : text.startsWith('<![CDATA[', from) ? ']]>' : '>'
        const to = text.indexOf(end, from)
        if (to < 0) return undefined
        this.at = to + end.length
        continue
      }
      const end = this.end(from)
      if (end < 0) return undefined
      this.at = end + 1
      const close = sign === 0x2f
      const empty = text.charCodeAt(end - 1) === 0x2f && !close
      const inner = text.slice(from + (close ? 2 : 1), empty ? end - 1 : end)
      const blank = inner.search(/\s/)
      const name = blank < 0 ? inner : inner.slice(0, blank)
      return {
        name: name.slice(name.indexOf(':') + 1),
        attributes: blank < 0 ? '' : inner.slice(blank),
        kind: close ? 'close' : empty ? 'empty' : 'open',
        from,
        to: this.at,
      }
    }
  }

  /** The ">" of a tag, which may stand within its values as well. */
  private end(from: number): number {
    const { text } = this
    let quote = 0
    for (let i = from + 1; i < text.length; i++) {
      const char = text.charCodeAt(i)
      if (quote) {
        if (char === quote) quote = 0
      } else if (char === 0x3e) return i
      else if (char === 0x22 || char === 0x27) quote = char
    }
    return -1
  }
}

/** An attribute's value; `name` may hold a prefix. Undefined when it is missing. */
export function attribute(attributes: string, name: RegExp): string | undefined {
  const match = name.exec(attributes)
  return match ? xmlUnescape(match[1] ?? match[2] ?? '') : undefined
}

/** The expression for `attribute`: `id` alone, or with any prefix. */
export function named(name: string, prefixed = false): RegExp {
  return new RegExp(`\\s${prefixed ? '[^\\s=:"\']+:' : ''}${name}\\s*=\\s*(?:"([^"]*)"|'([^']*)')`)
}

const ENTITIES: Readonly<Record<string, string>> = { lt: '<', gt: '>', amp: '&', quot: '"', apos: "'" }

/** Text as it is meant. References to characters that do not exist give U+FFFD. */
export function xmlUnescape(text: string): string {
  const plain = text.includes('&')
    ? text.replace(/&(?:#x([0-9a-f]{1,8})|#(\d{1,10})|(lt|gt|amp|quot|apos));/gi, (_, hex, decimal, name) =>
        name ? ENTITIES[name.toLowerCase()]! : character(hex ? Number.parseInt(hex, 16) : Number(decimal)),
      )
    : text
  return plain.includes('_x')
    ? plain.replace(/_x([0-9a-f]{4})_/gi, (_, unit) => String.fromCharCode(Number.parseInt(unit, 16)))
    : plain
}

function character(code: number): string {
  return code > 0x10ffff || (code >= 0xd800 && code < 0xe000) ? '\ufffd' : String.fromCodePoint(code)
}

/** Text for markup and for quoted values; signs that no markup can hold are left out. */
export function xmlEscape(text: string): string {
  return (
    text
      .replace(/&/g, '&amp;')
      .replace(/</g, '&lt;')
      .replace(/>/g, '&gt;')
      .replace(/"/g, '&quot;')
      // biome-ignore lint/suspicious/noControlCharactersInRegex: these are the ones to remove
      .replace(/[\u0000-\u0008\u000b\u000c\u000e-\u001f]/g, '')
  )
}
