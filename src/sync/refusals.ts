/** What it means for a record, and for all others, when the cloud does not take it. */
import { type ApiError, asApiError } from '../cloud/request.ts'
import { setSync } from '../cloud/sync_switch.ts'
import { appToast } from '../shell/toast.ts'
import { account } from './ports.ts'

/** Whether the cloud has refused a record for what it is, perhaps its size, and will take the others. */
export const isAboutRecord = (failure: ApiError) =>
  (failure.status === 400 || failure.status === 413) && !phoneNeeded(failure)

/** Tells that records were left out; `reason` says why, where it does not pass by itself in a moment. */
export function tellLeftOut(reason = ''): void {
  appToast(reason || '部分记录暂未上云，稍后自动重试')
}

/** Why the cloud will not take a change later either, or not soon; empty when it may. */
export function staysHere(error: unknown): string {
  const { status, data, refusal } = asApiError(error)
  if (refusal === 'account_full') return '云端空间已满，改动只存在本机'
  if (refusal === 'server_full') return '云端服务器满了，改动先留在本机'
  return status === 413 || /size_limit/.test(JSON.stringify(data)) ? '这条记录太大，只存在本机' : ''
}

/** Whether the cloud keeps nothing for users without a phone number. */
export function phoneNeeded(error: unknown): boolean {
  const { message, data } = asApiError(error)
  return /phone_required/i.test(`${message} ${JSON.stringify(data)}`)
}

/** The sync goes on once the user has bound a phone. */
export function bindPhone(): void {
  setSync(false)
  appToast('先绑定手机号，再开启云同步')
  account.qwBindOpen('self')
}
