/** What users change about themselves: nickname, real name, a few words, the phone number. */
import { actions } from '../base/actions.ts'
import { html } from '../base/html.ts'
import { oneLine } from '../base/text.ts'
import { QC } from '../cloud/qc.ts'
import type { ApiError } from '../cloud/request.ts'
import { qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { appToast } from '../shell/toast.ts'
import { edit, notSaved, saved } from './edit_dialog.ts'
import { askField, qcVal } from './fields.ts'
import { qwRegPolicy } from './form/register.ts'
import { qwTelBoxHtml, qwTelChk, qwTelErr, qwTelPre } from './phone_box.ts'
import { accountScreen } from './ports.ts'
import { isRegCode, QC_REG_ERR, qcRegCode } from './refusals.ts'

function qcEditNickname(): unknown {
  const before = QC.nick()
  return edit({
    title: '修改昵称',
    fields: html`${askField('ad-input', '给自己起个昵称', html`type="text" autocomplete="nickname" maxlength="30" value="${before}"`)}<p class="hint">默认是邮箱前缀，可随时改；导出/通知邮件会带上它。</p>`,
    async save() {
      const nick = qcVal('ad-input')
      // An unchanged nickname ends the dialog's work without a request. An empty one is still sent
      // when there was another before: that is how the default comes back.
      if (nick === before) return true
      try {
        await QC.setNickname(nick)
      } catch (error) {
        return notSaved(error)
      }
      const name = qnRaw(nick)
      return saved(nick ? qnT(html`昵称已改为「${name}」`, html`Nickname changed to “${name}”`) : '已恢复默认昵称')
    },
  })
}

function qcEditRealName(): unknown {
  const before = QC.realName().trim()
  return edit({
    title: '真实姓名',
    fields: html`${askField('ad-input', '真实姓名（选填）', html`type="text" autocomplete="name" maxlength="40" value="${before}"`)}<p class="hint">仅你本人与客服可见；留空保存即清除。</p>`,
    async save() {
      const name = oneLine(qcVal('ad-input'), 40)
      // The stored name was trimmed above, so blanks around it do not count as a change.
      if (name === before) return true
      try {
        await QC.setRealName(name)
      } catch (error) {
        // Status 400 gets words of its own here, since for this field it means that the name was
        // not accepted; other failures keep the general ones.
        return notSaved(error, { 400: '姓名格式不对，请检查后再试' })
      }
      return saved(name ? '真实姓名已保存' : '已清除真实姓名')
    },
  })
}

function qcEditProfile(): unknown {
  const before = QC.profile()
  return edit({
    title: '关于我',
    fields: html`<textarea id="ad-input" class="ac-about qw-raw" rows="5" maxlength="500" aria-label="关于我" placeholder="${qnT('比如你的职业、关注的领域、想被怎样理解……', 'Your work, what you care about, how you’d like to be understood…')}">${before}</textarea><p class="hint">选填。保存在你的账号里，用于让今后的解读更贴合你本人，可随时修改或清空。</p>`,
    async save() {
      const text = qcVal('ad-input')
      if (text === before) return true
      try {
        await QC.setProfile(text)
      } catch (error) {
        return notSaved(error)
      }
      return saved(text ? '已保存' : '已清空')
    },
  })
}

const VERIFIED = '已验证的手机号需通过验证码更换'

function qcEditPhone(): unknown {
  // A verified number is turned away before a dialog is built, so the form below deals only with
  // numbers that are missing or unverified.
  if (QC.phoneVerified()) {
    appToast(VERIFIED)
    return false
  }
  const before = QC.phone()
  // a number that the account needs can be changed and not taken away
  const required = qwRegPolicy() === 'required' && before !== ''
  const note = !required
    ? '选填，仅作后续联系 / 通知用途；可随时修改或清空。'
    : QC.phoneReqOn()
      ? '仅作联系 / 通知用途，可随时修改。'
      : '仅作联系 / 通知用途，可随时修改（暂不需要验证码）。'
  return edit({
    title: '手机号',
    fields: html`${qwTelBoxHtml('ad', qwTelPre(before), required)}<p class="hint">${note}</p>`,
    async save() {
      const number = qwTelChk('ad', true)
      if (!number) return false
      // The comparison is made in international form, so the same number typed with other blanks
      // or dashes causes no request.
      if (number.e164 === before) return true
      try {
        const answer = await QC.setPhone(number.e164, number.iso)
        // null has to be ruled out first, because typeof null is "object" too and the next branch
        // would read an error from it. An object carries the reason for a refusal, false is one
        // without a reason, and a string is a success, empty when the number was cleared.
        if (answer === null) appToast(VERIFIED)
        else if (typeof answer === 'object') return refusedPhone(answer.error)
        else if (answer === false) return refusedPhone(null)
        else return saved(answer ? '手机号已更新' : '已清空手机号')
        // Reached only after the null answer, the one branch above that does not return: the
        // number counts as verified after all, so the screen is drawn again.
        accountScreen.renderAccount()
        return true
      } catch (error) {
        return notSaved(error)
      }
    },
  })
}

function refusedPhone(error: ApiError | null): false {
  const { c: code } = qcRegCode(error)
  // The words for a known code win over the service's own message; with neither, or with an empty
  // message, the number is called malformed. The text goes to the box with the id "ad", the one
  // that qcEditPhone has opened.
  const text = isRegCode(code) ? QC_REG_ERR[code] : error?.message || QC_REG_ERR.phone_invalid
  qwTelErr('ad', text)
  return false
}

// The account screen's buttons name these functions in data-tap, so a renamed function needs its
// button changed as well.
actions('tap', { qcEditNickname, qcEditRealName, qcEditProfile, qcEditPhone })
