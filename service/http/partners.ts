/**
 * Who vouches for people that sign in with an account elsewhere, or with their phone's own number. There is none unless
 * `SIGN_IN_PARTNERS` names a module that has these functions; a partner that is missing leaves its way of signing in off.
 */
import type { OneTapParameters, Provider } from '../../src/cloud/wire.ts'
import { refuse } from './refusal.ts'

export interface Partners {
  /** Whose account the code was given out for; null when the provider knows no such code. */
  person?(provider: Provider, code: string): Promise<{ id: string; nick: string } | null>
  /** What the phone's plugin needs, for the app of this package name. */
  parameters?(pkg: string): Promise<OneTapParameters>
  /** The number that the carrier has verified, with "+" and calling code; null when the token proves none. */
  number?(token: string): Promise<string | null>
}

export const notConfigured = () => refuse(503, 'not_configured', '该方式暂未开放 · Not available right now')

/** Asks a partner, whose failures are told as such. */
export async function askPartner<T>(asked: Promise<T>): Promise<T> {
  return asked.catch(error => {
    console.error('sign-in partner:', (error as Error).message)
    throw refuse(502, 'provider_error', '连接中断，请重试 · The connection broke. Please try again')
  })
}
