/** The ways of signing in beside the one that the form is for: each that is switched on and works on this device. */
import { html, type Markup } from '../../base/html.ts'
import { QC } from '../../cloud/qc.ts'
import { oneTap } from '../ports.ts'
import { socialButtons } from '../social/sign_in.ts'
import { qwSmsOn } from '../splash/splash.ts'

/** Whether a code by SMS signs in. */
export const byPhone = () => QC.authCfg().phone && qwSmsOn()

export function otherWays(form: 'email' | 'phone'): Markup {
  const mode = (to: string, name: string) =>
    html`<button class="btn wide" type="button" data-tap="qcSetMode" data-mode="${to}">${name}</button>`
  const own =
    oneTap.on() && html`<button class="btn wide" id="ga-fz" data-tap="qwFzLogin">本机号码一键登录 / 注册</button>`
  const other =
    form === 'phone'
      ? QC.authCfg().email && mode('login', '邮箱登录 / 注册')
      : byPhone() && mode('phone', '手机号登录 / 注册')
  const social = socialButtons('ga')
  if (!own && !other && !String(social)) return html``
  // the e-mail form has said "or" before
  return html`${form === 'phone' && html`<p class="or">或</p>`}<div class="ac-ways">${own}${other}<div class="ac-3p">${social}</div></div>`
}
