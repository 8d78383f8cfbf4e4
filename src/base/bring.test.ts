/*
 * Checks that `bring` tells a script that did not come from an error of the part itself.
 */
import { expect, test } from 'vitest'
import { bring, NotCome } from './bring.ts'

test.each([
  ['Failed to fetch dynamically imported module: https://a.test/quiz.js', true],
  ['error loading dynamically imported module: https://a.test/quiz.js', true],
  ['Importing a module script failed.', true],
  ['texts.loadAll is not a function', false],
])('whether an import has got its script: %s', async (message, notCome) => {
  // Every case is a TypeError, so only the message can decide.
  const error = await bring(() => Promise.reject(new TypeError(message))).catch((error: unknown) => error)
  expect(error instanceof NotCome).toBe(notCome)
})
