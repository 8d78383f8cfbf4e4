/** Line icons in the colour of the text around them, on a grid of 24 units, and the brand's eye. */
import { html, type Markup, raw } from '../base/html.ts'
import { ICONS } from './icons.data.ts'
import type { LATE_ICONS } from './icons_late.data.ts'

export type IconName = keyof typeof ICONS | keyof typeof LATE_ICONS

const shapes = new Map<string, string>(Object.entries(ICONS))

/** Adds the icons that home does not need. */
export function addIcons(more: Readonly<Record<string, string>>): void {
  for (const name of Object.keys(more)) shapes.set(name, more[name]!)
}

function svg(cls: string, name: string): Markup {
  return html`<svg class="${cls}" viewBox="0 0 24 24" aria-hidden="true" focusable="false">${raw(shapes.get(name) ?? '')}</svg>`
}

/** A line icon, hidden from assistive technology. `more` adds classes (`go` for the chevron at a row's end). */
export function icon(name: IconName, more = ''): Markup {
  return svg(more ? `ico ${more}` : 'ico', name)
}

/** The icons that the server may name for tiles and tags. */
const QW_ICONSET: readonly IconName[] = [
  'paipan',
  'sprout',
  'book',
  'calendar',
  'records',
  'star',
  'eye',
  'spark',
  'brush',
  'course',
  'compass',
  'gift',
  'heart',
  'more',
  'person',
  'share',
  'chat',
  'family',
  'friend',
  'partner',
  'tag',
]

/** The icon that the server names, or `otherwise` for a name that is not offered. */
export function namedIcon(name: unknown, otherwise: IconName): IconName {
  return QW_ICONSET.find(known => known === name) ?? otherwise
}

/** An icon that stands inside a line of text. An unknown name gives an empty image. */
export function qwS5Ico(name: string, more = ''): Markup {
  return svg(more ? `s5i ${more}` : 's5i', name)
}

/** The ornament beside a person: four diamonds for a man (1), flowers for a woman (0). */
export function qwS5Orn(gender: unknown): Markup {
  const [side, middle] = gender ? [qwS5Ico('dia'), '·'] : [qwS5Ico('flower'), qwS5Ico('flower', 's5i-sm')]
  return html`${side}<span class="s5i-gap">${middle}</span>${side}`
}

/** The brand's eye. `width` is the stroke of its three rays, in the drawing's own units. */
export function qwEyeSvg(width = 12): Markup {
  return html`<svg class="eye" viewBox="0 0 240 200" aria-hidden="true" focusable="false"><path d="M18 124Q120 26 222 124Q120 222 18 124Z" fill="none" stroke="currentColor" stroke-width="13" stroke-linejoin="round"/><circle cx="120" cy="124" r="31" fill="currentColor"/><circle cx="131" cy="113" r="9" fill="var(--paper)"/><path d="M120 46V14M68 58 54 30M172 58 186 30" fill="none" stroke="currentColor" stroke-width="${width}" stroke-linecap="round"/></svg>`
}
