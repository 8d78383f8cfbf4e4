// @vitest-environment happy-dom
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { DRAWING_INKS } from './drawing.ts'

test('drawings on pictures have the colours that they have on the page', () => {
  // With the `g` flag, `match` gives the whole matches in file order, so tokens.css must list the
  // terms in the order of `DRAWING_INKS`.
  const page = readFileSync('src/shell/tokens.css', 'utf8').match(/--jq-mc:#\w{6}/g)
  expect(DRAWING_INKS.map(colour => `--jq-mc:${colour}`)).toEqual(page)
})
