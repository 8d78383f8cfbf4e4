/** Keeps the floating button inside the window and remembers where the user has put it. */
import { byId } from '../../base/dom.ts'
import { asRecord, local } from '../../base/storage.ts'
import { qwFitSafe } from '../../shell/card_fit.ts'
import { atFoot, atRest, atSide, type Frame, inside, type Point, type Size } from './fab_rules.ts'
import { qwFabSzPx } from './fab_settings.ts'

/** Where the user has left the button. */
let home: Point | undefined
/** Where it stands, and the width with which it was placed there. */
let here: Point | undefined
let width = 0

export function fabButton(): HTMLElement | null {
  return byId('qw-fab')
}

/**
 * Puts the button where the user wants it or, when something is there, below the last line of the screen. It covers nothing:
 * while neither place is free it is away, and so it is on screens that offer themselves what it leads to (`data-no-fab`).
 */
export function placeFab(): void {
  const button = fabButton()
  if (!button) return
  home ??= stored()
  const rest = atRest(home, size(), frame())
  const places = document.querySelector('.screen.active[data-no-fab]') ? [] : [rest, atFoot(rest, size(), frame())]
  const free = places.find(isFree)
  if (free) put(free, !button.classList.contains('away'))
  button.classList.toggle('away', !free)
}

/** Whether nothing but the bare page lies there. What is over the button, such as a dialog, does not count. */
function isFree({ x, y }: Point): boolean {
  const { w, h } = size()
  const level = (el: Element) => Number(getComputedStyle(el).zIndex) || 0
  const top = level(fabButton()!)
  const isBare = (el: Element) =>
    el.matches('html, body, .screen') ||
    el.closest('#qw-fab, #qw-fab-panel') !== null ||
    level(el.closest('body > *')!) > top
  const steps = [0, 1, 2, 3, 4, 5].map(step => step / 5)
  return steps.every(right =>
    steps.every(down => document.elementsFromPoint(x + right * w, y + down * h).every(isBare)),
  )
}

/** Where the button stands, or is gliding to. */
export function fabAt(): Point & Size {
  return { ...(here ?? atRest(home ?? stored(), size(), frame())), ...size() }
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
  const tabs = document.querySelector<HTMLElement>('.tabbar')?.offsetHeight
  return { w: window.innerWidth, h: window.innerHeight, top: t, bottom: tabs || b }
}

/** The stored place; a damaged one counts as none, and then it is the lowest at the right. */
function stored(): Point {
  const { x, y } = asRecord(local.readJson('qw_fab_pos'))
  return {
    x: typeof x === 'number' && Number.isFinite(x) ? x : window.innerWidth,
    y: typeof y === 'number' && Number.isFinite(y) ? y : window.innerHeight,
  }
}
