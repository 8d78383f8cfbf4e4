/** The relations card. */
export const stars = {
  '干 支 关 系': 'Stem–Branch Relations',
  天干: 'Stems',
  地支: 'Branches',
  整柱: 'Whole pillar',
  无: 'None',
}
