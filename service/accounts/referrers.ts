/** Who invited whom. An invitation is named by a share code or by the id of the user ("u_" and the id). */

import type { SignInMeta } from '../../src/cloud/wire.ts'
import type { User } from '../store/rows.ts'
import { sql } from '../store/sql.ts'
import type { Store } from '../store/store.ts'

export async function findReferrer(store: Store, ref: string): Promise<{ id: string; share_code: string } | undefined> {
  // a link to a person ends in the share code
  const code = /^https:\/\/[^/]+\/u\/(\w{6})\/?$/.exec(ref)?.[1] ?? ref
  const id = /^u_(\w+)$/i.exec(ref)?.[1]?.toLowerCase() ?? ''
  return store.one(sql`select id, share_code from users where share_code = ${code.toUpperCase()} or id = ${id}`)
}

/** What a new account keeps of who has invited its user, and what the answer says about that. */
export async function referredBy(store: Store, ref: string): Promise<{ referrer: Partial<User>; meta: SignInMeta }> {
  const found = ref ? await findReferrer(store, ref) : undefined
  return {
    referrer: { referrer: found?.share_code ?? '', referred_by: found?.id ?? '' },
    meta: { ...(ref && { ref: found ? 'bound' : 'ref_not_found' }), ...(found && { refSc: found.share_code }) },
  }
}
