/** Terms and privacy policy, which everybody agrees to before signing in, once since the page was loaded. */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup } from '../../base/html.ts'
import { qnEn } from '../../i18n/lang.ts'
import { appDialog } from '../../shell/dialog.ts'
import { doc } from '../fields.ts'
import { oneTap } from '../ports.ts'
import { qwAgreed, setAgreed } from '../state.ts'

/** The box, with what is agreed to beside it. */
export function agreementRow(): Markup {
  return html`<label class="tick" id="sp-agree-row"><input type="checkbox" id="sp-agree" data-change="spAgree"${qwAgreed && html` checked`}><i class="box"></i><span>${text()}</span></label>`
}

function text(): Markup {
  return qnEn()
    ? html`I agree to the ${doc('Terms', 'terms.html')} & ${doc('Privacy', 'privacy.html')}`
    : html`我已阅读并同意《${doc('用户协议', 'terms.html')}》《${doc('隐私政策', 'privacy.html')}》`
}

export function qwAgreeSet(on: boolean): void {
  setAgreed(on)
  const box = byId<HTMLInputElement>('sp-agree')
  if (box) box.checked = on
}

/** Whether the user has agreed. If not, asks them, and does `next` once they have. */
export function qwAgreeOK(next: () => unknown): boolean {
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

// opening a page is not agreeing to it
byId('qw-splash')?.addEventListener('click', event => {
  if ((event.target as Element).closest('#sp-agree-row .doc')) event.preventDefault()
})
actions('change', {
  spAgree(box) {
    qwAgreeSet((box as HTMLInputElement).checked)
    oneTap.warm()
  },
})
