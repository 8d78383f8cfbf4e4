/*
 * Tables of versions and releases pin down how versions are ordered, which update is chosen, and
 * which notes a reader gets.
 */
import { expect, test } from 'vitest'
import { qwUpdDecide, qwVerCmp, withoutAi } from './update_rules.ts'

// Parts compare as numbers, so 10 is above 9; missing or unreadable parts count as 0.
test.each([
  ['V1.10', '1.9.9', 1],
  ['1.5', '1.5.0', 0],
  ['1.x', '1.0', 0],
  ['1.9', '1.10', -1],
  [' v2', '1.99.99', 1],
  ['', '0.0.1', -1],
])('%s compared with %s', (a, b, order) => {
  expect(qwVerCmp(a, b)).toBe(order)
})

// A forced update never offers less than the minimum: with 1.60.0 demanded and 1.58.0 the latest,
// it names 1.60.0.
test.each<[Parameters<typeof qwUpdDecide>[1], string, string]>([
  [{ minVer: '1.60.0', latest: '1.58.0' }, 'force', '1.60.0'],
  [{ minVer: '1.60.0', latest: '1.61.0' }, 'force', '1.61.0'],
  [{ minVer: '1.54.0', latest: '1.55' }, 'update', '1.55'],
  [{ latest: '1.54.0' }, 'latest', '1.54.0'],
  [{ minVer: '1.2' }, 'latest', '1.2'],
  [{ minVer: '', latest: '' }, 'none', ''],
  [null, 'none', ''],
])('version 1.54.0 and %j: %s %s', (release, kind, latest) => {
  expect(qwUpdDecide('1.54.0', release, 'zh')).toMatchObject({ kind, latest })
})

test('notes are in the reader’s language, and English readers get no Chinese ones', () => {
  // Version 1 against 2 makes each case an update, so only the choice of notes varies.
  const notes = (release: object, lang: 'zh' | 'tw' | 'en') => qwUpdDecide('1', { latest: '2', ...release }, lang).notes
  expect(notes({ notes: '简', notesTw: '繁' }, 'tw')).toBe('繁')
  expect(notes({ notes: '简' }, 'tw')).toBe('简')
  expect(notes({ notes: '简' }, 'en')).toBe('')
})

test('lines on the assistant are left out, words that only look like it stay', () => {
  expect(withoutAi('· AI 更快\r\n· 修正 MAIL 与 Taiwan\n· 小助理\n· Assistants')).toBe('· 修正 MAIL 与 Taiwan')
})
