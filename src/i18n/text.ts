/** A finished text of the interface in the page's language. */
import { faults } from '../base/guard.ts'
import { qwBrandText } from './brand.ts'
import { APP_LANG } from './lang.ts'
import { isChinese, loadS2t, s2tPage } from './s2t.ts'

/**
 * English texts by the Chinese ones, without outer blanks. Empty except on English pages, once `loadTexts` is done;
 * texts that come with the remote configuration may be added then.
 */
export let ENMAP = new Map<string, string>()

let toEnglish = (_words: string): string | undefined => undefined
let withDatesEn = (text: string) => text

/** Gets the texts of an English or traditional page, which is drawn after that. Without them it stays Chinese. */
export async function loadTexts(): Promise<void> {
  try {
    if (APP_LANG === 'tw') await loadS2t()
    if (APP_LANG === 'en') ({ ENGLISH: ENMAP, toEnglish, withDatesEn } = await import('./en/index.ts'))
  } catch (error) {
    faults.note('texts of the language', error)
  }
}

/** The text in the page's language, with the configured brand. Outer blanks stay. */
export function i18nText(text: string): string {
  return qwBrandText(translated(text))
}

/** The text in the page's language, with the built-in brand. */
export function translated(text: string): string {
  if (APP_LANG === 'tw') return s2tPage(text)
  if (APP_LANG !== 'en') return text
  const words = text.trim()
  const english = isChinese(words) ? toEnglish(words) : undefined
  return withDatesEn(english === undefined ? text : text.replace(words, () => english))
}
