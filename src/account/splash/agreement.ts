/** Terms and privacy policy, which everybody agrees to before signing in, once since the page was loaded. */
import { byId } from '../../base/dom.ts'
import { html } from '../../base/html.ts'
import { qnEn } from '../../i18n/lang.ts'
import { appDialog } from '../../shell/dialog.ts'
import { doc } from '../fields.ts'
import { consent, oneTap } from '../ports.ts'
import { qwAgreed, setAgreed } from '../state.ts'

const box = () => byId<HTMLInputElement>('sp-agree')!

/** The user has ticked the box, or taken the tick away. */
let byHand = false

/** Follows the box, which may have been ticked before this was there. Nobody is asked for one version twice. */
export function watchAgreement(): void {
  box().addEventListener('change', () => {
    byHand = true
    setAgreed(box().checked)
    if (qwAgreed) oneTap.warm()
    else oneTap.unwarm()
  })
  qwAgreeSet(qwAgreed || box().checked || consent.accepted())
}

function qwAgreeSet(on: boolean): void {
  setAgreed(on)
  box().checked = on
}

/** Whether the user has agreed. If not, asks them, and does `next` once they have. */
export function qwAgreeOK(next: () => unknown): boolean {
  // the notice of the first start can lie over the splash
  if (!byHand && consent.accepted()) qwAgreeSet(true)
  if (!qwAgreed) void ask(next)
  return qwAgreed
}

async function ask(next: () => unknown): Promise<void> {
  const row = byId('sp-agree-row')
  row?.classList.remove('qw-shake')
  // the movement begins anew
  void row?.offsetWidth
  row?.classList.add('qw-shake')
  const agreed = await appDialog({
    type: 'info',
    title: '请先阅读并同意',
    message: qnEn()
      ? html`Before signing in, please read and agree to the ${doc('Terms', 'terms.html')} and ${doc('Privacy Policy', 'privacy.html')}.`
      : html`登录 / 注册前，请阅读并同意《${doc('用户协议', 'terms.html')}》与《${doc('隐私政策', 'privacy.html')}》。`,
    cancelValue: false,
    buttons: [
      { label: '不同意', value: false },
      { label: '同意并继续', value: true, primary: true },
    ],
  })
  if (agreed !== true) return
  qwAgreeSet(true)
  next()
}
