/** Whether people answer by chat, and where that is offered. */
import { QC } from '../cloud/qc.ts'
import { isNativeApp, nativePlatform } from '../shell/bridge.ts'

export type SupportContext = 'me' | 'other'

export function qwSupportUse(ctx: SupportContext): boolean {
  const contact = QC.support()
  if (!contact?.on || (!contact.wechatId && !contact.img)) return false
  const ios = isNativeApp() && nativePlatform().toLowerCase() === 'ios'
  return contact.show[ctx] !== false && (!ios || contact.ios)
}
