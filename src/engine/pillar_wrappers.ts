/** Luck, annual and monthly pillars with the methods that tables, boards and documents read them by. */
import { type Pillar, stemOf, yearPillar } from '../calendar/ganzhi.ts'
import { monthName } from '../calendar/lunar.ts'
import type { LuckPillar } from './core_types.ts'
import { gzMonths } from './cycle.ts'

export interface MonthWrapper {
  /** 0 for the 寅 month. */
  getIndex(): number
  /** 正, 二 … 冬, 腊. */
  getMonthInChinese(): string
  /** Always the northern form. */
  getGanZhi(): Pillar
}

export interface YearWrapper {
  getYear(): number
  getAge(): number
  getIndex(): number
  getGanZhi(): Pillar
  getLiuYue(): MonthWrapper[]
}

export interface LuckWrapper {
  getIndex(): number
  /** In the form of the chart's hemisphere. */
  getGanZhi(): Pillar
  getStartYear(): number
  getEndYear(): number
  getStartAge(): number
  getEndAge(): number
  /** The ten years of the pillar. */
  getLiuNian(): YearWrapper[]
  readonly _d: LuckPillar
}

/** A year by its number alone; its pillar stands for the whole Gregorian year. */
export function ppLiuNianObj(year: number, age: number, index: number): YearWrapper {
  const pillar = yearPillar(year)
  return Object.freeze({
    getYear: () => year,
    getAge: () => age,
    getIndex: () => index,
    getGanZhi: () => pillar,
    getLiuYue: () => Array.from({ length: 12 }, (_, i) => ppLiuYueObj(pillar, i)),
  })
}

/** A month of a year pillar, 0 being the 寅 month. */
function ppLiuYueObj(year: Pillar, index: number): MonthWrapper {
  return Object.freeze({
    getIndex: () => index,
    getMonthInChinese: () => monthName(index + 1),
    getGanZhi: () => gzMonths(stemOf(year))[index]!,
  })
}

/** The luck pillars of a schedule; none for no schedule. */
export function ppDaYunObjs(luck: { readonly dayun: readonly LuckPillar[] } | null | undefined): LuckWrapper[] {
  return (luck?.dayun ?? []).map(entry =>
    Object.freeze({
      getIndex: () => entry.index,
      getGanZhi: () => entry.gz,
      getStartYear: () => entry.startYear,
      getEndYear: () => entry.endYear,
      getStartAge: () => entry.startAge,
      getEndAge: () => entry.endAge,
      getLiuNian: () => Array.from({ length: 10 }, (_, k) => ppLiuNianObj(entry.startYear + k, entry.startAge + k, k)),
      _d: entry,
    }),
  )
}
