/** How a row follows a finger. Offsets in px, to the right above nothing; `left` and `right` are the widths of its actions. */

/** How far the row goes with the finger: beyond its actions a quarter of the way. */
export function swipeOffset(dx: number, left: number, right: number): number {
  const end = Math.max(-right, Math.min(left, dx))
  return end + (dx - end) / 4
}

export type Side = 'left' | 'right'

/** Whose actions stay uncovered when the finger is lifted. */
export function swipeSide(offset: number, left: number, right: number): Side | undefined {
  if (offset < -0.35 * right) return 'right'
  return offset > 0.35 * left ? 'left' : undefined
}
