/** Who may ask the assistant, and how much at a time. */
import { asRecord, asText } from '../../src/base/storage.ts'
import type { AiAccessStatus, AiLimits } from '../../src/cloud/wire.ts'
import { refuse } from '../http/refusal.ts'
import { type Call, type Route, route } from '../http/route.ts'
import { timeText } from '../http/times.ts'
import { lacksPhone } from '../records/config.ts'
import { sql } from '../store/sql.ts'

/**
 * `accessOf` hands out this very object with each status, so it must not be changed in place.
 */
export const LIMITS: Required<AiLimits> = { maxInChars: 500, maxTurns: 6, maxHistChars: 4000 }

/**
 * `lacksPhone` is given the same call, so what it needs has to be picked here too.
 */
type Asking = Pick<Call<'user'>, 'store' | 'user' | 'config' | 'post' | 'now' | 'model'>

/** Each answer costs; accounts that a program makes up get none. */
async function isSomebody({ store, user }: Asking): Promise<boolean> {
  // Either proof is enough, and spares the query below.
  if (user.verified || user.phone_verified) return true
  // Without a verified address or number, one linked login will do.
  return !!(await store.one(sql`select 1 as found from logins where user_id = ${user.id}`))
}

/**
 * Only reports and refuses nobody. `mayAsk` and the quota route both build on it, so what a device
 * is shown agrees with what it is refused for.
 */
async function accessOf(call: Asking): Promise<AiAccessStatus> {
  const { user, config, model, now } = call
  const chat = asRecord((await config('ai')).chat)
  // Null, 0 or a time that has passed leaves `suspendedUntil` out altogether; a suspension that
  // ends exactly now is over.
  const suspended = user.ai_suspended_until
  return {
    enabled: !!model && chat.on === true,
    eligible: chat.testOnly !== true || user.ai_tester,
    phone: { required: await lacksPhone(call) },
    verify: { required: !(await isSomebody(call)) },
    ...(suspended && suspended > now() && { suspendedUntil: timeText(suspended) }),
    limits: LIMITS,
    cloud: { save: !user.ai_local_only },
  }
}

/** Refuses whoever may not ask now. */
export async function mayAsk(call: Asking): Promise<void> {
  // The order of the checks decides which refusal is heard when several apply: somebody with
  // neither phone nor proof is told of the phone first, if one is required.
  const { enabled, eligible, phone, verify, suspendedUntil: until } = await accessOf(call)
  if (!enabled) throw refuse(503, 'unavailable', '小助理在休息 · The assistant is resting')
  if (!eligible) throw refuse(403, 'not_eligible', '还在内测 · In closed testing')
  if (phone?.required) throw refuse(403, 'phone_required', '请先绑定手机号 · Please link a phone number first')
  if (verify?.required) throw refuse(403, 'verify_required', '请先验证邮箱 · Please verify your email first')
  if (until) throw refuse(403, 'suspended', '暂时无法使用 · Temporarily unavailable', { until })
}

/** What it is called in a language. */
export async function nameOf({ config }: Pick<Call, 'config'>, lang: string): Promise<string> {
  const { name, nameTw, nameEn } = asRecord((await config('ai')).persona)
  if (lang === 'en') return asText(nameEn) || 'Xiao Cheng'
  // 'tw' falls back to the general name before the built-in one; English above skips the general
  // name.
  return (lang === 'tw' && asText(nameTw)) || asText(name) || '小澄'
}

export const access: Route[] = [route('GET /ai/quota', { by: 'user', answer: call => accessOf(call) })]
