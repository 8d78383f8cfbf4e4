/** The foot of the chat: the line to write on with its questions, or why one cannot write, and the chart above the list. */
import { byId, textScale } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { asText } from '../base/storage.ts'
import { cut } from '../base/text.ts'
import { QC } from '../cloud/ai/qc.ts'
import type { AiChartSummary } from '../cloud/wire.ts'
import { wxColor } from '../engine/elements.ts'
import { qnT, qwL3 } from '../i18n/lang.ts'
import { icon } from '../shell/icons.ts'
import { activeScreen } from '../shell/screens.ts'
import { aiList, qwAiChatOn, qwAiName, testersOnly } from './availability.ts'
import { inLanguage } from './bubbles.ts'
import { qwAiMsg } from './messages.ts'
import { type DockMode, QW_AI } from './state.ts'

export const qwAiActive = () => activeScreen() === 'screen-ai'
export const inputBox = () => byId<HTMLTextAreaElement>('ai-input')

/** So near to the end of the page, in px, the reader goes along with what is written. */
const NEAR = 260

/** Follows the end of the conversation; `force` also for who reads further up. */
export function qwAiScroll(force = false): void {
  if (!qwAiActive()) return
  const end = document.documentElement.scrollHeight
  if (force || end - window.scrollY - window.innerHeight < NEAR) window.scrollTo(0, end)
}

/** The longest question, in characters. */
export function qwAiMaxIn(): number {
  const limit = Number(QW_AI.limits?.maxInChars ?? QC.aiQuota2Cached()?.limits?.maxInChars) || 500
  return Math.max(20, limit)
}

function qwAiDockMode(): DockMode {
  if (!qwAiChatOn()) return 'off'
  if (!QC.loggedIn()) return 'guest'
  const status = QC.aiQuota2Cached()
  if (!status) return testersOnly() ? 'load' : 'chat'
  if (status.enabled === false) return 'off'
  if (status.phone?.required) return 'phone'
  if (status.verify?.required) return 'verify'
  if (status.suspendedUntil) return 'suspended'
  return status.eligible === false ? 'off' : 'chat'
}

/** Draws it for the present state. */
export function qwAiDockRender(): void {
  const mode = (QW_AI.dock = qwAiDockMode())
  const name = qwAiName()
  const writes = mode === 'chat' || mode === 'load'
  const back = byId('ai-back')
  setHtml(back, html`${icon('back')}<span class="qw-raw">${name}</span>`)
  back?.setAttribute('aria-label', `${qwL3('返回', 'Back')} · ${name}`)
  const input = inputBox()
  if (input) {
    input.placeholder = qwL3(`想问${name}点什么？`, `Ask ${name} anything…`)
    input.setAttribute('aria-label', input.placeholder)
    input.maxLength = qwAiMaxIn()
  }
  byId('ai-bar')!.hidden = !writes
  const cta = byId('ai-cta')!
  cta.hidden = writes
  setHtml(cta, writes ? html`` : callHtml(mode, name))
  const status = byId('ai-dst')!
  status.hidden = mode !== 'load'
  status.textContent = mode === 'load' ? qnT('正在确认使用资格…', 'Checking access…') : ''
  drawQuestions(writes)
  drawChart()
  qwAiSendBtn()
}

function callHtml(mode: DockMode, name: string): Markup {
  const call = (words: string, button?: readonly [label: string, tap: string]) =>
    html`<p>${words}</p>${button && html`<button class="btn wide primary" data-tap="${button[1]}">${button[0]}</button>`}`
  const status = QC.aiQuota2Cached()
  if (mode === 'guest') {
    const words = qnT(`登录后可以和${name}聊天`, `Sign in to chat with ${name}`)
    return call(words, [qnT('登录 / 注册', 'Sign in'), 'qwAiLogin'])
  }
  if (mode === 'phone') return call(qwAiMsg('phone_required'), [qnT('去绑定', 'Link'), 'qwAiBindPhone'])
  if (mode === 'verify') return call(qwAiMsg('verify_required'), [qnT('去验证', 'Verify'), 'qwAiVerify'])
  if (mode === 'suspended') return call(qwAiMsg('suspended', { until: status?.suspendedUntil }))
  return call(qwAiMsg(status?.eligible === false && status.enabled !== false ? 'not_eligible' : 'unavailable'))
}

