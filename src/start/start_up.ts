/**
 * What happens once the whole app is there: one list of steps, in their order. Each is guarded, so that one that fails does
 * not stop the next. The page's language, the top bar's labels and the counting of screens have begun with the home screen
 * (`main.ts`).
 */
import { qwAuthChanged } from '../account/changes.ts'
import { qwSplashBoot } from '../account/splash/splash.ts'
import { openTermLink } from '../almanac/start.ts'
import { jqAlarmInit, jqTodayNote } from '../almanac/terms/alarm.ts'
import { termLinkIn } from '../almanac/terms/link.ts'
import { tellOfGuestRecords } from '../archive/guest_records.ts'
import { qcSyncWaiting } from '../archive/sync_queue.ts'
import { ppEnsureUniqueNames } from '../archive/unique_names.ts'
import { tapAction } from '../base/actions.ts'
import { dropParams } from '../base/address.ts'
import { byId } from '../base/dom.ts'
import { guard, runSteps, type Step } from '../base/guard.ts'
import { onOtherTab } from '../base/other_tabs.ts'
import { local } from '../base/storage.ts'
import { onVisible } from '../base/visible.ts'
import { localDay } from '../calendar/dates.ts'
import { ppGetDeviceLoc } from '../chart/form/device_place.ts'
import { qwTstNsCheck } from '../chart/result/time_basis.ts'
import { loadLayout } from '../cloud/config.ts'
import { refreshed, watchConfig } from '../cloud/config_refresh.ts'
import { takeFromDeleted } from '../cloud/delete_account.ts'
import { received } from '../cloud/ports.ts'
import { QC } from '../cloud/qc.ts'
import { contentLinkIn, openContentLink } from '../daily/content/start.ts'
import { greetToday } from '../daily/start.ts'
import { qwFabInit, qwFabSync } from '../home/fab/fab.ts'
import { qwPrivacyGate, whenAccepted } from '../home/legal/consent.ts'
import { qwModApplyOff } from '../home/modules/take_downs.ts'
import { qwDeferredRef, qwLogVisit } from '../home/phone/arrival.ts'
import { qwNativeRouteInit } from '../home/phone/routes.ts'
import { qwWidgetStart } from '../home/phone/start.ts'
import { qwWidgetFeedSync } from '../home/phone/widgets.ts'
import { qwOldLinkBanner } from '../home/sharing/old_link_banner.ts'
import { qwTrackInit } from '../home/telemetry.ts'
import { followTime } from '../home/today/live_chart.ts'
import { qwUpdBoot } from '../home/updates/updates.ts'
import { qwLangRetBoot } from '../i18n/lang_switch.ts'
import { qwSiteApply } from '../i18n/site_apply.ts'
import { hasDrafts, offerDrafts } from '../notes/start.ts'
import { noticeBoot } from '../notices/start.ts'
import { qwShellApply } from '../shell/changes.ts'
import { QW_APP } from '../shell/mode.ts'
import { qwTrack, redraw } from '../shell/ports.ts'
import { activeScreen } from '../shell/screens.ts'
import { qwCaptureRef } from '../shell/sharing/share_links.ts'
import { qwTabSync } from '../shell/tabs.ts'
import { renderCrumbs } from '../shell/top_bar.ts'
import { qcCmbWaiting } from '../sync/combo_queue.ts'
import { qcSyncIfStale } from '../sync/start.ts'
import { afterSignIn, afterSplash } from './after_splash.ts'
import { arrive } from './arrive.ts'
import { chartsReady } from './charts_ready.ts'

/** After the splash, and not while somebody is signing in. */
const held = (delay: number, action: () => unknown) => afterSplash(delay, () => afterSignIn(delay, action))

const greetings = () => guard('greetings', greetToday)

const STEPS: readonly Step[] = [
  // from here on everything answers
  ['launch screen', () => window.qwBrandEnd?.('ready')],
  ['time basis', qwTstNsCheck],
  ['time basis of another tab', () => onOtherTab('time basis', 'qw_tst', qwTstNsCheck)],
  ['site', qwSiteApply],
  ['floating button', () => !QW_APP && qwFabSync()],
  ['app mode', () => QW_APP && runSteps(APP_STEPS)],
  // only now do home's settings say what is in force
  ['settings on home', () => byId('home-set')?.removeAttribute('hidden')],
  // where there is no service nothing may wait for a splash
  ['sign-in splash', () => (QC.base ? qwSplashBoot() : document.documentElement.classList.remove('qw-splash-on'))],
  ['another language', qwLangRetBoot],
  ['sign-in changes', () => window.addEventListener('qw:auth', () => guard('qw:auth', qwAuthChanged))],
  ['records of the guest', () => void tellOfGuestRecords()],
  ['records of the guest on return', () => onVisible('records of the guest', tellOfGuestRecords)],
  ['records of a deleted account', () => whenAccepted(takeFromDeleted)],
  ['chart store', () => chartsReady().then(() => ppEnsureUniqueNames({ delay: 900 }))],
  ['first sync', () => chartsReady().then(() => setTimeout(() => guard('sync', () => qcSyncIfStale(0)), 300))],
  ['referrer in the address', qwCaptureRef],
  ['old share link', qwOldLinkBanner],
  ['module switches', qwModApplyOff],
  ['home layout', loadLayout],
  ['live chart', () => setInterval(() => activeScreen() === 'screen-cover' && guard('live chart', followTime), 30_000)],
  ['live chart on return', () => onVisible('live chart', followTime)],
  ['configuration', followConfig],
  ['sync on return', () => onVisible('sync', () => qcSyncIfStale(60_000))],
  ['shell settings', shellSettings],
  ['session on return', () => onVisible('session', QC.refresh)],
  ['sync when back', syncWhenBack],
  ['sync before leaving', syncBeforeLeaving],
  ['device position', () => whenAccepted(devicePosition)],
  ['address', openAddress],
  ['first start', () => local.read('qc_first_seen') ?? local.write('qc_first_seen', new Date().toISOString())],
  ['visit', qwLogVisit],
  ['reading in the address', () => openLink(contentLinkIn, ['c'], openContentLink)],
  ['usage', () => whenAccepted(() => setTimeout(() => guard('usage', qwTrackInit), 1200))],
  [
    'arrival by QR code',
    () => /[?&]f=qr\b/.test(window.location.search) && setTimeout(() => qwTrack.feature('qr_arrive'), 1600),
  ],
  ['consent', () => held(400, () => qwPrivacyGate(greetings))],
  ['greetings of another day', () => onAnotherDay(() => setTimeout(greetings, 500))],
  ['unsaved notes', () => hasDrafts() && chartsReady().then(() => held(600, offerDrafts))],
  ['solar-term alarm', () => afterSplash(2500, termAlarm)],
  ['updates', () => held(3200, qwUpdBoot)],
  ['notices', () => QC.base && held(3600, noticeBoot)],
  ['solar term in the address', () => openLink(termLinkIn, ['jq', 'y'], openTermLink)],
  ['solar-term alarm on return', () => onVisible('solar-term alarm', termAlarm)],
]

