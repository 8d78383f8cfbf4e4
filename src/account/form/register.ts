/** Making an account by e-mail and password. */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup } from '../../base/html.ts'
import { local } from '../../base/storage.ts'
import { cut, oneLine } from '../../base/text.ts'
import { QC } from '../../cloud/qc.ts'
import { type ApiError, asApiError } from '../../cloud/request.ts'
import { qnEn } from '../../i18n/lang.ts'
import { patch } from '../../shell/patch.ts'
import { qwRefPre } from '../../shell/sharing/share_links.ts'
import { appToast } from '../../shell/toast.ts'
import { signedIn } from '../after_sign_in.ts'
import { qwBindMarkNew } from '../bind/gate.ts'
import { askField, doc, once, qcVal, REFERRER_SEES, wrongField } from '../fields.ts'
import {
  deviceRegion,
  qwTelBoxHtml,
  qwTelChk,
  qwTelErr,
  qwTelNeed,
  qwTelPre,
  REGION_KEY,
  telErrText,
} from '../phone_box.ts'
import { QWPhone } from '../phone_number.ts'
import { fieldCode, isRegCode, OFFLINE, QC_REG_ERR, qcRefErr, qcRegCode } from '../refusals.ts'
import { setAuthMode } from '../state.ts'
import { forgetToken, MANY_SIGN_UPS, qcRegTokGet, qcRegTokMsg, qcRegTokReady } from './form_token.ts'

/**
 * One part of a domain name between dots. It begins and ends with a letter or digit and holds at
 * most 1 + 61 + 1 = 63 characters; hyphens may stand only inside. The group is optional, so a
 * single character passes too.
 */
const LABEL = '[a-z0-9](?:[a-z0-9-]{0,61}[a-z0-9])?'
/**
 * At least one part with its dot has to stand before the ending of 2 to 24 letters, so a bare host
 * name after the @ fails. Each piece is bounded here but not the sum; entries() checks the whole
 * length.
 */
const QW_EMAIL_RX = new RegExp(`^[a-z0-9._%+-]{1,64}@(?:${LABEL}\\.)+[a-z]{2,24}$`, 'i')

/** A number that the user began with, and whether a code was sent to it. */
let qcPhonePre: { phone: string; sent: boolean } | null = null

/**
 * Has to be called before registerForm() draws, because the form reads the number and the sent
 * flag only while it is being built. The flag decides whether there is a field for the SMS code.
 */
export function beginWithPhone(phone: string, sent: boolean): void {
  qcPhonePre = { phone, sent }
}

export const phoneBefore = () => qcPhonePre?.phone ?? ''

/** Whether an account needs a phone number. */
export function qwRegPolicy(): 'required' | 'optional' {
  return QC.authCfg().regPhone
}

export function registerForm(): Markup {
  // Started without waiting, so that the form is drawn at once. makeAccount() asks for the token
  // again when it is needed and does wait then.
  void qcRegTokGet()
  // The region that complete() stored after an earlier sign-up comes first. When nothing is
  // stored, or QWPhone doesn't know it, the device's own region is taken.
  const region = QWPhone.region(local.read(REGION_KEY))?.iso ?? deviceRegion()
  const text = (more: string) => html`type="text" ${html`autocomplete="${more}"`}`
  return html`<form novalidate>
${askField('ga-email', '邮箱', html`type="email" autocomplete="email" maxlength="254" autocapitalize="off" spellcheck="false"`)}
${askField('ga-pass', '密码（至少 8 位）', html`type="password" autocomplete="new-password"`)}
${askField('ga-pass2', '重复密码', html`type="password" autocomplete="new-password"`)}
${askField('ga-nick2', '昵称（选填，留空自动取一个雅号）', html`${text('nickname')} maxlength="30"`)}
${qwTelBoxHtml('ga', qwTelPre(phoneBefore(), region), qwRegPolicy() === 'required')}
${qcPhonePre?.sent && askField('ga-sms2', '短信验证码', html`${text('one-time-code')} inputmode="numeric" maxlength="8"`)}
${askField('ga-rname2', '真实姓名（选填）', html`${text('name')} maxlength="40"`)}
<p class="hint">仅你本人与客服可见</p>
<div class="ac-hp" aria-hidden="true"><input id="ga-hp" name="website" tabindex="-1" autocomplete="off"></div>
${askField('ga-ref2', '推荐人分享码（选填）', html`${text('off')} autocapitalize="characters" spellcheck="false" maxlength="200" value="${qwRefPre()}"`)}
<p class="hint">扫码或点分享链接进来会自动填好，也可粘贴分享链接</p>
${REFERRER_SEES}
<button class="btn primary wide ac-go" id="ga-go" data-tap="qcRegister">注册</button>
</form>
<div class="note ac-note" id="ga-note">${qwRegNoteHtml()}</div>`
}

