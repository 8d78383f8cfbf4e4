/** The wheel picker, and the numbers that it shows. */
export const wheel = {
  选择出生时间: 'Select Birth Time',
  '选择出生时间（农历）': 'Select Birth Time (Lunar)',
  选择四柱: 'Select Four Pillars',
  选择出生地: 'Select Birthplace',
  '搜索：城市 / 区县 / city': 'Search: city or district',
  '没有找到，试试更短的关键词': 'Nothing found. Try a shorter word.',
}

export const places = {
  当前位置: 'Current location',
  未知地: 'Unknown place',
  '未知地（按北京时间 UTC+8）': 'Unknown place (Beijing time, UTC+8)',
  '全市（不细分）': 'Whole city',
  全市: 'Whole city',
  海外·亚洲: 'Asia',
  海外·中东: 'Middle East',
  海外·欧洲: 'Europe',
  海外·北美: 'North America',
  海外·中南美: 'Latin America',
  海外·非洲: 'Africa',
  海外·大洋洲: 'Oceania',
}

const two = (n: number) => String(n).padStart(2, '0')
const table = (from: number, to: number, row: (n: number) => [zh: string, en: string]) =>
  Object.fromEntries(Array.from({ length: to - from + 1 }, (_, i) => row(from + i)))

export const years = table(1600, 2200, n => [`${n}年`, `${n}`])
export const months = table(1, 12, n => [
  `${n}月`,
  'Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec'.split(' ')[n - 1]!,
])
export const days = table(1, 31, n => [`${n}日`, `${n}`])
export const hours = table(0, 23, n => [`${two(n)}时`, `${two(n)}h`])
export const minutes = table(0, 59, n => [`${two(n)}分`, `${two(n)}m`])

export const lunarMonths = table(1, 12, n => [`${'正二三四五六七八九十冬腊'.charAt(n - 1)}月`, `M${n}`])
export const lunarDays = table(1, 30, n => {
  const ten = n === 20 ? '二' : n === 30 ? '三' : '初十廿'.charAt(Math.floor((n - 1) / 10))
  return [`${ten}${'一二三四五六七八九十'.charAt((n - 1) % 10)}`, `${n}`]
})
