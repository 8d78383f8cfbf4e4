/** The latest conversations of the signed-in user, as the device keeps them. A guest has none. */
import { asRecord, asText, local, parseJson } from '../base/storage.ts'
import { QC } from '../cloud/qc.ts'
import type { AiChartSummary } from '../cloud/wire.ts'

export type AnswerState = 'answered' | 'retract' | 'cancelled' | 'error'

export interface AiMessage {
  role: 'user' | 'assistant'
  text: string
  /** Of an answer: its turn, the service's signature, and how it ended. */
  rid: string
  sig: string
  state: AnswerState | ''
}

export interface AiThread {
  lid: string
  /** Its id in the cloud; '' when it is on this device alone. */
  tid: string
  title: string
  /** When it was stored last, in ms. */
  at: number
  chart: AiChartSummary | null
  msgs: AiMessage[]
}

export interface AiThreadCache {
  v: number
  /** The conversation that was on the screen last. */
  cur: string
  threads: AiThread[]
}

const MOST = 20
/** As many are left when the device is full. */
const FEW = 6

const HISTORY = 'qw_ai_hist_'
const LOCAL_ONLY = 'qw_ai_lo_'

export function qwAiUid(): string {
  return QC.user()?.id ?? ''
}

/** Where they lie; '' for a guest. */
export function qwAiKey(): string {
  return qwAiUid() && HISTORY + qwAiUid()
}

export function qwAiCache(): AiThreadCache {
  const key = qwAiKey()
  const { v, cur, threads } = asRecord(key && local.readJson(key))
  const list = Array.isArray(threads) ? threads : []
  return { v: Number(v) || 1, cur: asText(cur), threads: list.map(thread).filter(({ lid }) => lid) }
}

function thread(value: unknown): AiThread {
  const { lid, tid, title, at, chart, msgs } = asRecord(value)
  const list = Array.isArray(msgs) ? msgs : []
  return {
    lid: asText(lid),
    tid: asText(tid),
    title: asText(title),
    at: Number(at) || 0,
    chart: aiChart(chart),
    msgs: list.map(message),
  }
}

const STATES: readonly unknown[] = ['answered', 'retract', 'cancelled', 'error']

/** A message from storage or from the service. */
export function message(value: unknown): AiMessage {
  const { role, text, rid, sig, state } = asRecord(value)
  const said = { text: asText(text), rid: asText(rid), sig: asText(sig) }
  if (role !== 'assistant') return { role: 'user', ...said, state: '' }
  return { role, ...said, state: STATES.includes(state) ? (state as AnswerState) : 'answered' }
}

/** A chart from storage or from the service; null when it is none. */
export function aiChart(value: unknown): AiChartSummary | null {
  const { gans, zhis } = asRecord(value)
  const whole = (signs: unknown) =>
    Array.isArray(signs) && signs.length === 4 && signs.every(sign => typeof sign === 'string')
  return whole(gans) && whole(zhis) ? (value as AiChartSummary) : null
}

/** Stores them, the latest first. A full device loses the older ones. */
export function qwAiCacheSave(cache: AiThreadCache): void {
  const key = qwAiKey()
  if (!key) return
  const threads = [...cache.threads].sort((a, b) => b.at - a.at)
  if (!local.writeJson(key, { ...cache, threads: threads.slice(0, MOST) }))
    local.writeJson(key, { ...cache, threads: threads.slice(0, FEW) })
}

/** When a conversation of such a stored list has changed last. */
export function latestIn(stored: string | null): number {
  const { threads } = asRecord(parseJson(stored))
  return Array.isArray(threads) ? thread(threads[0]).at : 0
}

/** How many conversations with an answer the cloud does not have. */
export function onlyHere(): number {
  const answered = ({ role, text }: AiMessage) => role === 'assistant' && text !== ''
  return qwAiCache().threads.filter(({ tid, msgs }) => !tid && msgs.some(answered)).length
}

/** Takes a user's conversations off the device. */
export function forgetUser(id: string): void {
  for (const key of [HISTORY, LOCAL_ONLY]) local.remove(key + id)
}

// ---- Whether the account has any in the cloud ----

const hasKey = (uid: string) => `qw_ai_has_${uid}`
/** What was found out since the page was loaded, by user. */
const QW_AI_HASV = new Map<string, '1' | '0'>()
const QW_AI_HAS = new Set<string>()

export function qwAiHasSet(uid: string, has: '1' | '0'): void {
  QW_AI_HASV.set(uid, has)
  local.write(hasKey(uid), has)
}

/** Whether the user has conversations, as far as that is known; `changed` is called when the service knows better. */
export function qwAiHasData(changed: () => unknown): boolean {
  const uid = qwAiUid()
  if (qwAiCache().threads.length) return true
  if (!uid) return false
  const known = (QW_AI_HASV.get(uid) ?? local.read(hasKey(uid))) === '1'
  if (!QW_AI_HAS.has(uid)) {
    QW_AI_HAS.add(uid)
    QC.aiThreads(1, 1).then(
      ({ total, items }) => {
        const has = Number(total) > 0 || (Array.isArray(items) && items.length > 0)
        qwAiHasSet(uid, has ? '1' : '0')
        if (has !== known && uid === qwAiUid()) changed()
      },
      () => QW_AI_HAS.delete(uid),
    )
  }
  return known
}
