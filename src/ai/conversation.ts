/** How the conversation on the screen is stored and comes back, and what of it goes along with a question. */
import { cut } from '../base/text.ts'
import type { AiMessageSent } from '../cloud/wire.ts'
import { QW_AI, qwAiReset, type ShownMessage } from './state.ts'
import { type AiMessage, type AiThread, qwAiCache, qwAiCacheSave, qwAiUid } from './stored.ts'

/** Messages of a conversation that are stored. */
const KEPT = 24

const newLid = () => `l${Date.now().toString(36)}`

/**
 * What is stored of the messages. An answer that broke off is one that was stopped, and so is what is being said when the
 * page goes (`leaving`): what was said stays.
 */
function worthKeeping(leaving: boolean): AiMessage[] {
  const said = ({ role, text, state, pending, demo }: ShownMessage) =>
    !demo && (role === 'user' || (text !== '' && (leaving || !pending)) || state === 'retract')
  return QW_AI.msgs.filter(said).map(({ role, text, rid, sig, state, pending }) => ({
    role,
    text,
    rid,
    sig,
    state: pending || state === 'error' ? 'cancelled' : state,
  }))
}

/** Puts in what another tab has said in the same conversation, before the last exchange. */
function withOthers(mine: AiMessage[], stored: readonly AiMessage[]): AiMessage[] {
  const others = stored.flatMap((answer, i) => {
    const question = stored[i - 1]
    const known = !answer.rid || QW_AI.seen.has(answer.rid)
    return known || question?.role !== 'user' ? [] : [question, answer]
  })
  const last = mine.map(({ role }) => role).lastIndexOf('user')
  return [...mine.slice(0, last), ...others, ...mine.slice(last)]
}

/**
 * A conversation as the cloud has it, with what only this device knows: what was said before the cloud kept it, and a last
 * question that got no answer. `whole`: it has sent all of it; else some would be missing between what is here and that.
 */
export function withOwn(own: readonly AiMessage[], cloud: readonly AiMessage[], whole = true): AiMessage[] {
  const open = own.slice(-1).filter(({ role }) => role === 'user')
  const said = own.slice(0, own.length - open.length)
  const known = said.findIndex(({ rid }) => rid !== '' && cloud.some(msg => msg.rid === rid))
  const before = known < 0 ? said : said.slice(0, Math.max(0, known - 1))
  const asked = cloud.filter(({ role }) => role === 'user').map(({ text }) => text)
  // where another device has asked the same anew, the former answer is gone
  const only = before.filter(
    ({ role, text }, i) => !asked.includes(role === 'user' ? text : (before[i - 1]?.text ?? '')),
  )
  return [...(whole ? only : []), ...cloud, ...open.filter(({ text }) => !asked.includes(text))]
}

/** Stores the conversation, if there is anything new in it. */
export function qwAiPersist(leaving = false): void {
  if (!QW_AI.dirty || !qwAiUid() || QW_AI.uid !== qwAiUid()) return
  // until there is a new answer, the one before it stays where it is stored
  if (QW_AI.msgs.some(({ former, text }) => former && !text)) return
  const kept = worthKeeping(leaving)
  if (!kept.length) return
  const cache = qwAiCache()
  QW_AI.lid ||= newLid()
  const { lid, tid, chart, chartOn } = QW_AI
  const isIt = (other: AiThread) => other.lid === lid || (tid !== '' && other.tid === tid)
  const before = cache.threads.filter(isIt).pop()
  const thread: AiThread = {
    lid,
    tid: tid || before?.tid || '',
    title: before?.title || cut(kept.find(({ role }) => role === 'user')?.text ?? '', 40),
    at: Date.now(),
    chart: chartOn ? chart : null,
    msgs: withOthers(kept, before?.msgs ?? []).slice(-KEPT),
  }
  qwAiCacheSave({ ...cache, cur: lid, threads: [thread, ...cache.threads.filter(other => other !== before)] })
  QW_AI.stored = !!storedThread(QW_AI)
  if (!leaving) QW_AI.dirty = false
}

/** The stored conversation of a row of the list. */
export function storedThread({ lid, tid }: Pick<AiThread, 'lid' | 'tid'>): AiThread | undefined {
  return qwAiCache().threads.find(other => (lid && other.lid === lid) || (tid && other.tid === tid))
}

export function qwAiCacheDrop({ lid, tid }: Pick<AiThread, 'lid' | 'tid'>): void {
  const cache = qwAiCache()
  const threads = cache.threads.filter(other => !((lid && other.lid === lid) || (tid && other.tid === tid)))
  qwAiCacheSave({ ...cache, threads, cur: lid === cache.cur ? '' : cache.cur })
}

/** Names the conversation that comes back with the next start. */
export function setCurrent(lid: string): void {
  const cache = qwAiCache()
  if (cache.cur !== lid) qwAiCacheSave({ ...cache, cur: lid })
}

/** Puts messages on the screen in the place of those there. A question without an answer can be asked again. */
export function showMessages(msgs: readonly AiMessage[]): void {
  QW_AI.msgs = msgs.map(msg => ({ ...msg }))
  for (const { rid } of msgs) if (rid) QW_AI.seen.add(rid)
  if (msgs[msgs.length - 1]?.role === 'user')
    QW_AI.msgs.push({ role: 'assistant', text: '', rid: '', sig: '', state: 'error', err: 'interrupted', retry: true })
}

/** Makes a stored conversation the one on the screen. */
export function qwAiLoadThread({ lid, tid, chart, msgs }: AiThread): void {
  qwAiReset()
  Object.assign(QW_AI, { lid, tid, chart, chartOn: chart !== null, uid: qwAiUid(), stored: true })
  showMessages(msgs)
}

/** Brings back the last conversation. */
export function qwAiRestore(): void {
  const { cur, threads } = qwAiCache()
  const last = cur && threads.find(({ lid }) => lid === cur)
  if (last) qwAiLoadThread(last)
}

/** The latest exchanges that fit, and the question. `again`: the turn in which it was asked before. */
export function qwAiHistory(question: string, again = ''): AiMessageSent[] {
  const { msgs, limits } = QW_AI
  const turns = Math.max(1, Number(limits?.maxTurns) || 6)
  const budget = Number(limits?.maxHistChars) || 4000
  const sent: AiMessageSent[] = []
  let length = 0
  for (let i = msgs.length - 1; i > 0; i--) {
    const [asked, answer] = [msgs[i - 1]!, msgs[i]!]
    const { role, text, pending, demo, state, rid, sig } = answer
    const counts = role === 'assistant' && text && !pending && !demo && state !== 'error' && state !== 'retract'
    if (!counts || asked.role !== 'user') continue
    length += asked.text.length + text.length
    if (sent.length / 2 + 1 >= turns || length > budget) break
    const said: AiMessageSent = { role, content: text, ...(rid && { rid }), ...(sig && { sig }) }
    sent.unshift({ role: 'user', content: asked.text }, said)
    i--
  }
  return [...sent, { role: 'user', content: question, ...(again && { rid: again }) }]
}
