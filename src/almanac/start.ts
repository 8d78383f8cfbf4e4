/** Plugs the almanac in. Its screens, tables and texts are loaded when it is opened for the first time. */
import { actions } from '../base/actions.ts'
import { loadOnce } from '../base/load_once.ts'
import { fillScreen, withPart } from '../shell/part.ts'
import { modules, qwTrack } from '../shell/ports.ts'
import { activeScreen, qwOnShowAdd, show } from '../shell/screens.ts'
import { startAlarm } from './terms/alarm.ts'
import type { TermLink } from './terms/link.ts'

const SCREEN = 'screen-huangli'

const load = loadOnce(() => import('./screen.ts'))

let opening = false

/** The screen comes at once; what is on it, as soon as it is there. */
function openHuangLi(): void {
  if (!modules.qwGateOK('huangli')) return
  opening = true
  show(SCREEN)
  opening = false
  if (activeScreen() === SCREEN) void fillScreen(load, screen => screen.openHuangLi())
}

/** Shows the solar terms in the almanac that was just opened. */
export function almanacTerms(): void {
  if (activeScreen() === SCREEN) void withPart(load, screen => screen.hlMode('jq'))
}

/** Opens the almanac at a term. */
export async function openTermLink(link: TermLink): Promise<void> {
  modules.qwModGo('huangli')
  if (activeScreen() !== SCREEN) return
  await withPart(load, screen => screen.openTerm(link))
  qwTrack.feature('jq_arrive')
}

/** Other holidays are in force. */
export function hlHolApply(): void {
  if (activeScreen() === SCREEN) void withPart(load, screen => screen.hlHolApply())
}

/** Called once. */
export function startAlmanac(): void {
  actions('tap', { openHuangLi })
  qwOnShowAdd(id => {
    if (id === SCREEN && !opening) void fillScreen(load, screen => screen.hlShown())
  })
  startAlarm(() => {
    modules.qwModGo('huangli')
    almanacTerms()
  })
}
