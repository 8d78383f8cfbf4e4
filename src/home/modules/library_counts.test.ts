/*
 * Compares the fixed numbers in library_counts.ts with the real collections, so a book, line or
 * person added there fails here until the number follows.
 */
import { expect, test } from 'vitest'
import { FAMOUS } from '../../famous/people.ts'
import { CLASSIC_QUOTES } from '../../learn/library/books.ts'
import { qwFamousCount, qwLibCounts } from './library_counts.ts'

test("home's tiles tell how much there is", () => {
  const quotes = Array.from(CLASSIC_QUOTES.values()).flat().length
  expect(qwLibCounts()).toEqual({ books: CLASSIC_QUOTES.size, quotes })
  expect(qwFamousCount()).toBe(FAMOUS.length)
})
