/**
 * What happens once the whole app is there: one list of steps, in their order. Each is guarded, so that one that
 * fails does not stop the next. A step that belongs to another part of the app stands here by the name of its call;
 * `main_late.ts` provides the calls (`startUp.provide`), and nothing happens for one that nobody provides.
 * The page's language, the top bar's labels and the counting of screens have begun with the home screen (`main.ts`).
 */
import { tapAction } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { guard, runSteps, type Step } from '../base/guard.ts'
import { pause } from '../base/pause.ts'
import { port } from '../base/port.ts'
import { local } from '../base/storage.ts'
import { onVisible } from '../base/visible.ts'
import { loadLayout } from '../cloud/config.ts'
import { refreshed, watchConfig } from '../cloud/config_refresh.ts'
import { received } from '../cloud/ports.ts'
import { qwShellApply } from '../shell/changes.ts'
import { QW_APP } from '../shell/mode.ts'
import { qwTrack, redraw } from '../shell/ports.ts'
import { activeScreen } from '../shell/screens.ts'
import { qwTabSync } from '../shell/tabs.ts'
import { renderCrumbs } from '../shell/top_bar.ts'

type Later = () => unknown
const nothing: Later = () => {}

/** The calls of the start-up that other parts of the app provide. */
export const startUp = port({
  qwTstNsCheck: nothing,
  qwSiteApply: nothing,
  qwFabSync: nothing,
  qwFabInit: nothing,
  qwNativeRouteInit: nothing,
  qwDeferredRef: nothing,
  qwWidgetStart: nothing,
  /** Starts the sign-in splash that the page's head has asked for. Where there is none, nothing may wait for it. */
  qwSplashBoot: (): unknown => document.documentElement.classList.remove('qw-splash-on'),
  qwLangRetBoot: nothing,
  qwAuthChanged: nothing,
  /** Brings charts back from the native store; settles when it is done. */
  ppHydrateFromNative: nothing,
  ppEnsureUniqueNames: (_options: { delay: number }): unknown => undefined,
  /** Syncs when somebody is signed in and the last sync is at least so many ms old. */
  qcSyncIfStale: (_minAge: number): unknown => undefined,
  /** Sends at once what waits for a sync: the page may not come back. */
  qcSyncPending: nothing,
  qwCaptureRef: nothing,
  qwOldLinkBanner: nothing,
  qwModApplyOff: nothing,
  renderHomeLive: nothing,
  refreshSession: nothing,
  ppGetDeviceLoc: nothing,
  qwTrackInit: nothing,
  qwLogVisit: nothing,
  contentCards: nothing,
  /** Asks for consent where it is missing, then runs `next`. */
  qwPrivacyGate: (next: () => unknown): unknown => next(),
  /** The daily card, at the start and when the user comes back on another day. */
  dailyStart: nothing,
  dailyReturn: nothing,
  bdayRemind: nothing,
  /** The alarm for the next solar term and the day's note on it. */
  jqAlarm: nothing,
  /** Offers notes that could not be saved before the page was left. */
  notesLeft: nothing,
  qwUpdBoot: nothing,
  qwNoticeBoot: nothing,
  /** Opens the solar term that the address names. */
  solarTermLink: nothing,
  /** Runs an action so many ms after the sign-in splash has closed; at once counted from now when there is none. */
  qwAfterSplash: (delay: number, action: Later): unknown => setTimeout(() => guard('after splash', action), delay),
  /** Runs an action now, or once a sign-in that is under way has ended: then those with the longer delays come later. */
  qwAuthHold: (_delay: number, action: Later): unknown => action(),
})

type Call = {
  [K in keyof typeof startUp]: (typeof startUp)[K] extends Later ? K : never
}[keyof typeof startUp]

const call = (name: Call): Step => [name, () => startUp[name]()]

/** After the splash, and not while somebody is signing in. */
const held = (delay: number, action: Later) => startUp.qwAfterSplash(delay, () => startUp.qwAuthHold(delay, action))

