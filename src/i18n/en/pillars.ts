/** Charts from four known pillars. */
export const entry = {
  四柱: 'Four pillars',
  年份: 'Year',
  '年柱对应年份（立春起）': 'Years of this pillar (from early February)',
  '※ 南半球出生：月柱按南半球规则取，年、日、时柱不变。':
    '※ Born in the southern hemisphere: the month pillar follows the southern rule; the other pillars stay.',
}

/**
 * The English names 1801 to 2099 where the key says only “this range”, so a change to the range
 * searched has to be carried over here by hand.
 */
export const births = {
  '该范围内无匹配的公历日期（此组合可能不存在）。':
    'No date from 1801 to 2099 has these pillars; they may never occur together.',
  阳历: 'Solar',
  阴历: 'Lunar',
  所选时间: 'Selected',
  只看四柱: 'Pillars only',
  '这个日期与所填四柱对不上，请重新选择': 'This date does not have the pillars entered. Please choose again.',
  '‹ 返回修改': '‹ Back to the form',
}
