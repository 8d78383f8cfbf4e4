/** Where texts from outside may lead: to places in the app, and to pages of ours. Anything else is no link. */
import { accountScreen } from '../account/ports.ts'
import { guard } from '../base/guard.ts'
import { runTap } from '../base/run_tap.ts'
import { QC } from '../cloud/client.ts'
import { isNativeApp } from '../shell/bridge.ts'
import { QW_APP } from '../shell/mode.ts'
import { notAvailable } from '../shell/off_toast.ts'
import { qwOverlayClose } from '../shell/overlays.ts'
import { modules } from '../shell/ports.ts'
import { qwTab } from '../shell/travel.ts'
import { app } from './ports.ts'

const PATH = /^(?:\/[\w\-.~%!$&'()*+,;=:@/?#]*)?$/

/** Whether it is a page on one of our hosts, written so that nothing else can be meant. */
export function isOwnPage(link: string, hosts = QC.siteCfg()?.notify?.hosts ?? []): boolean {
  return hosts.some(host => link.startsWith(`https://${host}`) && PATH.test(link.slice(8 + host.length)))
}

/** Whether a text leads anywhere that is open. */
export function isLink(text: string): boolean {
  const link = text.trim()
  return !app.linkOff(link) && (isOwnPage(link) || place(link) !== undefined)
}

/** Opens a link; false when it is none. */
export function qwDeepGo(text: string): boolean {
  const link = text.trim()
  if (!link) return false
  if (app.linkOff(link)) {
    notAvailable()
    return true
  }
  if (isOwnPage(link)) {
    if (isNativeApp()) window.location.href = link
    else window.open(link, '_blank', 'noopener')
    return true
  }
  const open = place(link)
  if (!open) return false
  qwOverlayClose()
  setTimeout(() => guard('link', open))
  return true
}

function place(link: string): (() => unknown) | undefined {
  const module = /^qw:(?:mod\/([a-z0-9_-]{1,40})|(ai|records))$/.exec(link)
  const id = module?.[1] ?? module?.[2]
  if (id === 'instant') return () => runTap('ppInstantPan')
  if (id) return () => modules.qwModGo(id)
  if (link === 'qw:me') return () => (QW_APP ? qwTab('me') : accountScreen.openAccount())
  return link === 'qw:jq' ? app.showTerms : undefined
}
