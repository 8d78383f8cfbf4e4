/** Plugs the assistant in. Its chat is loaded when somebody opens it, or asks for something that it does. */
import { accountParts, userChanged } from '../account/ports.ts'
import { actions } from '../base/actions.ts'
import { all } from '../base/dom.ts'
import { html, type Markup } from '../base/html.ts'
import { loadOnce } from '../base/load_once.ts'
import { ppData } from '../chart/result/shown_data.ts'
import { slots } from '../chart/result/slots.ts'
import { leaving } from '../cloud/ports.ts'
import { QC } from '../cloud/qc.ts'
import { qnT } from '../i18n/lang.ts'
import { assistant as readings } from '../reports/ports.ts'
import { shownReport } from '../reports/shown_report.ts'
import { fillScreen, withPart } from '../shell/part.ts'
import { modules, moves } from '../shell/ports.ts'
import { qwOnShowAdd, show } from '../shell/screens.ts'
import { qwAiAcctHtml } from './account_part.ts'
import { chartAskOn, qwAiName } from './availability.ts'
import './entry.css'
import type { Opening } from './state.ts'
import { forgetUser, onlyHere } from './stored.ts'

const SCREEN = 'screen-ai'

type Chat = typeof import('./chat.ts')
let chat: Chat | undefined
const load = loadOnce(async () => (chat = await import('./chat.ts')))

/** How somebody wants the chat to open. Who leaves before it is there has given that up. */
let wanted: Opening | undefined

/**
 * Opens the chat as a module of home: past the switches of the service and an unsaved chart. With `chart` it is about the one
 * on the result.
 */
export function qwAiGo(entry = 'home', chart = false): void {
  if (!modules.qwGateOK('ai') || moves.ppLeaveGuard(() => qwAiGo(entry, chart))) return
  wanted = { entry, chart: chart ? ppData : null }
  modules.qwModGo('ai')
}

function qwAiOpen(): void {
  wanted ??= { entry: 'home' }
  show(SCREEN)
}

function fillChat({ openChat }: Chat): void {
  openChat(wanted)
  wanted = undefined
}

/** The button that asks about the chart on the result. It may come later than the chart. */
function qwAiChartBtnHtml(): Markup {
  const label = qnT('问问小助理 · 聊聊这张盘 ›', 'Ask the assistant about this chart ›')
  return html`<button class="btn wide pp-tushi" data-tap="qwAiGo" data-entry="chart" data-ai-ask${!chartAskOn() && html` hidden`}>${label}</button>`
}

/** The same below a deep reading; one that was opened from My Reports may be that of another chart. */
function askAboutReading(): Markup | null {
  if (shownReport?.from !== 'gen') return null
  return html`<button class="btn wide" id="bj-ai-btn" data-tap="qwAiGo" data-entry="chart"${!chartAskOn() && html` hidden`}>${qnT('问问小助理', 'Ask the assistant')}</button>`
}

/** Shows the buttons that ask about a chart, or hides them: below the pillars, and below a deep reading. */
export function qwAiChartBtnSync(): void {
  const on = chartAskOn()
  for (const button of all('[data-ai-ask], #bj-ai-btn')) button.hidden = !on
}

/** Somebody else is signed in, or nobody any more: what was said stays with the one who has left. */
function qwAiWipe(): void {
  if (!QC.loggedIn()) QC._aiQ = null
  chat?.userChanged()
}

function lostWithUser(): string {
  const n = onlyHere()
  const name = qwAiName()
  if (!n) return ''
  return qnT(
    `有 ${n} 段和${name}的对话只存在这台设备上，退出后会删除，不能恢复。`,
    `${n === 1 ? 'One chat' : `${n} chats`} with ${name} ${n === 1 ? 'is' : 'are'} on this device only. Signing out deletes ${n === 1 ? 'it' : 'them'} for good.`,
  )
}

/** Called once. */
export function startAssistant(): void {
  slots.provide({ qwAiChartBtnHtml })
  readings.provide({ askButton: askAboutReading })
  accountParts.provide({ assistant: qwAiAcctHtml, lostWithUser })
  leaving.provide({ left: forgetUser })
  userChanged.provide({ qwAiWipe })
  actions('tap', {
    qwAiOpen,
    qwAiGo: ({ dataset: { entry } }) => qwAiGo(entry, entry === 'chart'),
    qwAiClearAll: () => withPart(load, part => part.qwAiClearAll()),
    qwAiLocalToggle: el => withPart(load, part => part.qwAiLocalToggle(el)),
  })
  qwOnShowAdd(id => {
    document.documentElement.classList.toggle('qw-on-ai', id === SCREEN)
    if (id === SCREEN) void fillScreen(load, fillChat)
    else wanted = undefined
    if (id === 'screen-report') void QC.loadAiPub().then(qwAiChartBtnSync)
  })
}
