/** Keeps the cards of open overlays inside the visible part of the window, by a smaller zoom and, if need be, scrolling. */
import { all, byId } from '../base/dom.ts'
import { guard } from '../base/guard.ts'

export interface FitCard {
  overlay: string
  card: string
  /** The card's own maximum height does not count while it is measured. */
  liftMax: boolean
}

const QW_FIT_CARDS: readonly FitCard[] = [
  { overlay: 'celeb-ov', card: '.celeb-card', liftMax: true },
  { overlay: 'dp-ov', card: '.dp-wrap', liftMax: true },
  { overlay: 'qv-mask', card: '.qv-card', liftMax: true },
  { overlay: 'kb-modal', card: '.kb-card', liftMax: false },
  { overlay: 'app-dialog', card: '.ad-card', liftMax: false },
]

const QW_FIT_MIN = 0.72

let probe: HTMLElement | null = null

/** The phone's edges above and below that nothing may cover, in px. */
export function qwFitSafe(): { t: number; b: number } {
  if (!probe?.isConnected) {
    probe = document.createElement('div')
    probe.style.cssText =
      'position:fixed;top:0;left:0;width:0;height:0;visibility:hidden;padding:env(safe-area-inset-top,0) 0 env(safe-area-inset-bottom,0)'
    document.body.append(probe)
  }
  const style = getComputedStyle(probe)
  return { t: parseFloat(style.paddingTop) || 0, b: parseFloat(style.paddingBottom) || 0 }
}

/** How a card of `height` px is brought into `space` px. `max` is its height limit while it scrolls. */
export function fitting(height: number, space: number): { zoom: number; max: number | null } {
  if (height <= space + 1) return { zoom: 1, max: null }
  const zoom = Math.max(QW_FIT_MIN, Math.floor((space / height) * 1000) / 1000)
  return { zoom, max: height * zoom > space + 1 ? Math.floor(space / zoom) : null }
}

/** Fits one card and gives its zoom; a card that holds fields keeps its size, so that typing does not move it. */
function qwFitOne(overlay: HTMLElement, card: HTMLElement, liftMax: boolean): number | undefined {
  const style = card.style
  // measuring the whole card takes its scrolling away
  const { scrollTop } = card
  style.zoom = ''
  const typing = all('input, textarea, select', card).some(field => field.getClientRects().length > 0)
  style.maxHeight = liftMax && !typing ? 'none' : ''
  if (typing) {
    card.classList.toggle('qw-fit-scroll', false)
    delete card.dataset.fit
    return undefined
  }
  const safe = qwFitSafe()
  const pad = getComputedStyle(overlay)
  const above = Math.max(parseFloat(pad.paddingTop) || 0, safe.t + 10)
  const below = Math.max(parseFloat(pad.paddingBottom) || 0, safe.b + 10)
  const space = Math.max(120, (window.visualViewport?.height ?? window.innerHeight) - above - below)
  const { zoom, max } = fitting(card.offsetHeight, space)
  if (zoom < 1) style.zoom = String(zoom)
  if (max !== null) style.maxHeight = `${max}px`
  card.classList.toggle('qw-fit-scroll', max !== null)
  card.dataset.fit = `${zoom}${max === null ? '' : 's'}`
  card.scrollTop = scrollTop
  return zoom
}

/** Fits the cards of all open overlays. */
function qwCardFit(): void {
  for (const { overlay, card, liftMax } of QW_FIT_CARDS) {
    const over = byId(overlay)
    const inner = over?.classList.contains('show') && over.querySelector<HTMLElement>(card)
    if (over && inner) guard(`fit ${overlay}`, () => qwFitOne(over, inner, liftMax))
  }
}

let asked = false

/** Fits them before the next frame; several requests make one pass. */
function qwCardFitSoon(): void {
  if (asked) return
  asked = true
  requestAnimationFrame(() => {
    asked = false
    qwCardFit()
  })
}

/** Asks for a pass whenever something changes that a card's size depends on. */
export function watchCards(): void {
  const watched = { childList: true, characterData: true, subtree: true, attributes: true, attributeFilter: ['class'] }
  const observer = new MutationObserver(() => {
    watch()
    qwCardFitSoon()
  })
  const watch = () => {
    for (const { overlay } of QW_FIT_CARDS) {
      const over = byId(overlay)
      if (!over || seen.has(over)) continue
      seen.add(over)
      observer.observe(over, watched)
      over.addEventListener('load', qwCardFitSoon, true)
      over.addEventListener('scroll', afterScroll, { capture: true, passive: true })
    }
  }
  const seen = new WeakSet<HTMLElement>()
  let timer = 0
  const afterScroll = () => {
    clearTimeout(timer)
    timer = window.setTimeout(qwCardFitSoon, 160)
  }
  observer.observe(document.body, { childList: true, attributes: true, attributeFilter: ['class'] })
  watch()
  window.addEventListener('resize', qwCardFitSoon)
  window.visualViewport?.addEventListener('resize', qwCardFitSoon)
  window.addEventListener('orientationchange', () => setTimeout(qwCardFitSoon, 250))
  void document.fonts?.ready.then(qwCardFitSoon)
}
