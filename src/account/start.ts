/** Plugs the account in. Its screen is loaded when it is opened for the first time. */
import { actions } from '../base/actions.ts'
import { runSteps } from '../base/guard.ts'
import { loadOnce } from '../base/load_once.ts'
import { whenStill } from '../base/press.ts'
import { received } from '../cloud/ports.ts'
import { QC } from '../cloud/qc.ts'
import { siteSteps } from '../i18n/ports.ts'
import { capPlugin } from '../shell/bridge.ts'
import { QW_APP } from '../shell/mode.ts'
import { fillScreen, notLoaded, partOf, withPart } from '../shell/part.ts'
import { moves, phoneBack, redraw } from '../shell/ports.ts'
import { activeScreen, qwOnShowAdd, show } from '../shell/screens.ts'
import { isTab } from '../shell/tabs.ts'
import { qwPhoneGate } from './bind/gate.ts'
import { qwWipeGated } from './changes.ts'
import { qcAcctBar, qwPpAcct } from './chips.ts'
import { type MailLink, takeMailLink } from './links/mail_link.ts'
import { accountScreen, bindSheet, linkPage, splashView } from './ports.ts'
import './member_badge.ts'
import './sign_out.ts'
import { qwSocialProbe } from './social/plugin.ts'
import { splashExit } from './splash/early.ts'
import { qwAuthOnShow } from './splash/hold.ts'
import {
  qwAfterSplash,
  qwAuthGate,
  qwSplashBoot,
  qwSplashCfgApply,
  qwSplashDone,
  qwSplashSkip,
  qwSplashSt,
  splashAfterSignOut,
  splashPhoneBack,
  splashReturn,
} from './splash/splash.ts'
import { setAfterLoginTab, setAuthMode, setOtpId } from './state.ts'

const SCREEN = 'screen-account'

type Screen = typeof import('./screen.ts')
let screen: Screen | undefined
const load = loadOnce(async () => (screen = await import('./screen.ts')))

/** Draws the account screen if it is shown; for the first time, as soon as it is there. */
function renderAccount(): void {
  if (activeScreen() !== SCREEN) return
  if (screen) screen.renderAccount()
  else void fillScreen(load, ({ renderAccount }) => renderAccount())
}

type View = typeof import('./splash/view.ts')
let view: View | undefined
const loadView = loadOnce(async () => (view = await import('./splash/view.ts')))

/** What is on the splash. Where that can't be had, it does not lie over an app that is open to guests. */
async function paintSplash(): Promise<void> {
  await loadView().catch(() => {})
  if (qwSplashSt !== 'on') return
  if (view) view.qwSplashPaint()
  else if (qwAuthGate()) notLoaded()
  else qwSplashDone()
}

function startSplash(): void {
  splashView.provide({
    paint: paintSplash,
    sub: to => view?.qwSplashSub(to),
    leaveSms: () => view?.leaveSms() ?? false,
  })
  splashExit.provide({ skip: qwSplashSkip })
  actions('tap', { qwSplashGo: el => withPart(loadView, ({ qwSplashGo }) => qwSplashGo(el.dataset.kind)) })
  moves.provide({ authHold: qwAuthOnShow, splashReturn })
  phoneBack.provide({
    signInBack: (protocol, exitAsk) => (bindSheet.holds() ? exitAsk(protocol) : splashPhoneBack(protocol, exitAsk)),
  })
  siteSteps.provide({ qwSplashCfgApply, account: () => accountScreen.changed() })
  const repaint = () => qwSplashSt === 'on' && paintSplash()
  for (const change of ['online', 'offline', 'qw-sms-status']) window.addEventListener(change, repaint)
  // the form offers what works now
  window.addEventListener('qw-sms-status', () => accountScreen.changed())
  // who has signed in in another tab need not do so here
  window.addEventListener('qw:auth', () => (QC.loggedIn() ? qwSplashBoot() : splashAfterSignOut()))
}

const loadLinkPage = loadOnce(() => import('./links/link_page.ts'))

type Sheet = typeof import('./bind/sheet.ts')
let sheet: Sheet | undefined
const loadSheet = loadOnce(async () => (sheet = await import('./bind/sheet.ts')))

/** Phone numbers: binding one, and the phone's own, where it can be verified. */
function startPhones(): void {
  bindSheet.provide({
    open: async (mode, pending) => (await partOf(loadSheet))?.qwBindOpen(mode, pending),
    isOpen: () => !!sheet?.qwBindSt,
    holds: () => sheet?.qwBindSt?.mode === 'force',
  })
  actions('tap', { qwBindSelf: () => bindSheet.open('self') })
  qwAfterSplash(300, () => void qwPhoneGate())
  if (capPlugin('QwFusion'))
    void import('./one_tap/start.ts').then(
      ({ startOneTap }) => startOneTap(),
      () => {},
    )
  void qwSocialProbe()
}

/** Opens what an e-mailed link asks for. */
function openMailLink(): void {
  const link = takeMailLink()
  if (!link) return
  // what starts meanwhile waits for it
  linkPage.provide({ isOpen: () => true })
  setTimeout(() => void showLink(link), 300)
}

async function showLink(link: MailLink): Promise<void> {
  let open = () => false
  const page = await partOf(loadLinkPage)
  if (page) {
    open = page.isOpen
    page.qwTkShow(link)
  }
  linkPage.provide({ isOpen: () => open() })
}

/** Opens the account, or the form to sign in; after that the user comes to `tab`. */
export function openAccount(tab?: string): void {
  setAfterLoginTab(isTab(tab) ? tab : null)
  setOtpId(null)
  show(SCREEN)
  if (QC.loggedIn()) void QC.refresh()
}

/** The same for who was about to do something that needs an account. */
export function openToRegister(tab?: string): void {
  if (!QC.loggedIn()) setAuthMode('register')
  openAccount(tab)
}

/** Called once. Without a service there is nobody to sign in as. */
export function startAccount(): void {
  if (!QC.base) return
  const changed = () =>
    whenStill(SCREEN, () => (screen?.qwAcctTyping() ? screen.formFollows() : screen && renderAccount()))
  accountScreen.provide({ renderAccount, openAccount, changed })
  moves.provide({ qwWipeGated })
  redraw.provide({ qcAcctBar, qwPpAcct })
  const everywhere = () =>
    runSteps([
      ['account', changed],
      ['account buttons', qcAcctBar],
      ['Me', () => activeScreen() === 'screen-me' && redraw.renderMe()],
    ])
  received.provide({ account: () => whenStill(everywhere, everywhere) })
  const deletion = loadOnce(() => import('./deletion.ts'))
  actions('tap', {
    openAccount: () => openAccount(),
    qcDeleteAccount: button => withPart(deletion, ({ qcDeleteAccount }) => qcDeleteAccount(button)),
  })
  qwOnShowAdd(id => {
    if (id !== SCREEN) return
    renderAccount()
    if (QW_APP && QC.loggedIn())
      void load().then(
        ({ qwLinksLoad }) => qwLinksLoad(),
        () => {},
      )
  })
  qcAcctBar()
  startSplash()
  startPhones()
  openMailLink()
  linkPage.provide({ newPassword: ticket => showLink({ kind: 'freset', token: ticket }) })
  // a link put into the address of the open page does not load it anew
  window.addEventListener('hashchange', openMailLink)
}
