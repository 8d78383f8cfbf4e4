/** A chart that was just saved goes to the cloud at once. What does not get there waits for the next sync. */
import { qwClog } from '../archive/change_log.ts'
import type { ChartRecord } from '../archive/record.ts'
import { qcSchedule, qcWarnAuth } from '../archive/sync_queue.ts'
import { asRecord } from '../base/storage.ts'
import { received } from '../cloud/ports.ts'
import type { ApiError } from '../cloud/request.ts'
import { signInMark } from '../cloud/session_changes.ts'
import { setSync } from '../cloud/sync_switch.ts'
import { qnT } from '../i18n/lang.ts'
import { redraw } from '../shell/ports.ts'
import { appToast } from '../shell/toast.ts'
import { pushChart } from './charts.ts'
import { account } from './ports.ts'

export async function qcPushOne(record: ChartRecord): Promise<void> {
  const asked = signInMark()
  try {
    const taken = await pushChart(record)
    qwClog.res(record.id, taken, taken ? undefined : { conflict: true })
    if (!taken) qcSchedule()
  } catch (error) {
    if (asked !== signInMark()) return
    qwClog.res(record.id, false, error)
    tellFailure(error)
  }
}

function tellFailure(error: unknown): void {
  const { auth, message } = error as ApiError
  // what happened; what to do about it the app does itself
  const [happened] = (message || '网络异常').split('，')
  if (auth) qcWarnAuth()
  else if (phoneNeeded(error)) bindPhone()
  else
    appToast(
      staysHere(error) || qnT(`暂未上云（${happened}），稍后自动重试`, 'Not in the cloud yet. It will be sent later.'),
    )
}

/** Why the cloud will not take a change later either; empty when it may. */
export function staysHere(error: unknown): string {
  const { status, data } = error as ApiError
  if (asRecord(data).error === 'account_full') return '云端空间已满，改动只存在本机'
  return status === 413 || /size_limit/.test(JSON.stringify(data)) ? '这条记录太大，只存在本机' : ''
}

/** Whether the cloud keeps nothing for users without a phone number. */
export function phoneNeeded(error: unknown): boolean {
  const { message, data } = asRecord(error)
  return /phone_required/i.test(`${message} ${JSON.stringify(data)}`)
}

/** The sync goes on once the user has bound a phone. */
export function bindPhone(): void {
  setSync(false)
  received.account()
  redraw.qcAcctBar()
  appToast('先绑定手机号，再开启云同步')
  account.qwBindOpen('self')
}
