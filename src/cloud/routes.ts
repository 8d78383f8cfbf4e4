/**
 * The routes of the cloud service. App and service know each from its entry here: method and path, what goes in, what
 * comes out. The app asks with `ask('POST /auth/sms-login', { phone, code })`, the service answers where it says
 * `route('POST /auth/sms-login', { … })`, and the compiler holds both to this table.
 *
 * What goes in is the body, for GET and DELETE the part behind the question mark; a name with a colon in the path is
 * filled from it. Records that travel on several routes are described in `wire.ts`.
 */
import type { UserChange, UserRecord } from './user_fields.ts'
import type {
  AiAccessStatus,
  AiChartSummary,
  AiMessageSent,
  AiReport,
  AiReservation,
  AiReserveRequest,
  AiThreadContent,
  AiThreadList,
  AiWholeAnswer,
  ChartRow,
  CodeSent,
  ComboRow,
  ConfigRecord,
  ContentAnswer,
  ContentKind,
  ExpertRequest,
  ExportedReading,
  FormToken,
  GenerateAnswer,
  GenerateRequest,
  Inbox,
  InvitedFriends,
  KeptReport,
  Lang,
  ListQuery,
  NamingRequest,
  NoticeContext,
  NoticeEvent,
  NotifyPrefs,
  OneTapAnswer,
  OneTapParameters,
  OneTapPurpose,
  PhoneBound,
  PhoneNeeded,
  Provider,
  RecordList,
  ReferrerClaimed,
  ReportRequest,
  ReportStatus,
  ShareEvent,
  ShareTarget,
  SignIn,
  SmsSent,
  SyncedRow,
  WayIn,
  WidgetDay,
} from './wire.ts'

type Row = Record<string, unknown>

export interface Routes {
  // lists that everybody may read
  'GET /api/collections/app_config/records'(sent: ListQuery): RecordList<ConfigRecord>
  /** The picture that a record names. */
  'GET /api/files/app_config/:id/:file'(sent: { id: string; file: string; thumb?: string }): Response
  'GET /api/collections/famous/records'(sent: ListQuery): RecordList<Row>

  // what the signed-in user keeps in the cloud
  'GET /api/collections/charts/records'(sent: ListQuery): RecordList<ChartRow>
  'POST /api/collections/charts/records'(sent: Partial<SyncedRow>): Partial<ChartRow>
  'PATCH /api/collections/charts/records/:id'(sent: Partial<SyncedRow>): Partial<ChartRow>
  'DELETE /api/collections/charts/records/:id'(sent: { id: string }): void
  'GET /api/collections/combos/records'(sent: ListQuery): RecordList<ComboRow>
  'POST /api/collections/combos/records'(sent: Partial<ComboRow>): Partial<ComboRow>
  'PATCH /api/collections/combos/records/:id'(sent: Partial<SyncedRow>): Partial<ComboRow>
  'DELETE /api/collections/combos/records/:id'(sent: { id: string }): void
  /** Deletes all charts and combos. */
  'POST /records/clear'(sent: { confirm: 'ALL' }): void
  'GET /api/collections/report_log/records'(sent: ListQuery): RecordList<Row>
  'DELETE /api/collections/report_log/records/:id'(sent: { id: string }): void
  'POST /chart-log'(sent: { dev: string; plat: string; ver: string; state: object; items: object[] }): { ok: true }
  'POST /ingest'(sent: { events: object[] }): void

  // making an account, and signing in and out
  'GET /acct/reg-token'(): FormToken
  'POST /api/collections/users/records'(sent: Row): UserRecord
  'POST /api/collections/users/auth-with-password'(sent: { identity: string; password: string; regv?: number }): SignIn
  'POST /api/collections/users/request-otp'(sent: { email: string; lang?: Lang }): CodeSent
  'POST /api/collections/users/auth-with-otp'(sent: { otpId: string; password: string }): SignIn
  'POST /api/collections/users/auth-refresh'(): SignIn
  /** Answers how many charts and combos the service keeps for whoever leaves, with those in the trash. */
  'POST /auth/sign-out'(): { records: number }
  /**
   * Whether an account has been deleted since it was used on this device. One that is neither gone nor known is younger than the
   * backup that was put back.
   */
  'POST /auth/gone'(sent: { id: string }): { gone: boolean; known: boolean }
  /** Ends the user's sessions on all other devices. */
  'POST /auth/sign-out-others'(): void

