/** A finished text of the interface in the page's language. */
import { faults } from '../base/guard.ts'
import { pauseOrOnline } from '../base/pause.ts'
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

/**
 * Gets the texts of an English or traditional page, which is drawn after that. When they don't come it is Chinese until they
 * do; then `late` is called.
 */
export async function loadTexts(late: () => void): Promise<void> {
  try {
    await getTexts()
  } catch (error) {
    faults.note('texts of the language', error)
    void getLater().then(late)
  }
}

async function getTexts(): Promise<void> {
  if (APP_LANG === 'tw') await loadS2t()
  if (APP_LANG !== 'en') return
  const texts = await import('./en/index.ts')
  for (const [zh, en] of Array.from(ENMAP)) texts.ENGLISH.set(zh, en)
  ;({ ENGLISH: ENMAP, toEnglish, withDatesEn } = texts)
}

async function getLater(): Promise<void> {
  await pauseOrOnline(5000)
  return getTexts().catch(getLater)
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
