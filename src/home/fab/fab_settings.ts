/** What the user has set for the floating button. */
import { local } from '../../base/storage.ts'
import { QW_APP } from '../../shell/mode.ts'

export type FabSize = 'xs' | 's' | 'm' | 'l'

/** The button's sizes in px. */
export const QW_FAB_PX: Readonly<Record<FabSize, number>> = { xs: 40, s: 48, m: 56, l: 64 }

/** Whether the button is there for somebody who has not decided: in the app, on narrow screens and for fingers. */
function qwFabDefault(): boolean {
  return QW_APP || Math.min(window.innerWidth, screen.width) <= 768 || matchMedia('(pointer: coarse)').matches
}

export function qwFabOn(): boolean {
  const chosen = local.read('qw_fab')
  return chosen === '1' || (chosen !== '0' && qwFabDefault())
}

export function isFabSize(size: unknown): size is FabSize {
  return size === 'xs' || size === 's' || size === 'm' || size === 'l'
}

export function qwFabSz(): FabSize {
  const chosen = local.read('qw_fab_sz')
  return isFabSize(chosen) ? chosen : 'm'
}

export function qwFabSzPx(): number {
  return QW_FAB_PX[qwFabSz()]
}
