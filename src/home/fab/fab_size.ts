/** The sizes of the floating button and the row in which they are chosen. */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html } from '../../base/html.ts'
import { qnT } from '../../i18n/lang.ts'
import { setSeg } from '../../shell/segments.ts'
import { appToast } from '../../shell/toast.ts'
import { keep } from '../me/me_switch.ts'
import { fabButton, snapFab } from './fab_place.ts'
import { type FabSize, isFabSize, QW_FAB_PX, qwFabOn, qwFabSz } from './fab_settings.ts'

/**
 * The order of the keys in `QW_FAB_PX` is also the order of the buttons in the row.
 */
const SIZES = Object.keys(QW_FAB_PX) as FabSize[]

/** Gives the button its size, and a place where it fits. */
export function qwFabSzApply(): void {
  const size = qwFabSz()
  // Size m has no class of its own: choosing it takes the other classes away.
  for (const other of SIZES)
    document.documentElement.classList.toggle(`qw-fab-sz-${other}`, other === size && size !== 'm')
  setSeg('fabsz', size)
  // Comparing with false also skips a button that is not in the page, where the result is
  // undefined.
  if (fabButton()?.hidden === false) snapFab()
}

/** Chooses a size. */
function qwFabSzSet(size: string): void {
  if (!isFabSize(size)) return
  // Compared before `keep`, which is given the same key that `qwFabSz` reads; afterwards the old
  // size could be gone.
  const changed = size !== qwFabSz()
  // If `keep` reports failure, the size on screen stays as it was and no message claims that it
  // was saved.
  if (!keep('qw_fab_sz', size)) return
  qwFabSzApply()
  if (changed && !qwFabOn()) {
    appToast(qnT('已保存，打开快捷浮窗后生效', 'Saved. Applies when the Quick Button is on'))
  }
}

/** Builds the row once. */
export function qwFabSzRowInit(): void {
  const row = byId('home-fabsz-row')
  // A second call finds the group and adds no other.
  if (!row || row.querySelector('.seg')) return
  const names = { xs: qnT('迷你', 'Mini'), s: qnT('小', 'Small'), m: qnT('中', 'Medium'), l: qnT('大', 'Large') }
  const buttons = SIZES.map(
    size => html`<button data-v="${size}" data-tap="fabSize" aria-pressed="false">${names[size]}</button>`,
  )
  const group = html`<div class="seg" data-seg="fabsz" role="group" aria-label="浮窗大小">${buttons}</div>`
  row.insertAdjacentHTML('beforeend', group.toString())
  // The buttons are built as not pressed, so the stored size is applied once they are in the page.
  qwFabSzApply()
}

actions('tap', { fabSize: el => qwFabSzSet(el.dataset.v ?? '') })
