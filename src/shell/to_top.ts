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

/** In app mode the brand mark of home is a button, as the titles of other screens are. */
export function qwTopA11y(): void {
  const brand = QW_APP && document.querySelector<HTMLElement>('#screen-cover .hometop .tb-logo')
  if (!brand) return
  brand.setAttribute('role', 'button')
  brand.tabIndex = 0
  brand.dataset.tap = 'toTop'
  brand.setAttribute('aria-label', `${qwBrand().name} · ${qwL3('回到顶部', 'Back to top')}`)
}

const CONTROLS = 'button, a, input, select, textarea, label, [data-tap], .end'

/** A tap on the bar beside its controls. */
export function onBarTap(event: Event): void {
  const at = event.target instanceof Element ? event.target : null
  if (QW_APP && at?.closest('.screen.active .topbar, .screen.active .hometop') && !at.closest(CONTROLS)) qwToTop()
}

actions('tap', { toTop: () => qwToTop() })
