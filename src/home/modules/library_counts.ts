/** How much the app holds of what home's tiles boast of. */
import { guard } from '../../base/guard.ts'
import { port } from '../../base/port.ts'

export const library = port({
  /** The names of the famous people, built in and from the server. */
  famousNames: (): readonly string[] => [],
})

/** The classics and their lines, which are loaded only when the library is opened; a test counts them. */
export function qwLibCounts(): { books: number; quotes: number } {
  return { books: 11, quotes: 131 }
}

/** How many famous people there are; 0 when that is not known. */
export function qwFamousCount(): number {
  return new Set(guard('famous people', library.famousNames, [])).size
}
