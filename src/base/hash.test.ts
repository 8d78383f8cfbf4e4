/*
 * Holds `qwHash` to fixed results.
 */
import { expect, test } from 'vitest'
import { qwHash } from './hash.ts'

test('published values of FNV-1a; a character beyond ASCII counts as one unit', () => {
  expect(qwHash('')).toBe(0x811c9dc5)
  expect(qwHash('a')).toBe(0xe40c292c)
  expect(qwHash('foobar')).toBe(0xbf9cf968)
  // '·' is the one unit 0xb7 but two bytes in UTF-8, where the hash would differ.
  expect(qwHash('·')).toBe(Math.imul(0x811c9dc5 ^ 0xb7, 0x01000193) >>> 0)
})
