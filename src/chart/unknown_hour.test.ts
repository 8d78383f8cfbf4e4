import { expect, test } from 'vitest'
import { ppShenSha } from './stars_card.ts'
import { ppHuJieDay, ppShenShaHu } from './unknown_hour.ts'

test('only stars that no hour takes away are left', () => {
  const day = ['甲子', '丙寅', '戊辰']
  const kept = ppShenShaHu(day, 1)
  const ids = (lists: { id: string; basis: string }[][]) => lists.slice(0, 3).map(list => list.map(s => s.id + s.basis))
  expect(kept).toHaveLength(4)
  expect(kept[3]).toEqual([])
  expect(kept.slice(0, 3).flat().length).toBeGreaterThan(0)
  // whatever the hour is, all of them are among the stars of that chart
  for (const hour of ['乙丑', '丁卯', '癸亥', '壬戌']) {
    const all = ids(ppShenSha([...day, hour], 1))
    expect(all).toEqual(ids(kept).map(list => expect.arrayContaining(list)))
  }
})

// 立春 2024 came at 08:27 UTC on 4 February, 小暑 2024 at 14:20 UTC on 6 July
test.each([
  [{ y: 2024, m: 2, d: 4 }, { place: '上海|121.5|8|0|Asia/Shanghai' }, true],
  [{ y: 2024, m: 2, d: 3 }, { place: '上海|121.5|8|0|Asia/Shanghai' }, false],
  [{ y: 2024, m: 7, d: 7 }, { place: '奥克兰|174.8|12|1|Pacific/Auckland' }, true],
  [{ y: 2024, m: 7, d: 6 }, { place: '奥克兰|174.8|12|1|Pacific/Auckland' }, false],
  [{ y: 2024, m: 7, d: 7 }, { tzid: 'Pacific/Auckland' }, true],
  // 雨水 begins no month
  [{ y: 2024, m: 2, d: 19 }, { place: '上海|121.5|8|0|Asia/Shanghai' }, false],
])('the month changes on %j at %j: %s', (day, input, changes) => {
  expect(ppHuJieDay(day, input)).toBe(changes)
})
