/** What the ten gods stand for. The texts are loaded with whoever shows them. */
import type { ShiShen } from '../engine/elements.ts'
import texts from './texts/ten_gods.txt?raw'

export interface TenGodTexts {
  readonly n: ShiShen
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
    const [n = '', rel = '', one = '', g = '', bad = '', q = ''] = line.split(' | ')
    return { n: n as ShiShen, rel, one, g, bad, q }
  })
