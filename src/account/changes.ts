/** What follows when somebody signs in or out: for the whole app, and for whoever has just signed in. */
import { redrawRecords } from '../archive/redraw.ts'
import { byId } from '../base/dom.ts'
import { guard, runSteps } from '../base/guard.ts'
import { html, setHtml } from '../base/html.ts'
import { ownerNow, ownersNow } from '../cloud/keys.ts'
import { QC } from '../cloud/qc.ts'
import { qnT } from '../i18n/lang.ts'
import { navStack, setNavStack } from '../shell/back_stack.ts'
import { qwNsChanged } from '../shell/changes.ts'
import { appDialogCancel } from '../shell/dialog.ts'
import { appOfferOver } from '../shell/offer.ts'
import { moves, perUser, redraw } from '../shell/ports.ts'
import { activeScreen, show } from '../shell/screens.ts'
import { asTabSwitch, qwTabOf, qwTabRoot } from '../shell/tabs.ts'
import { appToast } from '../shell/toast.ts'
import { qcAcctBar } from './chips.ts'
import { accountScreen, userChanged } from './ports.ts'
import { qwGateCls } from './splash/splash.ts'

/** What is drawn on screens that may not be shown to everybody. */
const GATED: Readonly<Record<string, readonly string[]>> = {
  'screen-knowledge': ['kn-body'],
  'screen-library': ['lib-list'],
  'screen-report': ['bj-body'],
  'screen-records': ['rec-list'],
  'screen-myreports': ['mr-body'],
  'screen-duibi': ['db-main', 'db-yb'],
  'screen-duibi-recs': ['db-recs'],
}

/** Empties the screens that may not be shown now. The others stay as they are: only their openers fill them. */
export function qwWipeGated(): void {
  for (const screen of Object.keys(GATED)) {
    if (moves.qwScreenBlocked(screen)) for (const id of GATED[screen]!) setHtml(byId(id), html``)
  }
}

/** Whose charts are on the page. */
let owner = ownerNow()

/** Brings the whole app up to date with who is signed in now. Runs after every sign-in, sign-out and deletion. */
export function qwAuthChanged(): void {
  const former = owner
  owner = ownerNow()
  // a guest who signs in goes on with theirs
  const left = !ownersNow().includes(former)
  runSteps([
    ['settings of the user', qwNsChanged],
    ['offer', () => former !== owner && appOfferOver()],
    // what the former user had begun must not happen to the next one
    ['dialog', () => left && clearDialog()],
    ['open charts', () => left && userChanged.forgetCharts(former)],
    ['open match', () => left && userChanged.forgetMatch()],
    ['open board', userChanged.forgetBoard],
    ['assistant', userChanged.qwAiWipe],
    ['time basis', perUser.qwTstSync],
    ['back stack', () => setNavStack(navStack.filter(({ id }) => !moves.qwScreenBlocked(id)))],
    ['gated screens', () => !QC.loggedIn() && qwWipeGated()],
    ['screen', leaveBlocked],
    ['home', redraw.renderHome],
    ['modules', userChanged.qwModApplyOff],
    ['Me', () => activeScreen() === 'screen-me' && redraw.renderMe()],
    ['records', redrawRecords],
    ['account', accountScreen.renderAccount],
    ['account buttons', qcAcctBar],
    ['floating button', userChanged.qwFabSync],
    ['gate', qwGateCls],
  ])
}

/** Cancels the open dialog. Its fields stay in the page otherwise, and one may hold a password. */
function clearDialog(): void {
  appDialogCancel()
  setHtml(byId('ad-msg'), html``)
}

/** Leads away from a screen that is only for who is signed in. */
function leaveBlocked(): void {
  const from = activeScreen()
  if (!moves.qwScreenBlocked(from)) return
  const root = qwTabRoot(qwTabOf(from))
  const to = guard('blocked', () => moves.qwScreenBlocked(root), true) ? 'screen-cover' : root
  asTabSwitch(() => show(to, true))
  appToast(qnT('已退出登录，会员内容已收起', 'Signed out. Member content is hidden.'))
}
