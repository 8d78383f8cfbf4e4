/** The on-screen keyboard: how much of the page it covers, and what keeps the line that is written in sight. */
import { glides } from '../base/dom.ts'

/**
 * Publishes on the root element what is still in sight: `--qw-kb`, the height that is covered at the bottom, `--qw-vvt` and
 * `--qw-vvh`, the top and the height of the rest; and the class `qw-kb-on` while there is a keyboard. Called once.
 */
export function qwKbWatch(): void {
  const view = window.visualViewport
  if (!view) return
  const { style, classList } = document.documentElement
  const sync = () => {
    // a page enlarged by two fingers shows less, but nothing covers it
    const height = Math.round(view.height * view.scale)
    const top = Math.max(0, Math.round(view.offsetTop))
    const covered = Math.max(0, window.innerHeight - height - top)
    style.setProperty('--qw-kb', `${covered}px`)
    style.setProperty('--qw-vvt', `${top}px`)
    style.setProperty('--qw-vvh', `${height}px`)
    classList.toggle('qw-kb-on', covered > 60)
  }
  view.addEventListener('resize', sync)
  view.addEventListener('scroll', sync)
  sync()
  // in what lies over the page it is enough that a field is in sight
  document.addEventListener('focusin', ({ target }) => {
    const field = target instanceof Element ? target : null
    if (!field?.matches('input, textarea') || !field.closest('#app-dialog, #qn-sheet, #wheel-sheet')) return
    setTimeout(() => field === document.activeElement && field.scrollIntoView({ block: 'nearest' }), 350)
  })
}

/** Moves the page by so many px, smoothly where that is possible and wanted. */
export function scrollPage(by: number): void {
  if (Math.abs(by) < 1) return
  if (glides()) window.scrollBy({ top: by, behavior: 'smooth' })
  else window.scrollBy(0, by)
}

/** The part of the window in which a screen can be read: below a bar that stays at its top, above keyboard and tabs. */
function inSight(bar: Element | null): { top: number; bottom: number } {
  const { offsetTop = 0, height = window.innerHeight } = window.visualViewport ?? {}
  const tabs = document.querySelector('.tabbar')?.getBoundingClientRect()
  const bottom = offsetTop + height
  return {
    top: Math.max(offsetTop, bar?.getBoundingClientRect().bottom ?? 0),
    bottom: tabs?.height ? Math.min(bottom, tabs.top) : bottom,
  }
}

/** Brings a field that is written in into the middle of what is in sight. */
export function toMiddle(field: Element, bar: Element | null): void {
  const { top, bottom } = inSight(bar)
  const box = field.getBoundingClientRect()
  scrollPage((box.top + box.bottom - top - bottom) / 2)
}

/** Keeps a field in sight while the text in it grows, its end before all else. */
export function keepInSight(field: Element, bar: Element | null): void {
  const { top, bottom } = inSight(bar)
  const box = field.getBoundingClientRect()
  const by = Math.max(box.bottom + 8 - bottom, Math.min(0, box.top - 8 - top))
  if (Math.abs(by) >= 1) window.scrollBy(0, by)
}
