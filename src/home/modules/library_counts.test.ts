import { expect, test } from 'vitest'
import { CLASSIC_QUOTES } from '../../learn/library/books.ts'
import { qwLibCounts } from './library_counts.ts'

test("home's tile tells how many books and lines the library has", () => {
  const quotes = Array.from(CLASSIC_QUOTES.values()).flat().length
  expect(qwLibCounts()).toEqual({ books: CLASSIC_QUOTES.size, quotes })
})
