// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { html } from '../base/html.ts'
import { findRecords, recFound } from './found.ts'
import { drawList } from './long_list.ts'

/**
 * Where the page reports no height, `measure` keeps these 64 px, so a portion of five rows counts
 * as 320.
 */
const rows = { id: String, draw: (n: number) => html`<li>${n}</li>`, height: () => 64 }
const upTo = (n: number, from = 0) => Array.from({ length: n - from }, (_, i) => from + i)
const shown = (box: HTMLElement) => Array.from(box.querySelectorAll('li'), li => Number(li.textContent))

afterEach(() => void vi.useRealTimers())

test('a list that gets other rows shows them in their order, and keeps those that stay', () => {
  // the list looks at itself again later, when this page may be gone
  vi.useFakeTimers()
  const box = document.body.appendChild(document.createElement('div'))
  const draw = (items: number[]) => drawList(box, [{ key: '', items }], rows, true)
  draw(upTo(7))
  expect(shown(box)).toEqual(upTo(7))
  const first = box.querySelector('li')
  // Each step shares at least its first six rows with the one before, so `change` keeps floor(6 /
  // 5) = 1 portion and the `li` of row 0 stays the same element.
  for (const items of [upTo(9), [...upTo(6), 8], upTo(6)]) {
    draw(items)
    expect(shown(box)).toEqual(items)
  }
  expect(box.querySelector('li')).toBe(first)
  // The first item differs now, so no portion can stay.
  draw(upTo(4, 1))
  expect(shown(box)).toEqual([1, 2, 3])
  draw(upTo(5000))
  // only those near the window
  expect(shown(box)).toEqual(upTo(shown(box).length))
  expect(shown(box).length).toBeLessThan(40)
})

test('a search that takes long shows what it has found first, and then all', async () => {
  // 20 of these 200 ids end in 7; at 0.2 ms each, testing them all takes at least 40 ms.
  const records = upTo(200).map(n => ({ id: `c${n}` }))
  const slow = ({ id }: { id: string }) => {
    const until = performance.now() + 0.2
    while (performance.now() < until);
    return id.endsWith('7')
  }
  // Looked at only after the end: if `recFound` were one growing array, the first entry would hold
  // all 20 too.
  const seen: (readonly object[])[] = []
  await new Promise<void>(done => {
    findRecords(records, slow, goesOn => {
      seen.push(recFound)
      if (goesOn) done()
    })
  })
  expect(seen[0]!.length).toBeLessThan(20)
  expect(seen[1]).toHaveLength(20)
})
