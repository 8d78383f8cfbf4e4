import { expect, test } from 'vitest'
import { ownExport } from './import/headers.ts'
import { csvRows } from './import/text_formats.ts'
import { views } from './ports.ts'
import type { ChartRecord } from './record.ts'
import { ppRecordsCsv } from './records_csv.ts'

const BIRTH = { gender: 1, cal: 'solar', y: 1990, m: 3, d: 7, h: 9, mi: 5, prov: '浙江' } as const
const chart = (name: string, more: Partial<ChartRecord>): ChartRecord => ({
  ...BIRTH,
  name,
  place: '杭州|120.2|8|0|Asia/Shanghai',
  dist: '西湖区|120.13',
  id: `c${Date.UTC(2026, 2, 7)}`,
  ...more,
})

test('a sheet holds every chart, and no cell is a formula', () => {
  views.provide({ qwNoteBrief: ({ notes }) => (notes ? '教师\n已婚' : '') })
  const csv = ppRecordsCsv([
    chart('=1+1, "x"', { rel: '朋友', rels: ['朋友', '家人'], fav: true, notes: {} }),
    chart('未知时辰', { hu: true, h: 12, mi: 0, dst: true }),
    chart('只有四柱', { id: 'backup', cal: 'ganzhi', gan: [...'甲丙甲甲'], zhi: [...'子寅子子'], place: '' }),
    chart('没有这一天', { m: 13 }),
  ])
  const made = /2026-03-0\d \d\d:\d\d/g
  expect(csv.replace(made, 'T').split('\n')).toEqual([
    '\ufeff姓名,性别,关系,星标,历法,出生日期,出生时间,闰月,出生地,夏令时,年柱,月柱,日柱,时柱,日主,木,火,土,金,水,生肖,创建时间,笔记摘要,时辰未知',
    '"\'=1+1, ""x""",男,朋友、家人,★,公历,1990-03-07,09:05,,杭州·西湖区,,庚午,己卯,辛未,壬辰,辛金,1,1,3,2,1,马,T,教师 已婚,',
    '未知时辰,男,,,公历,1990-03-07,,,杭州·西湖区,是,庚午,己卯,辛未,—,辛金,1,1,2,2,0,马,T,,是',
    '只有四柱,男,,,干支,,,,,,甲子,丙寅,甲子,甲子,甲木,4,1,0,0,3,,,,',
    '没有这一天,男,,,公历,1990-13-07,09:05,,杭州·西湖区,,—,,,,,,,,,,,T,,',
  ])
  // and the import knows it for its own
  expect(ownExport(csvRows(csv, ',')[0]!)).toBe(true)
})
