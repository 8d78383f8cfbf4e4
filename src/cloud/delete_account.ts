/** Deletes the account with everything that the service keeps for it. What is on the device stays there, as the guest's. */
import { asRecord, local } from '../base/storage.ts'
import { keepBrought } from './brought.ts'
import { QC } from './client.ts'
import { nsRelease } from './namespace.ts'
import { leaving } from './ports.ts'
import { ApiError, asApiError, ask } from './request.ts'
import { logout, signInMark, tell } from './session_changes.ts'

/** The user who has confirmed the deletion, and has not heard yet how it ended. */
const CONFIRMED = 'qc_delete'
/** That was on this page, which will tell. */
let confirmedHere = false

/** How many charts the service keeps for the signed-in user. A question waits for it, which can be asked without. */
export async function cloudCount(): Promise<number> {
  const id = QC.user()?.id
  if (!id) return 0
  const filter = `owner="${id}" && deleted=false`
  const { totalItems } = asRecord(
    await ask('GET /api/collections/charts/records', { perPage: 1, filter }, { patience: 5000 }),
  )
  return Number(totalItems) || 0
}

/** All that the service keeps for the account goes with it in one step. */
export async function deleteAccount(): Promise<void> {
  const user = QC.user()
  if (!user) throw new ApiError('未登录')
  local.write(CONFIRMED, user.id)
  confirmedHere = true
  try {
    await deleteUser(user.id)
  } catch (error) {
    // a page that is being closed fails in the same way, and tells nobody
    setTimeout(() => deletionHeard(user.id), 1000)
    throw error
  }
}

/** Goes on where the page was closed before the user could hear how it ended. Rejects while it cannot be done. */
export async function finishDeletion(): Promise<void> {
  const id = QC.user()?.id
  if (id && !confirmedHere && local.read(CONFIRMED) === id) await deleteUser(id, TOLD)
}

async function deleteUser(id: string, why?: string): Promise<void> {
  const asked = signInMark()
  try {
    await ask('DELETE /api/collections/users/records/:id', { id })
  } catch (error) {
    // an earlier attempt did it, and only its answer got lost
    if (asApiError(error).refusal !== 'account_deleted') throw error
  }
  deletionHeard(id)
  if (asked === signInMark()) leaveDeleted(id, why)
}

/** The user knows how it ended; also who signs in again. */
export function deletionHeard(userId: string): void {
  if (local.read(CONFIRMED) === userId) local.remove(CONFIRMED)
}

const TOLD = '账号已注销，记录还在这台设备上'

/** Signs out a user whose account is gone, and leaves their data to the guest. `why` is for who does not know yet. */
function leaveDeleted(userId: string, why = ''): void {
  deletionHeard(userId)
  // the guest gets everything
  keepBrought()
  nsRelease(userId)
  logout(why !== '', why)
  leaving.left(userId)
}

/** What has become of the account whose session the service refuses. */
type Account = 'there' | 'deleted' | 'unknown'

/** Null without an answer: the service may be starting, and says so the next time. */
export async function accountOf(userId: string | undefined, refusal: string): Promise<Account | null> {
  if (refusal === 'account_deleted') return 'deleted'
  if (!userId) return 'there'
  try {
    const { gone, known } = asRecord(await ask('POST /auth/gone', { id: userId }, { asGuest: true, once: true }))
    return gone === true ? 'deleted' : known === false ? 'unknown' : 'there'
  } catch (error) {
    const { offline, status = 0 } = asApiError(error)
    return offline || status === 429 || status >= 500 ? null : 'there'
  }
}

/** The service no longer knows the session: signs out, and leaves the records to the guest where nobody can sign in again. */
export function leaveRefused(userId: string | undefined, account: Account): void {
  if (userId && account === 'deleted') leaveDeleted(userId, TOLD)
  else if (userId && account === 'unknown') leaveUnknown(userId)
  else logout(true)
}

/** The operator may still find the account: what is of use only with it waits under its name. */
function leaveUnknown(userId: string): void {
  keepBrought()
  nsRelease(userId, true)
  logout(true, '服务器上没有这个账号了，记录还在这台设备上')
}

/** Who has records on this device, or notes that were not saved. */
function owners(): Set<string> {
  const keys = local.keys().filter(key => (local.read(key) ?? '').length > 2)
  return new Set(keys.flatMap(key => /^(?:qingwu_\w+|qw_note_draft)@([\w-]+)$/.exec(key)?.[1] ?? []))
}

/** At a guest's start: the records of who has signed out here and deleted the account elsewhere are the guest's, too. */
export async function takeFromDeleted(): Promise<void> {
  if (!QC.base || QC.loggedIn()) return
  const asked = signInMark()
  let taken = false
  for (const id of owners()) {
    // without an answer the next start asks again
    const answer = await ask('POST /auth/gone', { id }).catch(() => null)
    if (asked !== signInMark()) return
    // another tab may have been quicker
    if (asRecord(answer).gone !== true || !owners().has(id)) continue
    nsRelease(id)
    leaving.left(id)
    // a full storage keeps them where they are
    taken ||= !local.keys().includes(`qingwu_charts@${id}`)
  }
  if (taken) tell(true, TOLD)
}
