/** The interface language and the choice between given texts. */
import { local } from '../base/storage.ts'
import { s2tPage } from './s2t.ts'

export type Lang = 'zh' | 'tw' | 'en'

/** Whether anybody has chosen a language on this device. */
export const langChosen = () => local.read('qingwu_lang') !== null

/** The language that the user has chosen on this device; the page may still show another one. */
export function chosenLang(): Lang {
  const lang = local.read('qingwu_lang')
  return lang === 'tw' || lang === 'en' ? lang : 'zh'
}

/** Read once; a change takes effect through a reload of the page. */
export const APP_LANG: Lang = typeof window === 'undefined' ? 'zh' : chosenLang()

/** Whether the interface is English. */
export function qnEn(): boolean {
  return APP_LANG === 'en'
}

/** The English text on an English page, else the Chinese one, which the page walk turns into traditional script. */
export function qnT<T>(zh: T, en: T): T {
  return APP_LANG === 'en' ? en : zh
}

/**
 * The text in the page's own script at once, for what the page walk does not reach: labels and tooltips that are set
 * on elements already shown, pictures, files, messages to others.
 */
export function qwL3(zh: string, en: string): string {
  return APP_LANG === 'tw' ? s2tPage(zh) : qnT(zh, en)
}

/** A text that is no Chinese to translate any more, or stays Chinese on English pages, in the page's own script. */
export function inScript(text: string): string {
  return qwL3(text, text)
}
