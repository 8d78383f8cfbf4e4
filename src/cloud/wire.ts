/** What travels between app and cloud service. Both read these types; neither side adds to them on its own. */
import type { UserRecord } from './user_fields.ts'

/** A failure. `error` is the code that the app tells apart, `data` names the fields that were refused. */
export interface ErrorBody {
  message: string
  error?: string
  /** Who is blocked, with the error "blocked". */
  by?: 'user' | 'ip'
  data?: Record<string, FieldError | string | number>
  /** Which of several limits was reached, and the seconds until it ends. */
  reason?: string
  retryAfter?: number
  /** When a suspension ends. */
  until?: string
  /** Where an SMS code needs a captcha first. */
  captcha?: { prefix: string; sceneId: string; region: string }
}

export interface FieldError {
  code: string
  message: string
}

/** A language that the service writes in. */
export type Lang = 'zh' | 'tw' | 'en'

/** What part of a collection is asked for. */
export interface ListQuery {
  page?: number
  perPage?: number
  sort?: string
  filter?: string
  /** Names with commas between them; all when there are none. */
  fields?: string
}

/** One page of a collection. */
export interface RecordList<T> {
  page: number
  perPage: number
  totalPages: number
  totalItems: number
  items: T[]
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
  /** The mailbox was proved for the first time: what had opened the account before holds no longer. */
  ended?: WayIn[]
}

/** What opens an account beside its mailbox. */
export type WayIn = 'password' | 'phone' | Provider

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

/** A code by SMS is on its way; seconds until another can be asked for. */
export interface SmsSent {
  resendSec: number
}

/** The signed-in user's number, proved by its code. */
export interface PhoneBound {
  ok: true
  phone: string
  phoneVerified: boolean
}

/** An e-mailed code is on its way. */
export interface CodeSent {
  otpId: string
  /** The last code was sent a moment ago and still holds; no new one was sent. */
  reused: boolean
  /** Seconds until another can be asked for. */
  retryAfter: number
}

// ---- Readings and what is exported ----

/** What every call about a report tells of it. */
export interface ReportRequest {
  kind: 'generate' | 'export'
  /** `baojie`: the deep reading; `manual`: the guide. */
  reportType: 'baojie' | 'manual'
  chartKey: string
  chartName: string
  /** Without its ending. */
  fileName: string
  client: 'web' | 'app-ios' | 'app-android'
  /** The saved chart, '' when there is none. */
  recId: string
  /** What the chart is recognised by; null for a reading that was opened from My Reports. */
  input: object | null
  /** Four pairs with blanks between them, "—" for an unknown hour. */
  pillars: string
  appVersion: string
}

/** A deep reading has left the app. */
export interface ExportedReading extends ReportRequest {
  cv: string
  /** The entry that keeps it, '' when that is not known. */
  reportId: string
}

export interface GenerateRequest extends ReportRequest {
  cv: string
  /** Keeps a new reading; else only one that exists is opened. */
  confirm: boolean
  /** What the reading is written from. */
  chart: object
  /** Who signs it. */
  sig: string
}

export interface GenerateAnswer {
  ok: true
  /** The wording tables. */
  data: object
  reportId: string
  /** A new reading was kept. */
  stored: boolean
}

/** Whether a reading of a chart is kept already. */
export interface ReportStatus {
  generated?: { reportId: string }
}

/** An entry of the list of what was written and exported. */
export interface ReportItem {
  id: string
  kind: 'generate' | 'export'
  reportType: 'baojie' | 'manual'
  chartName: string
  fileName: string
  recId: string
  chartKey: string
  created: string
  pillars: string
  input: object | null
  /** It kept a reading, which can be opened. */
  stored: boolean
}

/** A kept reading. */
export interface KeptReport extends Pick<ReportItem, 'id' | 'chartKey' | 'chartName' | 'pillars'> {
  /** `chart`: it was written in another language than asked for, and is to be written anew. */
  fmt: 'html' | 'text' | 'chart'
  contentText?: string
  /** In place of it: compressed with gzip, in base64. */
  contentGz?: string
  /** What it was written from, and the wording tables. */
  chart?: object
  data?: object
}

