/**
 * Where a finger goes that has moved this far: sideways with what lies under it, along the page, or not yet decided.
 * `slant`: how many times further sideways than along the page.
 */
export function dragWay(dx: number, dy: number, slant = 1.4): 'sideways' | 'page' | undefined {
  if (Math.abs(dx) < 10 && Math.abs(dy) < 10) return undefined
  return Math.abs(dx) > slant * Math.abs(dy) ? 'sideways' : 'page'
}
