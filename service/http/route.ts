/**
 * A route reads like its documentation: method and path, who may call it, what it takes, how often, what it answers.
 *
 *     route('POST /acct/real-name', {
 *       by: 'user',
 *       takes: { name: line(40) },
 *       limits: [{ times: 20, per: HOUR, by: 'user' }],
 *       async answer({ store, user, body }) { ... return { realName: body.name } },
 *     })
 *
 * `service/routes.ts` lists them all.
 */
import type { Seal } from '../store/seal.ts'
import type { Store } from '../store/store.ts'
import type { Fields } from './fields.ts'

export const SECOND = 1000
export const MINUTE = 60 * SECOND
export const HOUR = 60 * MINUTE
export const DAY = 24 * HOUR

/** A row of the table `users`. */
export interface User {
  id: string
  created: number
  email: string
  verified: boolean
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
}

export interface Letter {
  to: string
  subject: string
  text: string
}

/** What every route works with. */
export interface Tools {
  store: Store
  seal: Seal
  /** Sends an e-mail, or an SMS when `to` is a phone number. */
  send(letter: Letter): Promise<void>
  /** Where people open the page; links in letters lead there. */
  page: string
  now(): number
}

/** Who may call: anyone, the session being ignored; anyone, known when signed in; only who is signed in. */
type Who = 'anyone' | 'guest' | 'user'

export interface Call<W extends Who = Who, B = Record<string, unknown>> extends Tools {
  user: W extends 'user' ? User : W extends 'guest' ? User | undefined : undefined
  /** The session token of the call, '' when there is none. */
  token: string
  body: B
  /** A part of the path (`:id`) or a value behind the question mark; '' when it is missing. */
  param(name: string): string
  /** The caller's network address. */
  address: string
  /** Refuses the call when this was done so often within the time. */
  limit(what: string, times: number, per: number): Promise<void>
  /** `pub` of a configuration record that is switched on, else an empty one. */
  config(key: string): Promise<Record<string, unknown>>
}

export interface Limit {
  times: number
  per: number
  by: 'user' | 'address'
}

export interface Route {
  method: string
  path: string
  by: Who
  takes: Fields<Record<string, unknown>>
  may: Fields<Record<string, unknown>>
  limits: Limit[]
  answer(call: Call): Promise<unknown>
}

type Method = 'GET' | 'POST' | 'PATCH' | 'DELETE'

/** `takes`: fields that have a value in any case. `may`: fields that are undefined when they were not sent. */
export function route<W extends Who = 'anyone', B = unknown, O = unknown>(
  at: `${Method} /${string}`,
  told: {
    by?: W
    takes?: Fields<B>
    may?: Fields<O>
    limits?: Limit[]
    answer(call: Call<W, B & Partial<O>>): Promise<unknown>
  },
): Route {
  const [method, path] = at.split(' ') as [string, string]
  const { by = 'anyone', limits = [] } = told
  const takes = (told.takes ?? {}) as Route['takes']
  const may = (told.may ?? {}) as Route['may']
  return { method, path, by, takes, may, limits, answer: told.answer as Route['answer'] }
}