/** How somebody who asked for an expert or for a name can be reached, and what they are told of the chart. */
export interface ServiceRequest {
  contactType: 'wechat' | 'phone' | 'email'
  contact: string
  agree: boolean
  chart: ServiceChartSummary
}

/** Never the name, the time or the place of birth. */
export interface ServiceChartSummary {
  gans: string[]
  zhis: string[]
  dayGan: string
  gender?: 0 | 1
  hu: boolean
  tst?: 'clock'
}

export interface ExpertRequest extends ServiceRequest {
  question: string
}

export interface NamingRequest extends ServiceRequest {
  purpose: string
  scene: string
  surname: string
  prefs: string
}

// ---- Other ways of signing in ----

/** Whose accounts can be linked. */
export type Provider = 'wechat' | 'huawei'

/** A first sign-in that has to bind a phone number before there is an account. */
export interface PhoneNeeded {
  need: 'phone'
  bindTicket: string
  /** When the ticket ends, in ms. */
  exp: number
  nick: string
}

/** What a phone's own number is verified for. */
export type OneTapPurpose = 'login' | 'register' | 'bind' | 'reset'

/** What the phone's plugin needs for a verification. */
export interface OneTapParameters {
  token: string
  scheme: string
  /** Template ids by purpose. */
  tpl: Partial<Record<OneTapPurpose, string>>
  /** Seconds. */
  ttl: number
}

export type OneTapAnswer =
  | SignIn
  | PhoneBound
  | { need: 'register'; reg: { ticket: string; mask: string; phone: string; via: 'sms' | 'sdk' } }
  | { reset: { ticket: string; email: string } }

// ---- Notices ----

/** A message to users. Titles, texts and labels stand in three forms: simplified, `Tw` and `En`. */
export interface Notice {
  /** Letters and digits, at most 30. */
  id: string
  kind: 'feature' | 'event' | 'system' | 'maint'
  title: string
  titleTw: string
  titleEn: string
  body: string
  bodyTw: string
  bodyEn: string
  /** A place in the app (`qw:records`) or a page of ours; '' for none. */
  link: string
  linkLabel: string
  linkLabelTw: string
  linkLabelEn: string
  /** It may open by itself, once. */
  popup: boolean
  read: boolean
  popped: boolean
  /** Higher ones come first. */
  prio: number
  startAt: string
}

export interface Inbox {
  ok: true
  items: Notice[]
}

/** What a device tells with calls about notices: platform, version, language. */
export interface NoticeContext {
  p: string
  v: string
  lang: Lang
}

/** What has become of a notice: listed, opened, opened by itself, its link followed. */
export type NoticeEvent = 'seen' | 'read' | 'pop' | 'click'

/** Which messages the user wants. */
export interface NotifyPrefs {
  /** E-mails about features and the system. */
  news: boolean
  /** E-mails about events and offers, and since when. */
  mkt: boolean
  mailMktAt: string
  /** Events among the notices. */
  event: boolean
}

// ---- The assistant ----

export interface AiLimits {
  /** Characters of a question. */
  maxInChars?: number
  /** Questions that a request may hold, the new one among them, and characters of those before it. */
  maxTurns?: number
  maxHistChars?: number
}

/** Whether a user may ask the assistant. */
export interface AiAccessStatus {
  /** False: switched off for this user. */
  enabled?: boolean
  /** While only testers may ask: whether this user is one. */
  eligible?: boolean
  /** `required`: a phone number has to be bound first. */
  phone?: { required?: boolean }
  /** `required`: it has to be certain first who they are. */
  verify?: { required?: boolean }
  /** Until when the user may not ask. */
  suspendedUntil?: string
  limits?: AiLimits
  /** `save`: new conversations are kept in the cloud. */
  cloud?: { save?: boolean }
}

/** A chart as the assistant gets it: never a name, a time or a place of birth. */
export interface AiChartSummary {
  /** Year to hour. Of an unknown hour they are those of noon, and `hourUnknown` is set. */
  gans: string[]
  zhis: string[]
  dayGan: string
  /** The eight characters by their elements. */
  wx: Record<string, number>
  /** The month is that of the southern hemisphere. */
  south: boolean
  hourUnknown?: true
  /** The pillars of the present decade and year. */
  dayun?: string
  liunian?: string
}

