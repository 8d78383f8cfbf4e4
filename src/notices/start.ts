/** Plugs notices, support and feedback in. Their screens are loaded when they are opened. */
import { accountParts, accountScreen } from '../account/ports.ts'
import { qwSplashSt } from '../account/splash/splash.ts'
import { actions } from '../base/actions.ts'
import { loadOnce } from '../base/load_once.ts'
import { onVisible } from '../base/visible.ts'
import { QC } from '../cloud/qc.ts'
import { qnT } from '../i18n/lang.ts'
import { siteSteps } from '../i18n/ports.ts'
import { fillScreen, partOf, withPart } from '../shell/part.ts'
import { redraw } from '../shell/ports.ts'
import { activeScreen, qwOnShowAdd, show } from '../shell/screens.ts'
import { asTabSwitch, qwTabOf, qwTabRoot } from '../shell/tabs.ts'
import { dropNotice, QW_NTC_ID } from './address.ts'
import { qwNoticeBoot } from './boot.ts'
import { forgetNotices, onChange, QW_NTC, qwNtcFetch, useKept } from './inbox_data.ts'
import { countSlot, qwNtcBellPut, qwNtcPaint } from './marks.ts'
import { qwNtcOn } from './on.ts'
import { app } from './ports.ts'
import { qwAcctNotifySec } from './prefs.ts'
import { checkPass } from './preview.ts'
import { qwSupportUse } from './support_offer.ts'

/**
 * Connects notices, support and feedback to the rest of the app: tap actions, rows and callbacks
 * handed to other screens, and listeners for sign-in, visibility and screen changes. Whether
 * notices are on is compared with the last known state in `follow`, which both configuration and
 * sign-in changes run through. Signing out first drops the notices, then goes the same way.
 * `startNotices` does all the registering and ends with a first `follow`, which sets the state
 * that later calls are compared with.
 */
const SCREEN = 'screen-inbox'
const STALE = 5 * 60_000

const load = loadOnce(() => import('./inbox.ts'))

/**
 * A guest is sent to the account screen even while notices are off; a signed-in user gets no
 * reaction then.
 */
function qwInboxOpen(): void {
  if (!QC.loggedIn()) accountScreen.openAccount()
  else if (qwNtcOn()) {
    useKept()
    show(SCREEN)
  }
}

const screens = {
  openInbox: qwInboxOpen,
  // When the part does not arrive, `?.` makes this do nothing instead of throwing.
  openNotice: async (id: string, popup: boolean) => (await partOf(load))?.qwNoticeOpen(id, popup),
}

/** At the start, and after a sign-in. */
export const noticeBoot = (resumed = false) => qwNoticeBoot(screens, resumed)

/** The row on Me. */
export function qwNtcMeRow() {
  return qwNtcOn() ? { icon: 'bell' as const, title: '消息', value: countSlot(), tap: 'qwInboxOpen' } : null
}

/** The row that leads to people who answer. */
export function qwSupportMeRow() {
  if (!qwSupportUse('me')) return null
  return { icon: 'kefu' as const, title: '联系客服', value: qnT('微信', 'WeChat'), tap: 'qwSupportMe' }
}

/**
 * Undefined until `follow` has run once, which tells the first run from a real change.
 */
let lastOn: boolean | undefined
/** The account screen was the last one shown. */
let atAccount = false

/** The configuration or the user has changed. */
function follow(): void {
  const on = qwNtcOn()
  if (on === lastOn) return
  const first = lastOn === undefined
  lastOn = on
  qwNtcPaint()
  // The first run just paints the marks. Redrawing screens and fetching are for a switch between
  // on and off later.
  if (first) return
  if (activeScreen() === 'screen-me') redraw.renderMe()
  accountScreen.changed()
  // Switched on with nothing loaded yet, the list is fetched now rather than at the next return to
  // the page.
  if (on && !QW_NTC.d) qwNtcFetch().catch(() => {})
}

function signedOut(): void {
  // Forgotten before `follow`, so that whatever it redraws no longer finds the notices of the user
  // who left.
  forgetNotices()
  follow()
  // The inbox must not stay open for a guest, so its tab's root screen takes its place.
  if (activeScreen() === SCREEN) asTabSwitch(() => show(qwTabRoot(qwTabOf(SCREEN)), true))
}

/** Called once. */
export function startNotices(): void {
  const people = loadOnce(() => import('./people.ts'))
  actions('tap', {
    qwInboxOpen,
    qwFeedbackDialog: () => withPart(people, ({ qwFeedbackDialog }) => qwFeedbackDialog()),
    qwSupportMe: () => withPart(people, ({ qwSupportSheet }) => qwSupportSheet({ ctx: 'me' })),
  })
  void checkPass()
  onChange(qwNtcPaint)
  accountParts.provide({ notices: qwAcctNotifySec, contact: () => app.contact(), signedIn: () => noticeBoot(true) })
  redraw.provide({ qwNtcBellPut })
  siteSteps.provide({ notices: follow })
  window.addEventListener('qw:auth', () => (QC.loggedIn() ? follow() : signedOut()))
  onVisible('notices', () => {
    // Coming back four minutes after the last fetch asks nothing; from five minutes on the list is
    // fetched again.
    if (qwNtcOn() && Date.now() - QW_NTC.at >= STALE) qwNtcFetch().catch(() => {})
  })
  qwOnShowAdd(id => {
    qwNtcPaint()
    if (id === SCREEN) void fillScreen(load, ({ qwInboxFill }) => qwInboxFill())
    // who leaves the account screen without signing in does not want the notice that the address names; the splash may follow
    else if (atAccount && id !== 'screen-account' && QW_NTC_ID && !QC.loggedIn())
      setTimeout(() => qwSplashSt === 'on' || dropNotice())
    // Set last, because the branch above needs to know whether the screen before this one was the
    // account screen.
    atAccount = id === 'screen-account'
  })
  if (!QW_NTC_ID) dropNotice()
  useKept()
  follow()
}