// ---- Questions to tap ----

const QUESTIONS = 6

const WITH_CHART = [
  ['帮我看看这张盘的特点', 'What stands out in this chart?'],
  ['今年运势怎么样？', 'How does this year look?'],
  ['五行缺什么，怎么补？', 'Which element is lacking, and how to balance it?'],
] as const
const WITHOUT = [
  ['五行相生相克是什么？', 'How do the Five Elements interact?'],
  ['日主是什么意思？', 'What is the day master?'],
  ['怎么看大运和流年？', 'How do I read luck pillars?'],
] as const

/** Those of the service, else our own. */
export function qwAiQuick(): string[] {
  const given = aiList('quick')
    .slice(0, QUESTIONS)
    .map(entry => cut(asText(entry).trim() || inLanguage(entry), 60))
    .filter(Boolean)
  return given.length ? given : (QW_AI.chartOn ? WITH_CHART : WITHOUT).map(([zh, en]) => qwL3(zh, en))
}

function drawQuestions(writes: boolean): void {
  const row = byId('ai-quick')!
  const questions = writes ? qwAiQuick() : []
  row.hidden = !questions.length
  row.classList.toggle('few', questions.length <= 3)
  setHtml(
    row,
    html`${questions.map((question, i) => html`<button class="chip qw-raw" data-tap="qwAiQuickTap" data-i="${i}">${question}${icon('go', 'go')}</button>`)}`,
  )
}

// ---- The chart ----

/** The line that names the attached chart. An unknown hour has no pillar to show. */
function qwAiChipTx({ gans, zhis, hourUnknown }: AiChartSummary): Markup {
  const pillars = gans.map((stem, i) =>
    hourUnknown && i === 3
      ? html`<span>—</span>`
      : html`<span>${[stem, zhis[i]!].map(sign => html`<i style="color:${wxColor(sign)}">${sign}</i>`)}</span>`,
  )
  return html`<span class="lab">${qnT('已附盘：', 'Chart attached: ')}</span><b lang="zh-Hans">${pillars.map((pillar, i) => html`${i > 0 && ' '}${pillar}`)}</b>`
}

function drawChart(): void {
  const chip = byId('ai-chip')!
  const { chart, chartOn } = QW_AI
  chip.hidden = !chartOn || !chart
  setHtml(chip.querySelector('p'), chart && chartOn ? qwAiChipTx(chart) : html``)
}

// ---- The line to write on ----

const TALLEST = 110

/** Lets the line grow with what is written. */
export function qwAiInput(): void {
  const input = inputBox()
  if (!input) return
  input.style.height = 'auto'
  input.style.height = `${Math.min(input.scrollHeight + 2, TALLEST * textScale())}px`
  qwAiSendBtn()
}

/** The button sends, or stops what is being written. */
export function qwAiSendBtn(): void {
  const button = byId<HTMLButtonElement>('ai-send')
  if (!button) return
  const runs = QW_AI.ctl !== null
  const empty = !inputBox()?.value.trim()
  // the second tap of a double tap that sends must not stop the answer
  byId('screen-ai')!.dataset.face = runs ? 'stop' : 'send'
  button.classList.toggle('stop', runs)
  button.disabled = !runs && (QW_AI.dock !== 'chat' || empty)
  button.setAttribute('aria-label', runs ? qwL3('停止', 'Stop') : qwL3('发送', 'Send'))
  setHtml(button, icon(runs ? 'stop' : 'arrowUp'))
  for (const chip of Array.from(byId('ai-quick')?.children ?? [])) {
    if (runs) chip.setAttribute('aria-disabled', 'true')
    else chip.removeAttribute('aria-disabled')
  }
  byId('ai-quick')?.classList.toggle('off', runs)
}
