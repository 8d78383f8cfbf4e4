// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { qwCmbRenameSync } from './combo_names.ts'
import { cmbChange, cmbGet } from './combos.ts'
import { combos } from './ports.ts'

test('a renamed chart is renamed in comparisons and matches', () => {
  const people = () => [{ rid: 'a', name: '张三' }, { rid: 'b', name: '李四' }, { name: '张三' }]
  cmbChange('db', () => [
    { id: 'd1', name: '张三 · 李四 · 张三', named: 0, people: people(), rev: 1 },
    { id: 'd2', name: '一家人', named: 1, people: people() },
    { id: 'd3', name: '李四', people: [{ rid: 'b', name: '李四' }], rev: 1 },
  ])
  // a match of an odd backup
  localStorage.setItem('qingwu_hepan', '[{}]')
  const renameOpen = vi.fn()
  const qwCmbOnSet = vi.fn(() => null)
  combos.provide({ renameOpen, qwCmbOnSet })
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
  expect(cmbGet('db').map(({ name, rev }) => [name, rev])).toEqual([
    ['张小三 · 李四 · 张三', 2],
    ['一家人', 1],
    ['李四', 1],
  ])
  expect(qwCmbOnSet).toHaveBeenCalledTimes(1)
})
