/** The ten gods and their groups in English, where they stand in running text: without marks for where they may be parted. */
import type { ShiShen } from './elements.ts'
import type { GodGroup } from './match/lookups.ts'

export const HP_SS_EN: Readonly<Record<ShiShen, string>> = {
  比肩: 'Friend',
  劫财: 'Rob Wealth',
  食神: 'Eating God',
  伤官: 'Hurting Officer',
  偏财: 'Indirect Wealth',
  正财: 'Direct Wealth',
  七杀: 'Seven Killings',
  正官: 'Direct Officer',
  偏印: 'Indirect Resource',
  正印: 'Direct Resource',
}

export const HP_GRP_EN: Readonly<Record<GodGroup, string>> = {
  比劫: 'Peers',
  食伤: 'Output',
  财: 'Wealth',
  官杀: 'Power',
  印: 'Resource',
}