/** The configuration has changed under the form. */
export function registerFollows(): void {
  const note = byId('ga-note')
  if (!note) return
  // Only the phone box and the note are brought up to date. Running registerForm() again would
  // throw away what the user has typed.
  qwTelNeed('ga', qwRegPolicy() === 'required')
  patch(note, qwRegNoteHtml())
}

/** What registering means. English says it in another order, so each language has its own. */
function qwRegNoteHtml(): Markup {
  const policy = qwRegPolicy()
  // A code is promised only if the number is required and phoneReqOn() holds as well. With
  // 'required' alone the note says that no code is needed for now; with 'optional' the second
  // switch changes nothing.
  const verified = policy === 'required' && QC.phoneReqOn()
  if (qnEn()) {
    const phone = verified
      ? html`<b>A phone number is required</b> (you will confirm it with an SMS code right after signing up). The referrer is optional.`
      : policy === 'required'
        ? html`<b>A phone number is required</b> (for contact / notices; no code needed for now). The referrer is optional. You can change both on the Account page.`
        : html`Phone and referrer are <b>optional</b>; change or clear them on the Account page anytime.`
    return html`<p>By signing up you agree to the ${doc('Terms of Use', 'terms.html')} and ${doc('Privacy Policy', 'privacy.html')}.</p>
<p>Your email is for signing in, for a new password, and for a receipt when you write to us. <b>There are no regular emails</b> at present.</p>
<p>${phone}</p>
<p>Once your email is verified, <b>cloud sync turns on automatically</b> (automatic backup, restore on any device). You can turn it off on the Account page.</p>`
  }
  const phone = verified
    ? html`<b>手机号必填</b>（注册后用短信验证码验证一次），推荐人选填。`
    : policy === 'required'
      ? html`<b>手机号必填</b>（作联系 / 通知用，暂不需要验证码），推荐人选填，可随时在「账号」页修改。`
      : html`手机号、推荐人均<b>选填</b>，可随时在「账号」页修改或留空。`
  return html`<p>注册即表示已阅读并同意《${doc('用户协议', 'terms.html')}》与《${doc('隐私政策', 'privacy.html')}》。</p>
<p>邮箱用来登录、找回密码，写反馈后也会收到回执。<b>现在没有定期邮件</b>。</p>
<p>${phone}</p>
<p>邮箱验证通过后会<b>自动开启云端同步</b>（记录自动备份、跨设备恢复），可随时在「账号」页关闭。</p>`
}

/**
 * A copy of the form, taken before the first request. Registration, its second attempt and
 * complete() all work from the same values, whatever is typed meanwhile.
 */
interface Entries {
  email: string
  password: string
  nick: string
  realName: string
  referrer: string
  phone: string
  phoneIso: string
  /** The code that was sent to the phone. */
  sms: string
  /**
   * Read from an input that is out of the tab order and hidden from screen readers. Nothing is
   * checked here; the value goes along with the registration as it is.
   */
  hp: string
}

/** What the form holds; null when something is wrong with it, and then the user has been told. */
function entries(): Entries | null {
  // The checks run in the order of the fields and stop at the first fault, so the user is told of
  // one thing at a time and led to its field.
  const [email, password] = [qcVal('ga-email'), qcVal('ga-pass')]
  const wrong = (text: string, field: string) => {
    wrongField(field, text)
    return null
  }
  // The length is tested apart from the pattern, since several long domain parts could each be
  // valid and still exceed 254 together.
  if (email.length > 254 || !QW_EMAIL_RX.test(email)) return wrong('请填写正确的邮箱地址', 'ga-email')
  if (password.length < 8) return wrong('密码至少 8 位', 'ga-pass')
  if (qcVal('ga-pass2') !== password) return wrong('两次输入的密码不一致', 'ga-pass2')
  // Only a missing result stops the sign-up. An empty e164 goes through, which is why complete()
  // tests the number again before it verifies a code.
  const phone = qwTelChk('ga', true)
  if (!phone) {
    // its box says so itself
    appToast(telErrText('ga'))
    byId('ga-tel')?.focus()
    return null
  }
  // The limits of 30 and 40 are the same as the maxlength of the two fields in registerForm();
  // change them together.
  return {
    email,
    password,
    nick: cut(qcVal('ga-nick2'), 30),
    realName: oneLine(qcVal('ga-rname2'), 40),
    referrer: qcVal('ga-ref2'),
    phone: phone.e164,
    phoneIso: phone.iso,
    sms: qcVal('ga-sms2'),
    hp: byId<HTMLInputElement>('ga-hp')?.value ?? '',
  }
}

