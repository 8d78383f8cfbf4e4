// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { staysForText } from './written.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** What became of each try to close a dialog with these fields, into which a text is written first. */
function tries(fields: string, text: string, waits: readonly number[]): boolean[] {
  document.body.innerHTML = fields
  document.querySelector<HTMLInputElement>('textarea, input')!.value = text
  return waits.map(wait => {
    vi.advanceTimersByTime(wait)
    return staysForText(document.body)
  })
}

test.each<[string, string, string, readonly boolean[]]>([
  [
    'a text stays until it is closed once more; a double tap is one try',
    '<textarea></textarea>',
    '想问',
    [true, true, false],
  ],
  ['a name that was changed', '<input value="沈">', '沈青', [true, true, false]],
  ['a name as it was', '<input value="沈">', '沈', [false, false, false]],
  ['a field that was emptied', '<input value="沈">', ' ', [false, false, false]],
  ['a search', '<input type="search">', '沈', [false, false, false]],
  ['what is kept anyway', '<textarea data-kept></textarea>', '想问', [false, false, false]],
])('%s', (_, fields, text, stays) => {
  expect(tries(fields, text, [0, 100, 1000])).toEqual(stays)
})

test.each(['想问', '想'])(
  'what was written since (%s) is another text, also when it is the same in another dialog',
  next => {
    expect(tries('<textarea></textarea>', '想', [0])).toEqual([true])
    expect(tries('<textarea></textarea>', next, [1000, 1000])).toEqual([true, false])
  },
)
