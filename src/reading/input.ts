/** What a reading is written from, and how it follows from a chart. */
import type { Gender } from '../engine/chart_input.ts'
import type { WordingLanguage } from './wording.ts'

export interface LuckEntry {
  /** The pillar. */
  gz: string
  /** By the nominal age: 1 in the year of birth. */
  startAge: number
  startYear?: number
}

/** Somebody known who has the same pillars. */
export interface FamousMatch {
  name: string
  /** Who they were, in one line. */
  brief: string
  cat: string
  /** The hour pillar is the same too. */
  sameTime: boolean
  /** Their pillars as they are shown. */
  bazi: string
}

export interface ReadingInput {
  name: string
  gender: Gender
  /** By the birthplace's clock; null for a chart without a date. */
  birthYear: number | null
  /** They have turned 18, which the years alone may leave open. */
  grown?: true
  /** The year that the reading speaks of, and its pillar. */
  year: number
  lnGan: string
  lnZhi: string
  /** Year to hour; three of each when the hour is unknown. */
  gans: string[]
  zhis: string[]
  hu: boolean
  dayGan: string
  /** Empty for a chart without a date. */
  daYun: LuckEntry[]
  /** Whether hidden combinations are listed. */
  showAnhe: boolean
  /** At most six are shown; none when the library is switched off. */
  famousMatch: FamousMatch[] | null
  /** The solar term of the birth: its drawing is printed on the cover. */
  jieqi?: string
  /** What it is written in: Chinese unless it says otherwise. */
  lang?: WordingLanguage
}

/** A chart as a reading needs it. */
export interface ReadChart {
  /** Year to hour; that of the hour is left out of the reading when `hu` is set. */
  gz4: readonly string[]
  gender: Gender
  hu: boolean
  birthYear: number | null
  grown?: boolean
  luck: readonly LuckEntry[]
  jieqi?: string
}

type About = Pick<ReadingInput, 'name' | 'showAnhe' | 'famousMatch' | 'lang'>

export function readingInput(
  { gz4, gender, hu, birthYear, grown, luck, jieqi }: ReadChart,
  { year, gan, zhi }: { year: number; gan: string; zhi: string },
  about: About,
): ReadingInput {
  const known = gz4.slice(0, hu ? 3 : 4)
  return {
    ...about,
    gender,
    hu,
    birthYear,
    ...(grown && { grown }),
    year,
    lnGan: gan,
    lnZhi: zhi,
    gans: known.map(pillar => pillar.charAt(0)),
    zhis: known.map(pillar => pillar.charAt(1)),
    dayGan: known[2]!.charAt(0),
    daYun: luck.map(({ gz, startAge, startYear }) => ({ gz, startAge, startYear })),
    ...(jieqi && { jieqi }),
  }
}

/** The pillars as lists show them, "—" for an unknown hour. */
export function pillarsText({ gans, zhis }: Pick<ReadingInput, 'gans' | 'zhis'>): string {
  return [0, 1, 2, 3].map(i => (gans[i] ? gans[i] + zhis[i]! : '—')).join(' ')
}
