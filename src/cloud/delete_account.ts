/** Deletes the account with everything that the service keeps for it. What is on the device stays there, as the guest's. */
import { asRecord, local } from '../base/storage.ts'
import { keepBrought } from './brought.ts'
import { QC } from './client.ts'
import { nsRelease } from './namespace.ts'
import { leaving } from './ports.ts'
import { ApiError, asApiError, ask } from './request.ts'
import { logout, signInMark, tell } from './session_changes.ts'

/** The user whose deletion the service was asked for while its answer is missing: the account may be gone. */
const ASKED = 'qc_deleting'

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

/**
 * Answers how many charts were deleted. While records remain the account stays, so that nobody is told of a deletion
 * that has not happened.
 */
export async function deleteAccount(): Promise<number> {
  const user = QC.user()
  if (!user) throw new ApiError('未登录')
  const asked = signInMark()
  const again = local.read(ASKED) === user.id
  try {
    const charts = await deleteAll(user.id)
    if (asked === signInMark()) leaveDeleted(user.id)
    return charts
  } catch (error) {
    // nobody knows this session any more: the first attempt did it, and only its answer got lost
    if (again && asApiError(error).auth) return 0
    throw error
  }
}

/** Deletes all charts, comparisons and matches that the service keeps for the user. Answers how many charts there were. */
export async function emptyCloud(userId: string): Promise<number> {
  const owner = `owner="${userId}"`
  const charts = await empty('charts', owner)
  try {
    await empty('combos', owner)
  } catch (error) {
    // a service without combos has none to delete
    const { status } = asApiError(error)
    if (status !== 404 && status !== 403) throw error
  }
  return charts
}

async function deleteAll(userId: string): Promise<number> {
  const charts = await emptyCloud(userId)
  local.write(ASKED, userId)
  try {
    await ask('DELETE /api/collections/users/records/:id', { id: userId })
  } catch (error) {
    if (!asApiError(error).offline) local.remove(ASKED)
    throw error
  }
  return charts
}

const TOLD = '账号已注销，记录还在这台设备上'

/** Signs out a user whose account is gone, and leaves their data to the guest. `why` is for who does not know yet. */
function leaveDeleted(userId: string, why = ''): void {
  local.remove(ASKED)
  // the guest gets everything
  keepBrought()
  nsRelease(userId)
  logout(why !== '', why)
  leaving.left(userId)
}

/** Whether a deletion was asked for and never answered. */
export function deletionOpen(): boolean {
  return local.read(ASKED) !== null
}

/** The account is there after all. */
export function deletionFailed(): void {
  local.remove(ASKED)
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
  if (userId && local.read(ASKED) === userId) leaveDeleted(userId)
  else if (userId && account === 'deleted') leaveDeleted(userId, TOLD)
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

/** How many requests are under way at a time. */
const AT_ONCE = 6

/** Deletes the rows of a list, a page at a time; rejects when some remain. */
async function empty(collection: 'charts' | 'combos', filter: string): Promise<number> {
  const path = `/api/collections/${collection}/records` as const
  let deleted = 0
  let refusal: unknown
  for (let pass = 0; pass < 60; pass++) {
    const { items } = asRecord(await ask(`GET ${path}`, { perPage: 200, fields: 'id', filter }))
    if (!Array.isArray(items)) throw new ApiError('云端记录没有删完，请稍后再试')
    const before = deleted
    refusal = undefined
    const remove = async (item: unknown) => {
      try {
        await ask(`DELETE ${path}/:id`, { id: String(asRecord(item).id) })
        deleted++
      } catch (error) {
        refusal = error
      }
    }
    for (let i = 0; i < items.length; i += AT_ONCE) {
      await Promise.all(items.slice(i, i + AT_ONCE).map(remove))
      const { offline, auth } = asApiError(refusal)
      if (offline || auth) throw refusal
    }
    if (!refusal && items.length < 200) return deleted
    if (deleted === before) break
  }
  throw refusal ?? new ApiError('云端记录没有删完，请稍后再试')
}
