/** Who invited whom. An invitation is named by a share code or by the id of the user ("u_" and the id). */
import type { SignInMeta } from '../../src/cloud/wire.ts'
import type { User } from '../store/rows.ts'
import { sql } from '../store/sql.ts'
import type { Store } from '../store/store.ts'

export async function findReferrer(store: Store, ref: string): Promise<{ id: string; share_code: string } | undefined> {
  const [, kind, end = ''] = /^https:\/\/[^/]+\/([su])\/(\w+)\/?$/.exec(ref) ?? []
  if (kind === 's') {
    const link = await store.one<{ params: string }>(
      sql`select params from short_links where code = ${end.toUpperCase()}`,
    )
    const { ref: sender = '' } = JSON.parse(link?.params ?? '{}')
    return sender ? findReferrer(store, sender) : undefined
  }
  // a link to a person ends in the share code
  const code = kind ? end : ref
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
