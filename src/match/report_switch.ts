/** Whether the service offers the report to this user. */
import { guard } from '../base/guard.ts'
import { qwFeat, qwFeatExempt, qwFeatLive } from '../cloud/features.ts'
import { notAvailable } from '../shell/off_toast.ts'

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
  if (off) notAvailable()
  return off
}
