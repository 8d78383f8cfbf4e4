/** The form of the account screen while nobody is signed in. */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup } from '../../base/html.ts'
import { QC } from '../../cloud/qc.ts'
import { patch } from '../../shell/patch.ts'
import { qcVal } from '../fields.ts'
import { accountScreen } from '../ports.ts'
import { type AuthMode, qcAuthMode, setAuthMode } from '../state.ts'
import { byPhone, otherWays } from './other_ways.ts'
import { phoneForm } from './phone_first.ts'
import { registerFollows, registerForm } from './register.ts'
import { signInForm } from './sign_in.ts'

export function accountForm(): Markup {
  const { email } = QC.authCfg()
  if (qcAuthMode === 'phone' || (!email && byPhone())) return html`<div class="ac-form">${phoneForm()}</div>`
  const mode = (id: AuthMode, name: string) => {
    const on = qcAuthMode === id
    return html`<button class="${on && 'on'}" data-tap="qcSetMode" data-mode="${id}" aria-pressed="${String(on)}">${name}</button>`
  }
  return html`<div class="ac-form"><div class="tabs ac-mode">${mode('login', '登录')}${mode('register', '注册')}</div>
${qcAuthMode === 'register' ? registerForm() : signInForm()}</div>`
}

/** Something has changed that the form goes by, while somebody is filling it in: what they have typed stays. */
export function formFollows(): void {
  registerFollows()
  const ways = byId('ga-ways')
  if (ways) patch(ways, otherWays('email'))
}

/** Shows the form for something else. The address is not typed twice. */
function qcSetMode(mode: unknown): void {
  const email = qcVal('ga-email')
  setAuthMode(mode === 'register' || mode === 'phone' ? mode : 'login')
  accountScreen.renderAccount()
  const field = byId<HTMLInputElement>('ga-email')
  if (field) field.value = email
}

actions('tap', { qcSetMode: el => qcSetMode(el.dataset.mode) })
