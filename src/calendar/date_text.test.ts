/*
 * Pins the wording of clock corrections and UTC offsets, including signs, zero and parts left out.
 */
import { expect, test } from 'vitest'
import { ppCorrLab, ppUtcLab } from './date_text.ts'

// −0.4 rounds to negative zero, which is not below zero, hence the plus.
test.each([
  [-754, '−12分34秒', '−12m34s'],
  [-4245, '−70分45秒', '−70m45s'],
  [60, '+1分', '+1m'],
  [125.4, '+2分5秒', '+2m05s'],
  [-8, '−8秒', '−8s'],
  [-0.4, '+0秒', '+0s'],
])('a correction of %d s', (seconds, zh, en) => {
  expect([ppCorrLab(seconds, false), ppCorrLab(seconds, true)]).toEqual([zh, en])
})

test.each([
  [480, 'UTC+8'],
  [-210, 'UTC−3:30'],
  [345, 'UTC+5:45'],
  [-30, 'UTC−0:30'],
  [0, 'UTC+0'],
])('an offset of %d minutes is %s', (minutes, label) => {
  expect(ppUtcLab(minutes)).toBe(label)
})
