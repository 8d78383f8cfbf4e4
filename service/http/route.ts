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
 * `service/routes.ts` lists them all; what travels on each stands in `src/cloud/routes.ts`.
 */
import type { At, Into, OutOf } from '../../src/cloud/routes.ts'
import type { Post } from '../post/post.ts'
import type { Cipher } from '../store/cipher.ts'
import type { User } from '../store/rows.ts'
import type { Seal } from '../store/seal.ts'
import type { Store } from '../store/store.ts'
import type { Fields } from './fields.ts'
import type { Partners } from './partners.ts'

/** Answers in pieces: after what it is told, and what was said before. */
export type Model = (
  messages: readonly { role: 'system' | 'user' | 'assistant'; content: string }[],
  stop: AbortSignal,
) => AsyncIterable<string>

/** What every route works with. */
export interface Tools {
  store: Store
  seal: Seal
  cipher: Cipher
  post: Post
  partners?: Partners
  /** Answers questions; none where there is no assistant. */
  model?: Model
  /** The folder with pictures that the configuration names. */
  files?: string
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
  /** A header of the request; '' when it is missing. */
  header(name: string): string
  /** The caller's network (`networkOf`). */
  address: string
  /** Refuses the call when this was done so often within the time; it counts once, or as much as `by` says. */
  limit(what: string, times: number, per: number, by?: number): Promise<void>
  /** `pub` of a configuration record that is switched on, else an empty one. */
  config(key: string): Promise<Record<string, unknown>>
}

export interface Limit {
  times: number
  per: number
  by: 'user' | 'address'
}

/** The route sends something to people: who sends the same again asks for the same, and it goes out once (`once.ts`). */
interface Once<B> {
  /** What makes it the same. */
  content(body: B): readonly unknown[] | Promise<readonly unknown[]>
  /** Until when it is, in ms after it went out. */
  lasts: number
}

export interface Route {
  method: string
  path: string
  by: Who
  takes: Fields<Record<string, unknown>>
  may: Fields<Record<string, unknown>>
  limits: Limit[]
  /** Bytes that a form with a file may have; 0: the body is JSON. */
  upload: number
  once?: Once<Record<string, unknown>>
  /** What becomes the answer as JSON, or the answer itself. */
  answer(call: Call): Promise<unknown>
}

type None = Record<never, never>
/** Nothing is read but what the app sends. */
type Sent<A extends At, B> = { [K in keyof B]: K extends keyof Into<A> ? unknown : never }

/** `takes`: fields that have a value in any case. `may`: fields that are undefined when they were not sent. */
export function route<A extends At, W extends Who = 'anyone', B extends Sent<A, B> = None, O extends Sent<A, O> = None>(
  at: A,
  told: {
    by?: W
    takes?: Fields<B>
    may?: Fields<O>
    limits?: Limit[]
    upload?: number
    once?: W extends 'user' ? Once<NoInfer<B>> : never
    answer(call: Call<W, B & Partial<O>>): Promise<OutOf<A> | Response>
  },
): Route {
  const [method, path] = at.split(' ') as [string, string]
  const { by = 'anyone', limits = [], upload = 0 } = told
  const takes = told.takes ?? {}
  const may = told.may ?? {}
  return { method, path, by, takes, may, limits, upload, once: told.once, answer: told.answer }
}
