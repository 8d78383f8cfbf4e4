/** What travels between app and cloud service. Both read these types; neither side adds to them on its own. */

/** A failure. `error` is the code that the app tells apart, `data` names the fields that were refused. */
export interface ErrorBody {
  message: string
  error?: string
  /** Who is blocked, with the error "blocked". */
  by?: 'user' | 'ip'
  data?: Record<string, FieldError | string | number>
  /** Where an SMS code needs a captcha first. */
  captcha?: { prefix: string; sceneId: string; region: string }
}

export interface FieldError {
  code: string
  message: string
}

/** One page of a collection. */
export interface RecordList<T> {
  page: number
  perPage: number
  totalPages: number
  totalItems: number
  items: T[]
}

/** An account as its owner sees it. Times are texts like "2025-01-31 08:00:00.000Z", '' when there is none. */
export interface UserRecord {
  id: string
  email: string
  verified: boolean
  name: string
  nickname: string
  realName: string
  lang: string
  created: string
  regAt: string
  joinedAt: string
  phone: string
  phoneIso: string
  phoneVerified: boolean
  profile: string
  /** The share code that the user gave, and the id of the user that it belongs to. */
  referrer: string
  referredBy: string
  shareCode: string
  memberId: string
  memberIdChg: number
  memberIdExtra: number
  notePrefs: Record<string, unknown> | null
  prefs: Record<string, unknown> | null
  emailOptOut: boolean
  aiLocalOnly: boolean
  mailNoNews: boolean
  mailMkt: boolean
  mailMktAt: string
  ntcNoEvent: boolean
}

/** The answer to every way of signing in, and to the renewal of a session. */
export interface SignIn {
  token: string
  record: UserRecord
  meta?: SignInMeta
}

export interface SignInMeta {
  /** The account was made by this sign-in. */
  isNew?: boolean
  /** What became of the referrer that was sent along, and that person's share code. */
  ref?: 'bound' | 'ref_not_found' | 'ref_self'
  refSc?: string
  via?: string
  linked?: boolean
}

/** A saved chart, or a saved board or match, as the service keeps it. `rev` and `cupd` (ms) name its version. */
export interface SyncedRow {
  id: string
  owner: string
  cid: string
  data: Record<string, unknown> | null
  cupd: number
  rev: number
  deleted: boolean
  /** The versions that it had before, each as REV,CUPD and a blank, the last one first. */
  past?: string
}

export type ChartRow = SyncedRow

export interface ComboRow extends SyncedRow {
  kind: 'duibi' | 'hepan'
}

/** A configuration record. `daily` has its switches beside `pub`, `support` its picture. */
export interface ConfigRecord {
  id: string
  key: string
  enabled: boolean
  pub: Record<string, unknown>
  img?: string
  [more: string]: unknown
}

/** What the registration form has to send along as `ftok`, no sooner than `minMs` after it got it. */
export interface FormToken {
  t: string
  minMs: number
  ttlSec: number
}

/** An e-mailed code is on its way. */
export interface CodeSent {
  otpId: string
  /** The last code was sent a moment ago and still holds; no new one was sent. */
  reused: boolean
  /** Seconds until another can be asked for. */
  retryAfter: number
}
