/** What kind of phone this is to widgets, from what the native shell says and from the browser's name. */
import type { WidgetStatus } from './widgets.ts'

/** Place one by a tap; do it by hand; by hand, for this home screen takes no requests; not at all. */
export type WidgetMode = 'pick' | 'guide' | 'guide_unsupported' | 'hm'

/** Whether it is made by Huawei or runs its system. */
export function isHuawei(status: WidgetStatus | null, agent: string): boolean {
  const { brand, harmony } = status ?? {}
  if (typeof brand === 'string' || typeof harmony === 'boolean')
    return brand?.toLowerCase() === 'huawei' || harmony === true
  if (/HONOR/i.test(agent) && !/HarmonyOS/.test(agent)) return false
  return /HUAWEI|HarmonyOS|HMSCore/i.test(agent)
}

/** How a widget is added here, and whether the system is an old one: its steps and hints differ. */
export function widgetMode(status: WidgetStatus | null, agent: string): { mode: WidgetMode; oldSystem: boolean } {
  const version = Number.parseInt(String(status?.osVersion ?? ''), 10)
  const upTo = (last: number) => version >= 1 && version <= last
  if (status?.hmContainer) return { mode: 'hm', oldSystem: false }
  if (status?.platform === 'ios') return { mode: 'guide', oldSystem: upTo(16) }
  return { mode: status?.pinSupported ? 'pick' : 'guide_unsupported', oldSystem: isHuawei(status, agent) || upTo(30) }
}
