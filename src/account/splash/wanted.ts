/** Whether the page opens with the sign-in splash. The script in the page's head asks the same, so this file needs next to nothing. */
import { local } from '../../base/storage.ts'
import type { AuthBlock } from '../../cloud/site_config.ts'

const SKIPPED = 'qw_splash_skip'

/** The version of the splash that the user has skipped, 0 for none. A storage that refuses would ask at every start. */
export function skippedSplash(): number {
  const text = local.find(SKIPPED)
  return text === undefined ? Number.POSITIVE_INFINITY : Number(text) || 0
}

export function skipSplash(version = 1): void {
  local.write(SKIPPED, String(version))
}

export function forgetSkip(): void {
  local.remove(SKIPPED)
}

/** Whether somebody has to sign in before the app can be used. */
export function signInRequired(app: boolean, { guestApp, guestWeb }: AuthBlock): boolean {
  return app ? guestApp !== true : guestWeb === false
}

export interface SplashCase {
  app: boolean
  /** The sign-in section of the site configuration, or what is shipped. */
  auth: AuthBlock
  /** Whether somebody is signed in. */
  token: boolean
  /** The version of the splash that the user has skipped, 0 for none. */
  skipped: number
  /** The address asks for the splash. */
  asked: boolean
}

export function splashWanted({ app, auth, token, skipped, asked }: SplashCase): boolean {
  const required = signInRequired(app, auth)
  if (!app && !required) return false
  if (app && asked) return true
  const version = Math.max(Number(auth.ver) || 1, 1)
  return !token && (required || (skipped < version && auth.splash !== false))
}
