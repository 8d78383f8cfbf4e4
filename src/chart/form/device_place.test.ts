// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { jqDeviceTz } from '../../engine/hemisphere.ts'
import { DEVICE_REGION, REGIONS } from '../../engine/places.ts'
import { standardHours } from '../../engine/zones.ts'
import { type DeviceLocation, ppGetDeviceLoc } from './device_place.ts'

type Ask = (found: PositionCallback, failed: PositionErrorCallback) => void

/**
 * The negative latitude is what sets the southern mark in the row checked below.
 */
const sydney = { coords: { longitude: 151.2093, latitude: -33.8688 } } as GeolocationPosition
const fallback = { name: '上海 · 默认', lng: 121.5, tzh: 8 }

// The wait for a position runs on setTimeout, so faked time lets the tests cross 3 s at once.
beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

/** What the device answers within 3 s, to a service of this kind. */
async function located(getCurrentPosition: Ask | undefined, after = 3000): Promise<DeviceLocation | undefined> {
  const service = getCurrentPosition && { getCurrentPosition }
  // Configurable, so that the next call can define the property again.
  Object.defineProperty(navigator, 'geolocation', { value: service, configurable: true })
  let answer: DeviceLocation | undefined
  // Not awaited: a silent service settles only once the faked clock moves, which happens below.
  void ppGetDeviceLoc().then(location => {
    answer = location
  })
  // The async form also lets promise callbacks run, so an answer given at once arrives even with 0
  // ms.
  await vi.advanceTimersByTimeAsync(after)
  return answer
}

const breaks = () => {
  throw new Error('not here')
}
// The number is the time allowed: the first three must fall back without waiting, while silence
// ends only with the 3000 ms timer.
test.each<[string, Ask | undefined, number]>([
  ['no service', undefined, 0],
  ['a refusal', (_, failed) => failed({} as GeolocationPositionError), 0],
  ['a service that breaks', breaks, 0],
  ['no answer', () => {}, 3000],
])('%s gives the fallback', async (_, ask, after) => {
  expect(await located(ask, after)).toEqual(fallback)
})

test('an answer is waited for', async () => {
  expect(await located(() => {}, 2900)).toBeUndefined()
})

test('a position becomes a place of the form', async () => {
  const location = await located(found => found(sydney))
  expect(location).toMatchObject({ name: '当前位置', lng: 151.2093, lat: -33.8688 })
  const row = REGIONS.get(DEVICE_REGION)![0]!
  // The row rounds 151.2093 to 151.21, while the returned location keeps the full figure.
  expect(row).toEqual(['当前位置', 151.21, standardHours(jqDeviceTz()), 1, jqDeviceTz()])
})
