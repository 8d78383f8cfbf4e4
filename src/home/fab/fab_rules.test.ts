/*
 * Checks the pure placing rules of the floating button with plain numbers, so no page is needed.
 * The cases share one 56 px button and two windows, one bare and one with insets, and their
 * expected values are the exact limits that the margins in the rules give. The last test covers
 * the site's settings for the button instead.
 */
import { expect, test } from 'vitest'
import { atFoot, atRest, atSide, fabConfig, inside, menuPlace } from './fab_rules.ts'

const small = { w: 320, h: 480, top: 0, bottom: 0 }
/** With the phone's edges and a tab bar. */
const phone = { w: 390, h: 844, top: 47, bottom: 88 }
const button = { w: 56, h: 56 }

test('the button stays between the bars and off the edges', () => {
  // The limits for `small` are 320 - 56 - 4 = 260 and 480 - 56 - 16 = 408, for `phone` 47 + 52 =
  // 99 at the top and 844 - 56 - 16 - 88 = 684 at the foot. At a height of 100 the lower limit
  // would be 28, and the upper one of 60 wins.
  const cases: [Parameters<typeof inside>[0], typeof small, [number, number]][] = [
    [{ x: -50, y: -50 }, small, [4, 60]],
    [{ x: 999, y: 999 }, small, [260, 408]],
    [{ x: 100, y: 200 }, small, [100, 200]],
    [{ x: 0, y: 0 }, phone, [4, 99]],
    [{ x: 999, y: 999 }, phone, [330, 684]],
    // a window too low for all that still shows it from its top
    [{ x: 9, y: 9 }, { ...small, h: 100 }, [9, 60]],
  ]
  for (const [at, frame, [x, y]] of cases) expect(inside(at, button, frame)).toEqual({ x, y })
})

test('it comes to rest at the side that its centre is nearer to', () => {
  // The centre is at 131 + 28 = 159, just left of the middle at 160; one px further it is on the
  // middle, which counts as right.
  expect(atSide({ x: 131, y: 7 }, button, small)).toEqual({ x: 4, y: 7 })
  expect(atSide({ x: 132, y: 7 }, button, small)).toEqual({ x: 260, y: 7 })
  // grown from 40 to 64 px at the right side, it stays there
  expect(atSide({ x: 276, y: 7 }, { w: 64, h: 64 }, small, 296)).toEqual({ x: 252, y: 7 })
})

test('it rests at the side where it was left, or below at the same side', () => {
  // Any x beyond 4 counts as the right side, so 330 becomes 844 - 56 - 4 = 784 in the wider
  // window.
  expect(atRest({ x: 330, y: 684 }, button, { ...small, w: 844 })).toEqual({ x: 784, y: 408 })
  expect(atRest({ x: 4, y: 99 }, button, phone)).toEqual({ x: 4, y: 99 })
  expect(atFoot({ x: 4, y: 99 }, button, phone)).toEqual({ x: 4, y: 684 })
})

test('the menu grows from the corner of the button', () => {
  // In the first case 390 - 386 leaves 4 px at the right, raised to the least gap of 8, and the
  // bottom is 844 - 684 + 8 = 168.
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
  // An empty list counts as none, and then the style and version given with it are dropped too.
  expect(fabConfig({ style: 'panel', items: [], ver: 3 })).toMatchObject({ style: 'stack', ver: 0 })
  expect(fabConfig({ style: 'panel', items, ver: 3 })).toEqual({ style: 'panel', items, ver: 3 })
})
