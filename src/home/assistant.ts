/** The ways to the assistant on home, on Me and on the floating button, which come and go with what the service says. */
import { accountScreen } from '../account/ports.ts'
import { aiPart, askWhetherTester, qwAiEntryOn, qwAiName, qwFabAiAvail } from '../ai/availability.ts'
import { avatarId, qwFabAvSvg } from '../ai/avatars.ts'
import { qwAiChartBtnSync, qwAiGo } from '../ai/start.ts'
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { guard } from '../base/guard.ts'
import { qwHash } from '../base/hash.ts'
import { html, setHtml } from '../base/html.ts'
import { asText, local } from '../base/storage.ts'
import { QC } from '../cloud/qc.ts'
import { qnT, qwL3 } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { redraw } from '../shell/ports.ts'
import { activeScreen, qwOnShowAdd } from '../shell/screens.ts'
import { appToast } from '../shell/toast.ts'
import { qwFabRowsPaint, qwFabSync } from './fab/fab.ts'
import { menuHasAssistant, qwFabStyle } from './fab/fab_menu.ts'
import { qwFabOn } from './fab/fab_settings.ts'
import { assistant } from './fab/ports.ts'
import { type MeRow, qwMeRow } from './me/me_row.ts'
import { keep } from './me/me_switch.ts'
import { qwModCfg } from './modules/modules.ts'
import { qwShortcutSync } from './phone/widgets.ts'
import { access } from './ports.ts'

const root = document.documentElement

/** Whether the user wants it on the floating button. */
const qwFabAiUserOn = () => local.read('qw_fab_ai') !== '0'
const qwFabAiOn = () => qwFabAiAvail() && qwFabAiUserOn()

// ---- News of the assistant, told by a dot on its face ----

const SEEN = 'qw_fab_ntc'

/** Names the present notice; '' when there is none. */
function qwFabNtcKey(): string {
  const notice = QC.aiPub().pub.notice
  const { on, text, zh, en } = aiPart('notice')
  const words = typeof notice === 'string' ? notice : on === false ? '' : asText(text) || asText(zh) || asText(en)
  return words.trim() && String(qwHash(words.trim()))
}

/** Opens the chat from the floating button; its notice counts as seen. */
function openFromFab(): void {
  const notice = qwFabNtcKey()
  if (notice) local.write(SEEN, notice)
  qwAiGo('fab')
  qwFabSync()
}

/** Paints the assistant's part of the floating button, and its row among home's settings; `on`: the button is shown. */
function qwFabAiSync(button: HTMLElement, on: boolean): void {
  drawOnHome()
  const part = button.querySelector<HTMLElement>('[data-fab="ai"]')
  const shows = !!part && on && qwFabAiOn() && qwFabStyle() === 'stack'
  root.classList.toggle('qw-fab-ai', shows)
  if (!part || !shows) return
  const face = avatarId(aiPart('persona').avatar)
  if (part.dataset.face !== face) {
    part.dataset.face = face
    setHtml(part, html`${qwFabAvSvg(face)}<i class="dot"></i>`)
  }
  part.setAttribute('aria-label', `${qwL3('AI 小助理', 'AI assistant')} · ${qwAiName()}`)
  const notice = qwFabNtcKey()
  part.querySelector<HTMLElement>('.dot')!.hidden = !notice || notice === local.read(SEEN)
}

// ---- Rows of Me, one of them also among home's settings ----

export function qwAiMeRow(): MeRow | null {
  if (!qwAiEntryOn()) return null
  return { icon: 'ai', title: html`${qnT('AI 小助理', 'AI assistant')} · ${qnRaw(qwAiName())}`, tap: 'qwAiFromMe' }
}

