/**
 * What the daily sign says on English pages, which alone load it: a line for every Chinese one, `key | text`. Days have the
 * key of their pillar, blessings their id, and quotations are their own key. None of the lines needs the reader's name.
 * They are written anew from the same picture, in up to 200 characters.
 */
import { sourceEn } from '../content/english_sources.ts'
import blessings from './english/blessings.txt?raw'
import dayLines from './english/day_lines.txt?raw'
import quotations from './english/quotations.txt?raw'
import { rows } from './rows.ts'
import { type DailyQuote, GZBLESS, GZDAY } from './sign_texts.ts'

const table = (text: string) => new Map(rows(text) as [string, string][])

export const LINES = table(dayLines + blessings)
export const QUOTATIONS = table(quotations)

/** The line for a Chinese one; for one of an earlier version the line of the day. */
export function lineEn(chinese: string, pillar: string): string {
  const key = Object.keys(GZDAY).find(day => GZDAY[day] === chinese) ?? GZBLESS.find(({ text }) => text === chinese)?.id
  return LINES.get(key ?? pillar)!
}

/** The translation, with the original in the place of its meaning. */
export const quoteEn = ({ q, p }: DailyQuote): DailyQuote => ({ q: QUOTATIONS.get(q)!, v: q, p: sourceEn(p) })
