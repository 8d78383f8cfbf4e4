/** What a user who signs out leaves on this device: they are told, and may take it off. */
import { html } from '../base/html.ts'
import { nsRemove } from '../cloud/namespace.ts'
import { session } from '../cloud/session.ts'
import { qnT } from '../i18n/lang.ts'
import { appOffer } from '../shell/offer.ts'
import { appToast } from '../shell/toast.ts'
import { cmbGet } from './combos.ts'
import { cloud } from './ports.ts'
import { ppSeeRecords } from './store.ts'

/** To be called while the user is still signed in; what it answers tells them afterwards. */
export function leftBehind(): () => unknown {
  const id = session()?.user?.id
  const n = ppSeeRecords().length + cmbGet('db').length + cmbGet('hp').length
  if (!id || !n) return () => {}
  const stays = qnT(
    `你的 ${n} 条记录还留在这台设备上，再登录就能看到。`,
    `Your ${n === 1 ? 'record stays' : `${n} records stay`} on this device for when you sign in again.`,
  )
  return cloud.hasAll() ? () => offer(id, stays) : () => appToast(html`<span>已退出</span><br>${stays}`, 4200)
}

async function offer(id: string, stays: string): Promise<void> {
  const safe = qnT('云端都有备份，也可以从这里删掉。', 'All of it is in the cloud, so you can remove it here.')
  const answer = await appOffer(`${stays}${qnT('', ' ')}${safe}`, '从这台设备删除')
  if (answer !== 'done' || session()?.user?.id === id) return
  nsRemove(id)
  appToast('已从这台设备删除，云端的备份还在')
}
