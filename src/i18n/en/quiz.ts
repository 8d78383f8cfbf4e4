/** The five-element quiz. */
export const picture = {
  '分 享 我 的 五 行': 'SHARE MY WU XING',
  保存图片: 'Save Image',
  '长按 / 右键图片即可保存 · 分享给朋友，邀 TA 一起青梧':
    'Long-press / right-click the image to save · share it and invite friends to QingWu Dao',
}