const STEPS: readonly Step[] = [
  // from here on everything answers
  ['launch screen', () => window.qwBrandEnd?.('ready')],
  call('qwTstNsCheck'),
  call('qwSiteApply'),
  ['floating button', () => !QW_APP && startUp.qwFabSync()],
  ['app mode', () => QW_APP && runSteps(APP_STEPS)],
  // only now do home's settings say what is in force
  ['settings on home', () => byId('home-set')?.removeAttribute('hidden')],
  call('qwSplashBoot'),
  call('qwLangRetBoot'),
  ['sign-in changes', () => window.addEventListener('qw:auth', () => guard('qw:auth', startUp.qwAuthChanged))],
  ['chart store', () => chartsReady().then(() => startUp.ppEnsureUniqueNames({ delay: 900 }))],
  ['first sync', () => chartsReady().then(() => setTimeout(() => guard('sync', () => startUp.qcSyncIfStale(0)), 300))],
  call('qwCaptureRef'),
  call('qwOldLinkBanner'),
  call('qwModApplyOff'),
  ['home layout', loadLayout],
  [
    'live chart',
    () => setInterval(() => activeScreen() === 'screen-cover' && guard('live chart', startUp.renderHomeLive), 30_000),
  ],
  ['live chart on return', () => onVisible('live chart', startUp.renderHomeLive)],
  ['configuration', followConfig],
  ['sync on return', () => onVisible('sync', () => startUp.qcSyncIfStale(60_000))],
  ['shell settings', shellSettings],
  ['session on return', () => onVisible('session', startUp.refreshSession)],
  ['sync when back', syncWhenBack],
  ['sync before leaving', syncBeforeLeaving],
  ['device position', devicePosition],
  ['address', openAddress],
  ['first start', () => local.read('qc_first_seen') ?? local.write('qc_first_seen', new Date().toISOString())],
  call('qwLogVisit'),
  call('contentCards'),
  ['usage', () => setTimeout(() => guard('usage', startUp.qwTrackInit), 1200)],
  [
    'arrival by QR code',
    () => /[?&]f=qr\b/.test(window.location.search) && setTimeout(() => qwTrack.feature('qr_arrive'), 1600),
  ],
  ['consent', () => held(400, () => startUp.qwPrivacyGate(startUp.dailyStart))],
  ['daily card on return', () => onVisible('daily card', startUp.dailyReturn)],
  ['unsaved notes', () => chartsReady().then(() => held(600, startUp.notesLeft))],
  ['birthdays', () => held(900, startUp.bdayRemind)],
  ['solar-term alarm', () => startUp.qwAfterSplash(2500, startUp.jqAlarm)],
  ['updates', () => held(3200, startUp.qwUpdBoot)],
  ['notices', () => held(3600, startUp.qwNoticeBoot)],
  call('solarTermLink'),
  ['solar-term alarm on return', () => onVisible('solar-term alarm', startUp.jqAlarm)],
]

/** The app's own manners: tab bar, floating button, launch from the phone's home screen. */
const APP_STEPS: readonly Step[] = [
  ['mode', () => document.documentElement.classList.add('app-mode')],
  ['Me', () => redraw.renderMe()],
  call('qwFabInit'),
  // a launch that casts a chart must not write into a store that is still being brought back
  ['native routes', () => chartsReady().then(() => startUp.qwNativeRouteInit())],
  ['referral', () => setTimeout(() => guard('referral', startUp.qwDeferredRef), 1200)],
  call('qwWidgetStart'),
  ['tab bar', () => qwTabSync(activeScreen())],
  ['top bar', () => renderCrumbs(activeScreen())],
]

let charts: Promise<unknown> | undefined

/** Settles when the chart store is complete, after 4 s at the latest: the native store may never answer. */
function chartsReady(): Promise<unknown> {
  charts ??= Promise.race([
    Promise.resolve(guard('chart store', startUp.ppHydrateFromNative)).catch(() => {}),
    pause(4000),
  ])
  return charts
}

/** Redraws what shows the configuration whenever that has changed. */
function followConfig(): void {
  const show = () => {
    guard('module switches', startUp.qwModApplyOff)
    const shown = activeScreen()
    if (shown === 'screen-cover') redraw.renderHome()
    if (shown === 'screen-me') redraw.renderMe()
  }
  received.provide({
    layout: show,
    nick: () => {
      guard('account chips', redraw.qcAcctBar)
      guard('account screen', received.account)
      if (activeScreen() === 'screen-me') redraw.renderMe()
    },
  })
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
  window.addEventListener('pageshow', event => event.persisted && guard('sync', () => startUp.qcSyncIfStale(60_000)))
  window.addEventListener('online', () => guard('sync', () => startUp.qcSyncIfStale(5000)))
}

function syncBeforeLeaving(): void {
  const send = () => guard('sync', startUp.qcSyncPending)
  window.addEventListener('pagehide', send)
  document.addEventListener('visibilitychange', () => document.visibilityState === 'hidden' && send())
}

/** Asks for the position only where the user has allowed it before. */
async function devicePosition(): Promise<void> {
  const permission = await navigator.permissions?.query({ name: 'geolocation' })
  if (permission?.state === 'granted') startUp.ppGetDeviceLoc()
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
