/** Signing in with a code by SMS. A number that nobody has makes an account. */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup } from '../../base/html.ts'
import { appToast } from '../../shell/toast.ts'
import { once } from '../fields.ts'
import { splashView } from '../ports.ts'
import { noSms, smsFields, smsLogin } from '../sms/form.ts'
import { qwAgreeOK } from './agreement.ts'
import { qwLoginDone } from './login_done.ts'
import { qwSpRefErr, qwSpRefShow, qwSpRefVal, referrerField, referrerToggle } from './referrer.ts'

export function smsForm(): Markup {
  return html`${smsFields({ at: 'sp', purpose: 'login', ready: qwAgreeOK, off: noSms })}
${referrerField()}
<button class="btn primary wide" id="sp-sms-go" data-tap="qwSmsLogin">登录 / 注册</button>
<div class="sp-more">${referrerToggle()}<button class="tap link" id="sp-sms-back" type="button" data-tap="spWays">换一种方式</button></div>`
}

function qwSmsLogin(): Promise<void> {
  return once('sp-sms-go', async () => {
    if (!qwAgreeOK(qwSmsLogin)) return
    const referrer = qwSpRefVal()
    if (referrer === null) {
      qwSpRefShow(true)
      qwSpRefErr(true)
      appToast('分享码无效，请核对或留空')
      byId('sp-ref')?.focus()
      return
    }
    if (await smsLogin('sp', referrer)) qwLoginDone()
  })
}

actions('tap', { qwSmsLogin, spWays: () => splashView.sub('main') })
