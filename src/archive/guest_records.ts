/** Tells who has signed in that the records of this device are in their account now, and puts them back if they are not theirs. */
import { byId } from '../base/dom.ts'
import { runSteps } from '../base/guard.ts'
import { keepBrought, returnBrought, undecided } from '../cloud/brought.ts'
import { adoptFields } from '../cloud/namespace.ts'
import { received } from '../cloud/ports.ts'
import { emptying, syncOn } from '../cloud/sync_switch.ts'
import { qnT } from '../i18n/lang.ts'
import { appOffer, appOfferOver } from '../shell/offer.ts'
import { perUser } from '../shell/ports.ts'
import { activeScreen, show } from '../shell/screens.ts'
import { appToast } from '../shell/toast.ts'
import { cloud, shownChart } from './ports.ts'
import { redrawRecords } from './redraw.ts'
import { seeRecord } from './store.ts'
import { ppStoreWarn } from './store_warning.ts'
import { ppEnsureUniqueNames } from './unique_names.ts'

/** Nothing is sent before this has gone by. After a reload in the middle it comes again, and in another tab that is looked at. */
export async function tellOfGuestRecords(): Promise<void> {
  const n = undecided()
  if (!n || byId('app-offer')) return
  // another tab may answer
  const watch = () => {
    if (undecided()) return
    appOfferOver()
    received.account()
  }
  window.addEventListener('storage', watch)
  const answer = await appOffer(
    qnT(
      `这台设备上的 ${n} 条记录已放进你的账号。如果是别人的，请放回去。`,
      `${n === 1 ? 'The record' : `The ${n} records`} on this device ${n === 1 ? 'is' : 'are'} in your account now. If they are somebody else’s, put them back.`,
    ),
    qnT('放回这台设备', 'Put them back'),
  )
  window.removeEventListener('storage', watch)
  if (answer !== 'replaced' && undecided()) decide(answer === 'done')
}

function decide(back: boolean): void {
  // notes that are being written are saved first, and go back with their chart
  if (back && activeScreen() === 'screen-notes') show('screen-records')
  const open = seeRecord(shownChart.editing())
  if (back && !returnBrought(false)) {
    ppStoreWarn()
    return
  }
  if (back) {
    // nor does one of their charts stay open, which could be saved here
    if (open && !seeRecord(open.id)) perUser.forgetOpen()
    appToast('已放回这台设备，退出登录后就能看到', 4200)
  } else {
    keepBrought()
    adoptFields()
  }
  // what the guest has set was not sent either
  runSteps([
    ['note fields', perUser.qnPrefsSync],
    ['time basis', perUser.qwTstSync],
  ])
  redrawRecords()
  received.account()
  ppEnsureUniqueNames()
  if (syncOn() || emptying()) void cloud.qcSync()
}
