/** Where the phone's home screen leads: widgets, shortcuts and links hand the app a route. */
import { qwAiEntryThen } from '../../ai/availability.ts'
import { qwAiGo } from '../../ai/start.ts'
import { guard } from '../../base/guard.ts'
import { runTap } from '../../base/run_tap.ts'
import { asRecord, asText, session } from '../../base/storage.ts'
import { openedByLink } from '../../notices/address.ts'
import { capPlugin, isNativeApp } from '../../shell/bridge.ts'
import { qwOverlayClose } from '../../shell/overlays.ts'
import { qwTrack } from '../../shell/ports.ts'
import { QW_SC_RX } from '../../shell/sharing/share_codes.ts'
import { whenAccepted } from '../legal/consent.ts'
import { qwModGo } from '../modules/gate.ts'
import { links, qwShareArrive, qwShareCodeArrive } from './arrival.ts'

const module = (id: string) => () => qwModGo(id)
const assistant = (entry: string) => () => qwAiEntryThen(() => qwAiGo(entry))

const ROUTES = new Map<string, () => unknown>([
  ['paipan', module('paipan')],
  ['huangli', module('huangli')],
  ['records', module('records')],
  ['knowledge', module('knowledge')],
  ['instant', () => runTap('ppInstantPan')],
  ['ai', assistant('widget')],
  ['sc_ai', assistant('shortcut')],
  ['sc_paipan', module('paipan')],
])

/** Follows a route; one that leads nowhere is passed over. */
function qwNativeRoute(given: unknown): void {
  const route = asText(given).trim()
  if (!route) return
  window.qwBrandEnd?.('route')
  openedByLink()
  const open = ROUTES.get(route)
  if (open) {
    goTo(open)
    qwTrack.feature(route.startsWith('sc_') ? `shortcut_${route.slice(3)}` : `widget_${route}`)
  } else if (/^s_[a-z0-9]{6,12}$/i.test(route)) {
    goTo(() => qwShareArrive(route.slice(2)))
  } else if (/^sc_/.test(route) && QW_SC_RX.test(route.slice(3).toUpperCase())) {
    void qwShareCodeArrive(route.slice(3))
  }
}

function goTo(open: () => unknown): void {
  qwOverlayClose()
  setTimeout(() => links.arrive(() => guard('route', open)))
}

/** What came before the charts were there. */
let waiting: unknown[] | null = []

/** Hears of routes from now on. Called once. */
export function listenForRoutes(): void {
  const follow = (route: unknown) => (waiting ? waiting.push(route) : qwNativeRoute(route))
  Object.assign(window, { qwNativeRoute: follow })
  window.addEventListener('qwNativeRoute', event => follow(asRecord((event as CustomEvent).detail).route))
}

/**
 * Set once the route that has opened the app was followed: a page that is loaded again stays. Until then the splash and the
 * first notice offer other languages, for which it is loaded again, too.
 */
const FOLLOWED = 'qw_launch_route'

/** Follows the route that has opened the app, and those that have waited. Called once the charts are there. */
export async function qwNativeRouteInit(): Promise<void> {
  const launched = session.read(FOLLOWED) === null ? await launchRoute() : ''
  const followed = () => session.write(FOLLOWED, '1')
  if (launched) links.arrive(() => whenAccepted(followed))
  else followed()
  const routes = [launched, ...(waiting ?? [])]
  waiting = null
  for (const route of new Set(routes)) qwNativeRoute(route)
}

async function launchRoute(): Promise<unknown> {
  try {
    return isNativeApp() && asRecord(await capPlugin('QwWidget')?.launchRoute?.()).route
  } catch {
    // a shell that cannot say opens home
    return ''
  }
}
