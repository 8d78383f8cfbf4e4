/** The list of conversations: those of this device at once, then with those of the cloud. */
import { accountScreen } from '../account/ports.ts'
import { actions } from '../base/actions.ts'
import { byId, focusBack } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { asText, local } from '../base/storage.ts'
import { two } from '../base/text.ts'
import { QC } from '../cloud/ai/qc.ts'
import { serviceTime } from '../cloud/service_time.ts'
import type { AiThreadList } from '../cloud/wire.ts'
import { qnEn, qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { sureToDelete } from '../shell/deleting.ts'
import { icon } from '../shell/icons.ts'
import { overlay } from '../shell/overlays.ts'
import { appToast } from '../shell/toast.ts'
import { qwAiRender } from './bubbles.ts'
import {
  qwAiCacheDrop,
  qwAiLoadThread,
  qwAiPersist,
  setCurrent,
  showMessages,
  storedThread,
  withOwn,
} from './conversation.ts'
import { qwAiActive, qwAiDockRender, qwAiScroll } from './dock.ts'
import { qwAiMsg } from './messages.ts'
import { QW_AI, qwAiReset } from './state.ts'
import { aiChart, message, qwAiCache, qwAiHasSet, qwAiKey, qwAiUid } from './stored.ts'

interface AiThreadListItem {
  /** '' for one that only the cloud has. */
  lid: string
  /**
   * '' for one that is on this device alone.
   */
  tid: string
  title: string
  /**
   * In ms; 0 when it is not known, which puts the row last and leaves its time out.
   */
  at: number
}

/**
 * Enough to tell which conversation is meant; either of the two may be ''.
 */
type Ids = Pick<AiThreadListItem, 'lid' | 'tid'>

/**
 * The state behind the sheet. `items` is worked out from the device's store and `cloud` by
 * qwAiListMerge, and the drawn rows point into it by index, so whoever replaces `items` has to
 * paint again before the next tap.
 */
const QW_AI_LIST = {
  items: [] as AiThreadListItem[],
  /** What has come from the cloud, and how many it has. */
  cloud: [] as AiThreadList['items'],
  total: 0,
  loading: false,
  /** Why the cloud's list is missing. */
  err: '',
  /** Deleted since it was opened: a list that was asked for before still has them. */
  gone: [] as string[],
}

/** How many conversations are asked for at a time. */
const PAGE = 50
/** How many messages of one. */
const LATEST = 40

const codeOf = (error: unknown) => QC._aiErr(error).code
const busy = () => appToast(qwAiMsg('busy'))

/** The conversations of this device, joined with those of the cloud; the latest first. */
function qwAiListMerge(cloud: AiThreadList['items'] = []): AiThreadListItem[] {
  const items = qwAiCache().threads.map(({ lid, tid, title, at }): AiThreadListItem => ({ lid, tid, title, at }))
  for (const { id, title, lastAt } of cloud) {
    // '' as an id would match the rows that are on this device alone, whose tid is '' as well.
    if (!id) continue
    // A time that cannot be read becomes 0: NaN would pass through Math.max below and upset the
    // sorting.
    const at = serviceTime(lastAt) || 0
    const known = items.filter(({ tid }) => tid === id).pop()
    // One row for both: the later time and the cloud's title, if it has one. Stored here at 1000
    // and in the cloud at 2000, it is listed at 2000. The lid stays, so the row still leads to the
    // stored copy.
    if (known) Object.assign(known, { at: Math.max(at, known.at), title: title || known.title })
    else items.push({ lid: '', tid: id, title: asText(title), at })
  }
  return items.sort((a, b) => b.at - a.at)
}

/**
 * What had the focus when the sheet was opened; closing gives it back.
 */
let before: Element | null = null

async function qwAiListOpen(): Promise<void> {
  if (!QC.loggedIn()) return appToast(qwAiMsg('login_required'))
  before = document.activeElement
  byId('ai-list-ov')?.classList.add('show')
  // The device's rows are set before anything is asked of the cloud, and `gone` starts afresh with
  // the new list.
  Object.assign(QW_AI_LIST, { items: qwAiListMerge(), cloud: [], total: 0, loading: false, gone: [] })
  // Runs as far as its first request and has painted the device's rows by then. It is awaited only
  // after the focus has moved into the sheet, which therefore does not wait for the network.
  const loaded = qwAiListMore()
  document.querySelector<HTMLElement>('#ai-list-ov .ai-sheet')?.focus({ preventScroll: true })
  await loaded
}

/** Brings the next conversations of the cloud. Some may have been deleted or begun meanwhile, and have moved the others. */
async function qwAiListMore(): Promise<void> {
  const list = QW_AI_LIST
  if (list.loading) return
  // Kept to compare after each request: what comes back for a former user must not get into the
  // list of the next one.
  const user = qwAiUid()
  Object.assign(list, { loading: true, err: '' })
  qwAiListPaint()
  try {
    // The page follows from how many are held. With 100 it is page 3; if one of them is deleted,
    // 99 give page 2, because the one that was first on page 3 has moved up there. The 49 known
    // ones on it are filtered out below.
    for (let page = Math.floor(list.cloud.length / PAGE) + 1; ; page++) {
      const { items, total } = await QC.aiThreads(page, PAGE)
      if (user !== qwAiUid()) return
      const known = new Set([...list.gone, ...list.cloud.map(({ id }) => id)])
      const more = items.filter(({ id }) => !known.has(id))
      const last = items.length < PAGE
      list.cloud = [...list.cloud, ...more]
      // A short page is the end, so the total is what has been gathered, and the button for
      // earlier ones goes away. Before that the service's own count is used.
      list.total = last ? list.cloud.length : total
      // A full page with nothing new on it leads on to the next, or a tap on the button would seem
      // to do nothing.
      if (last || more.length) break
    }
    // Stored here with a cloud id, but not among those listed so far: either it comes on a later
    // page or it was deleted elsewhere. The list cannot tell which, so followCloud asks for each.
    const unnamed = qwAiCache().threads.filter(({ tid }) => tid && !list.cloud.some(({ id }) => id === tid))
    // Has to be done before the merge, which reads the device's store again and would otherwise
    // list what followCloud is about to drop.
    await Promise.all(unnamed.map(followCloud))
    list.items = qwAiListMerge(list.cloud)
  } catch (error) {
    // The rows that are there stay; the paint below adds a note to them, or shows the reason
    // itself when there are none.
    list.err = codeOf(error)
  }
  list.loading = false
  qwAiListPaint()
}

export function qwAiListClose(): void {
  byId('ai-list-ov')?.classList.remove('show')
  focusBack(before)
  before = null
}

/** 3/5 09:07 */
function whenHtml(at: number): string {
  if (!at) return ''
  const time = new Date(at)
  return `${time.getMonth() + 1}/${time.getDate()} ${two(time.getHours())}:${two(time.getMinutes())}`
}

/**
 * The checks for '' matter: a conversation that has just begun has neither id, and would otherwise
 * match every row that lacks one.
 */
const isCurrent = ({ lid, tid }: Ids) =>
  (QW_AI.lid !== '' && lid === QW_AI.lid) || (QW_AI.tid !== '' && tid === QW_AI.tid)

/**
 * `i` is the index into QW_AI_LIST.items, which withItem uses to find the conversation when the
 * row is tapped.
 */
function rowHtml(item: AiThreadListItem, i: number): Markup {
  const { title, tid, at } = item
  const on = isCurrent(item)
  const place = !tid && qnT('仅本机', 'This device only')
  const about = [whenHtml(at), place].filter(Boolean).join(' · ')
  return html`<div class="ai-row${on && ' on'}"><button data-tap="qwAiListPick" data-i="${i}"${on && html` aria-current="true"`}><b>${qnRaw(title || '…')}</b><small class="num">${about}</small></button><button class="tap" data-tap="qwAiListDel" data-i="${i}" aria-label="${qnT('删除这段对话', 'Delete this chat')}">${icon('trash')}</button></div>`
}

function qwAiListPaint(): void {
  const { items, loading, err, cloud, total } = QW_AI_LIST
  // What the cloud has beyond the loaded ones. With 50 of 120 loaded it is 70; three more on this
  // device alone make 53 rows and a count of 123.
  const rest = Math.max(0, total - cloud.length)
  const none = loading ? qnT('加载中…', 'Loading…') : err ? qwAiMsg(err) : qnT('还没有对话', 'No chats yet')
  const missing = qnT('云端记录暂时拉不到，先显示本机的', 'Cloud history unavailable; showing this device')
  setHtml(
    byId('ai-rows'),
    items.length
      ? html`${items.map(rowHtml)}${err && html`<p class="ai-more">${missing}</p>`}${
          rest > 0 &&
          html`<button class="btn wide" data-tap="qwAiListMore"${loading && html` aria-busy="true"`}>${qnT('更早的对话', 'Earlier chats')}</button>`
        }`
      : html`<p class="ai-none">${none}</p>`,
  )
  const all = items.length + rest
  const count = qnEn() ? `Chats: ${all}` : `共 ${all} 段`
  byId('ai-count')!.textContent = items.length ? count : ''
}

function redraw(): void {
  qwAiRender()
  qwAiDockRender()
}

/** A conversation was deleted, here or elsewhere. A question that is being answered stays, and begins a new one. */
export function forget(item: Ids): void {
  // Leaves the store even if it is not on the screen; the rest is for the one that is.
  qwAiCacheDrop(item)
  if (!isCurrent(item)) return
  if (QW_AI.ctl) {
    // The last two messages are the question and the answer that is being written; those before
    // them belonged to what was deleted.
    const [question, answer] = QW_AI.msgs.slice(-2)
    // The earlier exchange that this answer would fall back on was deleted as well, and must not
    // come back.
    answer!.former = undefined
    Object.assign(QW_AI, { msgs: [question, answer], lid: '', tid: '', stored: false })
  } else qwAiReset()
  redraw()
}

/** What another device has deleted in the cloud goes here, too. */
export async function followCloud({ lid, tid }: Ids): Promise<void> {
  try {
    // One message will do: what counts is whether the call fails.
    await QC.aiThread(tid, 1)
  } catch (error) {
    const code = codeOf(error)
    // Only this code proves the deletion. After any other failure, such as a lost connection, the
    // copy on the device is kept.
    if (code !== 'thread_not_found') return
    // Has to come before `forget`, which empties the ids on the screen, so that isCurrent would no
    // longer match.
    if (isCurrent({ lid, tid })) appToast(qwAiMsg(code))
    forget({ lid, tid })
  }
}

/** Opens a conversation: as it is here at once, then as the cloud has it. */
async function qwAiListPick(item: AiThreadListItem): Promise<void> {
  if (QW_AI.ctl) return busy()
  // Before the conversation on the screen is replaced below.
  qwAiPersist()
  const { tid } = item
  const stored = storedThread(item)
  if (stored) qwAiLoadThread(stored)
  else {
    qwAiReset()
    // Only the cloud has it, so it gets an id for this device, made from the present time. This
    // follows the reset, which empties both ids.
    Object.assign(QW_AI, { tid, lid: `l${Date.now().toString(36)}`, uid: qwAiUid() })
  }
  if (stored) setCurrent(stored.lid)
  qwAiListClose()
  redraw()
  qwAiScroll(true)
  if (!tid) return
  // whoever asks something meanwhile has what is on the screen
  const shown = QW_AI.msgs
  // True once the answer from the cloud would land in the wrong place: another conversation is
  // open, the messages were replaced by another array, or a turn is running.
  const moved = () => QW_AI.tid !== tid || QW_AI.msgs !== shown || QW_AI.ctl !== null
  try {
    const { msgs, chart } = await QC.aiThread(tid, LATEST)
    if (moved()) return
    // `message` takes every role but `assistant` for the user's, so other roles have to be dropped
    // before it.
    const whole = (Array.isArray(msgs) ? msgs : []).filter(
      msg => msg && !msg.broken && /^(user|assistant)$/.test(msg.role),
    )
    // The service calls the turn usageId; on the device it is rid.
    const kept = whole.map(msg => message({ ...msg, rid: msg.usageId }))
    // Fewer than 40 messages mean that nothing older was left out; with exactly 40 there may be
    // more. The last argument tells withOwn which it is.
    showMessages(withOwn(stored?.msgs ?? [], kept, msgs.length < LATEST))
    const given = aiChart(chart)
    // A missing or incomplete chart leaves the one on the screen as it is.
    if (given) Object.assign(QW_AI, { chart: given, chartOn: true })
    QW_AI.dirty = true
    qwAiPersist()
    redraw()
    qwAiScroll(true)
  } catch (error) {
    // The failure concerns a conversation that the user has already left, so nothing is said.
    if (moved()) return
    const code = codeOf(error)
    if (code === 'thread_not_found') forget(item)
    appToast(qwAiMsg(code))
  }
}

async function qwAiListDel(item: AiThreadListItem): Promise<void> {
  // Only the conversation that is being answered is held back; others may be deleted meanwhile.
  if (isCurrent(item) && QW_AI.ctl) return busy()
  const lost = item.tid
    ? qnT(
        '云端和本机的这段对话都会删除，不能恢复。',
        'It will be deleted from the cloud and this device. This cannot be undone.',
      )
    : qnT('这段对话只在本机，删除后不能恢复。', 'It only exists on this device. This cannot be undone.')
  const title = qnT('删除这段对话？', 'Delete this chat?')
  if (await sureToDelete({ icon: 'danger', title, message: lost })) await askNothingDuring(deleteOne(item))
}

/** What is asked while something is deleted waits for that, or it would be deleted, too. */
function askNothingDuring(deletion: Promise<void>): Promise<void> {
  // The kept promise fulfils even if the deletion fails, so a question that waits for it goes on.
  // The caller gets the original, with its failure.
  QW_AI.deleting = deletion.catch(() => {})
  return deletion
}

async function deleteOne(item: AiThreadListItem): Promise<void> {
  try {
    // One that is on this device alone needs no request.
    if (item.tid) await QC.aiThreadDel(item.tid)
  } catch (error) {
    const code = codeOf(error)
    // Already gone from the cloud is as good as deleted. After any other failure the copy here
    // stays too, and the user can try again.
    if (code !== 'thread_not_found' && code !== 'not_found') return appToast(qwAiMsg(code))
  }
  // A page asked for earlier may still arrive with this one on it; qwAiListMore leaves out the ids
  // noted here.
  QW_AI_LIST.gone.push(item.tid)
  forget(item)
  const left = QW_AI_LIST.cloud.filter(({ id }) => id !== item.tid)
  // Goes down by as many as were taken out: 120 with 50 loaded becomes 119 with 49, so 70 are
  // still to come. For one that was on this device alone nothing changes.
  QW_AI_LIST.total -= QW_AI_LIST.cloud.length - left.length
  QW_AI_LIST.cloud = left
  QW_AI_LIST.items = qwAiListMerge(left)
  qwAiListPaint()
  appToast(qnT('已删除', 'Deleted'))
}

/** Deletes all conversations, here and in the cloud. */
export async function qwAiClearAll(): Promise<void> {
  if (QW_AI.ctl) return busy()
  const lost = qnT(
    '云端加密保存的对话和本机记录会全部删除，不能恢复。',
    'All chats stored in the cloud and on this device will be deleted. This cannot be undone.',
  )
  const title = qnT('删除全部对话？', 'Delete all chats?')
  const sure = await sureToDelete({ icon: 'danger', title, message: lost }, qnT('全部删除', 'Delete all'))
  if (sure) await askNothingDuring(deleteAll())
}

async function deleteAll(): Promise<void> {
  const user = qwAiUid()
  // The array itself is remembered, to tell afterwards whether the same conversation is still on
  // the screen.
  const before = QW_AI.msgs
  let deleted: unknown
  try {
    deleted = (await QC.aiThreadsClear())?.deleted
  } catch (error) {
    return appToast(qwAiMsg(codeOf(error)))
  }
  // qwAiKey() now names the store of whoever is signed in, and that must not be removed for the
  // former user's request.
  if (user !== qwAiUid()) return
  local.remove(qwAiKey())
  qwAiHasSet(user, '0')
  // one that was begun meanwhile, with a chart, has nothing to delete
  if (QW_AI.msgs === before || QW_AI.msgs.length || QW_AI.tid) qwAiReset()
  Object.assign(QW_AI_LIST, { items: [], cloud: [], total: 0, err: '' })
  qwAiListPaint()
  // This can also be called from outside the chat, where there is nothing of it to redraw.
  if (qwAiActive()) redraw()
  // The number is the service's and counts cloud conversations alone; without one the text does
  // without.
  appToast(
    typeof deleted === 'number'
      ? qnT(`已删除 ${deleted} 段云端对话`, `Deleted ${deleted} cloud chats`)
      : qnT('已删除', 'Deleted'),
  )
  accountScreen.renderAccount()
}

/** Whether new conversations stay on this device: the switch of the account screen. */
export async function qwAiLocalToggle(button: HTMLElement): Promise<void> {
  // The switch still shows the old setting, so the wanted one is its opposite.
  const on = button.getAttribute('aria-checked') !== 'true'
  ;(button as HTMLButtonElement).disabled = true
  try {
    await QC.aiSetLocalOnly(on)
    // The open conversation lets go of its cloud id, and from here on counts as one of this
    // device.
    if (on) QW_AI.tid = ''
    appToast(
      on ? qnT('已改为只存本机', 'Chats now stay on this device') : qnT('已恢复云端保存', 'Cloud saving is back on'),
    )
  } catch (error) {
    appToast(qwAiMsg(codeOf(error)))
  }
  ;(button as HTMLButtonElement).disabled = false
  // After a failure as well: nothing here changes aria-checked, that is left to the redrawing.
  accountScreen.renderAccount()
}

/**
 * Looks the row up when it is tapped, not when it is drawn; an index without an item does nothing.
 */
const withItem = (run: (item: AiThreadListItem) => unknown) => (el: HTMLElement) => {
  const item = QW_AI_LIST.items[Number(el.dataset.i)]
  return item && run(item)
}

actions('tap', {
  qwAiListOpen,
  qwAiListClose,
  qwAiListMore,
  qwAiListPick: withItem(qwAiListPick),
  qwAiListDel: withItem(qwAiListDel),
  // A tap inside the sheet gets here too, but with another target; only one on the veil itself
  // closes.
  aiListVeil: (el, event) => {
    if (event.target === el) qwAiListClose()
  },
})
overlay({ id: 'ai-list-ov', close: qwAiListClose })
