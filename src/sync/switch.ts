/** The user's switch for the cloud sync. It comes on only with their consent, and when it is certain who they are. */
import { html } from '../base/html.ts'
import { QC } from '../cloud/qc.ts'
import { _shared } from '../cloud/request.ts'
import { setEmptying } from '../cloud/sync_switch.ts'
import { qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { appDialog, appDialogIdle } from '../shell/dialog.ts'
import { asMeant } from '../shell/part.ts'
import { appToast } from '../shell/toast.ts'
import { clearPause } from './combo_queue.ts'
import { emptyCloud } from './emptying.ts'
import { account } from './ports.ts'

/** `run` starts a sync. */
export async function qcToggleSync(run: () => unknown): Promise<void> {
  // Taken before the first wait. A dialog can stay open while another user signs in, and consent
  // or a wish to delete counts only for this id.
  const id = QC.user()?.id
  if (!id) return
  if (QC.syncWanted()) {
    // Must come before the offer, which drops itself while the sync is still wanted.
    QC.setSyncOptOut()
    appToast('已关闭云同步（记录仍在本机）')
    return _shared(`offer ${id}`, () => offerToEmpty(id))
  }
  if (!qwSyncGate()) return
  // Reached with an email that is not confirmed: `idOK` is false, but `hasEmail` lets the user
  // through the gate. The sync stays off, and the switch has to be tapped again after verifying.
  if (!QC.idOK()) return askToVerify()
  // somebody else may have signed in while the question stood there
  if (!(await consents()) || QC.user()?.id !== id) return
  QC.setSync(true)
  clearPause()
  appToast('云同步已开启，正在备份…')
  run()
}

/** What was sent before stays in the cloud, unless the user wants it gone. */
async function offerToEmpty(id: string): Promise<void> {
  const isMeant = asMeant()
  // A count that cannot be fetched becomes 0. The offer is made all the same, only without a
  // number.
  const count = await QC.cloudCount().catch(() => 0)
  await appDialogIdle()
  // A function, because it is asked twice: before the dialog opens and again once it is answered.
  // Either another user or a sync switched on again ends the offer.
  const left = () => QC.user()?.id !== id || QC.syncWanted()
  if (left() || !isMeant()) return
  const charts = count ? qnT(`（${count} 条排盘记录）`, ` (${count} ${count === 1 ? 'chart' : 'charts'})`) : ''
  const empty = await appDialog({
    type: 'neutral',
    icon: 'cloud',
    title: '云端的备份还在',
    message: qnT(
      `云同步已关闭，记录仍在本机。以前备份到云端的内容${charts}还留着，再开启或换设备时可以恢复。也可以现在把它删掉；其他设备若还开着云同步，会再次上传。`,
      `Cloud sync is off, and your records stay on this device. What was backed up before is still in the cloud${charts}, for when you turn sync on again or change devices. You can delete it now; a device that still has sync on will upload its records again.`,
    ),
    stack: true,
    buttons: [
      { label: '留着备份', value: false, primary: true },
      { label: '删除云端备份', value: true, danger: true },
    ],
  })
  if (!empty || left()) return
  // Set before the deletion starts, so that it still stands if that fails: while `emptying()`
  // holds, the next `qcSync` in start.ts calls `emptyCloud` in place of a sync.
  setEmptying(true)
  appToast('正在删除云端的备份…', 60_000)
  await emptyCloud().catch(() => {
    // With the sync on again, the promise to go on deleting would no longer fit.
    if (!QC.syncWanted()) appToast('云端的备份还没有删掉，登录并联网后会接着删', 4200)
  })
}

/** Whether the sync may be switched on; if not, the user has been told what is missing. */
function qwSyncGate(): boolean {
  const nobody = !QC.idOK() && !QC.hasEmail()
  if (!QC.needPhone() && !nobody) return true
  // Without a required phone, a user with neither confirmed identity nor email is sent to bind one
  // only if codes can go out by SMS; otherwise they are asked for an email.
  if (QC.needPhone() || account.qwSmsOn()) {
    appToast('先绑定手机号，再开启云同步')
    account.qwBindOpen('self')
  } else appToast('请先设置并验证邮箱，再开启云同步')
  return false
}

async function askToVerify(): Promise<void> {
  const email = QC.user()?.email ?? ''
  const address = html`<b>${qnRaw(email)}</b>`
  const again = await appDialog({
    type: 'warn',
    title: '请先完成邮箱验证',
    message: qnT(
      html`为保障账号安全，开启云同步前需先<b>验证邮箱</b>。<br><br>请到 ${address} 查收验证邮件、点击其中链接完成验证后再开启。`,
      html`To keep your account safe, <b>verify your email</b> before turning on sync.<br><br>Open the link in the message we sent to ${address}, then turn it on here.`,
    ),
    buttons: [
      { label: '重发验证邮件', value: true, primary: true },
      { label: '知道了', value: false },
    ],
  })
  if (!again) return
  // A failed request becomes `false`, so the user is told of it and nothing is thrown.
  const sent = await QC.requestVerify(email).then(
    () => true,
    () => false,
  )
  appToast(sent ? '验证邮件已重发，请查收' : '发送失败，请稍后再试')
}

/**
 * Gives the value of the chosen button; the caller takes anything falsy as a no.
 */
function consents(): Promise<unknown> {
  return appDialog({
    type: 'info',
    icon: 'cloud',
    title: '开启云端同步',
    message: qnT(
      html`开启后，你保存的<b>排盘记录与对比、合盘等多人记录</b>将上传到本应用服务器，用于<b>备份与跨设备恢复</b>。登录你的账号才能取回；可随时关闭或注销账号删除。<br><br>青梧道坚持<b>五行文化学习与自我认知</b>定位，内容仅供参考。是否同意并开启？`,
      html`Once on, your saved <b>charts, boards, matches and other multi-person records</b> are uploaded to this app’s server for <b>backup and cross-device restore</b>. They can only be read back with your account; turn it off or delete your account any time.<br><br>QingWu Dao is for <b>Wu Xing cultural learning and self-reflection</b>; content is for reference only. Agree and turn it on?`,
    ),
    buttons: [
      { label: '同意并开启', value: true, primary: true },
      { label: '取消', value: false },
    ],
  })
}
