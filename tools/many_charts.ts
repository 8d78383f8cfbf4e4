/** Saved charts by the thousand, for measurements. */
import type { ChartRecord } from '../src/archive/record.ts'

/** One of many, each born at another time and saved a minute after the last one. */
export function oneOfMany(i: number): ChartRecord {
  return {
    id: `c${1_700_000_000_000 + i * 60_000}`,
    name: `张三 ${i}`,
    gender: i % 2 ? 1 : 0,
    cal: 'solar',
    y: 1950 + (i % 70),
    m: 1 + (i % 12),
    d: 1 + (i % 28),
    h: i % 24,
    mi: i % 60,
    prov: '浙江',
    place: '杭州|120.2|8|0|Asia/Shanghai',
    dist: '西湖区|120.13',
    updatedAt: 1_700_000_000_000 + i * 60_000,
    rev: 3,
  }
}
