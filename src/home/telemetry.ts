/**
 * Counts how the app is used: screens, features, content cards. Events carry names and times, never charts or birth
 * data, and the user only as a hash. They are kept in memory, sent in batches, and lost when that fails.
 */
import { guard } from '../base/guard.ts'
import { QC } from '../cloud/client.ts'
import { telemetryEnabled } from '../cloud/config.ts'
import { randomId, usageHash } from '../cloud/identity.ts'
import { APP_LANG } from '../i18n/lang.ts'
import { APP_VERSION, QW_LOCAL } from '../shell/mode.ts'
import type { ContentUse } from '../shell/ports.ts'
import { appPlatform } from './updates/engine_info.ts'

const CONTENT = ['content_open', 'content_dwell', 'content_fav', 'content_share'] as const
type ContentType = (typeof CONTENT)[number]
type EventType = 'session_start' | 'session_end' | 'page_view' | 'page_leave' | 'feature_use' | ContentType

export interface TelemetryEvent extends Omit<ContentUse, 'dur'> {
  idh: string
  authed: boolean
  sess: string
  typ: EventType
  scr: string
  dur: number
  ts: string
  plat: string
  lang: string
  ver: string
}

const FULL = 25
const BATCH = 50
const WAIT = 30_000
/** Away for longer than this, the user comes back to a new session. */
const GAP = 1_800_000

let queue: TelemetryEvent[] = []
let timer: ReturnType<typeof setTimeout> | undefined
let session = ''
let sessionStart = 0
let screen = ''
let entered = 0
let hiddenAt = 0

/** Starts the session, and follows the page as it is hidden and shown. */
export function qwTrackInit(): void {
  startSession()
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'hidden') {
      hiddenAt = Date.now()
      endSession()
    } else {
      entered = Date.now()
      if (hiddenAt && entered - hiddenAt > GAP) startSession()
    }
  })
  window.addEventListener('pagehide', endSession)
}

/** A change of screen. */
export function page(id: string): void {
  leave()
  screen = bare(id)
  entered = Date.now()
  log('page_view', screen)
}

export function feature(name: string): void {
  log('feature_use', bare(name))
}

/** What is done with a content card; one without an id is passed over. */
export function content(type: string, use: ContentUse): void {
  const known = CONTENT.find(name => name === type)
  if (!known || !use?.cid) return
  log(known, screen || 'cread', use.dur ?? 0, {
    ck: use.ck === 'word' ? 'word' : 'read',
    cid: String(use.cid).slice(0, 40),
    tags: (use.tags ?? []).slice(0, 3),
    src: String(use.src ?? '').slice(0, 16),
    bkt: use.bkt ?? '',
  })
}

/** Sends what is waiting. */
export function flush(): void {
  clearTimeout(timer)
  timer = undefined
  if (!telemetryEnabled()) queue = []
  const events = queue.splice(0, BATCH)
  if (!events.length) return
  // without cookies and token; it is completed even while the page is left
  fetch(`${QC.base}/ingest`, {
    method: 'POST',
    mode: 'cors',
    credentials: 'omit',
    keepalive: true,
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ events }),
  }).catch(() => {})
}

function log(typ: EventType, scr: string, dur = 0, more: Partial<TelemetryEvent> = {}): void {
  if (!telemetryEnabled()) return
  session ||= newSession()
  queue.push({
    idh: guard('usage id', usageHash, 'x'),
    authed: QC.loggedIn(),
    sess: session,
    typ,
    scr,
    dur,
    ts: new Date().toISOString(),
    plat: QW_LOCAL ? 'local' : appPlatform(),
    lang: APP_LANG,
    ver: APP_VERSION,
    ...more,
  })
  if (queue.length >= FULL) flush()
  else timer ??= setTimeout(flush, WAIT)
}

function startSession(): void {
  session = newSession()
  sessionStart = Date.now()
  log('session_start', screen || 'home')
}

function endSession(): void {
  leave()
  log('session_end', '', sessionStart && Date.now() - sessionStart)
  flush()
  entered = Date.now()
}

/** Notes how long the present screen was shown. */
function leave(): void {
  if (screen) log('page_leave', screen, Date.now() - entered)
}

function newSession(): string {
  return guard('session id', randomId, `s${Date.now().toString(36)}`).slice(0, 32)
}

function bare(id: string): string {
  return id.replace(/^screen-/, '')
}
