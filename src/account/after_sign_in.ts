/** The end of every sign-in: the app follows, and the user comes to where they were going. */
import { tellOfGuestRecords } from '../archive/guest_records.ts'
import { cloud } from '../archive/ports.ts'
import { guard, runSteps } from '../base/guard.ts'
import { QC } from '../cloud/qc.ts'
import { isStored } from '../cloud/session.ts'
import { emptying } from '../cloud/sync_switch.ts'
import { screenBefore } from '../shell/back_stack.ts'
import { appDialog } from '../shell/dialog.ts'
import { QW_APP } from '../shell/mode.ts'
import { activeScreen, goBack } from '../shell/screens.ts'
import { qwTab } from '../shell/travel.ts'
import { qwPhoneGate } from './bind/gate.ts'
import { qwAuthChanged } from './changes.ts'
import { accountParts, consent } from './ports.ts'
import { qwFromSplash, qwSplashDone } from './splash/splash.ts'
import { qwAfterLoginTab, qwAgreed, setAfterLoginTab } from './state.ts'

/** Somebody has signed in: brings everything up to date and leads on. */
export function signedIn(): void {
  runSteps([
    ['sync', () => (cloud.syncOn() || emptying()) && cloud.qcSync()],
    ['signed in', qwAuthChanged],
    ['records of the guest', () => void tellOfGuestRecords()],
    ['after sign-in', qwAfterLoginGo],
    ['other houses', () => setTimeout(() => guard('signed in', accountParts.signedIn))],
    ['storage', () => isStored() || notStored()],
    ['phone', () => setTimeout(() => void qwPhoneGate(), 500)],
    ['unsaved notes', () => setTimeout(() => guard('unsaved notes', accountParts.notesLeft), 900)],
  ])
}

/** What the guest has saved found no room with the user either. */
function notStored(): void {
  void appDialog({
    type: 'warn',
    title: '本机存储已满',
    message:
      '这次登录没能存进本机，关掉页面后要重新登录。登录前的记录都还在，退出登录就能看到：删掉一些不用的，再登录一次。',
  })
}

/** Leads to the tab that the sign-in was asked for, else back to where the account screen was opened. */
function qwAfterLoginGo(): void {
  if (qwAgreed) guard('consent', consent.accept)
  if (!QC.loggedIn()) return
  if (qwFromSplash) {
    setAfterLoginTab(null)
    if (QW_APP) qwTab('home')
    qwSplashDone()
    return
  }
  if (activeScreen() !== 'screen-account') return
  const tab = qwAfterLoginTab
  setAfterLoginTab(null)
  if (tab) qwTab(tab)
  else if (QW_APP) (fromMe() ? () => qwTab('me') : goBack)()
  // a web page has no tab bar: the user sees their account and goes on from there, unless a chart was waiting
  else if (screenBefore() === 'screen-paipan-result') goBack()
}

const fromMe = () => [undefined, 'screen-me'].includes(screenBefore())
