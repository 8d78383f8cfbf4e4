import { expect, test } from 'vitest'
import type { DateFace } from './dates.ts'
import { dayPillar, luckSpan, luckStart, pillarsOf, solarMonth } from './pillars.ts'

const at = (date: string, time: string): DateFace => {
  const [y, m, d] = date.split('-').map(Number)
  const [h, mi, s = 0] = time.split(':').map(Number)
  return { y: y!, m: m!, d: d!, h: h!, mi: mi!, s }
}

test('pillars of a moment', () => {
  const cases: [date: string, time: string, zi: 'next' | 'same', change: 'moment' | 'day', pillars: string][] = [
    // 立春 of 2024 came at 16:27:08
    ['2024-2-4', '16:27:07', 'next', 'moment', '癸卯 乙丑 戊戌 庚申'],
    ['2024-2-4', '16:27:08', 'next', 'moment', '甲辰 丙寅 戊戌 庚申'],
    ['2024-2-3', '23:59:59', 'same', 'day', '癸卯 乙丑 丁酉 壬子'],
    ['2024-2-4', '0:00', 'next', 'day', '甲辰 丙寅 戊戌 壬子'],
    // January before and after 小寒
    ['2024-1-5', '12:00', 'next', 'moment', '癸卯 甲子 戊辰 戊午'],
    ['2024-1-7', '12:00', 'next', 'moment', '癸卯 乙丑 庚午 壬午'],
    // the hour after 23:00 is the next day's; whether the day is, depends
    ['2024-2-11', '22:59', 'next', 'moment', '甲辰 丙寅 乙巳 丁亥'],
    ['2024-2-11', '23:00', 'next', 'moment', '甲辰 丙寅 丙午 戊子'],
    ['2024-2-11', '23:00', 'same', 'moment', '甲辰 丙寅 乙巳 戊子'],
    ['2024-2-12', '0:59', 'same', 'moment', '甲辰 丙寅 丙午 戊子'],
    // a Julian date: 立春 of 1453 came on 26 January at 2:06:56
    ['1453-1-26', '2:06', 'next', 'moment', '壬申 癸丑 乙巳 丁丑'],
    ['1453-1-26', '2:07', 'next', 'moment', '癸酉 甲寅 乙巳 丁丑'],
  ]
  for (const [date, time, zi, change, pillars] of cases) {
    const { year, month, day, hour } = pillarsOf(at(date, time), zi, change)
    expect(`${date} ${time} ${year} ${month} ${day} ${hour}`).toBe(`${date} ${time} ${pillars}`)
  }
})

test('days that history names by their pillar', () => {
  expect(dayPillar(1644, 4, 25)).toBe('丁未')
  expect(dayPillar(1949, 10, 1)).toBe('甲子')
  expect([dayPillar(1582, 10, 4), dayPillar(1582, 10, 15)]).toEqual(['癸酉', '甲戌'])
})

test('the months of a year follow each other', () => {
  let month = solarMonth(Date.UTC(1999, 0, 1))
  for (let i = 0; i < 36; i++) {
    const next = solarMonth(month.end)
    expect(next.start).toBe(month.end)
    expect(next.year * 12 + next.index).toBe(month.year * 12 + month.index + 1)
    expect(solarMonth(month.end - 1)).toEqual(month)
    month = next
  }
})

test('luck starts after a year for every three days to the term', () => {
  const birth = at('2024-2-11', '12:00')
  // forward to 惊蛰 on 5 March at 10:22, back to 立春 on 4 February at 16:27
  expect(luckStart(birth, 1)).toMatchObject({ forward: true, years: 7, months: 7, days: 20, start: { y: 2031, m: 10 } })
  expect(luckStart(birth, 0)).toMatchObject({ forward: false, years: 2, months: 3, days: 10 })
  expect(luckStart(at('2025-2-11', '12:00'), 0).forward).toBe(true)

  const hour = 3_600_000
  const spans: [from: number, to: number, days: number][] = [
    [23.5, 24.5, 10],
    [21, 23.99, 0],
    [0, 0.99, 0],
    [0.99, 1, 10],
  ]
  for (const [from, to, days] of spans) {
    expect(luckSpan(from * hour, to * hour)).toEqual({ years: 0, months: 0, days })
  }
})
