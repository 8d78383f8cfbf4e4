/** The product's name, slogan, maker and terms: built in, or as the remote configuration sets them. */
import { guard } from '../base/guard.ts'
import { type BrandTerm, QW_BRAND_DEF, QW_BRAND_KEEP, QW_TERM_DEF, type Triple } from './brand_texts.ts'
import { APP_LANG, type Lang } from './lang.ts'
import { site } from './ports.ts'
import { isChinese, s2t } from './s2t.ts'

export interface BrandNames {
  /** Name, slogan and maker line. */
  readonly N: Triple
  readonly S: Triple
  readonly M: Triple
}

export interface BrandRecord extends BrandNames {
  /** The short name; the name where none is set. */
  readonly H: Triple
  readonly zh: string
  readonly tw: string
  readonly en: string
  /** In the page's language. */
  readonly name: string
  readonly slogan: string
  readonly maker: string
  readonly short: string
  readonly ver: number
  /** Whether a name is configured, and whether any of name, slogan and maker is. */
  readonly custom: boolean
  readonly any: boolean
}

const AT: Record<Lang, 0 | 1 | 2> = { zh: 0, tw: 1, en: 2 }

/** A configured text by its field, '' where none is set. */
type Configured = (field: string) => string

function configured(): Configured {
  const texts = guard('brand texts', () => site.siteCfg()?.brand)
  return field => String(texts?.[field] ?? '')
}

/** A configured text over the built-in one; traditional script follows a simplified text that stands alone. */
function over(text: Configured, field: string, [zh, tw, en]: Triple): Triple {
  const own = text(field)
  return [own || zh, text(`${field}Tw`) || (own ? s2t(own) : tw), text(`${field}En`) || en]
}

/** The built-in brand. */
export function qwBnDef(): BrandNames {
  return { N: QW_BRAND_DEF.name, S: QW_BRAND_DEF.slogan, M: QW_BRAND_DEF.maker }
}

/** The brand in force. */
export function qwBrand(): BrandRecord {
  const text = configured()
  const N = over(text, 'name', QW_BRAND_DEF.name)
  const S = over(text, 'slogan', QW_BRAND_DEF.slogan)
  const M = over(text, 'maker', QW_BRAND_DEF.maker)
  const H = over(text, 'short', N)
  const at = AT[APP_LANG]
  const set = (field: string) => Boolean(text(field) || text(`${field}Tw`) || text(`${field}En`))
  return {
    N,
    S,
    M,
    H,
    zh: N[0],
    tw: N[1],
    en: N[2],
    name: N[at],
    slogan: S[at],
    maker: M[at],
    short: H[at],
    ver: Number(text('ver')),
    custom: set('name'),
    any: set('name') || set('slogan') || set('maker'),
  }
}

/** A product term, such as the name of casting a chart, in a language. */
export function qwTerm(key: BrandTerm, lang: Lang = APP_LANG): string {
  return over(configured(), key, QW_TERM_DEF[key])[AT[lang]]
}

/** Built-in texts and what stands in their place. */
export type BrandMap = readonly (readonly [from: string, to: string])[]

/** What leads from the texts of `source` to those of `current` on a page of this language. */
export function qwBnMap(current: BrandNames, source: BrandNames): BrandMap {
  const map = new Map<string, string>()
  const add = (from: string, to: string) => {
    if (from && to && from !== to && !map.has(from)) map.set(from, to)
  }
  for (const field of ['N', 'S', 'M'] as const) {
    const [from, to] = [source[field], current[field]]
    // without a word to replace no text of the page needs to be looked through
    if (from.every((text, i) => text === to[i])) continue
    const script = APP_LANG === 'tw' ? 1 : 0
    add(from[2], to[2])
    add(from[script], to[script])
    add(from[1 - script]!, to[script])
    if (field === 'N') add(spaced(from[script]), spaced(to[script]))
  }
  return [...map]
}

/** A name with air between its characters, as headings and pictures have it; Latin letters stand as they are written. */
export function spaced(name: string): string {
  return isChinese(name) ? Array.from(name).join(' ') : name
}

const literal = (text: string) => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')

/**
 * The text with the new texts in place of the old. A new text that contains an old one (a name that extends the
 * built-in name) is left alone where it already stands, so that a second run changes nothing.
 */
export function qwBnSub(text: string, map: BrandMap): string {
  if (!text || !map.some(([from]) => text.includes(from))) return text
  const to = new Map(map)
  const done = map.map(pair => pair[1]).filter(target => !to.has(target) && map.some(([from]) => target.includes(from)))
  const parts = [...to.keys(), ...done].sort((a, b) => b.length - a.length)
  return text.replace(
    new RegExp([...QW_BRAND_KEEP, ...parts].map(literal).join('|'), 'g'),
    part => to.get(part) ?? part,
  )
}

/** What leads from the built-in texts to the present ones; empty while the built-in brand is in force. */
export let QW_BN_MAP: BrandMap = []

export function setBrandMap(map: BrandMap): void {
  QW_BN_MAP = map
}

/** The text with the configured brand in place of the built-in one. */
export function qwBrandText(text: string): string {
  return qwBnSub(text, QW_BN_MAP)
}

/** A value as branded text, for pictures, files and messages, which the page's own layer does not reach. */
export function qwBN<T extends null | undefined>(value: T): T
export function qwBN(value: unknown): string
export function qwBN(value: unknown): unknown {
  return value == null ? value : qwBrandText(String(value))
}
