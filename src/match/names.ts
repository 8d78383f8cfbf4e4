/** What the screens and the report call things alike. */
import { wxOf } from '../engine/elements.ts'
import type { HePanPerson } from '../engine/match/types.ts'
import { LEVEL_EN, type StrengthLevel, strength } from '../reading/strength.ts'

/** How strong somebody's day master stands. */
export const levelOf = ({ dg, g, z }: HePanPerson): StrengthLevel => strength(dg, g, z).level
export const levelText = (level: StrengthLevel, en: boolean): string => (en ? LEVEL_EN[level] : level)

/** The stems or branches that a Chinese label names. */
export const charsOf = (label: string): string =>
  Array.from(label)
    .filter(char => wxOf(char))
    .join('')
