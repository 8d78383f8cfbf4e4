/** Keeps the floating button inside the window and remembers where the user has put it. */
import { byId } from '../../base/dom.ts'
import { asRecord, local } from '../../base/storage.ts'
import { qwFitSafe } from '../../shell/card_fit.ts'
import { atSide, type Frame, firstPlace, inside, type Point, type Size } from './fab_rules.ts'
import { qwFabSzPx } from './fab_settings.ts'

/** Where the button belongs; a window that is too small for a while (a keyboard) only pushes it aside. */
let home: Point | undefined
/** The width with which it was last placed. */
let width = 0

export function fabButton(): HTMLElement | null {
  return byId('qw-fab')
}

/** Puts the button where it belongs, or as near as it may stand. */
export function placeFab(): void {
  home ??= stored()
  put(home)
}

/** Where the button stands. */
export function fabAt(): Point {
  return inside((home ??= stored()), size(), frame())
}

/** Moves the button there, or as near as it may stand. */
export function moveFab(to: Point): void {
  home = put(to)
}

/** Lets the button glide to the nearer side and remembers that place. */
export function snapFab(): void {
  const here = fabAt()
  home = put(atSide(here, size(), frame(), here.x + (width || size().w) / 2), true)
  local.writeJson('qw_fab_pos', home)
}

function put(to: Point, glide = false): Point {
  const here = size()
  const at = inside(to, here, frame())
  width = here.w
  const button = fabButton()
  if (button) {
    button.classList.toggle('glide', glide)
    button.style.left = `${at.x}px`
    button.style.top = `${at.y}px`
  }
  return at
}

function size(): Size {
  const button = fabButton()
  const w = button?.offsetWidth || qwFabSzPx()
  return { w, h: button?.offsetHeight || w }
}

function frame(): Frame {
  const { t, b } = qwFitSafe()
  return { w: window.innerWidth, h: window.innerHeight, top: t, bottom: b }
}

/** The stored place; a damaged one counts as none. */
function stored(): Point {
  const { x, y } = asRecord(local.readJson('qw_fab_pos'))
  const first = firstPlace(size(), frame())
  return {
    x: typeof x === 'number' && Number.isFinite(x) ? x : first.x,
    y: typeof y === 'number' && Number.isFinite(y) ? y : first.y,
  }
}
