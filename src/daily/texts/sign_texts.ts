/**
 * What the daily sign says in Chinese; `english.ts` has the same in English.
 *
 * `day_lines.txt`: pillar | line. The sixty pillars in their order. 51 to 70 characters; 47 of the lines name the day's
 * nayin, the others speak of its picture. Each comes back every 60 days: no season, weather, weekday or time of day.
 *
 * `quotations.txt`: quotation | its meaning in plain words | 《book·chapter》. 62 of them, one a day in this order. 5 to 33
 * and 17 to 48 characters. The quotations are checked against their sources; whoever writes the meanings leaves them.
 *
 * `blessings.txt`: id | mood | text. 24 for each element, 44 to 68 characters. In the 16 that begin with "{nick}，" the
 * reader's name stands there, or 你; 26 name a nayin, but never as today's. Ids and moods stay as they are.
 */
import { QN_WX, type Wx } from '../../engine/elements.ts'
import blessings from './blessings.txt?raw'
import dayLines from './day_lines.txt?raw'
import quotations from './quotations.txt?raw'
import { rows } from './rows.ts'

/** A quotation, its meaning, and where it stands. */
export interface DailyQuote {
  q: string
  v: string
  p: string
}

export interface Blessing {
  id: string
  /** The element that it speaks to. */
  wx: Wx
  mood: string
  /** It holds the place for the reader's name. */
  tpl: boolean
  text: string
}

/** The line of each day pillar. */
export const GZDAY: Readonly<Record<string, string>> = Object.fromEntries(rows(dayLines))

export const GZQUOTES: readonly DailyQuote[] = rows(quotations).map(([q = '', v = '', p = '']) => ({ q, v, p }))

export const GZBLESS: readonly Blessing[] = rows(blessings).map(([id = '', mood = '', text = '']) => ({
  id,
  wx: QN_WX.find(wx => wx === id.charAt(1))!,
  mood,
  tpl: text.includes('{nick}'),
  text,
}))
