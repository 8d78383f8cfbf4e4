/** The phone's own sign-in at other providers, which the native plugin `QwAuth` opens. Without it nothing of this is shown. */
import { asRecord, asText } from '../../base/storage.ts'
import { QC } from '../../cloud/qc.ts'
import { ApiError } from '../../cloud/request.ts'
import type { Provider } from '../../cloud/wire.ts'
import { capPlugin, type Plugin } from '../../shell/bridge.ts'
import { QW_APP } from '../../shell/mode.ts'
import { accountScreen, splashView } from '../ports.ts'

export const PROVIDERS: readonly Provider[] = ['wechat', 'huawei']

/** What the plugin offers; null while it has not answered. */
let qwSocialAv: Partial<Record<Provider, boolean>> | null = null

function qwAuthPlug(): Plugin | null {
  return capPlugin('QwAuth')
}

export const hasPlugin = () => qwAuthPlug() !== null

/** Asks once what there is, and shows it. */
export async function qwSocialProbe(): Promise<void> {
  const available = QW_APP && qwAuthPlug()?.available
  if (!available) return
  try {
    const { wechat, huawei } = asRecord(await available())
    qwSocialAv = { wechat: wechat === true, huawei: huawei === true }
  } catch {
    return
  }
  splashView.paint()
  if (QC.loggedIn()) accountScreen.changed()
}

/** Whether somebody can sign in there, on this device and by the configuration. */
export function qwSocialReady(provider: Provider): boolean {
  return QW_APP && QC.authCfg()[provider] === true && !!qwAuthPlug() && qwSocialAv?.[provider] === true
}

/** The user has turned back in the provider's app: nothing needs saying. */
export const CANCELLED = 'cancelled'

/** A text that nobody can guess, by which an answer is known to belong to its question. */
function qwRand(): string {
  return Array.from(crypto.getRandomValues(new Uint8Array(12)), byte => byte.toString(16).padStart(2, '0')).join('')
}

/** Has the user sign in there; the code is for the service. */
export async function qwSocialCode(provider: Provider): Promise<{ code: string; state: string }> {
  const login = qwAuthPlug()?.login
  if (!login) throw new ApiError('', { status: 503, data: { error: 'not_configured' } })
  const state = qwRand()
  const answer = asRecord(await Promise.resolve(login({ provider, state })).catch(() => null))
  if (!answer.code) throw new ApiError('', { code: CANCELLED })
  // an answer to another question may carry somebody else's account
  if (provider === 'wechat' && answer.state && answer.state !== state)
    throw new ApiError('', { status: 400, data: { error: 'bad_code' } })
  return { code: asText(answer.code), state }
}
