/** The five-element quiz. */
export const picture = {
  '分 享 我 的 五 行': 'SHARE MY WU XING',
  保存图片: 'Save Image',
  '长按 / 右键图片即可保存 · 分享给朋友，邀 TA 一起青梧':
    'Long-press / right-click the image to save · share it and invite friends to QingWu Dao',
}

/**
 * The total of 20 is written out in both the counter and the line about first instinct; a quiz of
 * another length needs both changed, keys included.
 */
export const question = {
  '第 1 / 20 问': 'Question 1 / 20',
  五行能量: 'Wu Xing Energy',
  '青梧道 · 五行能量': 'QingWu Dao · Wu Xing Energy',
  '凭第一直觉作答 · 共 20 问 · 约 3 分钟': 'First instinct · 20 questions · ~3 min',
  返回首页: 'Back to Home',
  '返回首页？': 'Back to home?',
  '本次作答不会保存，下次进入将重新开始。': 'Your answers will not be saved; the quiz restarts next time.',
  继续作答: 'Keep Going',
}

/**
 * Spaces between the characters of a heading are part of its key. Two sentences are split into
 * halves: the no-break space closing the first half keeps “what matters is” apart from “flow and
 * balance.”
 */
export const result = {
  '你 的 五 行 能 量': 'YOUR WU XING ENERGY',
  '五 行 全 览': 'WU XING OVERVIEW',
  你的天赋: 'Your Gifts',
  成长课题: 'Growth Areas',
  '需 要 滋 养 的 一 行': 'THE ELEMENT TO NOURISH',
  如何调和: 'How to Balance',
  '五行没有好坏，贵在': 'Wu Xing has no good or bad — what matters is\u00a0',
  '流转平衡。': 'flow and balance.',
  '《中庸》言：「致中和，天地位焉，万物育焉。」':
    'The Doctrine of the Mean says: “Let balance and harmony be complete, and heaven and earth find their places, and all things thrive.”',
  '认识偏向，去补、去调，': 'Know your leaning, then supplement and adjust —',
  '便是成为更完整的自己。': 'that is how you become a more complete self.',
  重新青梧: 'Retake Quiz',
  生成分享图: 'Make Share Image',
}
