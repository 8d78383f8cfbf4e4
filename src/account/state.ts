/** Where a sign-in stands that is under way. Each value has its setter here. */
import type { Tab } from '../shell/tabs.ts'

/** What the form is for: signing in, making an account, or beginning with a phone number. */
export type AuthMode = 'login' | 'register' | 'phone'

export let qcAuthMode: AuthMode = 'login'

export function setAuthMode(mode: AuthMode): void {
  qcAuthMode = mode
}

/** The id of the e-mailed code that can be typed in. */
export let qcOtpId: string | null = null

export function setOtpId(id: string | null): void {
  qcOtpId = id
}

/** The tab that was asked for and opens after the sign-in. */
export let qwAfterLoginTab: Tab | null = null

export function setAfterLoginTab(tab: Tab | null): void {
  qwAfterLoginTab = tab
}

/** Terms and privacy policy were agreed to since the page was loaded. */
export let qwAgreed = false

export function setAgreed(on: boolean): void {
  qwAgreed = on
}
