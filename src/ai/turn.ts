/** A question and its answer: what goes along, what comes back, and how it ends. One runs at a time. */
import { actions } from '../base/actions.ts'
import { byId, still } from '../base/dom.ts'
import { asRecord, asText } from '../base/storage.ts'
import { cut } from '../base/text.ts'
import { underWay } from '../base/under_way.ts'
import type { AiChatEvent } from '../cloud/ai/chat.ts'
import { QC } from '../cloud/ai/qc.ts'
import type { AiLimits } from '../cloud/wire.ts'
import { APP_LANG } from '../i18n/lang.ts'
import { qwCopyText } from '../shell/copy.ts'
import { _plat, APP_VERSION } from '../shell/mode.ts'
import { qwTrack } from '../shell/ports.ts'
import { appToast } from '../shell/toast.ts'
import { labelOf, qwAiRender, repaint } from './bubbles.ts'
import { qwAiAck } from './consent.ts'
import { qwAiHistory, qwAiPersist } from './conversation.ts'
import {
  inputBox,
  qwAiActive,
  qwAiDockRender,
  qwAiInput,
  qwAiMaxIn,
  qwAiQuick,
  qwAiScroll,
  qwAiSendBtn,
} from './dock.ts'
import { qwAiMsg } from './messages.ts'
import { QW_AI, type ShownMessage } from './state.ts'
import { qwAiUid } from './stored.ts'
import { forget } from './threads_sheet.ts'

/** After so many ms without a word the user is told that it takes a moment. */
const SLOW = 8000

/** The device that asks, as the service tells them apart. */
function qwAiClient(): string {
  const platform = _plat()
  return platform === 'ios' || platform === 'android' ? platform : 'web'
}

/**
 * Asks a question. `again`: the answer that it had before, which goes together with its question once the new one is on
 * its way; the line to write on keeps what is in it.
 */
export async function qwAiSend(typed: string, again?: ShownMessage): Promise<void> {
  const question = typed.trim()
  if (!question || QW_AI.ctl) return
  if (QW_AI.dock !== 'chat') return qwAiDockRender()
  if (question.length > qwAiMaxIn()) return appToast(qwAiMsg('too_long'))
  if (navigator.onLine === false) return appToast(qwAiMsg('offline'))
  const [user, { lid }, input] = [qwAiUid(), QW_AI, inputBox()]
  const written = input?.value
  if (!(await qwAiAck())) return
  await underWay(byId('ai-send'), QW_AI.deleting)
  if (QW_AI.ctl || user !== qwAiUid()) return
  // another conversation has been opened meanwhile; where this one was deleted, the question begins a new one
  if (QW_AI.lid && QW_AI.lid !== lid) return

  const answer: ShownMessage = { role: 'assistant', text: '', rid: '', sig: '', state: '', pending: true }
  if (again) {
    const at = QW_AI.msgs.indexOf(again) - 1
    // it was deleted meanwhile
    if (at < 0) return
    const said = QW_AI.msgs.splice(at, 2)
    if (again.text) answer.former = { at, said }
  }
  const messages = qwAiHistory(question, again?.rid)
  // what was written since stays
  if (!again && input && input.value === written) {
    input.value = ''
    qwAiInput()
  }
  QW_AI.msgs.push({ role: 'user', text: question, rid: '', sig: '', state: '' }, answer)
  QW_AI.dirty = true
  QW_AI.uid = qwAiUid()
  QW_AI.slow = false
  clearTimeout(QW_AI.slowT)
  QW_AI.slowT = window.setTimeout(() => {
    if (!answer.pending || answer.text) return
    QW_AI.slow = true
    qwAiPaint(answer)
  }, SLOW)

  const { entry, chart, chartOn, tid } = QW_AI
  qwTrack.feature(`ai_send_${entry}`)
  const client = qwAiClient()
  const turn = QC.aiChat(
    {
      kind: chartOn ? 'chart' : 'chat',
      entry,
      messages,
      lang: APP_LANG,
      chart: chartOn ? chart : null,
      thread: tid || (QC.aiLocalOnly() ? undefined : 'new'),
      client,
      appVersion: APP_VERSION,
      channel: client === 'web' ? 'web' : 'intl',
    },
    // what an old turn still says belongs neither to the next user nor to another conversation
    (kind, data) => QW_AI.ctl === turn && QW_AI.uid === qwAiUid() && qwAiOnEv(answer, kind, data),
  )
  QW_AI.ctl = turn
  qwAiPersist()
  QW_AI.dirty = true
  qwAiRender()
  qwAiSendBtn()
  qwAiScroll(true)
}

/** Where asking the same again would not help; everything else can be asked again. */
const FINAL = ['too_long', 'bad_request', 'content_risk']
/** The same as long as this user may not ask. */
const BARRED = ['phone_required', 'verify_required', 'suspended', 'not_eligible', 'region_closed', 'unavailable']

