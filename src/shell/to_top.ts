/** In app mode the top bar leads back to the top of the screen. */
import { actions } from '../base/actions.ts'
import { glides } from '../base/dom.ts'
import { guard } from '../base/guard.ts'
import { qwBrand } from '../i18n/brand.ts'
import { qwL3 } from '../i18n/lang.ts'
import { QW_APP } from './mode.ts'
import { qwEscOpen } from './overlays.ts'

/** Whether something lies over the screen. */
function qwToTopBlocked(): boolean {
  const covered = () => document.documentElement.classList.contains('qw-splash-on') || qwEscOpen().length > 0
  return guard('to top', covered, false)
}

/** Scrolls the screen to its top; false when it is there already or covered. */
export function qwToTop(): boolean {
  if (qwToTopBlocked() || window.scrollY < 2) return false
  if (glides()) window.scrollTo({ top: 0, behavior: 'smooth' })
  else window.scrollTo(0, 0)
  return true
}

/** The bar's title and the brand mark of home, as buttons with a label. Their texts must have their language by then. */
export function qwTopA11y(): void {
  if (!QW_APP) return
  const hint = qwL3('回到顶部', 'Back to top')
  const title = document.querySelector<HTMLElement>('.screen.active .topbar h1')
  if (title) asButton(title, title.textContent?.trim() ?? '', hint)
  const brand = document.querySelector<HTMLElement>('#screen-cover .hometop .tb-logo')
  if (brand) asButton(brand, qwBrand().name, hint)
}

function asButton(el: HTMLElement, name: string, hint: string): void {
  el.setAttribute('role', 'button')
  el.tabIndex = 0
  el.dataset.tap = 'toTop'
  el.setAttribute('aria-label', name ? `${name} · ${hint}` : hint)
}

const CONTROLS = 'button, a, input, select, textarea, label, [data-tap], .end'

/** A tap on the bar beside its controls. */
export function onBarTap(event: Event): void {
  const at = event.target instanceof Element ? event.target : null
  if (QW_APP && at?.closest('.screen.active .topbar, .screen.active .hometop') && !at.closest(CONTROLS)) qwToTop()
}

actions('tap', { toTop: () => qwToTop() })
