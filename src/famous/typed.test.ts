/*
 * Checks against the built-in people that a typed name finds its person once both sides are
 * normalised, despite differing case, accents, blanks, dots or variant characters.
 */
import { expect, test } from 'vitest'
import { FAMOUS } from './people.ts'
import { asTyped } from './typed.ts'

test.each([
  ['达芬奇', 'Leonardo da Vinci'],
  ['约翰 列侬', 'John Lennon'],
  ['钱钟书', 'Qian Zhongshu'],
  ['dvorak', 'Antonín Dvořák'],
  ['edith piaf', 'Édith Piaf'],
  ['Martin Luther King Jr', 'Martin Luther King Jr.'],
])('%s finds %s', (typed, english) => {
  const found = FAMOUS.filter(({ name, name_en }) => asTyped(`${name}|${name_en}`).includes(asTyped(typed)))
  expect(found.map(({ name_en }) => name_en)).toContain(english)
})