/** Applies what a turn tells to its answer. */
function qwAiOnEv(answer: ShownMessage, kind: AiChatEvent, data: Record<string, unknown>): void {
  const thread = (id: unknown) => {
    if (asText(id)) QW_AI.tid = asText(id)
  }
  if (kind === 'reserve') {
    // also of an answer that never arrives: the service may have it, and asking again takes its place
    answer.rid = asText(data.usageId)
    if (data.limits) QW_AI.limits = asRecord(data.limits) as AiLimits
    const { id, save } = asRecord(data.thread)
    if (save === true) thread(id)
  } else if (kind === 'meta') {
    const { usageId, aiLabel } = data
    if (asText(usageId)) answer.rid = asText(usageId)
    if (answer.rid) QW_AI.seen.add(answer.rid)
    if (asText(aiLabel)) answer.label = cut(asText(aiLabel), 24)
    thread(data.thread)
  } else if (kind === 'delta') {
    if (answer.state === 'retract') return
    if (data.whole === true) {
      qwAiType(answer, asText(data.t))
    } else {
      const first = !answer.text
      answer.text += asText(data.t)
      // the first words don't wait for a frame
      if (first) qwAiPaint(answer)
      else qwAiPaintSoon(answer)
    }
  } else if (kind === 'retract') {
    Object.assign(answer, { text: '', typed: undefined, state: 'retract' })
    qwAiPaint(answer)
  } else if (kind !== 'fallback') end(answer, kind, data)
}

function end(answer: ShownMessage, kind: AiChatEvent, data: Record<string, unknown>): void {
  if (data.code === 'thread_not_found') forget(QW_AI)
  clearTimeout(QW_AI.slowT)
  QW_AI.slow = false
  QW_AI.ctl = null
  answer.pending = false
  if (kind === 'done') {
    const { finish, saved } = data
    answer.sig = asText(data.sig)
    if (finish === 'retract' || answer.state === 'retract') Object.assign(answer, { text: '', state: 'retract' })
    else answer.state = finish === 'cancelled' ? 'cancelled' : 'answered'
    const { thread } = asRecord(saved)
    if (asText(thread)) QW_AI.tid = asText(thread)
  } else if (kind === 'aborted') {
    answer.state = 'cancelled'
  } else {
    const code = asText(data.code)
    answer.state = 'error'
    answer.err = code
    answer.errD = asRecord(data.data ?? data)
    answer.barred = BARRED.includes(code)
    answer.retry = data.retryable === true || !(answer.barred || FINAL.includes(code))
  }
  QW_AI.dirty = true
  const { former } = answer
  answer.former = undefined
  if (former && !answer.text && kind !== 'done') {
    QW_AI.msgs.pop()
    QW_AI.msgs.pop()
    QW_AI.msgs.splice(former.at, 0, ...former.said)
    if (kind === 'error') appToast(qwAiMsg(answer.err!, answer.errD))
    qwAiRender()
  }
  qwAiPersist()
  qwAiPaint(answer)
  qwAiDockRender()
  qwAiScroll()
  void qwAiQSync()
  // what the service knows of a turn that broke off comes a little later
  if (kind !== 'done') setTimeout(qwAiQSync, 2500)
}

/** Asks anew whether the user may chat, and shows it. */
async function qwAiQSync(): Promise<void> {
  if (!QC.loggedIn()) return
  const status = await QC.aiQuota2(true)
  if (!qwAiActive()) return
  qwAiDockRender()
  if (status) readmit()
}

/** What was refused because of who asked can be asked again, now that they may. */
export function readmit(): void {
  if (QW_AI.dock !== 'chat') return
  for (const msg of QW_AI.msgs.filter(({ barred }) => barred)) {
    Object.assign(msg, { barred: false, retry: true })
    qwAiPaint(msg)
  }
}

// ---- Drawing it ----

const TICK = 24

/** Types out an answer that has come in one piece. */
function qwAiType(answer: ShownMessage, text: string): void {
  answer.text = text
  const step = Math.max(2, Math.ceil(text.length / 60))
  answer.typed = still() ? text.length : 0
  const tick = () => {
    if (answer.typed === undefined) return
    answer.typed += step
    if (answer.typed >= text.length) answer.typed = undefined
    else setTimeout(tick, TICK)
    qwAiPaint(answer)
  }
  tick()
}

function qwAiPaint(answer: ShownMessage): void {
  // another conversation may be on the screen
  if (!QW_AI.msgs.includes(answer)) return
  if (!repaint(answer)) qwAiRender()
  qwAiScroll()
}

const waiting = new WeakSet<ShownMessage>()

/** Once for all that arrives until the next frame. */
function qwAiPaintSoon(answer: ShownMessage): void {
  if (waiting.has(answer)) return
  waiting.add(answer)
  const paint = () => {
    waiting.delete(answer)
    qwAiPaint(answer)
  }
  // a page in the background has no frames
  if (document.hidden) setTimeout(paint, 50)
  else requestAnimationFrame(paint)
}

// ---- What can be done with it ----

/** Asks the question of an answer once more, at the end of the conversation. */
function qwAiRetry(i: number): void {
  const [question, answer] = [QW_AI.msgs[i - 1], QW_AI.msgs[i]]
  if (answer && question?.role === 'user') void qwAiSend(question.text, answer)
}

function qwAiCopy(i: number): void {
  const answer = QW_AI.msgs[i]
  if (answer?.text) qwCopyText(`${answer.text}\n\n— ${labelOf(answer)}`)
}

const indexOf = (el: HTMLElement) => Number(el.dataset.i)

function qwAiSendOrStop(): void {
  if (QW_AI.ctl) QW_AI.ctl.abort()
  else void qwAiSend(inputBox()?.value ?? '')
}

actions('tap', {
  qwAiSendOrStop,
  qwAiQuickTap: el => !QW_AI.ctl && qwAiSend(qwAiQuick()[indexOf(el)] ?? ''),
  qwAiRetry: el => qwAiRetry(indexOf(el)),
  qwAiCopy: el => qwAiCopy(indexOf(el)),
})
actions('input', { qwAiInput })
