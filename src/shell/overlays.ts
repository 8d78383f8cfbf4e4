/**
 * What lies over the screens: sheets, pop-ups, the dialog. Whoever has one registers how it closes.
 * A step back in the browser closes by a fixed order; Escape and the phone's back button close what is on top.
 */
import { tapAction } from '../base/actions.ts'
import { all, byId } from '../base/dom.ts'
import { guard } from '../base/guard.ts'

export interface Overlay {
  /** The element's id. It is open while it carries the class "show". */
  id: string
  close(): void
  /** For a step back in the browser and a change of tab, where that differs: the wheel keeps what was picked. */
  leave?(): void
  /** For what is open in another way: its element while it is open. */
  find?(): HTMLElement | null
  /** The user may not leave it now: no way back closes it, or anything under it. */
  stays?(): boolean
  /** Escape closes it after everything else, wherever it lies. */
  last?: boolean
}

/**
 * The order for a step back in the browser. The document viewer lies over everything and has a history entry
 * of its own, so it goes first; the wheel goes before the notes sheet while it is raised above it.
 */
const ORDER = [
  '#qw-doc',
  '#app-dialog',
  '#qw-bindph',
  '#wheel-sheet.ws-top',
  '#qn-sheet',
  '#dp-ov',
  '#wheel-sheet',
  '#celeb-ov',
  '#qv-mask',
  '#kb-modal',
  '#ai-list-ov',
  '#db-pop',
  '#hp-dypop',
  '#hp-pop',
  '#hp-repm',
  '#hp-sheet',
  '#qw-fab-panel',
]

const known = new Map<string, Overlay>()

/** Registers an overlay. Others join by the attribute `data-esc`, which names the tap action that closes them. */
export function overlay(entry: Overlay): void {
  known.set(entry.id, entry)
}

/** What a step back in the browser would close. */
export function qwOverlayOpen(): HTMLElement | null | undefined {
  return ORDER.map(selector => document.querySelector<HTMLElement>(`${selector}.show`)).find(found => found)
}

/** Closes the first open overlay of the fixed order; false when none was open. */
export function qwOverlayClose(): boolean {
  const el = qwOverlayOpen()
  if (!el) return false
  const entry = known.get(el.id)
  if (!entry?.stays?.()) closeWith(el, entry?.leave ?? entry?.close ?? named(el))
  return true
}

export interface OpenOverlay {
  id: string
  el: HTMLElement
  fn: (() => void) | undefined
  z: number
}

/** The open overlays, the top-most first. */
export function qwEscOpen(): OpenOverlay[] {
  const open: OpenOverlay[] = []
  const last: OpenOverlay[] = []
  for (const entry of known.values()) {
    const el = entry.find ? entry.find() : shown(entry.id)
    if (el) (entry.last ? last : open).push({ id: entry.id, el, fn: () => entry.close(), z: level(el) })
  }
  for (const el of all('[data-esc].show')) {
    const fn = named(el)
    if (fn && !open.some(other => other.el === el)) open.push({ id: el.id || '(data-esc)', el, fn, z: level(el) })
  }
  const later = (a: HTMLElement, b: HTMLElement) => a.compareDocumentPosition(b) & Node.DOCUMENT_POSITION_FOLLOWING
  return [...open.sort((a, b) => b.z - a.z || (later(a.el, b.el) ? 1 : -1)), ...last]
}

/** Closes the top-most overlay and gives its id, or nothing when none is open. */
export function qwEscClose(): string {
  const [top] = qwEscOpen()
  if (!top || known.get(top.id)?.stays?.()) return ''
  closeWith(top.el, top.fn)
  return top.id
}

function shown(id: string): HTMLElement | null {
  const el = byId(id)
  return el?.classList.contains('show') ? el : null
}

function level(el: HTMLElement): number {
  return Number(getComputedStyle(el).zIndex) || 0
}

/** What an element's `data-esc` leads to. */
function named(el: HTMLElement): (() => void) | undefined {
  const action = tapAction(el.dataset.esc ?? '')
  return action && (() => action(el, new Event('close')))
}

/** An overlay whose own way of closing fails or is missing is hidden all the same. */
function closeWith(el: HTMLElement, close: (() => void) | undefined): void {
  let closed = false
  guard(`close ${el.id}`, () => {
    close?.()
    closed = !!close
  })
  if (!closed) el.classList.remove('show')
}

/** Escape closes what is on top; Tab stays inside it while it is a dialog. */
export function listenForKeys(): void {
  document.addEventListener('keydown', event => {
    if (event.isComposing || event.keyCode === 229) return
    if (event.key === 'Escape' || event.key === 'Esc') {
      if (!qwEscClose()) return
      event.preventDefault()
      event.stopPropagation()
    } else if (event.key === 'Tab') {
      keepFocus(event)
    }
  })
}

const STOPS = 'button:not(:disabled), input, select, textarea, a[href], iframe, [tabindex="0"]'

function keepFocus(event: KeyboardEvent): void {
  const top = qwEscOpen()[0]?.el
  const card = top?.matches('[aria-modal]') ? top : top?.querySelector<HTMLElement>('[aria-modal]')
  if (!card) return
  const stops = all(STOPS, card).filter(el => el.offsetParent && el.tabIndex >= 0)
  const at = document.activeElement
  const first = stops[0] ?? card
  const end = stops[stops.length - 1] ?? card
  const leaves = event.shiftKey ? at === first || at === card : at === end
  if (!leaves && card.contains(at)) return
  event.preventDefault()
  ;(event.shiftKey ? end : first).focus()
}
