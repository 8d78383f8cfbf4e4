// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { type LaunchContext, qwBrandDay, qwBrandWant } from './decision.ts'
import { qwBrandWx } from './launch.ts'

/**
 * Noon local time on 23 December, as months count from 0. `qwBrandDay` reads the local date too,
 * so taking off 86,400,000 ms lands on the day before in whatever zone the test runs.
 */
const NOW = new Date(2026, 11, 23, 12).getTime()
/**
 * A context in which nothing holds the screen back, so each null below comes from what its own row
 * changes.
 */
const SHELL: LaunchContext = { nat: true, still: false, shown: false, day: null, seen: null, q: '' }

// An expected object names only the fields that matter to its row; null means no screen. In the
// preview, 0 ms becomes 1200.
test.each<[string, Record<string, unknown>, Partial<LaunchContext>, object | null]>([
  ['in the shell', {}, {}, { style: 'a', ms: 1200, skip: true }],
  ['in a browser', {}, { nat: false }, null],
  ['without movement', {}, { still: true }, null],
  ['switched off', { brand: false }, {}, null],
  ['without time', { brandMs: 0 }, {}, null],
  ['once in a session', {}, { shown: true }, null],
  ['opened by a term', {}, { q: '?jq=lichun' }, null],
  ['a time that was usual once', { brandMs: 1600 }, {}, { ms: 1200 }],
  ['too long', { brandMs: 9000, brandStyle: 'z' }, {}, { ms: 3000, style: 'a' }],
  ['daily, on the same day', { brandFreq: 'daily' }, { day: qwBrandDay(NOW) }, null],
  ['daily, on the next day', { brandFreq: 'daily' }, { day: qwBrandDay(NOW - 86_400_000) }, { freq: 'daily' }],
  ['first, seen', { brandFreq: 'first', brandVer: 2 }, { seen: '2' }, null],
  ['first, with a new version', { brandFreq: 'first', brandVer: 2 }, { seen: '1' }, { ver: 2 }],
  [
    'a preview',
    { brand: false, brandMs: 0 },
    { nat: false, still: true, shown: true, q: '?brand=1&bstyle=e&blang=en' },
    { pv: true, style: 'e', lang: 'en', ms: 1200 },
  ],
])('the launch screen %s', (_, auth, context, expected) => {
  const record = qwBrandWant(auth, NOW, { ...SHELL, ...context })
  if (expected) expect(record).toMatchObject(expected)
  else expect(record).toBeNull()
})

// 18 January plus 18 days is 5 February, past the season's turn, hence 2; from 5 February the same
// step stays within spring, hence 0.
test.each([
  ['2026-01-18', 2],
  ['2026-02-03', 2],
  ['2026-02-05', 0],
  ['2026-05-20', 1],
  ['2026-09-01', 3],
  ['2026-12-23', 4],
])('the element of %s', (day, element) => {
  // The fixed offset makes the instant independent of the machine's time zone.
  expect(qwBrandWx(Date.parse(`${day}T12:00+08:00`))).toBe(element)
})
