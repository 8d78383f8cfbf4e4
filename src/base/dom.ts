/** Short ways to elements. */
import { guard } from './guard.ts'

/** The element with this id, or null. Give the kind to read its own fields. */
export function byId<T extends HTMLElement = HTMLElement>(id: string): T | null {
  return document.getElementById(id) as T | null
}

/** All elements that match, as a list. */
export function all<T extends HTMLElement = HTMLElement>(selector: string, within: ParentNode = document): T[] {
  return Array.from(within.querySelectorAll<T>(selector))
}

/** How many times larger than normal texts are, by a setting of the browser or the phone. */
export function textScale(): number {
  return Number.parseFloat(getComputedStyle(document.documentElement).fontSize) / 16 || 1
}

/** Whether the user wants nothing on the page to move by itself. */
export function still(): boolean {
  return matchMedia('(prefers-reduced-motion: reduce)').matches
}

/** Whether the page may glide to another place, and not only jump there. */
export function glides(): boolean {
  return 'scrollBehavior' in document.documentElement.style && !still()
}

/** Whether it was by key that an element came to have the focus. Old engines cannot tell. */
export function focusedByKey(el: Element): boolean {
  return guard('by key', () => el.matches(':focus-visible'), false)
}

/** Gives the focus to what is to be done next: whoever works by key sees it, and under a finger nothing moves. */
export function focusNext(el: HTMLElement | null | undefined): void {
  el?.focus({ preventScroll: true })
  if (el && focusedByKey(el)) el.scrollIntoView({ block: 'nearest' })
}

/** Gives the focus back to what had it before something was opened, or to what was drawn in its place; nothing moves. */
export function focusBack(to: Element | null | undefined): void {
  if (!(to instanceof HTMLElement)) return
  const { tap, id } = to.dataset
  const again = () => all(`[data-tap="${tap}"]`).find(other => other.dataset.id === id)
  const there = to.isConnected ? to : id && again()
  if (there) there.focus({ preventScroll: true })
}

/** Shows a button as pressed, or not. */
export function markPressed(button: Element, on: boolean): void {
  button.classList.toggle('on', on)
  button.setAttribute('aria-pressed', String(on))
}

/** Marks an element as the present one of several, or not. */
export function markCurrent(el: Element, on: boolean, as = 'true'): void {
  if (on) el.setAttribute('aria-current', as)
  else el.removeAttribute('aria-current')
}
