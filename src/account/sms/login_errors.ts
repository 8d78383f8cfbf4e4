/** Why a sign-in by phone or at another provider failed, in words for the user. */
import { asApiError } from '../../cloud/request.ts'
import { appToast } from '../../shell/toast.ts'

/**
 * These texts have names because several refusals share them, so one change reaches each of those
 * entries.
 */
const PROVIDER = '连接中断，请重试'
const NOT_OPEN = '该方式暂未开放'
const TOO_OFTEN = '太频繁了，请稍后再试'
const CHOOSE_AGAIN = '登录已过期，请重新选择登录方式'

const NOT_PASSED = '本机号码验证没通过，请换短信或邮箱'
const REGISTER_AGAIN = '注册已过期，请重新点本机号码登录'

/**
 * Keyed by the refusal that `asApiError` reads. A refusal without an entry gets a text chosen by
 * status in `qwLoginErr`.
 */
const MESSAGES: Readonly<Record<string, string>> = {
  bad_code: '验证码不对，请核对',
  code_invalid: '验证码不对或已过期，请重新获取',
  code_expired: '验证码已过期，请重新获取',
  bad_phone: '请填写正确的手机号',
  too_many_attempts: '试错太多次，请重新获取',
  codes_locked: '今天试错太多次，请明天再试，或换一种方式登录',
  not_configured: NOT_OPEN,
  sms_not_configured: NOT_OPEN,
  unavailable: NOT_OPEN,
  bind_ticket_invalid: CHOOSE_AGAIN,
  bind_ticket_expired: CHOOSE_AGAIN,
  reg_ticket_invalid: REGISTER_AGAIN,
  provider_taken: '这个手机号已绑定其他微信，请用手机号登录后在账号页处理',
  no_account: '这个号码还没有注册，可回到登录页用本机号码注册',
  not_pass: NOT_PASSED,
  bad_token: NOT_PASSED,
  replay: '验证已失效，请重新验证',
  phone_mismatch: '验证的号码和本机号码不一致，请重新注册',
  reg_ticket_expired: REGISTER_AGAIN,
  reg_ticket_used: REGISTER_AGAIN,
  reg_via_sms: REGISTER_AGAIN,
  reg_via_sdk: REGISTER_AGAIN,
  phone_taken: '这个号已绑定其他账号，可用短信登录那个账号',
  provider_error: PROVIDER,
  sms_provider_error: PROVIDER,
  country_unsupported: '该地区暂不支持短信，请用邮箱注册',
  last_method: '至少要保留一种登录方式',
  risky_number: '这个号码暂时无法使用，请换短信或邮箱',
  rate_limited: TOO_OFTEN,
  cooldown: '尝试次数太多，请 15 分钟后再试',
  agree_required: '请先勾选同意用户协议与隐私政策',
}

/** The same for an account at another provider, where nobody has typed a code. */
export function providerErr(error: unknown): void {
  // The table's text for `bad_code` asks to check a typed code, and here there is none.
  // `qwSocialCode` also throws this refusal itself when the returned state doesn't match.
  if (asApiError(error).refusal === 'bad_code') appToast('授权已失效，请再试一次')
  else qwLoginErr(error)
}

/**
 * Offline wins over all else, then a blocked request with its own message, then the table, and the
 * status last. So a 429 with `cooldown` names the 15 minutes, while a 429 with an unlisted refusal
 * gets `TOO_OFTEN`.
 */
export function qwLoginErr(error: unknown): void {
  const { offline, blocked, status, refusal, message } = asApiError(error)
  const other = status === 429 ? TOO_OFTEN : '出错了，请稍后再试'
  // Looks among own keys only, since plain indexing with a text like `constructor` would find an
  // inherited member.
  const known = Object.keys(MESSAGES).includes(refusal) ? MESSAGES[refusal]! : other
  appToast(offline ? '网络不可达' : blocked ? message : known)
}
