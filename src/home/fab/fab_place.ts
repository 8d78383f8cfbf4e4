/** Keeps the floating button inside the window and remembers where the user has put it. */
import { all, byId } from '../../base/dom.ts'
import { asRecord, local } from '../../base/storage.ts'
import { qwFitSafe } from '../../shell/card_fit.ts'
import {
  across,
  around,
  atRest,
  atSide,
  type Frame,
  firstPlace,
  hides,
  inside,
  nearestFree,
  overlap,
  type Point,
  type Size,
} from './fab_rules.ts'
import { qwFabSzPx } from './fab_settings.ts'

/** Where the user has left the button. */
let home: Point | undefined
/** Where it stands, and the width with which it was placed there. */
let here: Point | undefined
let width = 0

export function fabButton(): HTMLElement | null {
  return byId('qw-fab')
}

/** What can be tapped on a screen. */
const CONTROLS = ['button', 'a', 'input', 'select', '[role]', '[data-tap]', '.kb']

/**
 * Puts the button where it belongs, or as near as it may stand: inside the window, clear of a screen's main buttons and of
 * what keeps itself free of it (`data-free`), and not on anything else that a finger may aim at. Where its side is full of
 * such things it stands on the other one.
 */
export function placeFab(): void {
  home ??= stored()
  const rest = atRest(home, size(), frame())
  const near = placesNear(rest)
  put(near.free() ?? placesNear(across(rest, size(), frame())).free() ?? near.clear() ?? rest, true)
}

/** The nearest places above or below one that are free, or at least clear of main buttons. */
function placesNear(rest: Point) {
  const onScreen = (kinds: readonly string[]) =>
    all(kinds.map(kind => `.screen.active ${kind}`).join())
      .map(boxOf)
      .filter(
        ({ x, y, w, h }) => w && h && x < rest.x + size().w && x + w > rest.x && y < window.innerHeight && y + h > 0,
      )
  const clear = onScreen(['.btn.primary', '[data-free]']).map(around)
  const controls = onScreen(CONTROLS)
  const isClear = (place: Point & Size) => !clear.some(box => overlap(place, box))
  const isFree = (place: Point & Size) => isClear(place) && !controls.some(box => hides(place, box))
  return {
    free: () => nearestFree(rest, size(), frame(), isFree),
    clear: () => nearestFree(rest, size(), frame(), isClear),
  }
}

export function boxOf(el: Element): Point & Size {
  const { left: x, top: y, width: w, height: h } = el.getBoundingClientRect()
  return { x, y, w, h }
}

/** Where the button stands, or is gliding to. */
export function fabAt(): Point & Size {
  if (!here) placeFab()
  return { ...here!, ...size() }
}

/** Moves the button there, or as near as it may stand. */
export function moveFab(to: Point): void {
  put(inside(to, size(), frame()))
}

/** Lets the button glide to the nearer side and remembers that place. */
export function snapFab(): void {
  const at = fabAt()
  home = inside(atSide(at, size(), frame(), at.x + (width || at.w) / 2), size(), frame())
  put(home, true)
  local.writeJson('qw_fab_pos', home)
}

function put(at: Point, glide = false): void {
  const button = fabButton()
  width = size().w
  if (button && (at.x !== here?.x || at.y !== here.y)) {
    button.classList.toggle('glide', glide && here !== undefined)
    button.style.left = `${at.x}px`
    button.style.top = `${at.y}px`
  }
  here = at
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
