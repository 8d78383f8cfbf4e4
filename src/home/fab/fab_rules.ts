/** Where the floating button and its menu may stand, in px of the window. */

export interface Point {
  x: number
  y: number
}

export interface Size {
  w: number
  h: number
}

/** The window with what nothing may cover above and below: the phone's edges, and the tab bar. */
export interface Frame extends Size {
  top: number
  bottom: number
}

/** Distance to the sides of the window, to the bar above, and to what lies below. */
const SIDE = 4
const GAP = 8
const ABOVE = 60
const TOP_BAR = 52
const BELOW = 16

/** The nearest place inside the window. */
export function inside({ x, y }: Point, button: Size, frame: Frame): Point {
  return {
    x: Math.max(SIDE, Math.min(frame.w - button.w - SIDE, x)),
    y: Math.max(ABOVE, frame.top + TOP_BAR, Math.min(frame.h - button.h - BELOW - frame.bottom, y)),
  }
}

/** The place at the side that the button's centre is nearer to. */
export function atSide({ x, y }: Point, button: Size, frame: Frame, centre = x + button.w / 2): Point {
  return { x: centre < frame.w / 2 ? SIDE : frame.w - button.w - SIDE, y }
}

/** Where the button rests: at the side where it was left, also when the window has been turned since. */
export function atRest({ x, y }: Point, button: Size, frame: Frame): Point {
  return inside({ x: x <= SIDE ? SIDE : frame.w, y }, button, frame)
}

/** The lowest place at the same side: there every screen leaves room below its last line (`fab.css`). */
export function atFoot({ x }: Point, button: Size, frame: Frame): Point {
  return inside({ x, y: frame.h }, button, frame)
}

/** The distances of the menu from two sides of the window, so that it grows from the button's corner. */
export interface MenuPlace {
  left?: number
  right?: number
  top?: number
  bottom?: number
}

export function menuPlace(button: Point & Size, window: Size): MenuPlace {
  const from = (distance: number) => Math.max(GAP, Math.round(distance))
  const right = button.x + button.w
  return {
    ...(button.x + button.w / 2 > window.w / 2 ? { right: from(window.w - right) } : { left: from(button.x) }),
    ...(button.y > window.h / 2
      ? { bottom: from(window.h - button.y + GAP) }
      : { top: from(button.y + button.h + GAP) }),
  }
}

export interface FabItem {
  k: string
  on: boolean
}

export interface FabConfig {
  style: 'panel' | 'stack'
  items: readonly FabItem[]
  ver: number
}

/** The button as the site sets it up; without a list of items it casts charts and calls the assistant. */
export function fabConfig(block: Partial<FabConfig> | undefined): FabConfig {
  if (!block?.items?.length) {
    const items = ['paipan', 'ai'].map(k => ({ k, on: true }))
    return { style: 'stack', items, ver: 0 }
  }
  return { style: block.style === 'panel' ? 'panel' : 'stack', items: block.items, ver: block.ver || 1 }
}
