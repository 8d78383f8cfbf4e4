/**
 * The books of the library and their selected lines, as they stand in `texts/`. A book begins with `# title`; the three
 * lines below it are its period and author, a passage, and a note. `## chapter` goes before the lines of a chapter, each
 * with its meaning in modern Chinese and in English. Everything else has its English behind it.
 */
import destiny from './texts/destiny.txt?raw'
import foundations from './texts/foundations.txt?raw'

export interface ClassicBook {
  /** In 《》. */
  title: string
  meta: string
  quote: string
  note: string
  en: { title: string; meta: string; quote: string; note: string }
}

export interface ClassicQuote {
  /** The line itself, its meaning, and its chapter. */
  q: string
  v: string
  p: string
  en: { v: string; p: string }
}

/** The selected lines by the titles of their books, in reading order. */
export const CLASSIC_QUOTES = new Map<string, readonly ClassicQuote[]>()

const fields = (line = '') => line.split(' | ') as [string, string, string]

function book(text: string): ClassicBook {
  const [head, ...chapters] = text.trim().split('\n## ')
  const [titles, metas, passages, notes] = head!.split('\n').map(fields)
  const [title, meta, quote, note] = [titles![0], metas![0], passages![0], notes![0]]
  const quotes = chapters.flatMap(chapter => {
    const [name, ...lines] = chapter.split('\n').map(fields)
    return lines.map(([q, v, en]) => ({ q, v, p: name![0], en: { v: en, p: name![1] } }))
  })
  CLASSIC_QUOTES.set(title, quotes)
  return { title, meta, quote, note, en: { title: titles![1], meta: metas![1], quote: passages![1], note: notes![1] } }
}

const books = (text: string) => text.replace(/^# /, '').split('\n# ').map(book)

/** Where the five elements come from. */
export const CLASSICS = books(foundations)
/** How charts are read. */
export const MINGLI_CLASSICS = books(destiny)

/** The English title of a book by its title in 《》. */
export function englishTitle(title: string): string {
  return [...CLASSICS, ...MINGLI_CLASSICS].find(book => book.title === title)?.en.title ?? title
}
