/**
 * English for the labels of a chart board, by their Chinese text.
 */
export const bar = {
  '原局 · 大运': 'Natal · Luck',
  流年: 'Years',
  对比盘分页: 'Pages of the board',
  更多: 'More',
}
