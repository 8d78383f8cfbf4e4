/** What a user who signs out leaves on this device: they are told, and may take it along. */
import { nsRemove } from '../cloud/namespace.ts'
import { session } from '../cloud/session.ts'
import { qnT } from '../i18n/lang.ts'
import { appDialog } from '../shell/dialog.ts'
import { appToast } from '../shell/toast.ts'
import { cmbGet } from './combos.ts'
import { cloud } from './ports.ts'
import { ppSeeRecords } from './store.ts'

/** To be called while the user is still signed in; what it answers tells them afterwards. */
export function leftBehind(): () => Promise<void> {
  const id = session()?.user?.id
  const n = ppSeeRecords().length + cmbGet('db').length + cmbGet('hp').length
  return id && n ? (cloud.hasAll() ? () => offer(id, n) : () => tell(n)) : async () => {}
}

const title = () => qnT('记录还留在这台设备上', 'Your records are still on this device')

async function tell(n: number): Promise<void> {
  await appDialog({
    type: 'info',
    title: title(),
    message: qnT(
      `你的 ${n} 条记录没有随退出删除，你再登录就能看到。有的只存在这里，云端没有备份。`,
      `${n === 1 ? 'Your record was' : `Your ${n} records were`} not deleted, and you see ${n === 1 ? 'it' : 'them'} again when you sign in here. Some exist on this device only and are not backed up.`,
    ),
  })
}

async function offer(id: string, n: number): Promise<void> {
  const remove = await appDialog({
    type: 'info',
    title: title(),
    message: qnT(
      `你的 ${n} 条记录没有随退出删除，你再登录就能看到。别人也用这台设备的话，可以从这里删掉：云端都有备份，登录后会回来。`,
      `${n === 1 ? 'Your record was' : `Your ${n} records were`} not deleted, and you see ${n === 1 ? 'it' : 'them'} again when you sign in here. If others use this device, remove ${n === 1 ? 'it' : 'them'}: everything is in the cloud and comes back when you sign in.`,
    ),
    stack: true,
    buttons: [
      { label: '留着', value: false, primary: true },
      { label: '从这台设备删除', value: true, danger: true },
    ],
  })
  if (!remove || session()?.user?.id === id) return
  nsRemove(id)
  appToast('已从这台设备删除，云端的备份还在')
}
