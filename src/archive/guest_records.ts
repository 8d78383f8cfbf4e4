/** Tells who has signed in that the records of this device are in their account now, and takes them back out if they are not theirs. */
import { keepBrought, returnBrought, undecided } from '../cloud/brought.ts'
import { received } from '../cloud/ports.ts'
import { syncOn } from '../cloud/sync_switch.ts'
import { qnT } from '../i18n/lang.ts'
import { appDialog, appDialogIdle } from '../shell/dialog.ts'
import { redraw } from '../shell/ports.ts'
import { appToast } from '../shell/toast.ts'
import { cloud } from './ports.ts'
import { redrawRecords } from './redraw.ts'
import { ppStoreWarn } from './store_warning.ts'
import { ppEnsureUniqueNames } from './unique_names.ts'

let asking = false

/** Only its buttons answer, also after a reload: until then nothing is sent. */
export async function tellOfGuestRecords(): Promise<void> {
  if (asking) return
  asking = true
  while (undecided()) {
    await appDialogIdle()
    const n = undecided()
    if (!n) break
    const answer = await appDialog({
      type: 'info',
      title: qnT(
        `这台设备上的 ${n} 条记录已放进你的账号`,
        `${n === 1 ? 'The record' : `The ${n} records`} on this device ${n === 1 ? 'is' : 'are'} in your account now`,
      ),
      message: qnT(
        '它们是登录之前存在这台设备上的。如果是别人的，请放回去：不会上传，退出登录后原样都在。',
        'They were saved here before you signed in. If they are somebody else’s, put them back: nothing is uploaded, and they are here again, unchanged, once you sign out.',
      ),
      cancelValue: null,
      stack: true,
      buttons: [
        { label: qnT('是我的，留在账号里', 'They are mine, keep them'), value: 'keep', primary: true },
        { label: qnT('放回这台设备', 'Put them back on this device'), value: 'back' },
      ],
    })
    // another tab may have answered, or signed out
    if (answer && undecided()) decide(answer === 'back')
  }
  asking = false
}

function decide(back: boolean): void {
  if (back && !returnBrought()) {
    ppStoreWarn()
    return
  }
  if (back) appToast('已放回这台设备，退出登录后就能看到', 4200)
  else keepBrought()
  redrawRecords()
  received.account()
  redraw.qcAcctBar()
  ppEnsureUniqueNames()
  if (syncOn()) void cloud.qcSync()
}
