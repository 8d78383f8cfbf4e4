/**
 * Traditional script. Its tables are loaded on traditional pages before the page is drawn, and on others once somebody
 * searches: what is shown is converted only where the page's language asks for it.
 */

let convert = (text: string): string => text
let convertPage = convert

/** Gets the tables; `s2t` leaves texts as they are before that. */
export async function loadS2t(): Promise<void> {
  ;({ toTraditional: convert, toTraditionalPage: convertPage } = await import('./tw/index.ts'))
}

/** Whether a text holds Chinese characters: only such texts need translating. */
export function isChinese(text: string): boolean {
  return /[\u4e00-\u9fff]/.test(text)
}

/** The text in traditional script; anything else than a text with Chinese characters comes back as it is. */
export function s2t<T>(text: T): T
export function s2t(text: unknown): unknown {
  return typeof text === 'string' && isChinese(text) ? convert(text) : text
}

/** A text of the interface for a traditional page: also with the words that its readers use. */
export function s2tPage(text: string): string {
  return isChinese(text) ? convertPage(text) : text
}
