import { expect, test, vi } from 'vitest'
import { qwCmbRenameSync } from './combo_names.ts'
import { combos, type NamedCombo } from './ports.ts'

test('a renamed chart is renamed in comparisons and matches', () => {
  const people = () => [{ rid: 'a', name: '张三' }, { rid: 'b', name: '李四' }, { name: '张三' }]
  const stored: Record<string, NamedCombo[]> = {
    db: [
      { name: '张三 · 李四 · 张三', named: false, people: people(), rev: 1 },
      { name: '一家人', named: true, people: people() },
      { name: '李四', people: [{ rid: 'b', name: '李四' }], rev: 1 },
    ],
    hp: [{}],
  }
  const cmbSet = vi.fn(() => true)
  const renameOpen = vi.fn()
  combos.provide({ cmbGet: kind => stored[kind]!, cmbSet, renameOpen })
  const before = [
    { id: 'a', name: '张三' },
    { id: 'b', name: '李四' },
  ]

  expect(
    qwCmbRenameSync(before, [
      { id: 'a', name: ' 张三 ' },
      { id: 'b', name: '' },
      { id: 'c', name: '新' },
    ]),
  ).toBe(0)
  expect(renameOpen).not.toHaveBeenCalled()
  expect(qwCmbRenameSync(before, [{ id: 'a', name: '张小三' }])).toBe(2)
  expect(stored.db!.map(({ name, rev }) => [name, rev])).toEqual([
    ['张小三 · 李四 · 张三', 2],
    ['一家人', 1],
    ['李四', 1],
  ])
  expect(cmbSet).toHaveBeenCalledTimes(1)
})
