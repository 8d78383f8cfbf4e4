/** The classics library and the reading list. */
export const library = {
  '五行根基 + 命理典籍 · 原文摘自公有领域古籍': 'Wu Xing foundations + destiny classics · public-domain texts',
  '五 行 根 基': 'Five Elements Foundations',
  '命 理 典 籍': 'Destiny Classics',
  '以上为五行入门经典，引文供学习参考。': 'Introductory Wu Xing classics; quotations are for study reference.',
  '‹ 上一条': '‹ Previous',
  '下一条 ›': 'Next ›',
  '制成书卡 · 分享': 'Make a Card · Share',
}

/**
 * The title 五行智慧 · 必读书目 also stands in `contents` of `learn.ts`. Change its English in both
 * places, or the test for one English text per Chinese text fails.
 */
export const readingList = {
  '五行智慧 · 必读书目': 'Wu Xing · Essential Reading',
  '五行思想的基础与精髓 · 五部书，一条入门路径': 'The foundations of Wu Xing thought · five books, one path in',
}
