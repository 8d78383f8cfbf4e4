/** The whole reading as markup: for the page, for paper, and as the service keeps it. */
import { html, type Markup, raw } from '../../base/html.ts'
import { analyze, type BaojieAnalysis } from '../analyze.ts'
import type { ReadingInput } from '../input.ts'
import type { Wording } from '../wording.ts'
import { secHealth, secMingXiang, secRel } from './chart_chapters.ts'
import { noHour, opening, secClose, secCover } from './cover.ts'
import { secGui } from './day_master.ts'
import { smallIn, type Told, youngIn } from './parts.ts'
import { secFamous, secPortrait, secSocial, secSummary, secTrait, secWords } from './person_chapters.ts'
import BJ_CSS from './reading.css?raw'
import { voiceOf } from './voice.ts'
import { wordingRows } from './wording_rows.ts'
import { secLuck, secYears } from './year_chapters.ts'

/** A reading keeps its language on every page. */
const wrap = ({ lang }: ReadingInput, content: Markup) =>
  html`<style id="bj-style">${raw(BJ_CSS)}</style><div class="bj-wrap" lang="${lang === 'en' ? 'en' : 'zh-Hans'}">${content}</div>`

/**
 * Writes a reading. The wording is in its language; without wording every chapter has a text of its own to fall back on.
 * `sign`: who signs the last page.
 */
export function render(
  input: ReadingInput,
  wording: Partial<Wording> | null,
  sign = '',
): { html: Markup; analysis: BaojieAnalysis } {
  const read = analyze(input)
  const voice = voiceOf(input.lang === 'en')
  const { year, birthYear } = read.meta
  const young = !input.grown && youngIn(year, birthYear)
  const told: Told = { input, read, words: wordingRows(wording, young), voice, young, small: smallIn(year, birthYear) }
  const chapters = [
    secGui,
    secRel,
    secFamous,
    secPortrait,
    secTrait,
    secSocial,
    secMingXiang,
    secHealth,
    secYears,
    secLuck,
    secWords,
    secSummary,
  ]
  return {
    html: wrap(
      input,
      html`${secCover(read, voice, input.jieqi)}${opening(told)}${input.hu && noHour(voice)}${chapters.map(write => write(told))}${secClose(told, sign)}`,
    ),
    analysis: read,
  }
}

/** The cover alone, while the rest is being written; `below` stands under it. */
export function renderCover(input: ReadingInput, below: Markup): Markup {
  return wrap(input, html`${secCover(analyze(input), voiceOf(input.lang === 'en'), input.jieqi)}${below}`)
}
