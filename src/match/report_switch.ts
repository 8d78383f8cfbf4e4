/** Whether the service offers the report to this user. */

import { guard } from '../base/guard.ts'
import { qwFeat, qwFeatExempt, qwFeatLive } from '../cloud/features.ts'
import { qnT } from '../i18n/lang.ts'
import { appToast } from '../shell/toast.ts'

export function hpRepOff(): boolean {
  return guard(
    'report switch',
    () => {
      const entry = qwFeat('hepan_report')
      return !qwFeatLive(entry) && !qwFeatExempt(entry)
    },
    false,
  )
}

/** The same, and the user is told so. */
export function hpRepOffToast(): boolean {
  const off = hpRepOff()
  if (off) appToast(qnT('该功能暂未开放', 'Not available yet'))
  return off
}
