/** What the script in the page's head decides, as functions of what is stored on the device. */
import { asRecord } from '../base/storage.ts'
import { QW_BRAND_DEF } from '../i18n/brand_texts.ts'

export interface BrandTexts {
  name: string
  slogan: string
  maker: string
}

/** Name, slogan and maker line in the page's language, or undefined when the site sets none of them. */
export function brandTexts(block: unknown, lang: string | null): BrandTexts | undefined {
  const brand = asRecord(block)
  const keys = ['name', 'slogan', 'maker'] as const
  if (!keys.some(key => brand[key] || brand[`${key}Tw`] || brand[`${key}En`])) return undefined
  const [at, suffix] = lang === 'en' ? [2, 'En'] : lang === 'tw' ? [1, 'Tw'] : [0, '']
  const text = (key: (typeof keys)[number]) =>
    String(brand[key + suffix] || (at < 2 && brand[key]) || QW_BRAND_DEF[key][at])
      .replace(/[\r\n<>]/g, '')
      .slice(0, 40)
  return { name: text('name'), slogan: text('slogan'), maker: text('maker') }
}

/** The value of `data-theme`, or '' when the page follows the system. */
export function startTheme(theme: string | null, palette: string | null): string {
  if (palette === 'jieqi') return ''
  if (theme === 'qing') return 'paper'
  return theme === 'paper' || theme === 'dark' ? theme : ''
}

/** The classes that hide home after a reload for another language, until the screen that was open is back. */
export function veilOf(record: unknown, app: boolean, now: number): string[] {
  const { id, t } = asRecord(record)
  if (!(now - Number(t) < 60_000)) return []
  if (id === 'screen-me' && app) return ['qw-lr', 'qw-lr-me']
  return id === 'screen-cover' ? ['qw-lr'] : []
}
