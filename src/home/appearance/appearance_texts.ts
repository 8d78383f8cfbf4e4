/** The palettes and mixes as their buttons show them, and what is said about them. */
import { QW_JQ_EN, QW_JQ_NAMES } from '../../calendar/terms.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import type { IconName } from '../../shell/icons.ts'
import type { MixId, PaletteId } from '../../shell/palette.ts'

interface PaletteText {
  readonly id: PaletteId
  readonly zh: string
  readonly en: string
  readonly title: readonly [zh: string, en: string]
  /** The colour of its button, where the site sets no accent; the mix shows all five. */
  readonly swatch?: string
}

export const QW_PALETTES: readonly PaletteText[] = [
  { id: 'wood', zh: '木', en: 'Wood', title: ['木 · 竹青', 'Wood · Bamboo'], swatch: '#4A7C59' },
  { id: 'fire', zh: '火', en: 'Fire', title: ['火 · 朱砂', 'Fire · Cinnabar'], swatch: '#C24B36' },
  { id: 'earth', zh: '土', en: 'Earth', title: ['土 · 赭石', 'Earth · Ochre'], swatch: '#9A6B2F' },
  { id: 'metal', zh: '金', en: 'Metal', title: ['金 · 月白', 'Metal · Moon White'], swatch: '#6E7B83' },
  { id: 'water', zh: '水', en: 'Water', title: ['水 · 黛蓝', 'Water · Indigo'], swatch: '#1F4E8C' },
  { id: 'mix', zh: '混合', en: 'Mix', title: ['五行混合', 'Five Elements Mix'] },
]

interface MixText {
  readonly icon: IconName
  readonly zh: string
  readonly en: string
  readonly title: readonly [zh: string, en: string]
}

export const QW_MIX_NAMES: Readonly<Record<MixId, MixText>> = {
  hehe: {
    icon: 'partner',
    zh: '和合',
    en: 'Harmony',
    title: ['中性底 · 玄青主色 · 五色分给各入口', 'Neutral base, ink-blue accent, five colours on the entries'],
  },
  suiri: {
    icon: 'sun',
    zh: '随日',
    en: 'Daily',
    title: ['主色每天随日干五行变化', "Accent follows the day stem's element"],
  },
  jinxiu: {
    icon: 'spark',
    zh: '锦绣',
    en: 'Brocade',
    title: ['绢色底 · 矿物五色 · 相生渐变', 'Silk base, mineral colours, generating-cycle gradient'],
  },
}

/** How a palette is called in a sentence. */
export function paletteName({ id, zh, en, title }: PaletteText): string {
  return id === 'mix' ? qnT(title[0], en) : qnT(zh, en)
}

/** What stands under the appearance buttons while the colours follow the solar terms, in parts that do not break. */
export function seasonCaption(term: number): string[] {
  const zh = QW_JQ_NAMES[term]
  if (!qnEn()) return [`随节气自动换色（现为 ${zh}）`, '· 深浅跟随系统']
  const name = (QW_JQ_EN[term] ?? zh ?? '').replace(/ /g, '\u00a0')
  return ['Changes with the solar terms', `(now: ${name});`, 'light/dark follows system']
}

/** What stands under the palettes meanwhile. */
export function paletteCaption(): string[] {
  return [qnT('节气外观下由节气决定', 'Set by the solar terms in Seasonal mode')]
}
