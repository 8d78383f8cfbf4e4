/** How much the app holds of what home's tiles boast of. All of it is loaded only when it is opened; a test counts it. */

/** The classics and their lines. */
export function qwLibCounts(): { books: number; quotes: number } {
  return { books: 11, quotes: 131 }
}

/** The famous people that come with the app. */
export function qwFamousCount(): number {
  return 527
}