  // e-mail: proving and changing the address, a new password
  'POST /api/collections/users/request-verification'(sent: { email: string; lang?: Lang }): void
  'POST /api/collections/users/confirm-verification'(sent: { token: string }): void
  'POST /api/collections/users/request-password-reset'(sent: { email: string; lang?: Lang }): void
  'POST /api/collections/users/confirm-password-reset'(sent: {
    token: string
    password: string
    passwordConfirm: string
  }): { ended: WayIn[] } | undefined
  /** A code to the user's own address, which proves that the mailbox is theirs. */
  'POST /acct/mailbox/send'(sent: { lang?: Lang }): { resendSec: number }
  'POST /acct/mailbox/prove'(sent: { code: string }): UserRecord
  'POST /api/collections/users/request-email-change'(sent: { newEmail: string }): void
  'POST /auth/email-confirm'(sent: { token: string; password?: string; newPassword?: string }): SignIn | { ok: true }

  // phone numbers
  'GET /sms/status'(): { on: boolean }
  'POST /sms/request'(sent: { phone: string; purpose?: string; lang?: Lang; captcha?: object }): SmsSent
  'POST /sms/verify'(sent: { phone: string; code: string }): PhoneBound
  'POST /auth/sms-login'(sent: { phone: string; code: string; lang?: Lang; ref?: string }): SignIn
  'POST /auth/bind-phone'(sent: {
    phone: string
    code: string
    bindTicket?: string
    lang?: Lang
    ref?: string
  }): SignIn | PhoneBound
  'POST /acct/pwset/sms-send'(sent: { lang?: Lang; captcha?: object }): SmsSent
  'POST /acct/pwset/sms-verify'(sent: { code: string }): { ok: true }

  // the profile
  'GET /api/collections/users/records/:id'(sent: { id: string; fields?: string }): Partial<UserRecord>
  'PATCH /api/collections/users/records/:id'(
    sent: UserChange & { id: string; oldPassword?: string; password?: string; passwordConfirm?: string },
  ): UserRecord
  'DELETE /api/collections/users/records/:id'(sent: { id: string }): void
  'POST /acct/real-name'(sent: { name: string }): { realName: string }
  'GET /acct/member-id/check'(sent: { id: string }): { available: boolean; reason?: string }
  'POST /acct/member-id'(sent: { id: string }): { ok: true; memberId: string }

  // accounts at other providers, and the phone's own number
  'POST /auth/wechat'(sent: { code: string; state?: string; lang?: Lang; ref?: string }): SignIn | PhoneNeeded
  'POST /auth/huawei'(sent: { code: string; state?: string; lang?: Lang; ref?: string }): SignIn | PhoneNeeded
  'GET /auth/links'(): { items: { provider: Provider }[] }
  'POST /auth/link/:provider'(sent: { provider: Provider; code: string }): { ok: true }
  'DELETE /auth/links/:provider'(sent: { provider: Provider }): { ok: true }
  'GET /auth/fusion/status'(sent: { pkg: string }): { on: boolean }
  'POST /auth/fusion/token'(sent: {
    platform: string
    pkg: string
    purpose: OneTapPurpose
    regTicket?: string
  }): OneTapParameters
  'POST /auth/fusion/verify'(sent: {
    purpose: OneTapPurpose | 'ping'
    verifyToken?: string
    bindTicket?: string
    lang?: Lang
    ref?: string
    node?: string
  }): OneTapAnswer | { ok: true }
  'POST /auth/fusion/reg-sms'(sent: { regTicket: string; lang?: Lang; captcha?: object }): SmsSent
  'POST /auth/fusion/register'(sent: {
    regTicket: string
    agree: boolean
    verifyToken?: string
    code?: string
    lang?: Lang
    ref?: string
    node?: string
  }): SignIn
  'POST /auth/fusion/reset'(sent: { ticket: string; password: string }): { ok: true }
  'POST /fz/diag'(sent: Row): void

