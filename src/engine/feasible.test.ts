/*
 * Holds the packed table of possible pillars against two independent sources: a fresh calculation
 * by the tool and 3000 charts of the engine. Between these, hand-checked cells of 1801 show how a
 * cell becomes hour masks and how a choice narrows the lists. The last test damages the data to
 * see that the checksum shuts every lookup.
 */
import { expect, test } from 'vitest'
import { feasibleCells } from '../../tools/feasible_cells.ts'
import { qwChartCore } from './core.ts'
import { QW_ZI_SECT } from './cycle.ts'
import { feasTable, QW_GZ_FEAS } from './feasible.ts'

const { cell, grid, pick, fits, mask, hourOf, i60 } = QW_GZ_FEAS

test('the table is the one that the solar terms give', () => {
  expect(feasibleCells(QW_GZ_FEAS.y0, QW_GZ_FEAS.y1)).toBe(QW_GZ_FEAS.d)
  expect([QW_GZ_FEAS.ok, QW_GZ_FEAS.sect, QW_GZ_FEAS.n]).toEqual([true, QW_ZI_SECT, 3588])
})

test('cells and masks', () => {
  expect(cell(1801, 0)).toEqual({ d0: 5, h0: 7, n: 31, h1: 4 })
  expect(cell(1801, 11)).toEqual({ d0: 41, h0: 4, n: 30, h1: 10 })
  expect([cell(1800, 0), cell(2100, 0), cell(1801, 12), grid(2100)]).toEqual([null, null, null, null])
  const year = grid(1801)
  // The month runs from day 5 to day 35. It opens at hour 7, which leaves bits 7 to 11 (0xf80),
  // and closes with hour 4, which leaves bits 0 to 4 (0x1f).
  expect([4, 5, 6, 34, 35, 36].map(day => mask(year, 0, day))).toEqual([0, 0xf80, 0xfff, 0xfff, 0x1f, 0])
  // The next month starts on the same day at hour 4, so bit 4 is set in both months.
  expect(mask(year, 1, 35)).toBe(0xff0)
  expect(mask(null, 0, 5)).toBe(0)
})

test('what fits a choice', () => {
  const year = grid(1801)
  const hours = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, i) => from + i)
  expect(pick(year, -1, 5, -1)).toMatchObject({ m: [0, 1, 2, 3, 5, 7, 9, 11], t: hours(0, 11), days: 8, hours: 78 })
  // Choosing month 0 cuts the hours to 7 to 11 but leaves the month list as it was, since a list
  // ignores its own choice.
  expect(pick(year, 0, 5, -1)).toMatchObject({ m: [0, 1, 2, 3, 5, 7, 9, 11], t: hours(7, 11), days: 1, hours: 5 })
  // 29 full days of 12 hours and two end days of 5 make 358.
  expect(pick(year, 0, -1, -1)).toMatchObject({ days: 31, hours: 358 })
  expect(pick(year, -1, 1, 0)).toMatchObject({ m: [], days: 0 })
  expect([fits(year, 0, 5, 7), fits(year, 0, 5, 6), fits(null, -1, -1, -1)]).toEqual([true, false, false])
})

test('every chart of the engine is in the table', () => {
  for (let i = 0; i < 3000; i++) {
    // The births are spread by arithmetic, not by chance, so a failure repeats. Years 1802 to 2098
    // keep the pillar year inside the table even for a birth before the year's pillar changes.
    const at = (i * 48_271) % 2_147_483_647
    const birth = { y: 1802 + (at % 297), m: 1 + (at % 12), d: 1 + (i % 28), h: i % 24, mi: at % 60 }
    const [year, month, day, hour] = qwChartCore(birth)!.gz.map(pillar =>
      i60('甲乙丙丁戊己庚辛壬癸'.indexOf(pillar[0]!), '子丑寅卯辰巳午未申酉戌亥'.indexOf(pillar[1]!)),
    ) as [number, number, number, number]
    // The year pillar decides whether a birth early in the year still belongs to the year before.
    const pillarYear = (year + 4) % 60 === birth.y % 60 ? birth.y : birth.y - 1
    const open = mask(grid(pillarYear), (month + 10) % 12, day)
    if (!(open & (1 << (hour % 12))) || hourOf(day, hour % 12) !== hour) expect.fail(JSON.stringify(birth))
  }
})

test('a damaged table answers nothing', () => {
  // The first cell packs to 27712, less than 36 cubed, so its first digit is 0 and writing 1
  // really changes the data. The length stays right, which leaves the checksum to notice.
  const damaged = feasTable({ ...QW_GZ_FEAS, d: `1${QW_GZ_FEAS.d.slice(1)}` })
  expect([damaged.ok, damaged.cell(1801, 0), damaged.grid(1801)]).toEqual([false, null, null])
})
