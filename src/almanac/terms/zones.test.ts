import { expect, test } from 'vitest'
import { jqYearTerms } from '../../calendar/terms.ts'
import { jqFmt } from '../../engine/term_zone.ts'
import { jqTzRow, QW_TZ_ALL } from './zones.ts'

test('every zone has its Chinese name, its region and its side of the equator', () => {
  expect(QW_TZ_ALL).toHaveLength(418)
  const sizes: Record<string, [zones: number, southern: number]> = {}
  for (const { city, region, south } of QW_TZ_ALL) {
    const size = (sizes[region] = sizes[region] ?? [0, 0])
    size[0]++
    if (south) size[1]++
    if (!/^[\u4e00-\u9fff·（）]+$/.test(city)) throw new Error(city)
  }
  expect(sizes).toEqual({
    非洲: [52, 17],
    美洲: [144, 35],
    南极洲: [11, 11],
    欧洲: [59, 0],
    亚洲: [82, 5],
    大西洋: [10, 3],
    大洋洲: [11, 11],
    印度洋: [11, 10],
    太平洋: [38, 25],
  })
  expect(jqTzRow('Asia/Shanghai')?.city).toBe('上海')
})

test('terms are shown to the second as the clocks of every zone stood', () => {
  const terms = [1900, 1916, 1945, 1970, 1986, 2007, 2026, 2100].flatMap(year => [3, 9].map(i => jqYearTerms(year)[i]!))
  const faults: string[] = []
  for (const { id } of QW_TZ_ALL) {
    const clock = new Intl.DateTimeFormat('sv-SE', { timeZone: id, dateStyle: 'short', timeStyle: 'medium' })
    for (const { ms, bj } of terms) {
      const { date, time } = jqFmt(ms, id)
      const wanted = id === 'Asia/Shanghai' ? bj : clock.format(ms)
      if (`${date} ${time}` !== wanted) faults.push(`${id} ${date} ${time} is not ${wanted}`)
    }
  }
  expect(faults).toEqual([])
})
