/** The wheel picker, and what it shows of the place table. */
export const wheel = {
  选择出生时间: 'Select Birth Time',
  '选择出生时间（农历）': 'Select Birth Time (Lunar)',
  选择四柱: 'Select Four Pillars',
  选择出生地: 'Select Birthplace',
  '搜索：城市 / 区县 / city': 'Search: city or district',
  '没有找到。选同一时区里最近的大城市就行，相距 80 公里约差 4 分钟。':
    'Not in the list. Choose the nearest big city in the same time zone: 50 miles make about 4 minutes.',
}

/**
 * The prefix 海外· of the regions is dropped in the English, which names just the continent or area.
 * Both forms of 全市 give “Whole city”, so the English does not tell which key was used.
 */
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
