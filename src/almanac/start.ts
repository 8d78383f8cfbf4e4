/** Plugs the almanac in. Its screens, tables and texts are loaded when it is opened for the first time. */
import { actions } from '../base/actions.ts'
import { loadOnce } from '../base/load_once.ts'
import { withPart } from '../shell/part.ts'
import { modules } from '../shell/ports.ts'
import { activeScreen, qwOnShowAdd, show } from '../shell/screens.ts'

const SCREEN = 'screen-huangli'

const load = loadOnce(() => import('./screen.ts'))

/** The screen comes at once; what is on it, as soon as it is there. */
function openHuangLi(): void {
  if (!modules.qwGateOK('huangli')) return
  show(SCREEN)
  if (activeScreen() === SCREEN) void withPart(load, screen => screen.openHuangLi())
}

/** Called once. */
export function startAlmanac(): void {
  actions('tap', { openHuangLi })
  qwOnShowAdd(id => {
    if (id === SCREEN) void withPart(load, screen => screen.hlShown())
  })
}
