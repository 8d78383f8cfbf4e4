/** Why the service refuses, in words for the user. */
import { asRecord } from '../base/storage.ts'
import { qwBiMsg } from '../cloud/message.ts'
import { asApiError } from '../cloud/request.ts'

/** Refusals of the account's forms. The first three are found on the page already. */
export const QC_REG_ERR = {
  phone_required: '请填写手机号',
  phone_invalid: '手机号格式不对，请核对国家或地区与号码',
  cc_unknown: '选「其他」时请在号码前加 + 和区号',
  phone_taken: '这个号码已绑定其他账号，可直接用手机号登录',
  phone_limit: '这个号码已用于多个新账号，请换一个号码',
  email_invalid: '邮箱格式不对，请检查',
  bot_check: '页面校验未通过，请刷新后重试',
  too_fast: '提交太快了，请稍等两秒再试',
  expired: '页面停留太久，请重新提交',
} as const

type RegCode = keyof typeof QC_REG_ERR

export const isRegCode = (code: string): code is RegCode => Object.keys(QC_REG_ERR).includes(code)

export const OFFLINE = '网络不可达，请检查网络后重试'

/** The answer's refused fields, and what else it says in their place. */
const details = (error: unknown) => asRecord(asRecord(asApiError(error).data).data)

/** The code with which a field was refused; empty when it was not. */
export function fieldCode(error: unknown, field: string): string {
  const { code } = asRecord(details(error)[field])
  return typeof code === 'string' ? code : ''
}

/** The first refused field of the registration form and its code; both empty when there is none. */
export function qcRegCode(error: unknown): { f: string; c: string } {
  const f = ['ftok', 'phone', 'email'].find(field => fieldCode(error, field)) ?? ''
  return { f, c: f && fieldCode(error, f) }
}

/** Whether the referrer was refused, and why. */
export function qcRefErr(error: unknown): 'ref_not_found' | 'ref_self' | '' {
  const { code: top } = asRecord(asRecord(asApiError(error).data).referrer)
  const code = fieldCode(error, 'referrer') || top
  return code === 'ref_not_found' || code === 'ref_self' ? code : ''
}

/** Whether a code that was typed in is what was refused. */
export function codeWrong(error: unknown): boolean {
  const { status, refusal } = asApiError(error)
  return status === 400 && ['', 'code_invalid', 'bad_code'].includes(refusal)
}

/** How many seconds the service wants to be left alone; 60 when it does not say. */
export function retryAfter(error: unknown): number {
  return Number(details(error).retryAfter) || 60
}

/** Why an account or a network that tried too many passwords may not sign in now; empty for any other failure. */
export function qcLockMsg(error: unknown): string {
  const { status, data } = asApiError(error)
  const { reason } = details(error)
  if ((status !== 429 && status !== 400) || (reason !== 'locked' && reason !== 'ip_locked')) return ''
  return qwBiMsg(asRecord(data).message) || '这个账号密码错误次数过多，请 15 分钟后再试，或用「忘记密码」重设'
}
