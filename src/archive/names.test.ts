/*
 * Checks the rules for names on plain strings: which share a key, which count as automatic, how a
 * taken one is counted up, and what the user is told. No store takes part: `freeName` asks a
 * callback whether a key is taken, and gets its automatic names from another.
 */
import { expect, test } from 'vitest'
import { ppNameKey, ppNameTidy } from '../base/text.ts'
import { freeName, ppCaseNo, ppIsCaseName, ppIsInstantName, ppTidyMsg } from './names.ts'

test('names that differ in width, case or spacing are the same name', () => {
  expect(ppNameKey(' ZHANG　 san ')).toBe(ppNameKey('zhang san'))
  expect(ppNameKey('Ｌｉ')).toBe('li')
  expect(ppNameTidy(' 　 ')).toBe('')
})

// Up to six digits are read and no seventh may follow, so #1234567 gives 0 and not 123456. `whole`
// also wants nothing after the number.
test.each([
  ['案主 #7', 7, true],
  ['Case  #  7', 7, true],
  ['案主 ＃12', 12, true],
  ['案主 #3 的女儿', 3, false],
  ['案例12', 12, false],
  ['案主 #1234567', 0, false],
  ['张三 3', 0, false],
  [undefined, 0, false],
])('case number of %s', (name, number, whole) => {
  expect(ppCaseNo(name)).toBe(number)
  expect(ppIsCaseName(name)).toBe(whole)
})

test('instant names', () => {
  expect(ppIsInstantName('NOW 03-07 09:05')).toBe(true)
  expect(ppIsInstantName('即時盤 03-07 09:05')).toBe(true)
  expect(ppIsInstantName('即时盘 03-07 09:05 改')).toBe(false)
})

// Only one or two digits without a leading zero are counted on: 5 becomes 6, while 05 and 101 stay
// part of the name and get a 2 behind them.
test.each([
  [['张三'], '张三', '张三 2'],
  [['张三', '张三 2'], '张三', '张三 3'],
  [['张三2'], '张三2', '张三3'],
  [['2024-5'], '2024-5', '2024-5 2'],
  [['3:30'], '3:30', '3:30 2'],
  [['A 05'], 'A 05', 'A 05 2'],
  [['A 5'], 'A 5', 'A 6'],
  [['Room 101'], 'Room 101', 'Room 101 2'],
  [['12'], '12', '12 2'],
  [['x'.repeat(49)], 'x'.repeat(49), `${'x'.repeat(48)} 2`],
  [['ZHANG SAN'], 'zhang  san', 'zhang san 2'],
  [['案主 #3'], '案主 #3', '案主 #9'],
  [[], '', '案主 #9'],
  [[], '李四', '李四'],
])('with %j taken, %s becomes %s', (names, wanted, free) => {
  const taken = new Set(names.map(ppNameKey))
  expect(
    freeName(
      wanted,
      key => taken.has(key),
      () => '案主 #9',
    ),
  ).toBe(free)
})

// 𠮷 takes two UTF-16 units, so the name has 49. The ending needs 2 of the 50, and a cut at 48
// would split the character.
test('a cut never leaves half a character', () => {
  const name = `${'x'.repeat(47)}𠮷`
  expect(freeName(name, key => key === ppNameKey(name), String)).toBe(`${'x'.repeat(47)} 2`)
})

test('what was tidied', () => {
  const renames = [
    { id: 'a', from: '', to: '案主 #1' },
    { id: 'b', from: '张三', to: '张三 2' },
  ]
  const text = (list: typeof renames) => ppTidyMsg(list).toString().replace(/<.*?>/g, '')
  expect(text(renames)).toBe('已整理 2 条未命名或重名的记录：未命名→「案主 #1」、「张三」→「张三 2」')
  expect(text([...renames, ...renames])).toMatch(/：未命名→「案主 #1」、「张三」→「张三 2」等 4 条$/)
})
