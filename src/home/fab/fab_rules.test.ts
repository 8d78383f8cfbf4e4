import { expect, test } from 'vitest'
import { around, atRest, atSide, fabConfig, hides, inside, menuPlace, nearestFree, overlap } from './fab_rules.ts'

const small = { w: 320, h: 480, top: 0, bottom: 0 }
const phone = { w: 390, h: 844, top: 47, bottom: 34 }
const button = { w: 56, h: 56 }

test('the button stays between the bars and off the edges', () => {
  const cases: [Parameters<typeof inside>[0], typeof small, [number, number]][] = [
    [{ x: -50, y: -50 }, small, [4, 60]],
    [{ x: 999, y: 999 }, small, [260, 354]],
    [{ x: 100, y: 200 }, small, [100, 200]],
    [{ x: 0, y: 0 }, phone, [4, 99]],
    [{ x: 999, y: 999 }, phone, [330, 684]],
    // a window too low for all that still shows it from its top
    [{ x: 9, y: 9 }, { ...small, h: 100 }, [9, 60]],
  ]
  for (const [at, frame, [x, y]] of cases) expect(inside(at, button, frame)).toEqual({ x, y })
})

test('it comes to rest at the side that its centre is nearer to', () => {
  expect(atSide({ x: 131, y: 7 }, button, small)).toEqual({ x: 4, y: 7 })
  expect(atSide({ x: 132, y: 7 }, button, small)).toEqual({ x: 260, y: 7 })
  // grown from 40 to 64 px at the right side, it stays there
  expect(atSide({ x: 276, y: 7 }, { w: 64, h: 64 }, small, 296)).toEqual({ x: 252, y: 7 })
})

test('it rests at the side where it was left, and not on another button', () => {
  expect(atRest({ x: 330, y: 684 }, button, { ...small, w: 844 })).toEqual({ x: 784, y: 354 })
  expect(atRest({ x: 4, y: 99 }, button, phone)).toEqual({ x: 4, y: 99 })
  const main = { x: 20, w: 350, h: 56 }
  const beside = (at: number, y: number) =>
    nearestFree({ x: 330, y: at }, button, phone, place => !overlap(place, around({ ...main, y })))?.y
  expect([beside(500, 300), beside(500, 460), beside(500, 540)]).toEqual([500, 524, 476])
  // no room below
  expect(beside(684, 690)).toBe(626)
})

test('it hides a switch that it lies on, and no row of which it takes the end', () => {
  const at = { x: 330, y: 500, ...button }
  expect(hides(at, { x: 324, y: 520, w: 46, h: 28 })).toBe(true)
  expect(hides(at, { x: 324, y: 550, w: 46, h: 28 })).toBe(false)
  expect(hides(at, { x: 0, y: 500, w: 390, h: 56 })).toBe(false)
})

test('the menu grows from the corner of the button', () => {
  const cases: [x: number, y: number, ReturnType<typeof menuPlace>][] = [
    [330, 684, { right: 8, bottom: 168 }],
    [4, 99, { left: 8, top: 163 }],
    [100.4, 500, { left: 100, bottom: 352 }],
    [200, 300, { right: 134, top: 364 }],
  ]
  for (const [x, y, place] of cases) expect(menuPlace({ x, y, ...button }, phone)).toEqual(place)
})

test('without a list of items the button casts charts and calls the assistant', () => {
  const items = [{ k: 'me', on: true }]
  expect(fabConfig(undefined).items.map(item => item.k)).toEqual(['paipan', 'ai'])
  expect(fabConfig({ style: 'panel', items: [], ver: 3 })).toMatchObject({ style: 'stack', ver: 0 })
  expect(fabConfig({ style: 'panel', items, ver: 3 })).toEqual({ style: 'panel', items, ver: 3 })
})
