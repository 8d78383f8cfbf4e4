/** The referrer whom a new account by SMS may name: a field that opens when it is wanted. */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup } from '../../base/html.ts'
import { local } from '../../base/storage.ts'
import { QC } from '../../cloud/qc.ts'
import { qnEn } from '../../i18n/lang.ts'
import { qwTrack } from '../../shell/ports.ts'
import { qwRefPick, qwRefPre } from '../../shell/sharing/share_links.ts'
import { appToast } from '../../shell/toast.ts'
import { askField, qcVal, REFERRER_SEES } from '../fields.ts'

/** The user has opened or closed the field, or typed in it. */
let touched = false
let edited = false

export const referrerToggle = (): Markup =>
  html`<button class="tap link" id="sp-ref-tg" type="button" data-tap="qwSpRefToggle" aria-expanded="false" aria-controls="sp-ref-box">有推荐人？填写分享码</button>`

export function referrerField(): Markup {
  const more = html`type="text" autocomplete="off" autocapitalize="characters" autocorrect="off" spellcheck="false" maxlength="200" data-input="qwSpRefIn" data-change="qwSpRefChk"`
  return html`<div id="sp-ref-box" hidden>${askField('sp-ref', '推荐人分享码（选填）', more)}
${REFERRER_SEES}
<p class="hint" id="sp-ref-n">仅新注册时使用，已有账号登录不受影响</p>
<p class="hint err" id="sp-ref-e" role="alert" hidden>分享码无效，请核对或留空</p></div>`
}

const isOpen = () => byId('sp-ref-box')?.hidden === false

export function qwSpRefShow(open: boolean): void {
  const box = byId('sp-ref-box')
  if (box) box.hidden = !open
  byId('sp-ref-tg')?.setAttribute('aria-expanded', String(open))
}

/** Begins with the referrer whose link has led here. */
export function qwSpRefSync(): void {
  const field = byId<HTMLInputElement>('sp-ref')
  if (!field) return
  if (!touched && !field.value) field.value = qwRefPre()
  qwSpRefShow(field.value !== '')
}

export function qwSpRefErr(on: boolean): void {
  const [note, error] = [byId('sp-ref-n'), byId('sp-ref-e')]
  if (note) note.hidden = on
  if (error) error.hidden = !on
  byId('sp-ref')?.parentElement?.classList.toggle('bad', on)
}

/** The referrer to sign in with; empty for none, null for a text that names nobody. */
export function qwSpRefVal(): string | null {
  const typed = qcVal('sp-ref')
  if (!typed) return isOpen() || edited ? '' : qwRefPre()
  return qwRefPick(typed) || null
}

/** Tells what became of the referrer of an account that was made just now. */
export function qwRefAfterAuth(): void {
  const last = QC.lastAuth(true)
  if (!last?.isNew) return
  local.remove('qw_ref')
  touched = edited = false
  const field = byId<HTMLInputElement>('sp-ref')
  if (field) field.value = ''
  qwSpRefShow(false)
  qwSpRefErr(false)
  if (!last.ref) return
  if (last.ref === 'bound') {
    const code = last.sc && ` ${last.sc}`
    appToast(qnEn() ? `Referrer${code} linked` : `已关联推荐人${code}`, 2600)
  } else {
    appToast('推荐人分享码无效，已为你完成注册；7 天内可在「账号」页补填', 3600)
  }
  qwTrack.feature(`ref_signup_${last.ref}`)
}

actions('tap', {
  qwSpRefToggle() {
    touched = true
    qwSpRefShow(!isOpen())
    if (isOpen()) byId('sp-ref')?.focus()
    else qwSpRefErr(false)
  },
})
actions('input', {
  qwSpRefIn() {
    touched = edited = true
    qwSpRefErr(false)
  },
})
actions('change', { qwSpRefChk: () => qwSpRefErr(qcVal('sp-ref') !== '' && !qwRefPick(qcVal('sp-ref'))) })
