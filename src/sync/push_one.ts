/** A chart that was just saved goes to the cloud at once. What does not get there waits for the next sync. */
import { qwClog } from '../archive/log/log.ts'
import type { ChartRecord } from '../archive/record.ts'
import { qcSchedule, qcWarnAuth } from '../archive/sync_queue.ts'
import { asApiError } from '../cloud/request.ts'
import { signInMark } from '../cloud/session_changes.ts'
import { qnT } from '../i18n/lang.ts'
import { appToast } from '../shell/toast.ts'
import { pushChart } from './charts.ts'
import { bindPhone, phoneNeeded, staysHere } from './refusals.ts'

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
  const { auth, message } = asApiError(error)
  // what happened; what to do about it the app does itself
  const [happened] = (message || '网络异常').split('，')
  if (auth) qcWarnAuth()
  else if (phoneNeeded(error)) bindPhone()
  else
    appToast(
      staysHere(error) || qnT(`暂未上云（${happened}），稍后自动重试`, 'Not in the cloud yet. It will be sent later.'),
    )
}
