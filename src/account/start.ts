/** Plugs the account in. Its screen is loaded when it is opened for the first time. */
import { actions } from '../base/actions.ts'
import { loadOnce } from '../base/load_once.ts'
import { received } from '../cloud/ports.ts'
import { QC } from '../cloud/qc.ts'
import { siteSteps } from '../i18n/ports.ts'
import { fillScreen, notLoaded, withPart } from '../shell/part.ts'
import { moves, phoneBack, redraw } from '../shell/ports.ts'
import { activeScreen, qwOnShowAdd, show } from '../shell/screens.ts'
import { isTab } from '../shell/tabs.ts'
import { appToast } from '../shell/toast.ts'
import { qwWipeGated } from './changes.ts'
import { qcAcctBar, qwPpAcct } from './chips.ts'
import { takeMailLink } from './links/mail_link.ts'
import { accountScreen, linkPage, smsSignIn, splashView } from './ports.ts'
import { qwAuthOnShow } from './splash/hold.ts'
import {
  qwAuthGate,
  qwSplashBoot,
  qwSplashCfgApply,
  qwSplashDone,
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
  else void fillScreen(load, () => activeScreen() === SCREEN && screen!.renderAccount())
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
  smsSignIn.provide({
    begin: phone => withPart(loadView, ({ qwPhoneToSms }) => qwPhoneToSms(phone)),
  })
  moves.provide({ authHold: qwAuthOnShow, splashReturn })
  phoneBack.provide({ signInBack: splashPhoneBack })
  siteSteps.provide({ qwSplashCfgApply })
  const repaint = () => qwSplashSt === 'on' && paintSplash()
  for (const change of ['online', 'offline', 'qw-sms-status']) window.addEventListener(change, repaint)
  // who has signed in in another tab need not do so here
  window.addEventListener('qw:auth', () => (QC.loggedIn() ? qwSplashBoot() : splashAfterSignOut()))
}

const loadLinkPage = loadOnce(() => import('./links/link_page.ts'))

/** Opens what an e-mailed link asks for. */
function openMailLink(): void {
  const link = takeMailLink()
  if (!link) return
  // what starts meanwhile waits for it
  let open = () => true
  linkPage.provide({ isOpen: () => open() })
  setTimeout(async () => {
    await withPart(loadLinkPage, page => {
      open = page.isOpen
      page.qwTkShow(link)
    })
  }, 300)
}

/** Opens the account, or the form to sign in; after that the user comes to `tab`. */
export function openAccount(tab?: string): void {
  setAfterLoginTab(isTab(tab) ? tab : null)
  setOtpId(null)
  show(SCREEN)
  if (!QC.loggedIn()) return
  void QC.refresh().then(() => {
    renderAccount()
    qcAcctBar()
  })
}

/** The same for who was about to do something that needs an account. */
export function openToRegister(tab?: string): void {
  if (!QC.loggedIn()) setAuthMode('register')
  openAccount(tab)
}

function qcLogout(): void {
  // the page hears of it and follows (`changes.ts`)
  QC.signOut()
  appToast('已退出')
}

/** Called once. Without a service there is nobody to sign in as. */
export function startAccount(): void {
  if (!QC.base) return
  accountScreen.provide({ renderAccount, openAccount })
  moves.provide({ qwWipeGated })
  redraw.provide({ qcAcctBar, qwPpAcct })
  received.provide({ account: () => screen && !screen.qwAcctTyping() && renderAccount() })
  const deletion = loadOnce(() => import('./deletion.ts'))
  actions('tap', {
    openAccount: () => openAccount(),
    qcLogout,
    qcDeleteAccount: () => withPart(deletion, ({ qcDeleteAccount }) => qcDeleteAccount()),
  })
  qwOnShowAdd(id => id === SCREEN && renderAccount())
  qcAcctBar()
  startSplash()
  openMailLink()
  // a link put into the address of the open page does not load it anew
  window.addEventListener('hashchange', openMailLink)
}
