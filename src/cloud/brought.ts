/**
 * What the guest of this device had when somebody signed in to an account that existed already. It goes to the user, but may be
 * somebody else's: until they have answered whether it stays, the sync waits, and all of it can go back as it was.
 */
import { local } from '../base/storage.ts'
import { nextGuest } from './keys.ts'
import { type GuestRecords, lists } from './ports.ts'
import { bothDrafts, DRAFTS, partDrafts } from './unsaved_notes.ts'

const BROUGHT = 'qw_brought'

interface Brought {
  user: string
  /** What can go back; none once it has. */
  guests?: {
    records: GuestRecords
    /** Other data by key: the guest's, and what the user had before. */
    texts: Record<string, readonly [guests: string, own: string | null]>
  }
}

const brought = () => local.readJson(BROUGHT) as Brought | null

/** How many records the user has still to be told of. */
export function undecided(): number {
  return brought()?.guests?.records.n ?? 0
}

/** Before the guest's data moves to a user. False when there is no room to remember it: then it must not move. */
export function rememberGuest(user: string, keys: readonly string[]): boolean {
  const records = lists.ofGuest(user)
  if (!records.n) return true
  const texts = keys.flatMap(key => {
    const guests = local.read(key)
    return guests === null ? [] : [[key, [guests, local.read(`${key}@${user}`)]] as const]
  })
  return local.writeJson(BROUGHT, { user, guests: { records, texts: Object.fromEntries(texts) } } satisfies Brought)
}

function put(key: string, text: string | null): void {
  if (text === null) local.remove(key)
  else local.write(key, text)
}

/** The records are the user's now. */
export function keepBrought(): void {
  local.remove(BROUGHT)
}

/** Whether this user has left everything to the guest: it stays there for as long as they are signed in. */
export function isLeftToGuest(user: string): boolean {
  const last = brought()
  return last?.user === user && !last.guests
}

/**
 * Gives all of it back to the guest: because the user says so, or because they leave without an answer. What was written
 * since is not lost. False when the storage refuses.
 */
export function returnBrought(leaves = true): boolean {
  const { user = '', guests } = brought() ?? {}
  if (guests) {
    if (!lists.giveBack(user, guests.records)) return false
    const { [DRAFTS]: [drafts] = [], ...texts } = guests.texts
    const now = local.read(`${DRAFTS}@${user}`)
    const [back, stays] = partDrafts(now, guests.records.ids, drafts)
    if (back === null || local.write(DRAFTS, bothDrafts(local.read(DRAFTS), back))) put(`${DRAFTS}@${user}`, stays)
    const isGuests = (key: string) => local.read(`${key}@${user}`) === (texts[key]?.[0] ?? null)
    for (const [key, [text, own]] of Object.entries(texts)) {
      local.write(key, text)
      // of a setting that was switched there and back, only the time of the change (`qw_tst_at`) tells that it is the user's
      if (isGuests(key) && isGuests(`${key}_at`)) put(`${key}@${user}`, own)
    }
  }
  if (leaves) local.remove(BROUGHT)
  else {
    nextGuest()
    local.writeJson(BROUGHT, { user } satisfies Brought)
  }
  return true
}
