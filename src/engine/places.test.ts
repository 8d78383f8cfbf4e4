/*
 * Checks the place tables and the functions that turn them into tokens, select options, a region
 * or a city for a time zone. The region table is there on import, but the districts arrive only
 * through the loader that runs before the tests. Some tests walk the tables for consistency; the
 * others compare single results with literal strings, so an edit to a tested city's row can break
 * them.
 */
import { beforeAll, expect, test } from 'vitest'
import {
  DISTRICTS,
  loadDistricts,
  ppCityOptions,
  ppCityVal,
  ppDistOptions,
  ppFindProvByCity,
  ppTzRep,
  ppTzRep0,
  REGIONS,
} from './places.ts'
import { zoneOf } from './zones.ts'

beforeAll(loadDistricts)

/**
 * The assertions only quiet the compiler: a missing region throws here, a missing city gives
 * undefined.
 */
const row = (region: string, city: string) => REGIONS.get(region)!.find(([name]) => name === city)!

test('tokens of cities', () => {
  const tokens = [
    ['北京', '北京', '北京|116.4|8|0|Asia/Shanghai'],
    ['山西', '运城', '运城|111|8|0|Asia/Shanghai'],
    ['台湾', '新北', '新北|121.46|8|0|Asia/Taipei'],
    ['海外·亚洲', '印度·新德里', '印度·新德里|77.21|5.5|0|Asia/Kolkata'],
    ['海外·欧洲', '英国·伦敦', '英国·伦敦|-0.13|0|0|Europe/London'],
    ['海外·大洋洲', '萨摩亚·阿皮亚', '萨摩亚·阿皮亚|-171.77|13|1|Pacific/Apia'],
  ] as const
  for (const [region, city, token] of tokens) expect(ppCityVal(row(region, city))).toBe(token)
})

test('every zone of the table is one that the platform knows', () => {
  // `flat` opens one level, so each row stays a tuple; rows without a zone count as Asia/Shanghai.
  const zones = new Set([...REGIONS.values()].flat().map(([, , , , zone]) => zone ?? 'Asia/Shanghai'))
  expect([...zones].filter(zone => !zoneOf(zone))).toEqual([])
  // Pins the number of distinct zones, so a city in a new zone needs a new count here.
  expect(zones.size).toBe(170)
})

test('every mainland city has districts, and none lies far from it', () => {
  for (const [region, rows] of REGIONS) {
    if (/未知地|香港|澳门|台湾|海外/.test(region)) continue
    for (const [city] of rows) expect(DISTRICTS.get(`${region}|${city}`), `${region} ${city}`).toBeDefined()
  }
  // The other direction: a district key whose city is not in the region table throws in
  // `row(...)[1]`.
  for (const [key, districts] of DISTRICTS) {
    const [region, city] = key.split('|') as [string, string]
    const lng = Number(row(region, city)[1])
    for (const [name, at] of districts) expect(Math.abs(at - lng), `${key} ${name}`).toBeLessThan(7)
  }
})

test('options of the city select', () => {
  const options = String(ppCityOptions('海外·北美'))
  expect(options).toContain(
    '<option value="美国·纽约|-74.01|-5|0|America/New_York">美国·纽约（西经74.01° · UTC-5）</option>',
  )
  expect(String(ppCityOptions('上海'))).toBe('<option value="上海|121.5|8|0|Asia/Shanghai">上海（东经121.5°）</option>')
  expect(String(ppCityOptions('未知地'))).toBe('<option value="" data-nowheel="1">未知地（按北京时间 UTC+8）</option>')
  // A name that plain objects inherit must not be found as a region.
  expect(String(ppCityOptions('constructor'))).toBe('')
})

test('options of the district select', () => {
  expect(String(ppDistOptions('上海', '上海'))).toMatch(
    /^<option value="">全市（不细分）<\/option><option value="黄浦区\|121.49">黄浦区<\/option>/,
  )
  // A known city without districts gets no whole-city option either.
  expect(String(ppDistOptions('台湾', '宜兰'))).toBe('')
})

test.each([
  ['', '未知地'],
  ['成都|104.1|8|0|Asia/Shanghai', '四川'],
  ['吉林|126.5|8|0|Asia/Shanghai', '吉林'],
  ['台湾·新北·板桥|121.46|8|0|Asia/Taipei', '台湾'],
  ['上海 · 默认|121.5', '上海'],
  ['火星', '未知地'],
])('the region of %s', (token, region) => {
  expect(ppFindProvByCity(token)).toBe(region)
})

// Asia/Jakarta is named after a southern city, so asking for north moves on to 棉兰 and `hit` turns
// false. Asia/Irkutsk has no row: 北京, the first city at UTC+8, lends its place and the token takes
// the asked zone.
test.each([
  ['Asia/Tokyo', undefined, '日本·东京|139.69|9|0|Asia/Tokyo', true],
  ['Asia/Kolkata', undefined, '印度·加尔各答|88.36|5.5|0|Asia/Kolkata', true],
  ['Asia/Shanghai', true, '北京|116.4|8|0|Asia/Shanghai', false],
  ['Asia/Makassar', undefined, '印尼·登巴萨|115.22|8|1|Asia/Makassar', false],
  ['Asia/Urumqi', undefined, '乌鲁木齐|87.6|6|0|Asia/Urumqi', false],
  ['Asia/Irkutsk', undefined, '北京|116.4|8|0|Asia/Irkutsk', false],
  ['Asia/Jakarta', false, '印尼·棉兰|98.67|7|0|Asia/Jakarta', false],
  ['America/Sao_Paulo', false, '巴西·圣保罗|-46.64|-3|1|America/Sao_Paulo', true],
  // older names, which many devices report
  ['Asia/Saigon', undefined, '越南·河内|105.84|7|0|Asia/Ho_Chi_Minh', false],
  ['Europe/Kiev', undefined, '乌克兰·基辅|30.52|2|0|Europe/Kyiv', true],
])('%s (south: %s) is represented by %s', (zone, south, val, hit) => {
  expect(ppTzRep(zone, south)).toMatchObject({ val, hit })
})

test('an unknown zone has no representative', () => {
  expect(ppTzRep0('Mars/Olympus')).toBeUndefined()
  expect(ppTzRep0('')).toBeUndefined()
})