export function qwFabAiMeRow(): MeRow | null {
  if (!qwFabAiAvail()) return null
  return {
    id: 'me-fabai',
    icon: 'chat',
    title: 'AI 小助理浮窗',
    note: !qwFabOn() && '快捷浮窗关着，打开会一并开启',
    toggle: { key: 'qw_fab_ai', tap: 'qwFabAiToggle', label: 'AI 小助理浮窗开关', on: qwFabOn() && qwFabAiUserOn() },
  }
}

/** The row on home, as it was drawn. */
let onHome = ''

/** The same row among home's settings, which a web page shows. It is drawn anew only when it changes: a finger may be on it. */
function drawOnHome(): void {
  const row = qwFabAiMeRow()
  const markup = row ? String(qwMeRow({ ...row, id: 'home-fabai' })) : ''
  if (markup === onHome) return
  onHome = markup
  const before = byId('home-fabai')
  const focused = before?.contains(document.activeElement)
  before?.remove()
  byId('home-fab-row')?.insertAdjacentHTML('afterend', markup)
  if (focused) document.querySelector<HTMLElement>('#home-fabai .switch')?.focus({ preventScroll: true })
}

/** Puts the assistant on the floating button, or takes it off; the button itself is switched on with it. */
function qwFabAiToggle(): void {
  const wasOn = qwFabOn()
  const on = !(wasOn && qwFabAiUserOn())
  if (on && !qwFabAiAvail()) {
    qwFabRowsPaint()
    appToast(qnT('小助理暂未向你开放，浮窗上暂不显示', 'The assistant is not open to you yet, so it is not shown'))
    return
  }
  if (!keep('qw_fab_ai', on ? '1' : '0') || (on && !wasOn && !keep('qw_fab', '1'))) return
  qwFabSync()
  qwFabRowsPaint()
  appToast(on ? shownNow(wasOn) : qnT('浮窗已隐藏小助理', 'Assistant hidden from the Quick Button'))
}

function shownNow(wasOn: boolean): string {
  if (!qwFabOn())
    return qnT('快捷浮窗没能打开，小助理暂时无法显示', "The Quick Button didn't open, so the assistant can't be shown")
  if (qwFabStyle() === 'panel' ? menuHasAssistant() : root.classList.contains('qw-fab-ai')) {
    return wasOn
      ? qnT('浮窗已显示小助理', 'Assistant shown on the Quick Button')
      : qnT('已打开快捷浮窗，并显示小助理', 'Quick Button on, with the assistant')
  }
  return qnT('小助理暂时无法显示，请稍后再试', "The assistant can't be shown right now. Please try again later")
}

// ---- Keeping them in step ----

/** The ways that are open; home and Me were drawn without any. */
const ways = () => [qwAiEntryOn() && 'chat', qwFabAiAvail() && 'button'].filter(Boolean).join()
let shown = ''

/** Asks the service whether the assistant is there for this user, and brings all ways to it in step. */
async function qwFabAiRefresh(force = false): Promise<void> {
  await QC.loadAiPub(force)
  await askWhetherTester()
  guard('floating button', qwFabSync)
  guard('ask about a reading', qwAiChartBtnSync)
  void qwShortcutSync()
  if (ways() === shown) return
  shown = ways()
  const screen = activeScreen()
  if (screen === 'screen-me') redraw.renderMe()
  if (screen === 'screen-cover' && qwModCfg('ai').on !== false) redraw.renderHome()
  if (screen === 'screen-account') accountScreen.changed()
}

/** Called once, when the page's markup is there. */
export function startAssistantWays(): void {
  assistant.provide({
    qwFabAiOn,
    name: qwAiName,
    avatar: () => qwFabAvSvg(aiPart('persona').avatar),
    open: openFromFab,
    qwFabAiSync,
    qwFabAiMeRow,
  })
  access.provide({ qwAiEntryOn })
  actions('tap', { qwFabAiToggle, qwAiFromMe: () => qwAiGo('me') })
  qwOnShowAdd(id => {
    if (['screen-ai', 'screen-cover', 'screen-me'].includes(id)) void qwFabAiRefresh()
  })
  void qwFabAiRefresh()
}
