/*
 * Maps a stored account row to the record its owner gets, from snake_case columns to the camelCase
 * names of the wire type. Times become text through `timeText`, and preferences kept as JSON text
 * are parsed on the way.
 */
import type { UserRecord } from '../../src/cloud/wire.ts'
import type { User } from '../http/route.ts'

/** The account as its owner may see it. */
export function userRecord(user: User): UserRecord {
  // One text serves `created`, `regAt` and `joinedAt`, so the three cannot differ.
  const created = timeText(user.created)
  // Columns are named one by one: one that is not listed here stays out of the record.
  return {
    id: user.id,
    email: user.email,
    verified: user.verified,
    name: user.name,
    nickname: user.nickname,
    realName: user.real_name,
    lang: user.lang,
    created,
    regAt: created,
    joinedAt: created,
    phone: user.phone,
    phoneIso: user.phone_iso,
    phoneVerified: user.phone_verified,
    profile: user.profile,
    referrer: user.referrer,
    referredBy: user.referred_by,
    shareCode: user.share_code,
    memberId: user.member_id,
    memberIdChg: user.member_id_chg,
    memberIdExtra: user.member_id_extra,
    notePrefs: user.note_prefs ? JSON.parse(user.note_prefs) : null,
    prefs: user.prefs ? JSON.parse(user.prefs) : null,
    emailOptOut: user.email_opt_out,
    aiLocalOnly: user.ai_local_only,
    mailNoNews: user.mail_no_news,
    mailMkt: user.mail_mkt,
    mailMktAt: timeText(user.mail_mkt_at),
    ntcNoEvent: user.ntc_no_event,
  }
}

/** "2025-01-31 08:00:00.000Z", '' for no time. */
export function timeText(time: number | null): string {
  // 0 counts as no time, just as null does. The text is in UTC: 1738310400000 gives "2025-01-31
  // 08:00:00.000Z".
  return time ? new Date(time).toISOString().replace('T', ' ') : ''
}