  // notices, and people to turn to
  'GET /notice/inbox'(sent: NoticeContext): Inbox
  'POST /notice/mark'(sent: NoticeContext & { ids: string[]; ev: NoticeEvent }): { ok: true }
  'POST /notice/read-all'(sent: NoticeContext): { ok: true }
  'POST /notify/prefs'(sent: Partial<Pick<NotifyPrefs, 'news' | 'mkt' | 'event'>>): NotifyPrefs
  'GET /feedback/token'(): { tok: string } | { off: true }
  'POST /feedback'(sent: {
    text: string
    tok: string
    hp: string
    page: string
    ver: string
    lang: string
    plat: string
  }): { ok: true; ticket: string; mailed_user: boolean }
  'POST /support/lead'(sent: { ctx: string; act: string; plat: string; ver: string }): { ok: true }

  // deep readings, what is exported, and requests to people
  'GET /report/status'(sent: { chartKey: string; pillars: string }): ReportStatus
  'POST /report/generate'(sent: GenerateRequest): GenerateAnswer
  'GET /report/item'(sent: { id: string; lang: string }): KeptReport
  'POST /report/consume'(sent: ExportedReading): { ok: true }
  'POST /report/log'(sent: ReportRequest): { ok: true }
  /** A form with a file, no JSON. */
  'POST /mail/export'(sent: { kind: string; name: string; to: string; file: Blob }): { ok: true; to: string }
  'POST /expert/request'(sent: ExpertRequest & { lang: Lang; plat: string }): { ok: true; within: string }
  'POST /naming/request'(sent: NamingRequest & { lang: Lang; plat: string }): { ok: true; within: string }

  // the assistant
  'GET /ai/quota'(sent: { v: 2 }): AiAccessStatus
  'POST /ai/reserve'(sent: AiReserveRequest): AiReservation
  'POST /ai/release'(sent: { usageId: string }): { ok: true }
  'GET /ai/threads'(sent: { page: number; perPage: number }): AiThreadList
  'GET /ai/threads/:id'(sent: { id: string; limit: number }): AiThreadContent
  'DELETE /ai/threads/:id'(sent: { id: string }): void
  'POST /ai/threads/clear'(sent: { confirm: 'ALL' }): { deleted: number }
  'POST /ai/report'(sent: AiReport): { ok: true }

  // its gateway, which opens for the ticket of a reservation; with `stream` the answer comes as events
  'POST /v1/chat'(sent: {
    messages: readonly AiMessageSent[]
    lang: string
    chart?: AiChartSummary
    stream: boolean
  }): AiWholeAnswer | Response
  'GET /healthz'(): { ok: true }
  /** Where a service without a gateway answers by itself. */
  'POST /ai/chat-direct'(
    sent: AiReserveRequest & { messages: readonly AiMessageSent[]; chart?: AiChartSummary },
  ): AiWholeAnswer

  // short links, and who has invited whom
  /** Answers a path of the service. */
  'POST /share/link'(sent: ShareTarget & { lang: string; plat: string }): { url: string }
  'GET /share/resolve/:code'(sent: { code: string; sc: 1 }): ShareTarget & { ok: true }
  'POST /share/log'(sent: ShareEvent): void
  'GET /ref/mine'(): InvitedFriends
  'POST /ref/claim'(sent: { ref: string }): ReferrerClaimed
  /** The pages behind a short link and behind a share code. */
  'GET /s/:code'(sent: { code: string }): Response
  'GET /u/:code'(sent: { code: string }): Response

  // what widgets on a phone's home screen show on the next days, as a clock in the zone counts them
  'GET /widget/feed'(sent: { days: number; tz: string }): { ok: true; ver: string; days: WidgetDay[] }

  // a line and a term for every day: that of a date, one by its id, and one by its place, which may lie past either end
  'GET /content/today'(sent: { k: ContentKind; d: string }): ContentAnswer
  'GET /content/item'(sent: { k: ContentKind; id: string }): ContentAnswer
  'GET /content/at'(sent: { k: ContentKind; pos: number }): ContentAnswer

  // passes that let a guest see what is not published yet
  'GET /preview/check'(sent: { pv: string }): { ok: boolean; exp?: number }
}

/** The name of a route: its method and path. */
export type At = keyof Routes
/** What goes into a route, and what comes out. */
export type Into<A extends At> = Parameters<Routes[A]>[0]
export type OutOf<A extends At> = ReturnType<Routes[A]>