/** The app's own manners: tab bar, floating button, launch from the phone's home screen. */
const APP_STEPS: readonly Step[] = [
  ['mode', () => document.documentElement.classList.add('app-mode')],
  ['Me', () => redraw.renderMe()],
  ['floating button', qwFabInit],
  // a launch that casts a chart must not write into a store that is still being brought back
  ['native routes', () => chartsReady().then(() => qwNativeRouteInit())],
  ['referral', () => setTimeout(() => guard('referral', qwDeferredRef), 1200)],
  ['widgets', qwWidgetStart],
  // what they hold lasts a week, and the app may stay in memory for longer
  ['widgets on return', () => onVisible('widgets', qwWidgetFeedSync)],
  ['tab bar', () => qwTabSync(activeScreen())],
  ['top bar', () => renderCrumbs(activeScreen())],
]

/** Runs an action whenever somebody comes back, and when a new day begins while they are here. */
function onAnotherDay(action: () => unknown): void {
  onVisible('another day', action)
  let day = localDay().d
  setInterval(() => {
    if (document.hidden || day === localDay().d) return
    day = localDay().d
    action()
  }, 30_000)
}

/** Opens what the page's address names in these parameters, and not while somebody is signing in. */
function openLink<T>(
  linkIn: (search: string) => T | null | undefined,
  names: readonly string[],
  open: (link: T) => unknown,
): void {
  const link = linkIn(window.location.search)
  if (!link) {
    // it may have been followed before the page was loaded again, and stand in earlier entries of the browser's history
    dropParams(...names)
    return
  }
  const follow = () => {
    dropParams(...names)
    open(link)
  }
  arrive(() => afterSignIn(1300, follow), 1300)
}

/** The alarm for the next solar term, and the day's note on it. */
function termAlarm(): void {
  jqAlarmInit()
  jqTodayNote()
}

/** Redraws what shows the configuration whenever that has changed. */
function followConfig(): void {
  const show = () => {
    guard('module switches', qwModApplyOff)
    const shown = activeScreen()
    if (shown === 'screen-cover') redraw.renderHome()
    if (shown === 'screen-me') redraw.renderMe()
  }
  received.provide({ layout: show })
  refreshed.provide({ redraw: show })
  watchConfig()
}

function shellSettings(): void {
  const apply = () => guard('shell settings', qwShellApply)
  apply()
  setTimeout(apply, 5000)
  onVisible('shell settings', () => setTimeout(apply, 1500))
}

function syncWhenBack(): void {
  window.addEventListener('pageshow', event => event.persisted && guard('sync', () => qcSyncIfStale(60_000)))
  // networks are announced before they answer: what fails at first is tried once more
  const sync = () => guard('sync', () => qcSyncIfStale(5000))
  window.addEventListener('online', () => {
    sync()
    setTimeout(sync, 3000)
  })
}

function syncBeforeLeaving(): void {
  // at once what waits for a sync: the page may not come back
  const send = () =>
    guard('sync', () => {
      qcSyncWaiting()
      qcCmbWaiting()
    })
  window.addEventListener('pagehide', send)
  document.addEventListener('visibilitychange', () => document.visibilityState === 'hidden' && send())
}

/** Asks for the position only where the user has allowed it before. */
async function devicePosition(): Promise<void> {
  const permission = await navigator.permissions?.query({ name: 'geolocation' })
  if (permission?.state === 'granted') ppGetDeviceLoc()
}

/** Screens that an address opens: `#paipan`. */
const ADDRESSES = new Map([
  ['paipan', 'openPaiPan'],
  ['qingwu', 'startQuiz'],
  ['library', 'openLibrary'],
  ['knowledge', 'openKnowledge'],
  ['records', 'openRecords'],
  ['huangli', 'openHuangLi'],
])

function openAddress(): void {
  // a page that was loaded anew has come back to a form or a chart
  if (activeScreen() !== 'screen-cover') return
  const action = tapAction(ADDRESSES.get(window.location.hash.slice(1)) ?? '')
  action?.(document.body, new Event('address'))
}

/** Runs the list. Called once, when all of the app is there. */
export function qwStartUp(): void {
  runSteps(STEPS)
  performance.mark('started')
}
