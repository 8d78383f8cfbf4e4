/** How much the app holds of what home's tiles boast of. */
import { guard } from '../../base/guard.ts'
import { port } from '../../base/port.ts'

export const library = port({
  /** The classics with their quotes, by book; null while that table is not there. */
  classics: (): Readonly<Record<string, readonly unknown[]>> | null => null,
  /** The names of the famous people, built in and from the server. */
  famousNames: (): readonly string[] => [],
})

export function qwLibCounts(): { books: number; quotes: number } {
  const books = guard('classics', library.classics)
  if (!books) return { books: 11, quotes: 131 }
  const lists = Object.values(books)
  return { books: lists.length, quotes: lists.reduce((sum, quotes) => sum + quotes.length, 0) }
}

/** How many famous people there are; 0 when that is not known. */
export function qwFamousCount(): number {
  return new Set(guard('famous people', library.famousNames, [])).size
}
