/*
 * Checks which holidays a date yields, from the built-in table, from the law for later years and
 * from the site's configuration. The lookup asks `QC.siteCfg` anew at each call, and the spy set
 * up before each test answers with the shared variable `site`. A test therefore sets `site` first
 * and then asks through `on`, which boils each result down to one string. Comparing whole arrays
 * also checks the order of the regions and that nothing else is reported.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { addDays } from '../../calendar/dates.ts'
import { QC } from '../../cloud/client.ts'
import type { SiteConfig } from '../../cloud/site_config.ts'
import { siteConfig } from '../../cloud/site_config.ts'
import { hlHolOn, hlHolRegions } from './holidays.ts'

let site: SiteConfig = {}
beforeEach(() => {
  // A configuration left by the test before would otherwise still hold; with an empty one the
  // lookup falls back to `cn` alone.
  site = {}
  // The arrow function reads `site` when it is called, so a test may assign a new object
  // afterwards and need not spy again.
  vi.spyOn(QC, 'siteCfg').mockImplementation(() => site)
})
afterEach(() => {
  vi.restoreAllMocks()
})

/**
 * Takes numbers without padding; `hlHolOn` pads them itself before it compares them with the
 * table's dates.
 */
const on = (y: number, m: number, d: number) =>
  hlHolOn(y, m, d).map(({ rg, zh, off }) => `${rg} ${off ? '休' : '班'} ${zh}`)

test('built in: mainland China, with its working days', () => {
  expect(on(2026, 10, 1)).toEqual(['cn 休 国庆节'])
  expect(on(2026, 10, 10)).toEqual(['cn 班 国庆节调休上班'])
  // The day after the span 10-01 to 10-07: a span includes its last day but nothing beyond it, and
  // an ordinary day gives an empty list.
  expect(on(2026, 10, 8)).toEqual([])
})

test('a year without an announced plan has the days off that the law names', () => {
  // 2027 is no leap year, so offsets 0 to 364 run from 1 January to 31 December and the expected
  // list accounts for the whole year.
  const days = Array.from({ length: 365 }, (_, i) => addDays({ y: 2027, m: 1, d: 1 }, i))
  const off = days.flatMap(({ m, d }) => on(2027, m, d).map(text => `${m}-${d} ${text}`))
  // Spring Festival starts on the eve: the lunar year begins on 2-6, one day less is 2-5, and four
  // days reach 2-8. No 班 stands here, since `daysOffByLaw` leaves `work` empty.
  expect(off).toEqual([
    '1-1 cn 休 元旦',
    ...['2-5', '2-6', '2-7', '2-8'].map(day => `${day} cn 休 春节`),
    '4-5 cn 休 清明节',
    '5-1 cn 休 劳动节',
    '5-2 cn 休 劳动节',
    '6-9 cn 休 端午节',
    '9-15 cn 休 中秋节',
    ...['10-1', '10-2', '10-3'].map(day => `${day} cn 休 国庆节`),
  ])
  // half of a plan that was announced long ago would mislead
  expect(on(2025, 10, 1)).toEqual([])
})

test('the configuration names the regions, in their order', () => {
  // `de` has no entry in `REGIONS` and yields nothing. `hlHolRegions` keeps repeated codes, so
  // that `hk` comes once depends on `siteConfig`.
  site = siteConfig({ holidays: { on: ['hk', 'cn', 'de', 'hk'] } })
  expect(on(2026, 6, 19)).toEqual(['hk 休 端午节', 'cn 休 端午节'])
  // Holidays configured without `on` mean no regions at all; the fallback to `cn` applies only
  // where `holidays` itself is absent.
  site = siteConfig({ holidays: { extra: {} } })
  expect([hlHolRegions(), on(2026, 10, 1)]).toEqual([[], []])
})

test('a configured year replaces the built-in one whole', () => {
  // The second span runs over the turn of the year and so matches no day: 12-31 is not before
  // 12-30, but as text it comes after 01-02.
  const off = [
    ['5-1', '5-3', '劳动节', 'Labour Day'],
    ['12-30', '01-02', '跨年', 'Turn of the year'],
    ['02-30', '02-31', 1, 'x'],
  ]
  const extra = { cn: { 2026: { off }, 2027: { off, work: 'x' } }, de: { 2026: { off } }, x1: { 2026: { off } } }
  site = siteConfig({ holidays: { on: ['cn', 'de'], extra } })
  // Reading a configuration that was already read must change nothing.
  expect(siteConfig(site)).toEqual(site)
  // National Day is gone although the built-in 2026 has it, because the configured year is not
  // merged with the table. In 2027 the configured year likewise comes before the days that the law
  // names.
  expect([on(2026, 5, 2), on(2027, 5, 1), on(2026, 10, 1), on(2026, 12, 31)]).toEqual([
    ['cn 休 劳动节'],
    ['cn 休 劳动节'],
    [],
    [],
  ])
})
