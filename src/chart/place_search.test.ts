import { expect, test, vi } from 'vitest'
import { placeSearch, type SearchHit } from './place_search.ts'

const label = ({ c, d }: SearchHit) => (d ? `${c} ${d}` : c)

test.each([
  ['广州', '广州'],
  ['廣州', '广州'],
  ['广州市', '广州'],
  ['guangzhou', '广州'],
  ['瀋陽', '沈阳'],
  ['changsha', '长沙'],
  ['zhangsha', '长沙'],
  ['cq', '重庆'],
  ['shaanxi', '西安'],
  ['lüliang', '吕梁'],
  ['Hong Kong', '香港'],
  ['tokyo', '日本·东京'],
  ['New York', '美国·纽约'],
  ['Chicago, IL', '美国·芝加哥'],
  ['yueqing', '温州 乐清市'],
  ['浦东', '上海 浦东新区'],
])('%s finds %s first', async (text, place) => {
  expect((await placeSearch(text)).map(label)[0]).toBe(place)
})

test('a region lists all its cities, each with all its districts', async () => {
  const hits = await placeSearch('广东省')
  expect(hits.filter(hit => !hit.sub)).toHaveLength(21)
  expect(hits.slice(0, 2)).toEqual([
    { r: '广东', c: '广州' },
    { r: '广东', c: '广州', d: '荔湾区', dv: '荔湾区|113.24', sub: true },
  ])
})

test('shanxi finds both 山西 and 陕西', async () => {
  const cities = (await placeSearch('shanxi')).filter(hit => !hit.d).map(label)
  expect(cities).toEqual(expect.arrayContaining(['太原', '西安']))
})

test('a city abroad brings its English name and no districts', async () => {
  expect(await placeSearch('tokyo')).toEqual([{ r: '海外·亚洲', c: '日本·东京', en: 'Tokyo, Japan' }])
})

test('districts found by themselves follow the cities, none twice, thirty at most', async () => {
  const hits = await placeSearch('朝阳')
  const districts = hits.filter(hit => hit.d).map(label)
  expect(hits[0]).toEqual({ r: '辽宁', c: '朝阳' })
  expect(districts).toContain('北京 朝阳区')
  expect(new Set(districts).size).toBe(districts.length)
  expect((await placeSearch('县')).filter(hit => hit.d && !hit.sub)).toHaveLength(30)
})

test.each(['', '  ', '省', '(', '[京', 'zzzz'])('"%s" finds nothing', async text => {
  expect(await placeSearch(text)).toEqual([])
})

test('one letter finds English names only', async () => {
  const hits = await placeSearch('b')
  expect(hits).toHaveLength(30)
  expect(hits.filter(hit => !hit.en)).toEqual([])
})

test('offline the cities are found, and the rest once it can be loaded', async () => {
  vi.resetModules()
  vi.doMock('../engine/districts.data.ts', () => {
    throw new Error('offline')
  })
  const { placeSearch } = await import('./place_search.ts')
  expect((await placeSearch('changsha')).map(label)).toEqual(['长沙'])
  vi.doUnmock('../engine/districts.data.ts')
  expect((await placeSearch('changsha')).map(label)).toContain('长沙 岳麓区')
})
