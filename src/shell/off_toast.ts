/**
 * What people hear who come to a part of the app that is switched off. Its buttons are gone by then: only an old link,
 * another tab or the way back still leads there.
 */
import { qnT } from '../i18n/lang.ts'
import { modules } from './ports.ts'
import { appToast } from './toast.ts'

export function notAvailable(): void {
  appToast(qnT('该功能暂未开放', 'Not available right now'))
}

/** Whether a module is switched off; then the user has been told. */
export function offToast(module: string): boolean {
  const off = modules.qwModOff(module)
  if (off) notAvailable()
  return off
}
