/** Signing in with an account at another provider. */
import { actions } from '../../base/actions.ts'
import { html, type Markup } from '../../base/html.ts'
import { QC } from '../../cloud/qc.ts'
import { asApiError } from '../../cloud/request.ts'
import type { Provider } from '../../cloud/wire.ts'
import { qwRefCode } from '../../shell/sharing/share_links.ts'
import { appToast } from '../../shell/toast.ts'
import { once } from '../fields.ts'
import { bindSheet } from '../ports.ts'
import { providerErr } from '../sms/login_errors.ts'
import { qwAgreeOK } from '../splash/agreement.ts'
import { qwLoginDone } from '../splash/login_done.ts'
import { CANCELLED, PROVIDERS, qwSocialCode, qwSocialReady } from './plugin.ts'

/**
 * The short id is joined to the place, as in `sp-wx`; `heard` is the fuller label for screen
 * readers.
 */
const BUTTONS: Readonly<Record<Provider, readonly [id: string, name: string, heard: string]>> = {
  wechat: ['wx', '微信', '微信登录'],
  huawei: ['hw', '华为', '华为账号登录'],
}

/** A button for each way that there is. `at`: what their ids begin with, on the splash and in the account's form. */
export function socialButtons(at: 'sp' | 'ga'): Markup {
  // Readiness is read at drawing time, so before `qwSocialProbe` has its answer there are no
  // buttons; the probe then has the splash painted again.
  const ready = PROVIDERS.filter(qwSocialReady)
  return html`${ready.map(provider => {
    const [id, name, heard] = BUTTONS[provider]
    return html`<button class="btn" id="${at}-${id}" aria-label="${heard}" data-tap="qwSplashSocial" data-provider="${provider}">${name}</button>`
  })}`
}

function qwSplashSocial(button: string, provider: Provider): Promise<void> {
  return once(button, async () => {
    // `qwAgreeOK` answers at once and asks in the background, so without agreement this run ends
    // here. Once the user agrees, the callback starts the whole sign-in anew.
    if (!qwAgreeOK(() => qwSplashSocial(button, provider))) return
    if (!qwSocialReady(provider)) {
      appToast('该方式暂未开放')
      return
    }
    try {
      // The state travels on with the code, as the service gets both.
      const { code, state } = await qwSocialCode(provider)
      const answer = await QC.loginSocial(provider, code, state, qwRefCode())
      // With `need` set the sign-in isn't complete: the ticket goes to the bind sheet, and
      // `qwLoginDone` isn't called here.
      if (answer.need) bindSheet.open('ticket', { ticket: answer.bindTicket, provider })
      else qwLoginDone()
    } catch (error) {
      // A cancelled sign-in stays silent; other failures go to `providerErr`, which knows that
      // nobody typed a code.
      if (asApiError(error).code !== CANCELLED) providerErr(error)
    }
  })
}

actions('tap', { qwSplashSocial: el => qwSplashSocial(el.id, el.dataset.provider as Provider) })
