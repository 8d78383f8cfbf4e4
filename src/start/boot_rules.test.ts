import { describe, expect, test } from 'vitest'
import { brandTexts } from '../i18n/brand_choice.ts'
import { startTheme, veilOf } from './boot_rules.ts'

describe('brand texts', () => {
  test('come from the language, the simplified text where traditional has none, else from the app', () => {
    const brand = { name: '新名', nameEn: 'New', slogan: '一\n<b>二' }
    expect(brandTexts(brand, 'zh')).toEqual({ name: '新名', slogan: '一b二', maker: '漫溯工坊 · 出品' })
    expect(brandTexts(brand, 'tw')!.name).toBe('新名')
    expect(brandTexts(brand, 'en')).toEqual({
      name: 'New',
      slogan: 'Know your heart through Wu Xing',
      maker: 'by ManSu Studio',
    })
  })
  test('stay as they are when the site sets none', () => {
    for (const brand of [undefined, null, [], 'x', {}, { ver: 3, short: '青' }])
      expect(brandTexts(brand, 'zh')).toBeUndefined()
  })
})

test('the stored appearance', () => {
  const cases: [string | null, string | null, string][] = [
    [null, null, ''],
    ['auto', null, ''],
    ['dark', null, 'dark'],
    ['paper', 'fire', 'paper'],
    ['qing', null, 'paper'],
    ['jieqi', null, ''],
    ['dark', 'jieqi', ''],
    ['blue', null, ''],
  ]
  for (const [theme, palette, shown] of cases) expect(startTheme(theme, palette), `${theme} ${palette}`).toBe(shown)
})

test('home is veiled only after a fresh change of language', () => {
  const now = 1e12
  expect(veilOf({ id: 'screen-cover', t: now - 1000 }, false, now)).toEqual(['qw-lr'])
  expect(veilOf({ id: 'screen-me', t: now - 1000 }, true, now)).toEqual(['qw-lr', 'qw-lr-me'])
  expect(veilOf({ id: 'screen-me', t: now - 1000 }, false, now)).toEqual([])
  expect(veilOf({ id: 'screen-cover', t: now - 60_000 }, false, now)).toEqual([])
  for (const damaged of [undefined, null, 7, [], { id: 'screen-cover' }]) expect(veilOf(damaged, true, now)).toEqual([])
})
