/*
 * Checks the texts that recSummary and ppCloudExtra make of a chart. The cases are copies of one
 * record with a few fields altered, or charts entered as pillars. Input that cannot be worked out
 * must give fixed fallback texts, not an exception.
 */
import { expect, test } from 'vitest'
import type { ChartRecord } from './record.ts'
import { ppCloudExtra, recSummary } from './summary.ts'

const birth: ChartRecord = { id: 'c1700000000000', cal: 'solar', y: 1990, m: 3, d: 7, h: 9, mi: 5 }

test('a chart with a date', () => {
  expect(recSummary(birth)).toEqual({
    sz: '庚午 己卯 辛未 癸巳',
    sx: '马',
    date: '1990-03-07',
    xz: '双鱼',
    nl: { m: 2, d: 11, leap: false, zh: '二月十一' },
  })
  // With cal set to lunar, y, m and d are read as a lunar date: day 1 of the leap fifth month is
  // 1990-06-23.
  expect(recSummary({ ...birth, cal: 'lunar', y: 1990, m: 5, d: 1, leap: true })).toMatchObject({
    date: '1990-06-23',
    nl: { leap: true, zh: '闰五月初一' },
  })
})

test('without an hour, a date, or a date that exists', () => {
  expect(recSummary({ ...birth, h: 12, hu: true }).sz).toMatch(/^庚午 己卯 辛未 —$/)
  const pillars: ChartRecord = { id: 'a', cal: 'ganzhi', gan: ['甲', '乙', '丙', '丁'], zhi: ['子', '丑', '寅', '卯'] }
  expect(recSummary(pillars)).toEqual({ sz: '甲子 乙丑 丙寅 丁卯', sx: '', date: '干支盘' })
  expect(recSummary({ ...birth, m: 2, d: 30 })).toEqual({ sz: '—', sx: '', date: '' })
  expect(recSummary({ id: 'a', cal: 'ganzhi', gan: 5 } as unknown as ChartRecord).sz).toBe('—')
})

test('what the cloud keeps', () => {
  const place = '杭州|120.2|8|0|Asia/Shanghai'
  expect(ppCloudExtra({ ...birth, prov: '浙江', place })).toMatchObject({
    sx: '马',
    born: `1990-03-07 09:05 · 浙江${place}`,
    createdAt: '2023-11-14 22:13',
  })
  // hu drops the time from born although h and mi are set, and the letter after the digits does
  // not stop madeAt.
  expect(ppCloudExtra({ ...birth, id: 'c1700000000000d', hu: true })).toMatchObject({
    born: '1990-03-07',
    createdAt: '2023-11-14 22:13',
  })
  expect(ppCloudExtra({ ...birth, id: 'c17000' })).toMatchObject({ createdAt: '' })
})
