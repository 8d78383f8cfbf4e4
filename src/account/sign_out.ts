/** Signing out by one's own wish: on this device, or on all others, such as a phone that was lost. */
import { leftBehind } from '../archive/left_behind.ts'
import { actions } from '../base/actions.ts'
import { QC } from '../cloud/qc.ts'
import { appDialog } from '../shell/dialog.ts'
import { appToast } from '../shell/toast.ts'
import { notSaved } from './edit_dialog.ts'
import { once } from './fields.ts'
import { accountParts } from './ports.ts'

/** What is only here and goes with the user is named before. */
async function qcLogout(): Promise<void> {
  const lost = accountParts.lostWithUser()
  const id = QC.user()?.id
  if (lost && !(await confirmed('退出登录', lost))) return
  if (!id || id !== QC.user()?.id) return
  const tell = leftBehind()
  // the page hears of it and follows (`changes.ts`)
  const inCloud = QC.signOut()
  appToast('已退出')
  tell(inCloud)
}

function qcLogoutOthers(): Promise<void> {
  return once('ga-others', async () => {
    if (!(await confirmed('退出其他设备', '手机丢了或借给过别人？这台设备保持登录，其他设备都要重新登录。'))) return
    try {
      await QC.signOutOthers()
      appToast('其他设备都已退出')
    } catch (error) {
      notSaved(error, {}, '没能退出其他设备，请稍后再试')
    }
  })
}

async function confirmed(title: string, message: string): Promise<boolean> {
  const answer = await appDialog({
    type: 'warn',
    title,
    message,
    cancelValue: false,
    buttons: [
      { label: '取消', value: false },
      { label: title, value: true, primary: true },
    ],
  })
  return answer === true
}

actions('tap', { qcLogout, qcLogoutOthers })
