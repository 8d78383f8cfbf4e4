/** A letter to the people behind the app, begun with what they need to know. */
import { guard } from '../base/guard.ts'
import { QC } from '../cloud/qc.ts'
import { APP_VERSION } from '../shell/mode.ts'
import { appToast } from '../shell/toast.ts'
import { app } from './ports.ts'

/** Whether there is an address to write to. */
export const hasAddress = () => app.contact() !== ''

export function contactMail(topic: string): void {
  const to = app.contact()
  if (!to) return
  const account = QC.loggedIn() ? QC.user()?.email || QC.memberId() : '未登录'
  const body = [
    '（以下信息便于核对，可保留）',
    `账号：${account}`,
    `版本：v${APP_VERSION}`,
    '',
    '想咨询的内容：',
    '',
  ].join('\n')
  const opened = guard('mail', () => {
    window.location.href = `mailto:${to}?subject=${encodeURIComponent(`青梧道 · ${topic}`)}&body=${encodeURIComponent(body)}`
    return true
  })
  if (!opened) appToast(`请联系 ${to}`)
}
