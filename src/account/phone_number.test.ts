/*
 * Puts phone numbers through QWPhone as they are typed or stored, and compares one short text per
 * outcome. A success reads as region and international number, a failure as its code, so one table
 * can hold both kinds. The region list supplies its own examples to the first test.
 */
import { expect, test } from 'vitest'
import { QWPhone } from './phone_number.ts'

const { REGIONS, normalize, legacy, split } = QWPhone

/** "CN +8613812345678", or why there is no number. */
const read = (result: ReturnType<typeof normalize>) => (result.ok ? `${result.iso} ${result.e164}` : result.code)

test('the list has 64 regions, and each takes its own example', () => {
  expect(REGIONS.length).toBe(64)
  // 63 regions have a calling code; the US and Canada share 1, Russia and Kazakhstan share 7,
  // which leaves 61.
  expect(new Set(REGIONS.map(({ cc }) => cc).filter(Boolean)).size).toBe(61)
  for (const { iso, cc, ex } of REGIONS.slice(0, -1)) {
    expect(read(normalize(ex, iso))).toBe(`${iso} +${cc}${ex}`)
    // Canada is found only when it is asked for
    if (iso !== 'CA') expect(split(`+${cc}${ex}`)).toEqual({ iso, cc, nsn: ex })
  }
})

test.each([
  ['＋８６ 138-1234-5678', 'GB', 'CN +8613812345678'],
  ['0086 138 1234 5678', '', 'CN +8613812345678'],
  ['86 138 1234 5678', 'CN', 'CN +8613812345678'],
  ['013812345678', 'CN', 'invalid'],
  ['07400 123456', 'GB', 'GB +447400123456'],
  ['+44 (0)7400 123456', 'CN', 'GB +447400123456'],
  ['+1 506 234 5678', 'CA', 'CA +15062345678'],
  ['+1 506 234 5678', 'CN', 'US +15062345678'],
  ['+8612345', 'CN', 'invalid'],
  ['161234567', 'CL', 'invalid'],
  ['+99912345', 'CN', 'ZZ +99912345'],
  ['+9991234', 'CN', 'invalid'],
  ['+0123456789', 'CN', 'invalid'],
  ['13812345678', 'ZZ', 'cc_unknown'],
  ['138 call me', 'CN', 'invalid'],
  [' - ( ) ', 'CN', 'empty'],
])('%s typed for %s is %s', (typed, iso, is) => {
  expect(read(normalize(typed, iso))).toBe(is)
})

test('stored numbers without a region are read as mainland ones, else as they are', () => {
  // "044 7400123456" is no number for CN, so legacy drops the leading 0 and reads 447400123456 as
  // international.
  expect(['13812345678', '044 7400123456', '12345', '', '+85251234567'].map(text => read(legacy(text)))).toEqual([
    'CN +8613812345678',
    'GB +447400123456',
    'invalid',
    'empty',
    'HK +85251234567',
  ])
  // split does no cleaning, so the blank alone makes this null.
  expect(split('+852 51234567')).toBe(null)
})
