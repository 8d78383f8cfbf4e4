/** The card that explains a term; the explanations have their English beside them (`terms/texts`). */
export const card = {
  '轻触空白处 · 或下滑关闭': 'Tap outside or swipe down to close',
}
