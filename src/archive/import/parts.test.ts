/*
 * Checks which dates, days, years and times `partsIn` finds in a text, and where they stand. In
 * the table, the parts of a row are written out by `told` and joined in text order, so a part too
 * many fails it as surely as a wrong one.
 */
import { expect, test } from 'vitest'
import { plainText } from './dates.ts'
import { type Part, partsIn } from './parts.ts'

const two = (n: number) => String(n).padStart(2, '0')
/**
 * Shows only the likeliest reading of a date, so a change in its other `ways` goes unnoticed here;
 * times show every reading, with `zhi` in place of the clock where there is one: 00:40 or 子.
 */
function told(part: Part): string {
  if (part.kind === 'date') return `${part.ways[0]!.join('-')}${part.leap ? ' leap' : ''}`
  if (part.kind === 'day') return `${part.m}-${part.d}${part.leap ? ' leap' : ''}`
  if (part.kind === 'time') return part.times.map(({ h, mi, zhi }) => zhi ?? `${two(h)}:${two(mi)}`).join(' or ')
  return `${part.kind} ${part.kind === 'year' ? part.years[0] : part.kind === 'month' ? part.m : part.d}`
}

// A year of the republic counts from 1911, so 农历79年 beside 民国 gives 1911 + 79 = 1990.
test.each([
  // minutes, and what stands right behind them
  ['一九九零年五月六号早上六点零五女', '1990-5-6, 06:05'],
  ['下午三点十一男，晚上九点二十两个', '15:11, 21:20'],
  ['零点十五九三年九月九号', '00:15, 1993-9-9'],
  ['半夜12点40', '00:40 or 子'],
  // numbers without signs
  ['19870623 1940 黄石', '1987-6-23, 19:40'],
  ['10月8日 1958 上午10 20', '10-8, year 1958, 10:20'],
  ['1990\t12\t2\t21\t5', '1990-12-2, 21:05'],
  ['年:1980 月:12 日:27 时:22 分:05', '1980-12-27, 22:05'],
  ['13/06/1999. 14.00', '1999-6-13, 14:00'],
  ['张三 78.11.20男早8 李四 80.2.6女辰', '1978-11-20, 08:00, 1980-2-6, 辰'],
  // what belongs together and stands apart
  ['二月十八一九五七年，95闰八月廿二', '2-18, year 1957, 1995-8-22 leap'],
  ['大舅 1955年\n5月17日 小舅 1961年', 'year 1955, 5-17, year 1961'],
  ['2016年5月12号，老大晚上8点01，老二8点04', '2016-5-12, 20:01, 20:04 or 08:04'],
  ['民国的，农历79年闰五月初六', '1990-5-6 leap'],
  // English, and others who write it
  ['8th month 15th day, 1972. ten fifteen at night', '8-15, year 1972, 22:15'],
  ['1982 year 12 month 6 day, five and twenty past ten in the morning', '1982-12-6, 10:25'],
  ['1 Nov. 4 pm, 8 30 pm, 840pm', '11-1, 16:00, 20:30, 20:40'],
  ['6 May 1990, 3:15p, 12:10a', '1990-5-6, 15:15, 00:10'],
  ['3:20 de la tarde, 8h15 du soir', '15:20, 20:15'],
  ['née le 3 mai 1990 à 17h; 15 de agosto 1981', '1990-5-3, 17:00, 1981-8-15'],
])('%s', (text, expected) => {
  // The fixed 2026 keeps results from changing with the day of the run.
  expect(partsIn(plainText(text), 2026).map(told).join(', ')).toBe(expected)
})

// `partsIn` reads an evened copy, yet its offsets must fit the string it was given, without blanks
// at either end.
test('each part stands where the text has it', () => {
  const text = '阿美_1990年元月6日 née le 3 mai 1991 à 17h'
  expect(partsIn(text, 2026).map(({ from, to }) => text.slice(from, to))).toEqual([
    '1990年元月6日',
    '3 mai 1991',
    '17h',
  ])
})
