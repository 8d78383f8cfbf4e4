/** Where shared links lead. */
import { QC } from './client.ts'
import { SHARE_HOST } from './shipped_config.ts'

/** The host of shared links, or the empty text. */
export function qwShareHost(): string {
  const host = QC.siteCfg()?.share?.host ?? ''
  return /^[a-z0-9.-]{3,80}$/.test(host) ? host : SHARE_HOST
}

/** Where shared links lead: to the configured host, else to the service, which has share pages of its own; empty without both. */
export function shareOrigin(): string {
  const host = qwShareHost()
  return host ? `https://${host}` : QC.base
}
