/*
 * Runs widgetMode over a table of phones and browser names, for the way to add a widget and the
 * age of the system.
 */
import { expect, test } from 'vitest'
import { widgetMode } from './widget_rules.ts'

// The third row has no brand, so HONOR in the agent outweighs HMSCore, and 33 is above the limit
// of 30: not old. An empty version parses to NaN, which is in no range.
test.each([
  [{ platform: 'android', pinSupported: true, osVersion: 34, brand: 'xiaomi' }, '', 'pick', false],
  [{ platform: 'android', pinSupported: true, osVersion: 34, brand: 'HUAWEI' }, '', 'pick', true],
  [{ platform: 'android', pinSupported: true, osVersion: '33' }, 'Android HONOR HMSCore', 'pick', false],
  [{ platform: 'android', osVersion: '9' }, '', 'guide_unsupported', true],
  [{ platform: 'ios', osVersion: '16.4' }, '', 'guide', true],
  [{ platform: 'ios', osVersion: '' }, '', 'guide', false],
  [{ platform: 'android', pinSupported: true, hmContainer: true }, '', 'hm', false],
  [null, 'HarmonyOS', 'guide_unsupported', true],
])('a phone that says %j of itself, and "%s"', (status, agent, mode, oldSystem) => {
  expect(widgetMode(status, agent)).toEqual({ mode, oldSystem })
})
