/*
 * Compares the stored markup with what `firstTiles` draws now, so a changed home fails until it is
 * made again.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { firstTiles } from './first_tiles.ts'

test('the first paint shows home as it is drawn later', () => {
  const file = readFileSync('src/home/first_tiles.html', 'utf8')
  expect(file, 'run `node tools/run.mjs tools/make_home.ts`').toBe(firstTiles())
})
