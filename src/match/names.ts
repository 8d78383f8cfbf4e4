/** What the screens and the report call things alike. */
import { wxOf } from '../engine/elements.ts'
import type { GodGroup } from '../engine/match/lookups.ts'
import type { HePanPerson } from '../engine/match/types.ts'
import { type StrengthLevel, strength } from '../reading/strength.ts'

export const HP_GRP_EN: Readonly<Record<GodGroup, string>> = {
  ...{ 比劫: 'Peers', 食伤: 'Output', 财: 'Wealth', 官杀: 'Power', 印: 'Resource' },
}

const LEVELS: Readonly<Record<StrengthLevel, string>> = {
  ...{ 偏强: 'strong', 中和偏强: 'fairly strong', 中和: 'balanced', 中和偏弱: 'fairly weak', 偏弱: 'weak' },
}

/** How strong somebody's day master stands. */
export const levelOf = ({ dg, g, z }: HePanPerson): StrengthLevel => strength(dg, g, z).level
export const levelText = (level: StrengthLevel, en: boolean): string => (en ? LEVELS[level] : level)

/** The stems or branches that a Chinese label names. */
export const charsOf = (label: string): string =>
  Array.from(label)
    .filter(char => wxOf(char))
    .join('')
