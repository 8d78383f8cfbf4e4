/** Saved charts for browser tests, as the device keeps them. */

export const BEIJING = { prov: '北京', place: '北京|116.4|8|0|Asia/Shanghai', dist: '' }
export const HANGZHOU = { prov: '浙江', place: '杭州|120.15|8|0|Asia/Shanghai', dist: '' }

/** A woman born in Hangzhou at noon on the first day of 2000. */
export const NOON_2000 = { gender: 0, y: 2000, m: 1, d: 1, h: 12, mi: 0, ...HANGZHOU }

/** The chart of a man who was born in Beijing in 1990, or of whoever `more` says. */
export function savedChart(id: string, name: string, more: object = {}) {
  const birth = { gender: 1, cal: 'solar', y: 1990, m: 5, d: 12, h: 8, mi: 30, ...BEIJING }
  return { id, name, ...birth, rev: 1, updatedAt: 1, ...more }
}
