/** Who comes by a shared link: its sender is remembered as the referrer, and what was shared opens. */
import { openTermLink } from '../../almanac/start.ts'
import { termLinkIn } from '../../almanac/terms/link.ts'
import { byId } from '../../base/dom.ts'
import { port } from '../../base/port.ts'
import { asRecord, asText, local, session } from '../../base/storage.ts'
import { QC } from '../../cloud/qc.ts'
import { shareLog, shareResolve } from '../../cloud/share.ts'
import { shareOrigin } from '../../cloud/share_host.ts'
import { openContentLink } from '../../daily/content/start.ts'
import { capPlugin, isNativeApp, qwNativeHas } from '../../shell/bridge.ts'
import { notAvailable } from '../../shell/off_toast.ts'
import { qwTrack } from '../../shell/ports.ts'
import { QW_SC_RX, refOf } from '../../shell/sharing/share_codes.ts'
import { qwRefCode } from '../../shell/sharing/share_links.ts'
import { privacyAccepted } from '../legal/consent.ts'
import { qwModOff } from '../modules/modules.ts'

export const links = port({
  /** Opens what somebody came for, once nothing lies over the page that must be answered first. */
  arrive: (open: () => unknown): unknown => open(),
})

/** The first referrer stays. */
function keepReferrer(ref: string): void {
  if (/^[\w-]{1,40}$/.test(ref) && !qwRefCode()) local.write('qw_ref', ref)
}

/** Counts once a session that a shared address has opened the page; its `f` tells what was shared. */
export function qwLogVisit(): void {
  const { search } = window.location
  const given = (pattern: RegExp) => pattern.exec(search)?.[1] ?? ''
  const f = given(/[?&]f=([a-z]+)/)
  const mark = `qw_visit:${search}`
  if (!f || session.read(mark) !== null) return
  session.write(mark, '1')
  const [ref, jq, y] = [refOf(search), given(/[?&]jq=([a-z]+)/), given(/[?&]y=(\d{4})/)]
  shareLog('visit', f, f, { ref, f, jq, y })
}

/** Follows the code of a short link. */
export async function qwShareArrive(code: string): Promise<void> {
  const found = await shareResolve(code).catch(() => null)
  if (!found || asRecord(found).ok !== true) return
  const kind = asText(found.kind)
  const params = asRecord(found.params)
  const [ref = '', jq = '', y = '', c = ''] = ['ref', 'jq', 'y', 'c'].map(name => String(params[name] ?? ''))
  keepReferrer(ref)
  shareLog('visit', kind === 'jq' ? 'jieqi' : kind || 'landing', '', { ref, jq, y, f: kind })
  qwTrack.feature(`share_arrive_${kind || 'x'}`)
  if (kind === 'content' && c) links.arrive(() => openContentLink(c))
  if (kind !== 'jq') return
  const term = termLinkIn(`?jq=${jq}&y=${y}`)
  if (!term) return
  if (qwModOff('huangli')) notAvailable()
  else links.arrive(() => openTermLink(term))
}

/** Takes a user's share code as the referrer. */
export function qwShareCodeArrive(given: string): void {
  const code = given.toUpperCase()
  if (!QW_SC_RX.test(code)) return
  keepReferrer(code)
  shareLog('visit', 'invite', '', { ref: code, f: 'u' })
  qwTrack.feature('share_arrive_sc')
  const field = byId<HTMLInputElement>('ga-ref2')
  if (field && !field.value) field.value = qwRefCode() || code
}

// ---- A link that was copied before the app was installed ----

const FRESH = 'qw_dref_fresh'
const DONE = 'qw_dref_done'

/** Notes once whether the app was just installed: who has accepted a policy had it before. */
export function markInstall(): void {
  if (local.read(DONE) !== null || local.read(FRESH) !== null) return
  if (local.read('qw_privacy_ack') === null) local.write(FRESH, '1')
  else local.write(DONE, 'old')
}

const RETRY = 1500

/** Looks once for such a link, after the consent that tells of it. The shell reads the clipboard and gives a link only. */
export async function qwDeferredRef(attempt = 0): Promise<void> {
  const due =
    isNativeApp() && shareOrigin() !== '' && !QC.loggedIn() && local.read(DONE) === null && local.read(FRESH) === '1'
  if (!due || qwRefCode() || !privacyAccepted()) return
  if (!QC.siteCfg() && attempt < 4) {
    setTimeout(() => void qwDeferredRef(attempt + 1), RETRY)
    return
  }
  // a storage that refuses would have the clipboard read at every start
  if (!local.write(DONE, String(Date.now()))) return
  if (!qwNativeHas('QwShell', 'readShareToken')) return
  let link = ''
  try {
    link = asText(asRecord(await capPlugin('QwShell')?.readShareToken?.()).text).trim()
  } catch {
    return
  }
  const [, host = '', way, code = ''] = /^https:\/\/([^/]+)\/([su])\/([a-z0-9]{4,20})\/?$/i.exec(link) ?? []
  // links that were shared before the pages had a host of their own still lead to the service
  if (!host || ![shareOrigin(), QC.base].includes(`https://${host.toLowerCase()}`)) return
  qwTrack.feature(`share_clip_${way}`)
  if (way === 'u') qwShareCodeArrive(code)
  else if (/^.{6,12}$/.test(code)) await qwShareArrive(code)
}
