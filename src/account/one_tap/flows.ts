/** What the phone's own number is good for: signing in, binding it, finding the account again. */
import { actions } from '../../base/actions.ts'
import { type ApiError, asApiError } from '../../cloud/request.ts'
import { qwRefCode } from '../../shell/sharing/share_links.ts'
import { appToast } from '../../shell/toast.ts'
import { notBound, proveBefore, qwBindOpen, qwBindSt, qwBound } from '../bind/sheet.ts'
import { ownMailbox } from '../mailbox.ts'
import { accountScreen, linkPage, splashView } from '../ports.ts'
import { qwLoginErr } from '../sms/login_errors.ts'
import { qwPwSmsNeed, qwPwSmsStep } from '../sms/step.ts'
import { qwAgreeOK } from '../splash/agreement.ts'
import { qwLoginDone } from '../splash/login_done.ts'
import { qwSmsOn, qwSplashSt } from '../splash/splash.ts'
import { setAuthMode } from '../state.ts'
import { Fallback } from './parameters.ts'
import { qwFzReg } from './register.ts'
import { qwFzRun } from './run.ts'

/** Failures after which a code by SMS may well work. */
function qwFzSoft({ status = 0, refusal }: ApiError): boolean {
  // Only two of the reasons behind a 400 lead on to a code by SMS, and of a 403 only
  // `risky_number`; 502 and 503 do so whatever the refusal. An error without a status counts as 0
  // and gives false.
  if (status === 400) return refusal === 'not_pass' || refusal === 'bad_token'
  return (status === 403 && refusal === 'risky_number') || status === 502 || status === 503
}

/** A code by SMS instead, where the user has begun. */
function byCode(): void {
  if (qwSplashSt === 'on') {
    splashView.sub('sms')
    return
  }
  setAuthMode('phone')
  accountScreen.renderAccount()
}

async function qwFzLogin(): Promise<void> {
  if (!qwAgreeOK(qwFzLogin)) return
  const ref = qwRefCode()
  try {
    // `cancel` goes unread here: a run that was turned back, or that found another one busy,
    // brings neither `user`, `reg` nor `sw`, so it passes all branches without a word.
    const { user, reg, sw } = await qwFzRun('login', { ref })
    if (user) qwLoginDone()
    else if (reg) await qwFzReg({ ...reg, ref })
    else if (sw && qwSmsOn()) byCode()
    else if (sw) appToast('请用邮箱登录或稍后再试')
  } catch (error) {
    const fallback = error instanceof Fallback
    if (!fallback) qwLoginErr(error)
    else appToast(qwSmsOn() ? '本机号码登录没成功，请用短信验证码登录' : '本机号码登录没成功，请换一种方式')
    // With SMS on, a `Fallback` moves on to the code in any case, other errors only when they are
    // soft: a 503 does, a 400 with some other refusal does not.
    if (qwSmsOn() && (fallback || qwFzSoft(asApiError(error)))) byCode()
  }
}

async function qwFzBind(): Promise<void> {
  // Sheet and ticket are read before the first wait. The comparison with `qwBindSt` further down
  // then notices when the sheet has been closed or replaced meanwhile, so that the error is not
  // put into another one.
  const sheet = qwBindSt
  const bindTicket = sheet?.pending?.ticket
  if (sheet && !(await proveBefore())) return
  if (!sheet && !(await ownMailbox())) return
  if (!sheet && qwPwSmsNeed() && !(await qwPwSmsStep('rebind'))) return
  try {
    const { cancel, user, ok } = await qwFzRun('bind', bindTicket ? { bindTicket, ref: qwRefCode() } : {})
    if (!cancel && (user || ok)) qwBound(!!bindTicket || !!user)
  } catch (error) {
    if (error instanceof Fallback) {
      appToast(qwSmsOn() ? '本机号码验证没成功，请用短信验证' : '本机号码验证没成功，请稍后再试')
      if (!sheet && qwSmsOn()) qwBindOpen('self')
    } else if (sheet && sheet === qwBindSt) await notBound(sheet, asApiError(error), qwFzBind)
    else qwLoginErr(error)
  }
}

/** The way back in for who has forgotten the password. */
async function qwFzFind(): Promise<void> {
  if (!qwAgreeOK(qwFzFind)) return
  try {
    const { cancel, user, reset } = await qwFzRun('reset')
    // This has to come before the other checks, or turning back would end in the toast for an
    // unexpected answer.
    if (cancel) return
    if (user) {
      qwLoginDone()
      setTimeout(() => appToast('这个账号用手机号登录，无需密码，已为你登录', 3600), 60)
    } else if (reset) linkPage.newPassword(reset.ticket)
    else appToast('出错了，请稍后再试')
  } catch (error) {
    if (error instanceof Fallback) appToast('本机号码验证没成功，请用邮箱找回')
    else qwLoginErr(error)
  }
}

actions('tap', { qwFzLogin, qwFzBind, qwFzFind })
