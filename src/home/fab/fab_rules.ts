/** Where the floating button and its menu may stand, in px of the window. */

export interface Point {
  x: number
  y: number
}

export interface Size {
  w: number
  h: number
}

/** The window with the phone's edges above and below, which nothing may cover. */
export interface Frame extends Size {
  top: number
  bottom: number
}

/** Distance to the sides of the window, and to other buttons. */
const SIDE = 4
const GAP = 8
/** Room for the bars above and below. */
const ABOVE = 60
const TOP_BAR = 52
const BELOW = 70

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

/** The same height at the other side. */
export function across({ x, y }: Point, button: Size, frame: Frame): Point {
  return { x: x <= SIDE ? frame.w - button.w - SIDE : SIDE, y }
}

/** The nearest place above or below that suits; null when none does. */
export function nearestFree(
  at: Point,
  button: Size,
  frame: Frame,
  isFree: (place: Point & Size) => boolean,
): Point | null {
  for (let distance = 0; distance < frame.h; distance++) {
    for (const y of [at.y + distance, at.y - distance]) {
      const place = { x: at.x, y }
      if (inside(place, button, frame).y === y && isFree({ ...place, ...button })) return place
    }
  }
  return null
}

/** With the distance that is kept to it. */
export const around = ({ x, y, w, h }: Point & Size) => ({ x: x - GAP, y: y - GAP, w: w + 2 * GAP, h: h + 2 * GAP })

/** Whether so much of a control lies below the button that a finger would miss it. A row or a tile is larger than that. */
export function hides(button: Point & Size, control: Point & Size): boolean {
  const shared = (from: number, size: number, other: number, otherSize: number) =>
    Math.max(0, Math.min(from + size, other + otherSize) - Math.max(from, other))
  const covered = shared(button.x, button.w, control.x, control.w) * shared(button.y, button.h, control.y, control.h)
  return covered > (control.w * control.h) / 4
}

export function overlap(a: Point & Size, b: Point & Size): boolean {
  return a.x < b.x + b.w && a.x + a.w > b.x && a.y < b.y + b.h && a.y + a.h > b.y
}

/** Where the button stands before it was ever moved. */
export function firstPlace(button: Size, frame: Frame): Point {
  return { x: frame.w - button.w - SIDE, y: frame.h - 150 }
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
