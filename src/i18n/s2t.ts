/** Traditional script. Its tables are loaded on traditional pages only, before the page is drawn. */

let convert = (text: string): string => text

/** Gets the tables; `s2t` leaves texts as they are before that. */
export async function loadS2t(): Promise<void> {
  convert = (await import('./tw/index.ts')).toTraditional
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
