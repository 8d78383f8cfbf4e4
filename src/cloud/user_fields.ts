/**
 * The fields of an account, each with its value where the service says nothing of it. The app, the routes and the database
 * go by this table: a new field is a line here and, in `service/store/migrations.ts`, a column of its name (`realName`:
 * `real_name`). Times are texts like "2025-01-31 08:00:00.000Z", '' when there is none.
 */
const NONE = null as Record<string, unknown> | null

export const USER_FIELDS = {
  id: '',
  /** Empty for accounts that were made with a phone or at another provider. */
  email: '',
  /** The e-mail address is verified. */
  verified: false,
  /** Whoever has made the account reads that mailbox. Until this is known, a code from it ends every other way in. */
  ownerProved: true,
  /** There is a password to sign in with. */
  hasPassword: true,
  name: '',
  nickname: '',
  realName: '',
  /** The language that the service writes in: zh, tw, en or ''. */
  lang: '',
  created: '',
  regAt: '',
  joinedAt: '',
  phone: '',
  phoneIso: '',
  phoneVerified: false,
  /** A few words about themselves. */
  profile: '',
  /** The share code that the user gave, and the id of the user that it belongs to. */
  referrer: '',
  referredBy: '',
  shareCode: '',
  memberId: '',
  /** How often the member ID was changed, and how many changes the service has granted beyond the first. */
  memberIdChg: 0,
  memberIdExtra: 0,
  /** The settings of the note fields. */
  notePrefs: NONE,
  /** Settings that follow the user to every device. */
  prefs: NONE,
  /** The user does not want system e-mails. */
  emailOptOut: false,
  aiLocalOnly: false,
  mailNoNews: false,
  mailMkt: false,
  mailMktAt: '',
  ntcNoEvent: false,
}

/** An account as its owner sees it. */
export type UserRecord = typeof USER_FIELDS

/** What users change in their record. */
export type UserChange = Partial<
  Pick<
    UserRecord,
    'lang' | 'nickname' | 'profile' | 'emailOptOut' | 'aiLocalOnly' | 'notePrefs' | 'prefs' | 'phone' | 'phoneIso'
  >
>
