/**
 * Which colours the page wears. The script in the page's head and the appearance settings use the same rules, so
 * that the first paint is the last one. `block` is the palette section of the site configuration, unchecked.
 */
import { asRecord, local } from '../base/storage.ts'
import { sunAt } from '../calendar/sun.ts'

const PALETTE_IDS = ['wood', 'fire', 'earth', 'metal', 'water', 'mix'] as const
export type PaletteId = (typeof PALETTE_IDS)[number]

export const QW_MIX_IDS = ['hehe', 'suiri', 'jinxiu'] as const
export type MixId = (typeof QW_MIX_IDS)[number]

const DAY_ELEMENTS = ['mu', 'huo', 'tu', 'jin', 'shui'] as const
export type DayElement = (typeof DAY_ELEMENTS)[number]

function chosen<T extends string>(ids: readonly T[], list: unknown): T[] {
  return Array.isArray(list) ? list.filter(id => ids.indexOf(id) >= 0) : []
}

/** The palettes that the site offers, the default among them, and whether the seasonal look is offered. */
export function paletteChoice(block: unknown): { list: PaletteId[]; def: PaletteId; jq: boolean } {
  const { list: asked, def, seen } = asRecord(block)
  const limited = Array.isArray(asked) && asked.length > 0
  const found = chosen(PALETTE_IDS, asked)
  const list = found.length ? found : [...PALETTE_IDS]
  const fallback = list.includes('fire') ? 'fire' : list[0]!
  return {
    list,
    def: list.find(id => id === def) ?? fallback,
    // a list written before the seasonal look existed does not speak of it, and then it is offered
    jq: !limited || asked.includes('jieqi') || !(Array.isArray(seen) && seen.includes('jieqi')),
  }
}

/** The palette to show: the seasonal one when it was chosen and is offered, else the chosen, else the default one. */
export function effectivePalette(block: unknown, palette: string | null, theme: string | null): PaletteId | 'jieqi' {
  const { list, def, jq } = paletteChoice(block)
  if (jq && (theme === 'jieqi' || palette === 'jieqi')) return 'jieqi'
  return list.find(id => id === palette) ?? def
}

/** The element of the day's stem, by the device's calendar. */
export function qwMixEl(now = new Date()): DayElement {
  const days = Math.round(Date.UTC(now.getFullYear(), now.getMonth(), now.getDate()) / 86_400_000)
  return DAY_ELEMENTS[((((days + 7) % 10) + 10) % 10) >> 1]!
}

/** The mixes that the site offers and the default one. */
export function qwMixCfg(block: unknown): { list: MixId[]; def: MixId } {
  const { list: asked, def } = asRecord(asRecord(block).mix)
  const found = chosen(QW_MIX_IDS, asked)
  const list = found.length ? found : [...QW_MIX_IDS]
  return { list, def: list.find(id => id === def) ?? (list.includes('hehe') ? 'hehe' : list[0]!) }
}

/** The mix in force. */
function qwMixCur(block: unknown, chosen = local.read('qingwu_palette_mix')): MixId {
  const { list, def } = qwMixCfg(block)
  return list.find(id => id === chosen) ?? def
}

/** Puts the mix in force on the page and returns it. */
export function qwMixAttr(block: unknown, chosen?: string | null): MixId {
  const mix = qwMixCur(block, chosen)
  const root = document.documentElement
  root.setAttribute('data-mix', mix)
  if (mix === 'suiri') root.setAttribute('data-mix-el', qwMixEl())
  else root.removeAttribute('data-mix-el')
  return mix
}

/** Where a palette's own accent shows: in the mix that follows the day, the colours of its element do too. */
function wearers(id: PaletteId): string[] {
  if (id === 'mix') return ['[data-palette="mix"][data-mix="hehe"]']
  const el = DAY_ELEMENTS[PALETTE_IDS.indexOf(id)]
  return [`[data-palette="${id}"]`, `[data-palette="mix"][data-mix-el="${el}"]`]
}

/** The style rules that give palettes the accent colours of the site's configuration. */
export function accentRules(block: unknown): string {
  const accent = asRecord(asRecord(block).accent)
  return PALETTE_IDS.map(id => {
    const colours = asRecord(accent[id])
    // the doubled root outweighs the style sheet, which is read later
    const rule = (key: string, theme: string) => {
      const colour = colours[key]
      if (typeof colour !== 'string' || !/^#[0-9a-f]{6}$/i.test(colour)) return ''
      return `${wearers(id).map(at => `:root:root${theme}${at}`)}{--seal:${colour}}`
    }
    const system = rule('dark', ':not([data-theme])')
    return (
      rule('light', '') +
      rule('dark', '[data-theme="dark"]') +
      (system && `@media (prefers-color-scheme:dark){${system}}`)
    )
  }).join('')
}

/** Applies the accent colours of the site's configuration; none removes earlier ones. */
export function qwPalOvr(block: unknown): void {
  const rules = accentRules(block)
  let style = document.getElementById('qw-pal-ovr')
  if (!style) {
    if (!rules) return
    style = document.createElement('style')
    style.id = 'qw-pal-ovr'
    document.head.appendChild(style)
  }
  style.textContent = rules
}

export interface SeasonalTerm {
  /** The term whose colours are worn, 0 (立春) to 23. */
  p: number
  src: 'cache' | 'approx'
}

const DAY = 86_400_000

/** The term in force by the Sun, 0 (立春) to 23; good to a quarter of an hour. */
export function termBySun(now: number): number {
  // counted from the spring equinox of 2000 on
  let n = Math.floor((now - 953_537_700_000) / ((365.2422 * DAY) / 24))
  const begun = (term: number) => sunAt(2000 + term / 24) * 1000 <= now
  while (!begun(n)) n--
  while (begun(n + 1)) n++
  return (((n + 3) % 24) + 24) % 24
}

/** The seasonal term, from what the seasonal look last stored (`stored`), else by the Sun and the hemisphere. */
export function seasonalTerm(now: Date, zone: string, stored: unknown, place: unknown): SeasonalTerm {
  const { tz, nx, p, s } = asRecord(stored)
  if (tz === zone && typeof nx === 'number' && typeof p === 'number' && p % 1 === 0 && p >= 0 && p < 24) {
    // the term after it lasts two weeks at least
    if (now.getTime() < nx) return { p, src: 'cache' }
    if (now.getTime() < nx + 14 * DAY) return { p: (p + 1) % 24, src: 'cache' }
  }
  const hemisphere = asRecord(place)
  const fresh = Math.abs(now.getTime() - Number(hemisphere.at)) < 180 * DAY
  const south =
    typeof hemisphere.south === 'boolean' && hemisphere.tz === zone && fresh
      ? hemisphere.south
      : tz === zone && s === true
  return { p: (termBySun(now.getTime()) + (south ? 12 : 0)) % 24, src: 'approx' }
}

/** Puts the seasonal term on the page before the seasonal look itself is there. */
export function qwJq0(): SeasonalTerm {
  let zone = ''
  try {
    zone = Intl.DateTimeFormat().resolvedOptions().timeZone || ''
  } catch {
    // an unknown zone is the empty text
  }
  const term = seasonalTerm(new Date(), zone, local.readJson('qw_jq_pal'), local.readJson('qw_hemi_loc'))
  document.documentElement.setAttribute('data-jq', String(term.p))
  return term
}
