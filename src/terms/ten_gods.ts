/** What the ten gods stand for. The texts are loaded with whoever shows them. */
import type { ShiShen } from '../engine/elements.ts'
import { qnT } from '../i18n/lang.ts'
import texts from './texts/ten_gods.txt?raw'

export interface TenGodTexts {
  readonly n: ShiShen
  /** Its English name on English pages. */
  readonly name: string
  /** The relation to the day master, with a gloss in brackets. */
  readonly rel: string
  /** The god in one line. */
  readonly one: string
  /** Its strengths. */
  readonly g: string
  /** What an excess of it brings. */
  readonly bad: string
  /** Kin and people. */
  readonly q: string
}

export const SHISHEN: readonly TenGodTexts[] = texts
  .trim()
  .split('\n')
  .map(line => {
    const [n, ...words] = line.split(' | ')
    const [name = '', rel = '', one = '', g = '', bad = '', q = ''] = qnT(['', ...words], words.slice(5))
    return { n: n as ShiShen, name, rel, one, g, bad, q }
  })
