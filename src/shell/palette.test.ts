/*
 * Checks how settings and stored values, some of them damaged, are turned into a palette, a mix, a
 * seasonal term and accent rules. Most tests run a table of inputs, and where they pass a message
 * to `expect`, it names the row that failed. The seasonal tests share one moment, the start of
 * term 0 in 2026, and place their dates around it.
 */
import { describe, expect, test } from 'vitest'
import { jqYearTerms, termMoment } from '../calendar/terms.ts'
import { accentRules, effectivePalette, paletteChoice, qwMixCfg, qwMixEl, seasonalTerm } from './palette.ts'

test('the palette shown is the chosen one if the site offers it', () => {
  const woodWater = { list: ['wood', 'water'], seen: ['jieqi'] }
  // Each row is the site's block, the saved palette, the saved theme and the palette expected.
  // `constructor` must not pass because plain objects inherit that name. The theme `jieqi` wins
  // over a list that omits it, unless `seen` names it: then the list decides. A `def` outside the
  // list gives way to the first entry.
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
  // `x` is unknown and dropped. `hehe` is a real mix but not in this list, so the default falls to
  // the first that is left.
  expect(qwMixCfg({ mix: { list: ['jinxiu', 'x', 'suiri'], def: 'hehe' } })).toEqual({
    list: ['jinxiu', 'suiri'],
    def: 'jinxiu',
  })
  expect(qwMixCfg({ mix: 5 })).toEqual({ list: ['hehe', 'suiri', 'jinxiu'], def: 'hehe' })
})

test("the element of the day's stem, by the device's calendar", () => {
  // 1949-10-01 was a 甲子 day
  expect(qwMixEl(new Date(1949, 9, 1, 0, 1))).toBe('mu')
  // Each element covers two stems in a row, so the 2nd is still `mu`, the 3rd begins `huo`, and
  // the 10th, the last stem of the ten, is `shui`. One minute before midnight still belongs to the
  // old day.
  expect(qwMixEl(new Date(1949, 9, 2, 23, 59))).toBe('mu')
  expect(qwMixEl(new Date(1949, 9, 3))).toBe('huo')
  expect(qwMixEl(new Date(1949, 9, 10))).toBe('shui')
})

describe('the seasonal term before the first paint', () => {
  const zone = 'Australia/Sydney'
  const spring = termMoment(2026, 0)
  const at = (hours: number) => new Date(spring + hours * 3_600_000)
  // A stored entry says that term `p` holds until the moment `nx`, in the zone `tz`.
  const stored = { tz: zone, p: 23, nx: spring }

  test('is that of the moment, in every year', () => {
    for (const year of [1970, 1999, 2026, 2027, 2050, 2099]) {
      for (const { i, name, ms } of jqYearTerms(year)) {
        const term = (minutes: number) => seasonalTerm(new Date(ms + minutes * 60_000), '', null, null).p
        // With nothing stored, the term is tested 16 minutes to either side of each change. `(i +
        // 23) % 24` is the term before, so that 0 is preceded by 23.
        expect([term(-16), term(16)], `${year} ${name}`).toEqual([(i + 23) % 24, i])
      }
    }
  })

  test('is the stored one to the very moment, and then the one after it', () => {
    // An offset of 0.01 hours is 36 seconds. After `nx` the term is `p + 1`, with 23 going on to
    // 0; starting from 11 gives 12, which shows that the entry was really used. Twenty days later
    // one more term has begun, hence 1. An entry from another zone, or with `p` outside 0 to 23,
    // is ignored, so the answer is 0.
    const cases: [Date, unknown, number][] = [
      [at(-0.01), stored, 23],
      [at(0.01), stored, 0],
      [at(0.01), { ...stored, p: 11 }, 12],
      [at(24 * 20), stored, 1],
      [at(1), { ...stored, tz: 'Asia/Shanghai', p: 11 }, 0],
      [at(1), { ...stored, p: 24 }, 0],
    ]
    for (const [date, given, p] of cases) expect(seasonalTerm(date, zone, given, null).p, JSON.stringify(given)).toBe(p)
  })

  test('is that of the hemisphere', () => {
    const now = spring + 3_600_000
    // The south is half a year away, so term 0 becomes 12. A stored `s` counts only for the same
    // zone, a known place overrides it, and a place noted 181 days ago no longer counts.
    const cases: [unknown, unknown, number][] = [
      [{ tz: zone, s: true }, undefined, 12],
      [{ tz: 'Asia/Shanghai', s: true }, undefined, 0],
      [undefined, { tz: zone, south: true, at: now }, 12],
      [{ tz: zone, s: true }, { tz: zone, south: false, at: now }, 0],
      [undefined, { tz: zone, south: true, at: now - 181 * 86_400_000 }, 0],
    ]
    for (const [given, place, p] of cases) {
      expect(seasonalTerm(new Date(now), zone, given, place).p, JSON.stringify([given, place])).toBe(p)
    }
  })
})

test('only real colours become accents', () => {
  const rules = accentRules({
    accent: { wood: { light: '#123456', dark: 'red}body{display:none' }, jieqi: { light: '#123456' } },
  })
  // The dark value would have closed the rule and begun another, so it yields nothing. `jieqi`
  // gets no rule even with a proper colour. The accent for `wood` also serves the mix on days
  // whose element is `mu`.
  expect(rules).toBe(':root:root[data-palette="wood"],:root:root[data-palette="mix"][data-mix-el="mu"]{--seal:#123456}')
  expect(accentRules({ accent: [] })).toBe('')
})
