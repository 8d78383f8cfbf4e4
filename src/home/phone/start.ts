/** Plugs in what belongs to the phone around the app: its home screen, and the links that open the app. */
import { actions } from '../../base/actions.ts'
import { loadOnce } from '../../base/load_once.ts'
import { termViews } from '../../engine/term_zone.ts'
import { siteSteps } from '../../i18n/ports.ts'
import { isNativeApp } from '../../shell/bridge.ts'
import { withPart } from '../../shell/part.ts'
import { markInstall } from './arrival.ts'
import { listenForRoutes } from './routes.ts'
import { qwShortcutSync, qwWidgetFeedSync, qwWidgetThemeSync, widgetPlaced } from './widgets.ts'

const loadSheet = loadOnce(() => import('./widget_sheet.ts'))

/** Tells the widgets and shortcuts how things stand. Called at the start of the app. */
export function qwWidgetStart(): void {
  qwWidgetThemeSync()
  void qwWidgetFeedSync()
  void qwShortcutSync()
}

/** Called once, when the page's markup is there. */
export function startPhone(): void {
  markInstall()
  if (!isNativeApp()) return
  listenForRoutes()
  siteSteps.provide({ qwWidgetThemeSync })
  termViews.provide({ qwWidgetThemeSync })
  actions('tap', { qwWidgetSheet: () => withPart(loadSheet, sheet => sheet.qwWidgetSheet()) })
  window.addEventListener('qwWidgetPinned', widgetPlaced)
}
