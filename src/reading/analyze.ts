/** Reads a chart: everything that a report says follows from this record. */
import { BRANCHES, mod, STEMS } from '../calendar/ganzhi.ts'
import type { Gender } from '../engine/chart_input.ts'
import { type ShiShen, shiShen, WX_COLOR, type Wx, wxOf } from '../engine/elements.ts'
import type { ReadingInput } from './input.ts'
import {
  type BranchRelations,
  findRoots,
  findTransparent,
  type Root,
  type Shown,
  type StemRelations,
  scanGanRels,
  scanZhiRels,
} from './relations.ts'
import {
  type DayMasterStrength,
  type ElementShares,
  type GodTally,
  hiddenOf,
  ssTally,
  strength,
  wuxingDist,
} from './strength.ts'
import {
  type BeforeLuck,
  type Climate,
  LABELS,
  type LuckReading,
  liunian,
  locateDaYun,
  tiaohou,
  type YearReading,
} from './years.ts'

type Polarity = '阳' | '阴'

/**
 * One column of the chart. A missing pillar has "—" for its characters, '' for what derives from
 * them and no hidden stems, so four columns can be shown even without the hour.
 */
export interface ReadPillar {
  label: (typeof LABELS)[number]
  /** "—" when the pillar is missing. */
  gan: string
  zhi: string
  ganWx: Wx | ''
  zhiWx: Wx | ''
  ganYY: Polarity | ''
  zhiYY: Polarity | ''
  ganSS: ShiShen | '日主' | ''
  /**
   * The stems hidden in the branch; `w` is their share as a fraction, from tenths.
   */
  zhiCang: { gan: string; wx: Wx; ss: ShiShen | ''; w: number }[]
  missing?: true
}

export interface BaojieAnalysis {
  meta: {
    name: string
    gender: Gender
    zao: '乾造' | '坤造'
    sex: '男' | '女'
    birthYear: number | null
    baziStr: string
    year: number
  }
  day: { gan: string; wx: Wx; yy: Polarity; color: string; zhi: string; zhiWx: Wx; gz: string }
  pillars: ReadPillar[]
  strength: DayMasterStrength
  roots: Root[]
  dayRooted: boolean
  /**
   * Some root weighs at least 0.6, the same limit from which `findRoots` calls a root 本气根.
   */
  rootStrong: boolean
  transparent: Shown[]
  ganRels: StemRelations
  zhiRels: BranchRelations
  dist: ElementShares
  tally: GodTally
  tiaohou: Climate | null
  liunian: YearReading
  dayun: { list: LuckReading[]; current: LuckReading | BeforeLuck | null }
}

/** Whoever calls has at least the pillars of year, month and day. */
export function analyze(input: ReadingInput): BaojieAnalysis {
  const { gans, zhis, gender, birthYear } = input
  // An empty `dayGan` falls back to the stem of the third pillar; everything relative to the day
  // master is worked out from this one value.
  const dayGan = input.dayGan || gans[2]!
  const dayZhi = zhis[2]!
  const wx = wxOf(dayGan)!
  const roots = findRoots(dayGan, zhis, LABELS)
  // A year of 0 counts as not given and becomes the current one.
  const year = input.year || new Date().getFullYear()
  const list = input.daYun.map(({ gz, startAge, startYear }): LuckReading => {
    const gan = gz.charAt(0)
    return { gz, gan, zhi: gz.charAt(1), startAge, startYear, ss: shiShen(dayGan, gan) }
  })
  const male = gender === 1
  // `pillars` runs over the four labels and so always has four entries, while the other parts get
  // the characters as they came, three without an hour. A year without its own pillar gets it from
  // `year - 4`, as the year 4 opens a cycle with 甲子: 2026 gives 2022, remainders 2 and 6, hence
  // 丙午.
  return {
    meta: {
      name: input.name || '命主',
      gender,
      birthYear,
      year,
      zao: male ? '乾造' : '坤造',
      sex: male ? '男' : '女',
      baziStr: gans.map((stem, i) => stem + zhis[i]!).join(' '),
    },
    day: {
      gan: dayGan,
      wx,
      yy: polarity(dayGan),
      color: WX_COLOR[wx],
      zhi: dayZhi,
      zhiWx: wxOf(dayZhi)!,
      gz: dayGan + dayZhi,
    },
    pillars: LABELS.map((label, i) => readPillar(dayGan, label, gans[i], zhis[i])),
    strength: strength(dayGan, gans, zhis),
    roots,
    dayRooted: roots.length > 0,
    rootStrong: roots.some(({ weight }) => weight >= 0.6),
    transparent: findTransparent(gans, zhis, LABELS, LABELS),
    ganRels: scanGanRels(gans, LABELS),
    zhiRels: scanZhiRels(zhis, LABELS),
    dist: wuxingDist(gans, zhis),
    tally: ssTally(dayGan, gans, zhis),
    tiaohou: tiaohou(zhis[1]),
    liunian: liunian(
      dayGan,
      gans,
      zhis,
      input.lnGan || STEMS[mod(year - 4, 10)]!,
      input.lnZhi || BRANCHES[mod(year - 4, 12)]!,
    ),
    dayun: { list, current: locateDaYun(list, year, birthYear) },
  }
}

/** Every other stem and branch is yang, the first among them. */
function polarity(char: string): Polarity {
  const at = STEMS.indexOf(char as never)
  // Stems and branches share no character, so a miss among the stems means a branch. 乙 is at 1 and
  // gives 阴, 子 at 0 gives 阳. The character has to be in one of the two lists.
  return (at < 0 ? BRANCHES.indexOf(char as never) : at) % 2 ? '阴' : '阳'
}

function readPillar(
  dayGan: string,
  label: ReadPillar['label'],
  gan: string | undefined,
  zhi: string | undefined,
): ReadPillar {
  // One absent half makes the whole pillar missing.
  if (!gan || !zhi) {
    const none = { ganWx: '', zhiWx: '', ganYY: '', zhiYY: '', ganSS: '', zhiCang: [] } as const
    // `as const` makes the list in `none` readonly, so a fresh one replaces it to fit the type.
    return { label, gan: '—', zhi: '—', ...none, zhiCang: [], missing: true }
  }
  // The day stem is what the others are compared with, so it gets the mark 日主 instead of a
  // relation to itself.
  return {
    label,
    gan,
    zhi,
    ganWx: wxOf(gan)!,
    zhiWx: wxOf(zhi)!,
    ganYY: polarity(gan),
    zhiYY: polarity(zhi),
    ganSS: label === '日' ? '日主' : shiShen(dayGan, gan),
    zhiCang: hiddenOf(zhi).map(([stem, tenths]) => ({
      gan: stem,
      wx: wxOf(stem)!,
      ss: shiShen(dayGan, stem),
      w: tenths / 10,
    })),
  }
}
