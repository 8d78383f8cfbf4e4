/*
 * Checks how tiles are split into rows and how a layout from outside becomes complete grid
 * settings. Malformed input must never throw or spoil its neighbours: each field falls back by
 * itself.
 */
import { expect, test } from 'vitest'
import { gridConfig, qwGridRows } from './grid_rules.ts'

// With "1+4" seven tiles fill 1 and 4, and the 2 left over form a row of their own. Seven parts
// are one more than a pattern may have, so that case is split as "auto".
test.each([
  [0, 'auto', ''],
  [1, 'auto', '1'],
  [3, 'auto', '3'],
  [4, 'auto', '2 2'],
  [5, 'auto', '3 2'],
  [7, 'auto', '3 2 2'],
  [8, 'auto', '3 3 2'],
  [10, 'auto', '3 3 2 2'],
  [4, '4', '4'],
  [4, '1+4', '1 3'],
  [7, '1+4', '1 4 2'],
  [2, '5', '2'],
  [3, '1+1+1+1+1+1+1', '3'],
  [-1, '2', ''],
])('%i tiles with the pattern %s stand in rows of %s', (count, pattern, rows) => {
  expect(qwGridRows(count, pattern).join(' ')).toBe(rows)
})

test('a malformed grid has the standard settings, field by field', () => {
  const standard = gridConfig(null)
  expect(standard).toMatchObject({ style: 'tile', hero: true, rows: 'auto', more: false, skin: 'card', web: false })
  // The blank title is trimmed to nothing and gets its default, while an empty `moreSub` below is
  // kept.
  const bad = { style: 'x', hero: 'yes', rows: '9', more: 1, moreTitle: ' ', skin: [], web: null, wx: [] }
  for (const grid of [[], 'x', bad]) expect(gridConfig({ grid })).toEqual(standard)
  expect(gridConfig({ grid: { rows: ' 2+3 ', moreTitle: '十二个字以后的都不要了吧好', moreSub: '' } })).toMatchObject({
    rows: '2+3',
    moreTitle: '十二个字以后的都不要了吧',
    moreSub: '',
  })
})

// The centre is settled first, so `fire: 'paipan'` comes too late and stays empty. In the last
// case fire takes huangli, which leaves earth without its standard module.
test.each([
  [{}, 'paipan library huangli records daily knowledge'],
  [{ fire: 'paipan' }, 'paipan - huangli records daily knowledge'],
  [{ center: 'live', fire: 'paipan' }, '- paipan huangli records daily knowledge'],
  [{ center: '', earth: '<b>', water: 7 }, '- library huangli records daily knowledge'],
  [{ fire: 'huangli' }, 'paipan huangli - records daily knowledge'],
])('the diagram %j holds %s', (wx, places) => {
  const { center, fire, earth, metal, water, wood } = gridConfig({ grid: { wx } }).wx
  expect([center, fire, earth, metal, water, wood].map(id => id || '-').join(' ')).toBe(places)
})
