/** How the site configuration steers the symbolic stars, and their reasons in English. */
import type { ShenShaOptions } from './stars.ts'

/** The `shensha` block of the site configuration. */
export interface StarConfig {
  variants?: Readonly<Record<string, string>>
  /** Single rules on or off, by id. */
  ext?: Readonly<Record<string, boolean>>
  order?: readonly string[]
}

/** The engine's options for a configuration; what it does not set is left out. */
export function starOptions({ variants = {}, ext = {}, order = [] }: StarConfig = {}): ShenShaOptions {
  const options: ShenShaOptions = {}
  if (Object.keys(variants).length) options.variants = variants
  if (Object.keys(ext).length) options.enable = ext
  if (order.length) options.order = order
  return options
}

/** Replacements in their order: a later one sees what the earlier ones left. */
const PP_SS_BASIS_EN: readonly (readonly [RegExp, string])[] = [
  [/年干/g, 'Year Stem '],
  [/月干/g, 'Month Stem '],
  [/日干/g, 'Day Stem '],
  [/时干/g, 'Hour Stem '],
  [/年支/g, 'Year Branch '],
  [/月令/g, 'Month Branch '],
  [/日支/g, 'Day Branch '],
  [/时支/g, 'Hour Branch '],
  [/年纳音/g, 'Year Nayin '],
  [/年柱/g, 'Year Pillar '],
  [/月柱/g, 'Month Pillar '],
  [/日柱/g, 'Day Pillar '],
  [/时柱/g, 'Hour Pillar '],
  [/春月/g, 'spring month '],
  [/夏月/g, 'summer month '],
  [/秋月/g, 'autumn month '],
  [/冬月/g, 'winter month '],
  [/阳年男/g, 'yang year · male'],
  [/阴年男/g, 'yin year · male'],
  [/阳年女/g, 'yang year · female'],
  [/阴年女/g, 'yin year · female'],
  [/前三/g, ' +3 '],
  [/后三/g, ' −3 '],
  [/正学堂/g, ' true Academy '],
  [/正词馆/g, ' true Literary Hall '],
  [/拱禄/g, ' embrace Lu'],
  [/天上三奇/g, 'Heavenly Three Wonders '],
  [/地下三奇/g, 'Earthly Three Wonders '],
  [/人中三奇/g, 'Human Three Wonders '],
  [/月德/g, ' month: virtue '],
  [/秀/g, ' grace '],
  [/见/g, ' sees '],
  [/^日(?=[甲乙丙丁戊己庚辛壬癸])/, 'Day '],
  [/时(?=[甲乙丙丁戊己庚辛壬癸])/g, ' Hour '],
  [/；/g, '; '],
  [/·/g, ' · '],
  [/\s*→\s*/g, ' → '],
  [/\s+/g, ' '],
]

/** The English text of how a star was found; stems, branches and elements stay as they are. */
export function basisInEnglish(basis: string): string {
  return PP_SS_BASIS_EN.reduce((text, [zh, en]) => text.replace(zh, en), basis).trim()
}
