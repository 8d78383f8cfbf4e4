/**
 * A name as people type it: without accents, dots and blanks, which keyboards do not offer or nobody bothers with, and with
 * the common one of two characters that are taken for each other. Both sides of a search are brought into this form.
 */
export function asTyped(text: string): string {
  return text
    .toLowerCase()
    .normalize('NFD')
    .replace(/[\u0300-\u036f·・.\s'’-]/g, '')
    .replace(/ø/g, 'o')
    .replace(/[锺鍾鐘]/g, '钟')
}
