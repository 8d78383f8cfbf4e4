/** The chat's screen: opening it, with a chart or with the last conversation, and beginning a new one. */
import './chat.css'
import { ownMailbox } from '../account/mailbox.ts'
import { accountScreen } from '../account/ports.ts'
import { openToRegister } from '../account/start.ts'
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import type { ShownChartData } from '../chart/result/shown_data.ts'
import { QC } from '../cloud/ai/qc.ts'
import { appToast } from '../shell/toast.ts'
import { qwAiRender } from './bubbles.ts'
import { qwAiChartCtx } from './chart_summary.ts'
import { qwAiAck } from './consent.ts'
import { qwAiPersist, qwAiRestore, setCurrent, storedThread } from './conversation.ts'
import { inputBox, qwAiActive, qwAiDockRender, qwAiInput, qwAiScroll } from './dock.ts'
import { qwAiMsg } from './messages.ts'
import './report.ts'
import { type Opening, QW_AI, qwAiReset } from './state.ts'
import { latestIn, qwAiKey, qwAiUid } from './stored.ts'
import { followCloud, forget, qwAiListClose } from './threads_sheet.ts'
import { qwAiSend, readmit } from './turn.ts'

export { qwAiClearAll, qwAiLocalToggle } from './threads_sheet.ts'

/** Fills the screen, which was opened with a chart or without, or to which a step back has led. */
export function openChat(how?: Opening): void {
  userChanged()
  if (how) QW_AI.entry = how.entry
  if (how?.chart) attachChart(how.chart)
  else if (!QW_AI.msgs.length && (how || !QW_AI.chartOn)) qwAiRestore()
  void qwAiEnter()
}

/** A chart begins a conversation of its own, unless an answer is being written. */
function attachChart(chart: ShownChartData): void {
  const summary = qwAiChartCtx(chart)
  if (!summary) return
  if (!QW_AI.ctl) {
    qwAiPersist()
    qwAiReset()
  }
  Object.assign(QW_AI, { chart: summary, chartOn: true, dirty: QW_AI.msgs.length > 0 })
}

/** Shows what is there, then what the service says about who may ask. */
async function qwAiEnter(): Promise<void> {
  if (!QC.loggedIn() && QW_AI.msgs.length) qwAiReset()
  qwAiDockRender()
  qwAiRender()
  qwAiScroll(true)
  QC.aiWarm()
  if (QC.loggedIn()) void QC.aiPrefLoad()
  if (QW_AI.tid && !QW_AI.ctl) void followCloud(QW_AI)
  // whoever could not ask may have mended that meanwhile, by binding a phone number
  await Promise.all([QC.loadAiPub(), QC.loggedIn() && QC.aiQuota2(QW_AI.dock !== 'chat')])
  if (!qwAiActive()) return
  const before = QW_AI.dock
  qwAiDockRender()
  readmit()
  if (!QW_AI.msgs.length || QW_AI.dock !== before) qwAiRender()
  if (QW_AI.dock === 'chat') await qwAiAck()
}

/** What the former user has said, and what is still being answered to them, is gone from the page. */
export function userChanged(): void {
  if (QW_AI.uid === qwAiUid()) return
  const input = inputBox()
  // the first user after a reload finds what they were writing
  if (input && QW_AI.uid) input.value = ''
  Object.assign(QW_AI, { limits: null, uid: qwAiUid() })
  qwAiReset()
  qwAiInput()
  qwAiListClose()
  if (!qwAiActive()) return
  qwAiDockRender()
  qwAiRender()
}

function qwAiNew(): void {
  if (QW_AI.ctl) {
    appToast(qwAiMsg('busy'))
    return
  }
  qwAiPersist()
  qwAiReset()
  setCurrent('')
  qwAiDockRender()
  qwAiRender()
  window.scrollTo(0, 0)
}

function qwAiChipOff(): void {
  QW_AI.chartOn = false
  QW_AI.dirty = true
  qwAiDockRender()
}

actions('tap', {
  qwAiNew,
  qwAiChipOff,
  qwAiLogin: () => openToRegister(),
  qwAiVerify: async () => (await ownMailbox()) && qwAiEnter(),
  qwAiBindPhone: () => accountScreen.openAccount(),
  aiNote: note => note.setAttribute('aria-expanded', String(note.getAttribute('aria-expanded') !== 'true')),
})

// where a keyboard stands on the table, Enter sends and Shift with it begins a line
inputBox()?.addEventListener('keydown', event => {
  if (event.key !== 'Enter' || event.shiftKey || event.isComposing || event.keyCode === 229) return
  if (!matchMedia('(hover: hover) and (pointer: fine)').matches) return
  event.preventDefault()
  void qwAiSend(inputBox()!.value)
})

// what is being said when the page goes is not lost
window.addEventListener('pagehide', () => QW_AI.ctl && qwAiPersist(true))

// another tab may have deleted the conversation on the screen; one that has made room for a newer one goes on
window.addEventListener('storage', ({ key, oldValue, newValue }) => {
  if (key !== qwAiKey() || !QW_AI.stored || storedThread(QW_AI)) return
  if (latestIn(newValue) > latestIn(oldValue)) QW_AI.stored = false
  else forget(QW_AI)
})

// the list leaves as much room at its end as the dock takes, also when text is enlarged
const dock = byId('ai-dock')
if (dock && typeof ResizeObserver === 'function') {
  new ResizeObserver(() => {
    if (dock.offsetHeight) document.documentElement.style.setProperty('--dock', `${dock.offsetHeight}px`)
  }).observe(dock)
}
