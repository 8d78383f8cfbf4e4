/** The notices of the signed-in user: as the service has sent them, and what was done with them here. */
import { asRecord, local } from '../base/storage.ts'
import { QC } from '../cloud/qc.ts'
import { signInMark } from '../cloud/session_changes.ts'
import type { Inbox, Notice, NoticeEvent } from '../cloud/wire.ts'
import { chosenLang } from '../i18n/lang.ts'
import { _plat, APP_VERSION } from '../shell/mode.ts'
import { qwNtcOn } from './on.ts'
import { app } from './ports.ts'

const KEY = 'qw_inbox'

export const QW_NTC = {
  /** Null before anything was loaded. */
  d: null as Inbox | null,
  /** Whose they are. */
  uid: '',
  /** When it was last fetched, in ms. */
  at: 0,
  /** What the service has been told is listed. */
  seen: new Set<string>(),
}

/** Paints the signs of unread notices; `marks.ts` does it. */
let repaint = () => {}
export function onChange(paint: () => void): void {
  repaint = paint
}

function context() {
  const platform = _plat()
  return { p: platform === 'appweb' ? 'web' : platform, v: APP_VERSION, lang: chosenLang() }
}

/** Those to show, the most important and newest first. */
export function qwNtcItems(): Notice[] {
  const mine = QW_NTC.uid === QC.user()?.id ? QW_NTC.d : null
  const items = (mine?.items ?? []).filter(({ id, link }) => id && (app.aiPublic() || app.linkMod(link) !== 'ai'))
  const time = ({ startAt = '' }: Notice) => startAt
  const later = (a: string, b: string) => (a < b ? 1 : a > b ? -1 : 0)
  return items.sort((a, b) => (Number(b.prio) || 0) - (Number(a.prio) || 0) || later(time(a), time(b)))
}

export const qwNtcUnread = () => (qwNtcOn() ? qwNtcItems().filter(({ read }) => !read).length : 0)

/** What this device has kept of the user's notices. */
export function useKept(): void {
  const { uid, d } = asRecord(local.readJson(KEY))
  if (uid && uid === QC.user()?.id && QW_NTC.uid !== uid && Array.isArray(asRecord(d).items))
    Object.assign(QW_NTC, { d, uid, at: 0, seen: new Set() })
}

let pending: Promise<Inbox> | null = null

/** Asks the service; whoever asks meanwhile waits with the first. Rejects when there was no answer. */
export async function qwNtcFetch(): Promise<Inbox | null> {
  if (!qwNtcOn()) return null
  const asked = signInMark()
  const mine = (pending ??= QC.ask('GET /notice/inbox', context()))
  try {
    const answer = await mine
    if (asked !== signInMark() || asRecord(answer).ok !== true || !Array.isArray(answer.items)) return null
    const uid = QC.user()?.id ?? ''
    // what was read here a moment ago may not have reached the service yet
    const before = new Map(uid === QW_NTC.uid ? QW_NTC.d?.items.map(item => [item.id, item]) : [])
    for (const item of answer.items) {
      item.read ||= before.get(item.id)?.read === true
      item.popped ||= before.get(item.id)?.popped === true
    }
    if (uid !== QW_NTC.uid) QW_NTC.seen = new Set()
    Object.assign(QW_NTC, { d: answer, uid, at: Date.now() })
    keep()
    return answer
  } catch (error) {
    useKept()
    throw error
  } finally {
    if (pending === mine) pending = null
    repaint()
  }
}

/** Keeps what the user has done, also before the service knows it. */
export function keep(): void {
  const { uid, at, d } = QW_NTC
  if (d && uid === QC.user()?.id) local.writeJson(KEY, { uid, at, d })
  repaint()
}

/** Tells the service what has become of notices. Never fails. */
export function qwNtcMark(ids: readonly string[], ev: NoticeEvent): void {
  const known = ids.filter(Boolean).slice(0, 50)
  if (known.length && qwNtcOn()) QC.ask('POST /notice/mark', { ...context(), ids: known, ev }).catch(() => {})
}

export function readAll(): void {
  for (const notice of qwNtcItems()) notice.read = true
  keep()
  QC.ask('POST /notice/read-all', context()).catch(() => {})
}

/** The user has left. */
export function forgetNotices(): void {
  Object.assign(QW_NTC, { d: null, uid: '', at: 0, seen: new Set() })
  pending = null
  local.remove(KEY)
  repaint()
}
