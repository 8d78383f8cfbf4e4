/** The eight palaces: families of hexagrams that grow out of a doubled trigram. */
import { type Hexagram, linesOf, type Trigram, YI_ORD } from './trigrams.ts'

/**
 * The lines in which the members of a palace differ from its head, as bits, the bottom line first: one line more from
 * generation to generation, then the fourth line back (the wandering soul), then the lower three (the returning soul).
 */
const CHANGES = [0b000000, 0b000001, 0b000011, 0b000111, 0b001111, 0b011111, 0b010111, 0b010000]

const bits = (hexagram: Hexagram) => linesOf(hexagram).reduce((sum, line, i) => sum + (line << i), 0)

export function palaceOf(hexagram: Hexagram): Trigram {
  const own = bits(hexagram)
  return YI_ORD.find(head => CHANGES.includes(own ^ bits({ ...hexagram, lower: head, upper: head })))!
}

/** The stems of the trigrams as lower and as upper one. */
const STEMS: Readonly<Record<Trigram, readonly [inner: string, outer: string]>> = {
  乾: ['甲', '壬'],
  坤: ['乙', '癸'],
  震: ['庚', '庚'],
  巽: ['辛', '辛'],
  坎: ['戊', '戊'],
  离: ['己', '己'],
  艮: ['丙', '丙'],
  兑: ['丁', '丁'],
}

/** The hexagram's stems, such as 内甲外壬. */
export function naJia({ lower, upper }: Hexagram): string {
  return `内${STEMS[lower][0]}外${STEMS[upper][1]}`
}
