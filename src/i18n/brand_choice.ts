/** The brand texts of one language, before the rest of the languages is there. */
import { asRecord } from '../base/storage.ts'
import { QW_BRAND_DEF } from './brand_texts.ts'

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
