/** The name by which the app greets its user, also before they have chosen one. */
import { qwHash } from '../base/hash.ts'
import { asRecord, local } from '../base/storage.ts'
import { APP_LANG } from '../i18n/lang.ts'
import { s2t } from '../i18n/s2t.ts'
import { QC } from './client.ts'
import { qwNsKey } from './keys.ts'
import { received } from './ports.ts'

/** The default name that this device has found for the user, with a hash of the address that it goes by. */
const GIVEN = 'qw_nick_given'

/** Never empty. What a guest has chosen stays the guest's; a name from the pool is written as the page is. */
export function nick(): string {
  const user = QC.user()
  if (!user) return local.read('qc_nick') || '朋友'
  const name = given(user.email)
  // a search loads the tables on simplified pages, too
  return user.nickname || (APP_LANG === 'tw' ? s2t(name) : name) || user.email.split('@')[0] || '朋友'
}

function given(email: string): string {
  const { for: address, name } = asRecord(local.readJson(qwNsKey(GIVEN)))
  return email && address === qwHash(email) && typeof name === 'string' ? name : ''
}

/** The name that an address gets from the pool: the same on every device. */
export function _nickPick(email: string, pool: readonly string[]): string {
  let hash = 0
  for (let i = 0; i < email.length; i++) hash = (hash * 31 + email.charCodeAt(i)) | 0
  return email ? (pool[Math.abs(hash) % pool.length] ?? '') : ''
}

/** Finds a name for a signed-in user who has none. The pool is fetched for that alone, once on a device. */
export async function findNick(): Promise<void> {
  const { nickname, email } = QC.user() ?? {}
  if (!email || nickname || given(email)) return
  const { NICKPOOL } = await import('./nickpool.data.ts')
  if (QC.user()?.email !== email) return
  local.writeJson(qwNsKey(GIVEN), { for: qwHash(email), name: _nickPick(email, NICKPOOL) })
  received.account()
}