export interface AiMessageSent {
  role: 'user' | 'assistant'
  content: string
  /** Of an answer: its turn, and the service's signature that it said so. Of a question: the turn whose place it takes. */
  rid?: string
  sig?: string
}

/** Asks whether a question may be asked now. */
export interface AiReserveRequest {
  kind: 'chart' | 'chat'
  entry: string
  inChars: number
  /** Questions before this one. */
  turns: number
  hasChart: boolean
  lang: string
  client: string
  appVersion: string
  channel: string
  /** The conversation that it belongs to, or "new"; missing for one that is kept on the device alone. */
  thread?: string
}

export interface AiReservation {
  /** Names this turn from now on. */
  usageId: string
  thread?: { id: string; save: boolean }
  /** "direct": the service answers the question itself (`/ai/chat-direct`); else the gateway does. */
  mode?: string
  /** The gateway's origin; "/" is the service's own. */
  gw?: string
  /** Opens the gateway for this one question. */
  ticket?: string
  limits?: AiLimits
}

/** An answer that comes in one piece. */
export interface AiWholeAnswer {
  ok?: boolean
  answer?: string
  label?: string
  usageId?: string
  modelId?: string
  sig?: string
  finish?: string
  saved?: { thread: string }
}

export interface AiThreadList {
  items: { id: string; title: string; lastAt: string }[]
  total: number
}

export interface AiThreadMessage {
  role: 'user' | 'assistant'
  text: string
  usageId: string
  sig: string
  state: string
  /** It could not be read any more. */
  broken: boolean
}

export interface AiThreadContent {
  msgs: AiThreadMessage[]
  chart: AiChartSummary | null
}

export interface AiReport {
  usageId: string
  reason: 'wrong' | 'harmful' | 'privacy' | 'other'
  note: string
  /** Question and answer, where the service has not kept them. */
  q?: string
  a?: string
  src?: 'client'
}

// ---- Sharing ----

/** What a short link leads to, and who sends it: a share code or a user reference. */
export interface ShareTarget {
  kind: string
  params: {
    ref?: string
    /** A text of the day. */
    c?: string
    /** A solar term and its year. */
    jq?: string
    y?: number
  }
}

/** Who has signed up with a user's code: how many, and the latest of them. */
export interface InvitedFriends {
  ok: true
  count: number
  list: { name: string; at: string }[]
}

export interface ReferrerClaimed {
  ok: true
  /** The referrer's share code. */
  referrer: string
  referredBy: string
}

/** A picture or link was made, saved, sent or opened. */
export interface ShareEvent {
  ev: 'create' | 'save' | 'share' | 'visit' | 'link'
  kind: string
  target: string
  ref: string
  /** Stands for the user. */
  idh: string
  meta: Record<string, unknown>
  ver: string
  lang: string
  plat: 'app' | 'web'
}

/** One day for the widgets on a phone's home screen; they work out the hours themselves. */
export interface WidgetDay {
  date: string
  /** Of year, month and day. */
  pillars: [string, string, string]
  lunar: string
  /** The solar term that begins on the day, or ''. */
  term: string
  line: Record<Lang, string>
}

// ---- A line and a term for every day ----

/** A line from an old text, or a term. */
export type ContentKind = 'read' | 'word'

/** One of them, with what is said of it. The ids of terms begin with "w-". */
export interface ContentItem {
  id: string
  tags: readonly string[]
  /** The title without 《》, the chapter, when and by whom it was written. */
  source?: string
  source_en?: string
  chapter?: string
  era?: string
  author?: string

  /** The line and its meaning. */
  text?: string
  text_en?: string
  gloss?: string
  gloss_en?: string

  /** The term, in a sentence and in full. */
  term?: string
  term_en?: string
  pinyin?: string
  category?: string
  brief?: string
  brief_en?: string
  detail?: string
  detail_en?: string
}

/** One of `n`, which take turns day by day. */
export interface ContentAnswer {
  item: ContentItem
  pos: number
  n: number
}
