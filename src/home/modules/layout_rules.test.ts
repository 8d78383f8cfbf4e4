import { expect, test } from 'vitest'
import { inShare } from '../../cloud/identity.ts'
import { extraTiles, layoutEntries, mergeLayout, qwLinkMod } from './layout_rules.ts'

test('the layout orders the modules, and what it does not mention follows', () => {
  const standard = layoutEntries([{ id: 'a' }, { id: 'b', on: false }, { id: 'c' }])
  const ids = (given: unknown, extra: string[] = []) =>
    mergeLayout(layoutEntries(given), standard, extra, id => ['a', 'b', 'c', ...extra].includes(id))
      .map(({ id, on }) => (on ? id : `-${id}`))
      .join(' ')
  expect(ids(undefined)).toBe('a -b c')
  expect(ids([])).toBe('a -b c')
  expect(ids([{ id: 'c' }, { id: 'b' }, { id: 'c' }])).toBe('c b c a')
  expect(ids([{ id: 'c', on: false }], ['x_1', 'x_2'])).toBe('-c a -b x_1 x_2')
  expect(ids([{ id: 'x_2' }], ['x_1', 'x_2'])).toBe('x_2 a -b c x_1')
  expect(ids([null, 7, 'a', { id: 'constructor' }, { id: ['a'] }, {}])).toBe('a -b c')
})

test('extra tiles are cleaned, and each id is taken once', () => {
  const tiles = extraTiles([
    null,
    { id: 'x_a', title: ' ' },
    { id: 'x_a', title: '一二三四五六七八九十一二三', act: 'url', url: ' https://example.com/a ', icon: 'gift' },
    { id: 'x_a', title: '第二个' },
    { id: 'x_b', title: '坏链接', act: 'url', url: 'javascript:alert(1)', icon: 'constructor' },
    { id: 'x_c', title: '专家', act: 'expert', url: 'https://example.com', sub: 5 },
    { id: 'paipan', title: '冒名' },
    { id: 'x_TOO', title: '大写' },
    ...Array(20).fill({}),
    { id: 'x_late', title: '第二十八个' },
  ])
  expect(tiles.map(({ id, title, act, url, icon, sub }) => [id, title, act, url, icon, sub])).toEqual([
    ['x_a', '一二三四五六七八九十一二', 'url', 'https://example.com/a', 'gift', ''],
    ['x_b', '坏链接', 'soon', '', 'more', ''],
    ['x_c', '专家', 'expert', '', 'more', ''],
  ])
})

test.each([
  [undefined, true],
  [null, true],
  ['', true],
  [100, true],
  ['100', true],
  [42, true],
  [41, false],
  [0, false],
  [-5, false],
  ['viele', false],
])('user 41 of 100 is among %j percent: %s', (pct, is) => {
  expect(inShare(pct, () => 41)).toBe(is)
})

test.each([
  ['qw:mod/records', 'records'],
  ['qw:mod/instant', 'live'],
  ['qw:mod/', ''],
  ['qw:mod/Records', ''],
  [' qw:jq ', 'huangli'],
  ['qw:constructor', ''],
  ['constructor', ''],
  ['https://example.com/?a=1&jq=lichun#x', 'huangli'],
  ['https://example.com/?jq=2026', ''],
  ['https://example.com/#qingwu', 'quiz'],
  ['https://example.com/#records', 'records'],
  ['https://example.com/#records/2', ''],
  ['http://example.com/#records', ''],
  [null, ''],
])('the link %s leads to "%s"', (link, id) => {
  expect(qwLinkMod(link)).toBe(id)
})
