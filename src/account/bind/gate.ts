/** Whether somebody has to bind a phone number before they go on, or is asked to. */
import { local } from '../../base/storage.ts'
import { QC } from '../../cloud/qc.ts'
import { appDialog, appDialogIdle } from '../../shell/dialog.ts'
import { bindSheet } from '../ports.ts'

/** The account that was made on this device by e-mail. */
const NEW = 'qw_bindph_new'
/** The last account that was asked on this device. */
const ASKED = 'qw_bindph_soft'

export function qwBindMarkNew(): void {
  const id = QC.user()?.id
  if (id) local.write(NEW, id)
}

export async function qwPhoneGate(): Promise<void> {
  const id = QC.user()?.id
  if (!id || bindSheet.isOpen() || !QC.needPhone()) return
  await appDialogIdle()
  if (QC.user()?.id !== id || bindSheet.isOpen()) return
  const { phoneLegacy } = QC.authCfg()
  if (phoneLegacy === 'hard' || local.read(NEW) === id) {
    bindSheet.open('force')
    return
  }
  if (phoneLegacy !== 'soft' || local.read(ASKED) === id || !local.write(ASKED, id)) return
  const wants = await appDialog({
    title: '绑定手机号，账号更安全',
    message: '绑定后可用手机号登录、找回账号。',
    buttons: [
      { label: '以后再说', value: false },
      { label: '去绑定', value: true, primary: true },
    ],
  })
  if (wants === true && QC.user()?.id === id) bindSheet.open('soft')
}
