/** A row of the table `users`. */
export interface User {
  id: string
  created: number
  email: string
  verified: boolean
  /** Whoever has set the password, and whatever else opens the account, reads the mailbox too. */
  owner_proved: boolean
  password: string | null
  name: string
  nickname: string
  real_name: string
  profile: string
  lang: string
  phone: string
  phone_iso: string
  phone_verified: boolean
  referrer: string
  referred_by: string
  share_code: string
  member_id: string
  member_id_chg: number
  member_id_extra: number
  note_prefs: string | null
  prefs: string | null
  email_opt_out: boolean
  ai_local_only: boolean
  mail_no_news: boolean
  mail_mkt: boolean
  mail_mkt_at: number | null
  ntc_no_event: boolean
  blocked: boolean
  /** May ask the assistant while it is open to testers only. */
  ai_tester: boolean
  ai_suspended_until: number | null
}
