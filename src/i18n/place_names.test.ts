/*
 * Checks how Chinese places are spelled in Latin letters and joined into English labels, then
 * sweeps the place tables for names that cannot be spelled. The pinyin and district tables are
 * loaded before the tests, which read them synchronously.
 */
import { beforeAll, expect, test } from 'vitest'
import { DISTRICTS, loadDistricts, REGIONS } from '../engine/places.ts'
import { loadPinyin } from './pinyin.ts'
import { ppPlaceEn, ppPyCap } from './place_names.ts'

beforeAll(async () => {
  await Promise.all([loadPinyin(), loadDistricts()])
})

test.each([
  ['延边·延吉', 'Yanbian · Yanji'],
  ['重庆', 'Chongqing'],
  ['六安', "Lu'an"],
  ['六盘水', 'Liupanshui'],
  ['西安', "Xi'an"],
  ['东阿县', "Dong'exian"],
  ['吕梁', 'Lüliang'],
  ['山西', 'Shanxi'],
  ['陕西', 'Shaanxi'],
  ['长子县', 'Zhangzixian'],
  ['长沙', 'Changsha'],
  ['佛山', 'Foshan'],
  ['荥阳市', 'Xingyangshi'],
  ['荥经县', 'Yingjingxian'],
  ['龘', '龘'],
  ['Vila Velha', 'Vila Velha'],
])('%s is written %s', (text, latin) => {
  expect(ppPyCap(text)).toBe(latin)
})

test.each([
  ['湖南', '长沙', '', 'Hunan · Changsha'],
  ['香港', '香港', '', 'Hong Kong'],
  ['北京', '北京', '海淀区', 'Beijing · Haidianqu'],
  ['海外·亚洲', '日本·东京', '', 'Tokyo, Japan'],
  ['未知地', '苏州', '', 'Suzhou'],
  ['当前位置', '当前位置', '', 'Current location'],
  ['', '苏州', '', 'Suzhou'],
])('the English label of %s %s %s', (region, city, district, label) => {
  // A region is left out when it equals the city, is empty or contains 未知, so 未知地 with 苏州 gives
  // just Suzhou.
  expect(ppPlaceEn(region, city, district)).toBe(label)
})

test('every Chinese place can be written in Latin letters', () => {
  const places = [...REGIONS.values()].flat().filter(([, lng, , , , english]) => lng !== '' && !english)
  const names = [...places, ...[...DISTRICTS.values()].flat()].map(([name]) => name)
  // ppPyCap returns its input when a character has no reading, so an unchanged name marks a gap in
  // the readings.
  expect(names.filter(name => ppPyCap(name) === name)).toEqual([])
})
