/** The language that a reading is written in, and the words that its chapters share. */
import { html, type Markup } from '../../base/html.ts'
import { QN_WX_EN, type ShiShen, type Wx } from '../../engine/elements.ts'
import { HP_GRP_EN, HP_SS_EN } from '../../engine/god_names.ts'
import { LEVEL_EN, type SsGroup, type StrengthLevel } from '../strength.ts'
import type { LABELS } from '../years.ts'

type Label = (typeof LABELS)[number]
const PILLAR: Readonly<Record<Label, string>> = { 年: 'year', 月: 'month', 日: 'day', 时: 'hour' }

export interface Voice {
  en: boolean
  /** What is said in the reading's language. */
  t<T>(zh: T, en: T): T
  wx(wx: Wx): string
  god(god: ShiShen | '日主' | ''): string
  group(group: SsGroup): string
  level(level: StrengthLevel): string
  /** 阳木, Yang Wood */
  master(day: { yy: '阳' | '阴'; wx: Wx }): string
  /** 年, year */
  pillar(label: string): string
  /** 年支子、日支寅; year branch 子 and day branch 寅 */
  branches(found: readonly { label: string; zhi: string }[]): Markup
  /** A list of words or of markup. */
  listed(entries: readonly (Markup | string)[]): Markup
  /** The number of a chapter: in English they are counted as they come. */
  no(numeral: string): string
}

/** Branches as they stand in a Chinese sentence. 未 is “not yet” too, 丑 “ugly”: beside one of them all stand in marks. */
export const marked = (zhis: readonly string[]): string[] =>
  zhis.some(zhi => /[未丑]/.test(zhi)) ? zhis.map(zhi => `「${zhi}」`) : [...zhis]

export function voiceOf(en: boolean): Voice {
  const t = <T>(zh: T, english: T): T => (en ? english : zh)
  const pillar = (label: string) => t(label, PILLAR[label as Label])
  const listed: Voice['listed'] = entries =>
    html`${entries.map((entry, i) => html`${i > 0 && t('、', i < entries.length - 1 ? ', ' : ' and ')}${entry}`)}`
  let chapters = 0
  return {
    en,
    t,
    pillar,
    wx: wx => t(wx, QN_WX_EN[wx]),
    god: god => t<string>(god, god === '日主' ? 'Self' : god && HP_SS_EN[god]),
    group: group => t<string>(group, HP_GRP_EN[group]),
    level: level => t<string>(level, LEVEL_EN[level]),
    master: ({ yy, wx }) => t(yy + wx, `${yy === '阳' ? 'Yang' : 'Yin'} ${QN_WX_EN[wx]}`),
    branches(found) {
      const signs = marked(found.map(({ zhi }) => zhi))
      return listed(found.map(({ label, zhi }, i) => t(`${label}支${signs[i]}`, `${pillar(label)} branch ${zhi}`)))
    },
    listed,
    no: numeral => t(numeral, String(++chapters)),
  }
}
