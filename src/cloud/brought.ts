/**
 * What the guest of this device had when somebody signed in to an account that existed already. It goes to the user, but may be
 * somebody else's: until they have answered whether it stays, the sync waits, and all of it can go back as it was.
 */
import { asRecord, local } from '../base/storage.ts'
import { type GuestRecords, lists } from './ports.ts'

const BROUGHT = 'qw_brought'

interface Brought {
  user: string
  records: GuestRecords
  /** Other data by key: the guest's, and what the user had before. */
  texts: Record<string, readonly [guests: string, own: string | null]>
}

const brought = () => local.readJson(BROUGHT) as Brought | null

/** How many records the user has still to be told of. */
export function undecided(): number {
  return Number(asRecord(asRecord(brought()).records).n) || 0
}

/** Before the guest's data moves to a user. False when there is no room to remember it: then it must not move. */
export function rememberGuest(user: string, keys: readonly string[]): boolean {
  const records = lists.ofGuest(user)
  if (!records.n) return true
  const texts = keys.flatMap(key => {
    const guests = local.read(key)
    return guests === null ? [] : [[key, [guests, local.read(`${key}@${user}`)]] as const]
  })
  return local.writeJson(BROUGHT, { user, records, texts: Object.fromEntries(texts) } satisfies Brought)
}

/** The records are the user's now. */
export function keepBrought(): void {
  local.remove(BROUGHT)
}

/** Gives all of it back to the guest; also when the user leaves without an answer. False when the storage refuses. */
export function returnBrought(): boolean {
  const back = brought()
  if (!back) return true
  if (!lists.giveBack(back.user, back.records)) return false
  for (const [key, [guests, own]] of Object.entries(back.texts)) {
    local.write(key, guests)
    if (own === null) local.remove(`${key}@${back.user}`)
    else local.write(`${key}@${back.user}`, own)
  }
  keepBrought()
  return true
}
