/** English names of works and people, which only English pages load. */
import { loadOnce } from '../../base/load_once.ts'
import type { ContentItem } from '../../cloud/wire.ts'
import { qnEn } from '../../i18n/lang.ts'

let names: typeof import('./english_sources.ts') | undefined

const load = loadOnce(async () => {
  names = await import('./english_sources.ts')
})

/** Settles once they are there, at once on other pages. */
export const englishNames = () => (qnEn() ? load() : Promise.resolve())

/** "The Analects"; '' for a work without an English name. */
export const srcEnOf = (item: ContentItem) => names?.srcEnOf(item) ?? ''
export const authorEn = (author?: string) => names?.authorEn(author) ?? ''