function qcRegister(): Promise<void> {
  return once('ga-go', async () => {
    const form = entries()
    if (!form || !(await makeAccount(form))) return
    qwBindMarkNew()
    await complete(form)
    // Cleared only now, because complete() still reads the sent flag to decide about the SMS code.
    // After a failed sign-up it stays, so that the form can be drawn with the number again.
    qcPhonePre = null
    // they have an account to come back to
    setAuthMode('login')
    appToast('注册成功！验证邮件随后送达，留意收件箱与垃圾箱；未收到可在账号页重发。完成验证即可开启云同步', 4200)
    // Comes after complete(), so the nickname, the real name and the phone code have been sent, or
    // have failed, before the app goes on.
    signedIn()
  })
}

/** A refusal that a new token may mend. */
const TOKEN_CODES = ['bot_check', 'too_fast', 'expired']

/** Makes the account and signs in; false when that failed, and then the user has been told. */
async function makeAccount(form: Entries): Promise<boolean> {
  const { email, password, phone, phoneIso, realName, referrer, hp } = form
  // The loop has no bound of its own but runs twice at most. If attempt 0 fails with 'expired',
  // attempt 1 follows with true passed to qcRegTokReady(); whatever goes wrong then ends in
  // refused().
  for (let attempt = 0; ; attempt++) {
    const ftok = await qcRegTokReady(attempt > 0)
    // Without a token nothing is sent to the service, and the reason is shown in place of a
    // refusal.
    if (ftok === null) {
      appToast(qcRegTokMsg(), 3600)
      return false
    }
    try {
      await QC.register(email, password, { phone, phoneIso, realName, referrer, hp, ftok })
      return true
    } catch (error) {
      // Any code outside the list, such as one about the e-mail, would come back the same with
      // another token, so it is shown at once.
      if (attempt || !TOKEN_CODES.includes(qcRegCode(error).c)) {
        refused(asApiError(error))
        void qcRegTokGet(true)
        return false
      }
    } finally {
      // Runs on every way out of the try, the returns included, so that each attempt has to get
      // its own token.
      forgetToken()
    }
  }
}

/** Sends what an account gets after it was made. What fails can be made up for on the account screen. */
async function complete({ nick, realName, sms, phone, phoneIso }: Entries): Promise<void> {
  // Functions, not promises, so that each request starts only when the one before has settled. A
  // step with nothing to do yields a falsy value and is passed over. The real name was already
  // sent with the registration and goes again only if QC doesn't hold it.
  const steps = [
    () => nick && QC.setNickname(nick),
    () => realName && realName !== QC.realName() && QC.setRealName(realName),
    () => sms && qcPhonePre?.sent && phone && QC.verifySmsCode(phone, sms).then(QC.refresh),
  ]
  // Each step has its own catch: a nickname that is turned down must not keep the phone code from
  // being sent.
  for (const step of steps) await Promise.resolve(step()).catch(() => {})
  if (phoneIso) local.write(REGION_KEY, phoneIso)
}

/** Says why there is no account, and leads to the field that it is about. */
function refused(error: ApiError): void {
  // The first branch that fits wins, so their order matters: precise codes come before the guess
  // from the message text, and the general failure text is last.
  const referrer = qcRefErr(error)
  const { f: field, c: code } = qcRegCode(error)
  const message = error.message ?? ''
  // The account exists by now and only the sign-in failed. Registering again would be the wrong
  // way, so the user is sent to the other tab.
  if (error.code === 'registered') {
    appToast('账号已注册好，但登录没有完成。请切到「登录」再试一次', 4200)
  } else if (referrer) {
    // The stored code and the field are both emptied, so that another tap on the button goes
    // without the referrer that was just turned down.
    local.remove('qw_ref')
    const input = byId<HTMLInputElement>('ga-ref2')
    if (input) input.value = ''
    wrongField('ga-ref2', referrer === 'ref_self' ? '不能填写自己的分享码' : '分享码无效，请核对或留空', 3200)
  } else if (isRegCode(code)) {
    if (field === 'phone') qwTelErr('ga', QC_REG_ERR[code])
    // 'ftok' belongs to no field that the user could correct, so the focus stays where it is.
    // Everything else that isn't about the phone leads to the e-mail.
    if (field !== 'ftok') byId(field === 'phone' ? 'ga-tel' : 'ga-email')?.focus()
    appToast(QC_REG_ERR[code], 3200)
  } else if (code === 'validation_not_unique' || /already|in use|exists|已注册/i.test(message)) {
    wrongField('ga-email', '该邮箱已注册，请直接登录（上方切到「登录」即可）', 3200)
  } else if (/^validation_(invalid_email|is_email)/.test(fieldCode(error, 'email'))) {
    wrongField('ga-email', QC_REG_ERR.email_invalid)
  } else if (error.status === 429) {
    appToast(MANY_SIGN_UPS, 3200)
  } else if (error.offline) {
    appToast(OFFLINE)
  } else {
    appToast(html`<span>注册失败：</span><span>${message}</span>`, 3200)
  }
}

actions('tap', { qcRegister })
