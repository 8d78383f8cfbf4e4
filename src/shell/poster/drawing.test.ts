// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { type Ctx, linesOf } from './drawing.ts'

/** Every character is as wide as the next. */
const ctx = { measureText: (text: string) => ({ width: Array.from(text).length }) } as unknown as Ctx

test.each([
  ['春气和煦温柔。', 6, ['春气和煦温柔。']],
  ['「春气和煦温柔。」', 7, ['「春气和煦温', '柔。」']],
  ['「春气和煦温柔」，是木。', 7, ['「春气和煦温', '柔」，是木。']],
  ['a fig tree', 6, ['a fig', 'tree']],
])('%s in lines of %i', (text, width, lines) => {
  expect(linesOf(ctx, text, width)).toEqual(lines)
})
