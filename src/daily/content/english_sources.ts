/**
 * What cited works and their authors are called in English: books and hexagrams, poems and the tunes of lyrics, people.
 * A line `Chinese | English` for each; hexagrams stand in the order of the book. Loaded on English pages only.
 */
import type { ContentItem } from '../../cloud/wire.ts'
import hexagrams from '../../learn/yijing/names.txt?raw'
import authors from './english/authors.txt?raw'
import hexagramTitles from './english/hexagrams.txt?raw'
import poems from './english/poems.txt?raw'
import titles from './english/titles.txt?raw'
import { bare } from './items.ts'

const rows = (text: string) =>
  text
    .split('\n')
    .filter(line => line && !line.startsWith('#'))
    .map(line => line.split(' | ') as [string, string])

/** A reading without its tone: qián, Qian. */
function plain(reading: string): string {
  const letters = reading
    .normalize('NFD')
    .replace(/[\u0300\u0301\u0304\u030C]/g, '')
    .normalize('NFC')
  return letters.charAt(0).toUpperCase() + letters.slice(1)
}

const meanings = hexagramTitles.trim().split('\n')
/** 谦卦: Hexagram 15 Qian (Modesty). */
const hexagramRows = rows(hexagrams).map(([name, , reading = '']: string[], i): [string, string] => [
  `${name}卦`,
  `Hexagram ${i + 1} ${plain(reading)} (${meanings[i]})`,
])

export const BOOKS = new Map([...rows(titles), ...hexagramRows])
export const POEMS = new Map(rows(poems))
export const AUTHORS = new Map(rows(authors))

export const hasCJK = (text: string) => /[\u3400-\u9FFF\uF900-\uFAFF]/.test(text)

/** The English name; '' when it is not known. 相传 and 旧题 say that a work is only ascribed to somebody, 辑 that they compiled it. */
export function authorEn(author = ''): string {
  const name = author.trim()
  const known = AUTHORS.get(name)
  if (known) return known
  const [, whole = name, note = ''] = /^(.*?)（(.*)）$/.exec(name) ?? []
  const base = whole.replace(/^(旧题|相传)/, '').trim()
  const english = AUTHORS.get(base)
  if (!english) return ''
  if (base !== whole.trim() || note === '旧题' || note === '相传') return `attrib. ${english}`
  return note === '辑' ? `${english} (comp.)` : english
}

/** A title with its chapters, as far as they are known. */
function titleEn(source: string): string {
  const found: string[] = []
  for (const segment of source.split('·')) {
    const english = BOOKS.get(segment.trim()) ?? POEMS.get(segment.trim())
    if (!english) break
    found.push(english)
  }
  return found.join(' · ')
}

/** The English source line, with the poet of a poem; '' when the work is not known. */
export function sourceEn(source = '', author = ''): string {
  const parts = bare(source)
    .split(/[；;]/)
    .map(part => part.trim())
    .filter(Boolean)
  const line = parts.map(titleEn).filter(Boolean).join('; ')
  const poet = parts.length === 1 && POEMS.has(parts[0]!) && authorEn(author)
  return poet ? `${line} · ${poet}` : line
}

/** The source line of an item: its own where that is English. */
export function srcEnOf({ source_en = '', source, author }: ContentItem): string {
  return source_en && !hasCJK(source_en) ? source_en : sourceEn(source, author)
}
