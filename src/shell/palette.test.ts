import { expect, test } from 'vitest'
import { accentRules, effectivePalette, paletteChoice, qwMixCfg, qwMixEl, seasonalTerm } from './palette.ts'

test('the palette shown is the chosen one if the site offers it', () => {
  const woodWater = { list: ['wood', 'water'], seen: ['jieqi'] }
  const cases: [unknown, string | null, string | null, string][] = [
    [undefined, null, null, 'fire'],
    [undefined, 'water', 'dark', 'water'],
    [undefined, 'constructor', null, 'fire'],
    [undefined, 'water', 'jieqi', 'jieqi'],
    [undefined, 'jieqi', null, 'jieqi'],
    [woodWater, 'fire', null, 'wood'],
    [{ ...woodWater, def: 'water' }, 'fire', null, 'water'],
    [{ ...woodWater, def: 'fire' }, null, null, 'wood'],
    [woodWater, 'water', 'jieqi', 'water'],
    [{ list: ['wood'] }, null, 'jieqi', 'jieqi'],
    [{ list: 'damaged', def: {} }, null, null, 'fire'],
    ['damaged', 'earth', null, 'earth'],
  ]
  for (const [block, palette, theme, shown] of cases) {
    expect(effectivePalette(block, palette, theme), JSON.stringify([block, palette, theme])).toBe(shown)
  }
  expect(paletteChoice({ list: ['x'] }).list).toHaveLength(6)
})

test('the mixes on offer', () => {
  expect(qwMixCfg({ mix: { list: ['jinxiu', 'x', 'suiri'], def: 'hehe' } })).toEqual({
    list: ['jinxiu', 'suiri'],
    def: 'jinxiu',
  })
  expect(qwMixCfg({ mix: 5 })).toEqual({ list: ['hehe', 'suiri', 'jinxiu'], def: 'hehe' })
})

test("the element of the day's stem, by the device's calendar", () => {
  // 1949-10-01 was a 甲子 day
  expect(qwMixEl(new Date(1949, 9, 1, 0, 1))).toBe('mu')
  expect(qwMixEl(new Date(1949, 9, 2, 23, 59))).toBe('mu')
  expect(qwMixEl(new Date(1949, 9, 3))).toBe('huo')
  expect(qwMixEl(new Date(1949, 9, 10))).toBe('shui')
})

test('the seasonal term: stored while it lasts, else from the date and the hemisphere', () => {
  const zone = 'Australia/Sydney'
  const at = (month: number, day: number) => new Date(2026, month - 1, day, 12)
  const now = at(2, 4).getTime()
  const cases: [Date, unknown, unknown, number][] = [
    [at(1, 4), undefined, undefined, 21],
    [at(1, 5), undefined, undefined, 22],
    [at(2, 4), undefined, undefined, 0],
    [at(12, 31), undefined, undefined, 21],
    [at(2, 4), { tz: zone, s: true }, undefined, 12],
    [at(2, 4), { tz: 'Asia/Shanghai', s: true }, undefined, 0],
    [at(2, 4), undefined, { tz: zone, south: true, at: now }, 12],
    [at(2, 4), { tz: zone, s: true }, { tz: zone, south: false, at: now }, 0],
    [at(2, 4), undefined, { tz: zone, south: true, at: now - 181 * 86_400_000 }, 0],
    [at(2, 4), { tz: zone, nx: now + 1, p: 7 }, undefined, 7],
    [at(2, 4), { tz: zone, nx: now, p: 7 }, undefined, 0],
    [at(2, 4), { tz: zone, nx: now + 1, p: 24 }, undefined, 0],
  ]
  for (const [date, stored, place, p] of cases) {
    expect(seasonalTerm(date, zone, stored, place).p, JSON.stringify([date, stored, place])).toBe(p)
  }
})

test('only real colours become accents', () => {
  const rules = accentRules({
    accent: { wood: { light: '#123456', dark: 'red}body{display:none' }, jieqi: { light: '#123456' } },
  })
  expect(rules).toBe(':root:root[data-palette="wood"],:root:root[data-palette="mix"][data-mix-el="mu"]{--seal:#123456}')
  expect(accentRules({ accent: [] })).toBe('')
})
