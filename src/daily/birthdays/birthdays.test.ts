// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import type { ChartRecord } from '../../archive/record.ts'
import { birthdaysIn } from './list.ts'
import { bdayWxLine, birthdayTexts } from './texts_of.ts'

const record = (name: string, more: Partial<ChartRecord>) =>
  ({ id: name, name, gender: 1, cal: 'solar', y: 1990, m: 12, d: 23, ...more }) as ChartRecord

test('birthdays follow the calendar in which they were entered; who has none is left out', () => {
  const records = [
    record('tomorrow', { d: 24 }),
    record('today', {}),
    record('lunar', { cal: 'lunar', m: 11, d: 15 }),
    record('leap month', { cal: 'lunar', m: -11, d: 15 }),
    record('other month', { m: 11 }),
    record('pillars', { cal: 'ganzhi' }),
    record('famous', { _famous: true }),
    record('即时盘 12-23 09:05', { src: 'now' }),
    record('my moment', { src: 'now', rel: '本人' }),
    record('as text', { m: '12' as never, d: '23' as never }),
  ]
  const found = birthdaysIn(records, { y: 2026, m: 12, d: 23 })
  const names = (when: string) => found.filter(entry => entry.when === when).map(({ name }) => name)
  expect(names('今天')).toEqual(['today', 'lunar', 'leap month', 'my moment', 'as text'])
  expect(names('明天')).toEqual(['tomorrow'])
  expect(found.filter(({ isSelf }) => isSelf).map(({ name }) => name)).toEqual(['my moment'])
  // 1 January follows 31 December
  expect(birthdaysIn([record('new year', { m: 1, d: 1 })], { y: 2026, m: 12, d: 31 })).toHaveLength(1)
})

test('a missing element is named as missing, a weak one as weak', () => {
  expect(bdayWxLine({ 木: 0, 火: 2, 土: 2, 金: 1, 水: 3 })).toMatch(
    /^你的八字里水气最足——[^；]+；五行里少了木，[^，].*。$/,
  )
  expect(bdayWxLine({ 木: 2, 火: 2, 土: 1, 金: 1, 水: 2 })).toMatch(/^你的八字里木气最足——[^；]+；土稍弱，[^，].*。$/)
})

test('who has no chart gets a wish all the same', () => {
  const { selfTxt, wxLine, liu } = birthdayTexts(null, undefined, { seed: 1, place: 0 })
  expect([selfTxt.length > 10, wxLine, liu]).toEqual([true, '', ''])
})
