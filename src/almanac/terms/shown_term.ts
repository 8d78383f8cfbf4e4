/** A solar term as the page shows it: its name, texts and month in the hemisphere and language of the reader. */
import { PENTADS } from '../../calendar/pentads.ts'
import { QW_JQ_DEG, QW_JQ_IDS, type SolarTermEntry } from '../../calendar/terms.ts'
import { gzSouthMonth } from '../../engine/cycle.ts'
import { jqFmt, termZone, type ZonedMomentText } from '../../engine/term_zone.ts'
import { EN_MONTHS } from '../../i18n/en_names.ts'
import { qnEn } from '../../i18n/lang.ts'
import { type TermNames, termNames } from './term_names.ts'
import { TERM_TEXTS } from './term_texts.ts'

export interface TermInfo {
  intro: string
  sanhou: readonly string[]
  classic: string
  /** Empty where the quotation names its source itself. */
  classicSrc: string
  life: string
}

export interface ShownTerm extends TermNames {
  info: TermInfo
}

export const SEASONS_EN = { 春: 'Spring', 夏: 'Summer', 秋: 'Autumn', 冬: 'Winter' } as const

const SOURCE = '《月令七十二候集解》'
const SOURCE_EN = 'Collected Explanations of the Seventy-Two Pentads'

/** The term as the given hemisphere reads it; by default that of the terms' zone. */
export function jqShown(term: SolarTermEntry, south?: boolean): ShownTerm {
  const names = termNames(term, south)
  return { ...names, info: infoOf(names.idx, QW_JQ_DEG[term.i]!) }
}

/** The texts of a term, with the longitude that the Sun reaches: in the south it is the opposite one. */
function infoOf(index: number, degrees: number): TermInfo {
  const { intro, classic, life } = TERM_TEXTS[QW_JQ_IDS[index]!]
  const en = qnEn()
  return {
    intro: en ? `The Sun reaches ${degrees}°, ${intro[1]}` : `太阳到达黄经 ${degrees}°，${intro[0]}`,
    sanhou: pentadsOf(index),
    classic: en ? `${SOURCE_EN}: ‘${classic[1]}’` : classic[0],
    classicSrc: en ? '' : SOURCE,
    life: en ? life[1] : life[0],
  }
}

/** The three pentads of a term, in the page's language. */
export const pentadsOf = (index: number): readonly string[] =>
  qnEn() ? TERM_TEXTS[QW_JQ_IDS[index]!].pentads : PENTADS[index]!

/** The pillar of the month that a term begins or falls in, as the terms' hemisphere has it. */
export function jqMonthGZ(term: SolarTermEntry): string {
  return termZone().south ? gzSouthMonth(term.gz) : term.gz
}

/** A moment's day: Feb 4. */
export function jqMdEn({ date }: Pick<ZonedMomentText, 'date'>): string {
  const [, month, day] = date.split('-')
  return `${EN_MONTHS[Number(month) - 1]} ${Number(day)}`
}

/** The day in the page's language: 2月4日 or Feb 4. */
export function dayLabel(at: ZonedMomentText): string {
  return qnEn() ? jqMdEn(at) : at.md
}

/** The term's moment in Beijing to the nearest minute, YYYY-MM-DD HH:MM. */
export function jqBjMin(term: SolarTermEntry): string {
  const { date, time } = jqFmt(term.ms + 30_000, 'Asia/Shanghai')
  return `${date} ${time.slice(0, 5)}`
}
