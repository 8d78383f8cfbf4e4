/** The screen of the notes: whose they are, whether they are saved, and their three parts. */
import './notes.css'
import { ppNoName } from '../archive/names.ts'
import { actions } from '../base/actions.ts'
import { all, byId, markCurrent } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { two } from '../base/text.ts'
import { qnT, qwL3 } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { i18nText } from '../i18n/text.ts'
import { icon } from '../shell/icons.ts'
import { keepInSight, scrollPage, toMiddle } from '../shell/keyboard.ts'
import { qwEscOpen } from '../shell/overlays.ts'
import { activeScreen, goBack } from '../shell/screens.ts'
import { drawing, focusedButton, grow, keepFocus, qnMarkBad } from './controls.ts'
import { eventLeft } from './event_sheet.ts'
import { qnF, qwNotePrefs } from './fields.ts'
import { listenToFields } from './fields_sheet.ts'
import { qnRenSec, qnRenVal, textDone } from './person.ts'
import { pillarsHtml } from './pillars.ts'
import { noteView } from './ports.ts'
import { dropDraft, QN, qnDraftSave, qwNoteFlush, saveAsNew } from './saving.ts'
import { notesWithWord, tagTyped } from './tags.ts'
import { qnNavCount, qnShiSec } from './timeline.ts'
import { qnJianRow, qnJianSec } from './view.ts'

export const SCREEN = 'screen-notes'
const head = () => byId('qn-head')

/** Draws the whole screen. What is written in keeps the focus, and a word that is still being composed is left alone. */
export function qwNoteRender(): void {
  drawHead()
  if (composing) {
    later = true
    return
  }
  later = false
  const prefs = qwNotePrefs()
  keepFocus(() => {
    setHtml(byId('qn-body'), QN.d ? html`${qnRenSec(prefs)}${qnShiSec(prefs)}${qnJianSec(prefs)}` : html``)
    const verdict = byId<HTMLTextAreaElement>('qn-sum')
    if (verdict) grow(verdict)
  })
  qnNavCount()
  qnMarkBad()
}

function drawHead(): void {
  const title = document.querySelector('#qn-head h1 button, #qn-head .topbar [aria-current]')
  title?.classList.add('nt-title')
  setHtml(title, html`${qnRaw(QN.name || ppNoName())}<i>${qnT(' · 案主笔记', ' · Case Notes')}</i>`)
  setHtml(byId('qn-set'), html`${qnT('配置', 'Settings')}`)
  byId('qn-nav')?.setAttribute('aria-label', qwL3('笔记分段', 'Note sections'))
  setHtml(document.querySelector('#qn-nav [data-sec="ren"]'), html`${qnT('其人', 'The person')}`)
  setHtml(document.querySelector('#qn-nav [data-sec="jian"]'), html`${qnT('我见', 'My view')}`)
  qnNavCount()
  setHtml(
    byId('qn-foot'),
    html`${qnT('改动随手自动保存 · 只存在你的记录与云端备份里 · 不进入分享与报告', 'Changes save as you go · kept only in your records and cloud backup · never included in share posters or reports')}`,
  )
  qnStatus()
}

// ---- Whether they are saved ----

let written = ''

/** Writes the line under the title: whose chart it is, and whether its notes are saved. A failure takes the whole line. */
function qnStatus(): void {
  const line = byId('qn-st')
  const text = html`${QN.d && (QN.err ? failed() : html`${about()}<b>${saved()}</b>`)}`
  if (!line || (String(text) === written && line.firstChild)) return
  written = String(text)
  line.classList.toggle('bad', !!QN.err)
  setHtml(line, text)
  line.title = i18nText(line.textContent ?? '')
}

function about(): Markup {
  const { gender, pillars } = QN.ctx
  return html`<span>${gender ? qnT('乾造', 'Male') : qnT('坤造', 'Female')}</span>${pillars.length > 0 && html` · ${pillarsHtml(...pillars)}`} · `
}

function saved(): Markup | string {
  if (QN.dirty) return qnT('保存中…', 'Saving…')
  const at = QN.savedAt || QN.d!.at
  if (!at) return qnT('编辑即自动保存', 'Autosaves')
  return html`${icon('check')}${qnT('已自动保存 ', 'Saved ')}${qnHM(at)}`
}

/** The local time of a moment, such as 09:05. */
export function qnHM(at: number): string {
  const time = new Date(at)
  return `${two(time.getHours())}:${two(time.getMinutes())}`
}

function failed(): Markup {
  const again = QN.err?.gone && html`<button data-tap="qnSaveAsNew">${qnT('存为新盘', 'Save as a new chart')}</button>`
  return html`<b role="alert">${qnT('未保存：', 'Not saved: ')}${QN.err?.msg}</b>${again}`
}

// ---- One row ----

/** Draws a row of the person or of the user's view. A button that had the focus in it has it again. */
function redrawRow(id: string): void {
  const row = all('#qn-body [data-row]').find(({ dataset }) => dataset.row === id)
  if (!row) return
  const prefs = qwNotePrefs()
  const [field, view] = [qnF(prefs, 'ren', id), qnF(prefs, 'jian', id)]
  const toButton = focusedButton(row)
  if (field) setHtml(row, qnRenVal(field))
  else if (view) setHtml(row, qnJianRow(view))
  toButton()
  qnMarkBad()
}

// ---- The bar of the three parts ----

const SECTIONS = ['ren', 'shi', 'jian'] as const
/** Until then the bar does not follow the page, which is on its way to a part that was tapped. */
let navLock = 0

function qnNavOn(section: string): void {
  for (const button of all('#qn-nav button')) {
    const on = button.dataset.sec === section
    button.classList.toggle('on', on)
    markCurrent(button, on)
  }
}

/** Marks the part that is in sight. */
export function qnNavSync(): void {
  if (activeScreen() !== SCREEN || performance.now() < navLock) return
  const edge = Math.max(0, head()?.getBoundingClientRect().bottom ?? 0) + 24
  const top = (section: string) => byId(`qn-${section}`)?.getBoundingClientRect().top ?? Number.POSITIVE_INFINITY
  const atEnd = window.scrollY + window.innerHeight >= document.documentElement.scrollHeight - 4
  const last = atEnd && top('jian') < window.innerHeight
  qnNavOn(last ? 'jian' : ([...SECTIONS].reverse().find(section => top(section) <= edge) ?? 'ren'))
}

function qwNoteJump(section: string): void {
  const part = byId(`qn-${section}`)
  if (!part) return
  navLock = performance.now() + 900
  qnNavOn(section)
  scrollPage(part.getBoundingClientRect().top - (head()?.getBoundingClientRect().bottom ?? 0) - 16)
}

// ---- What taps do not reach ----

/** A word is being composed by an input method: whoever draws the field anew would lose it. */
export let composing = false
/** The screen is to be drawn once the word is composed. */
let later = false

const fieldAt = (target: EventTarget | null) =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement ? target : null

/** Starts the screen's listeners. Called once. */
export function listenToNotes(): void {
  const body = byId('qn-body')!
  body.addEventListener('focusin', ({ target }) => {
    const field = fieldAt(target)
    // the keyboard has come up by then
    if (field) setTimeout(() => field === document.activeElement && toMiddle(field, head()), 320)
  })
  body.addEventListener('focusout', ({ target }) => {
    const field = fieldAt(target)
    // the whole page may have lost the focus: a call, another window
    if (drawing || !(field instanceof HTMLInputElement) || document.activeElement === field) return
    if (field.dataset.kind) tagTyped(field, false)
    else textDone(field)
  })
  body.addEventListener('input', ({ target }) => {
    if (!(target instanceof HTMLTextAreaElement)) return
    grow(target)
    keepInSight(target, head())
  })
  body.addEventListener('keydown', onKey)
  body.addEventListener('compositionstart', () => {
    composing = true
  })
  body.addEventListener('compositionend', () => {
    composing = false
    // the word arrives in the field first
    if (later) setTimeout(qwNoteRender)
  })
  const again = () => {
    const field = fieldAt(document.activeElement)
    if (field && body.contains(field)) keepInSight(field, head())
  }
  window.visualViewport?.addEventListener('resize', again)
  window.addEventListener('scroll', () => QN.id !== null && qnNavSync(), { passive: true })
  document.addEventListener('keydown', onEscape)
  listenToFields(byId('qn-pane')!)
  // a phone may throw away a page in the background without a word
  document.addEventListener('visibilitychange', () => {
    if (document.hidden) leave()
    else if (!QN.dirty && !eventLeft()) dropDraft()
  })
  window.addEventListener('pagehide', () => {
    const field = fieldAt(document.activeElement)
    if (field instanceof HTMLInputElement && field.dataset.kind && !composing) tagTyped(field, false)
    leave()
  })
}

/** The page may not come back: everything is saved, and what is still being written is kept as a draft. */
function leave(): void {
  qwNoteFlush()
  const [event, notes] = [eventLeft(), notesWithWord()]
  if (event || notes) qnDraftSave(event, notes)
}

function onKey(event: KeyboardEvent): void {
  if (event.isComposing || event.keyCode === 229) return
  const target = event.target as HTMLElement
  if (event.key === 'Enter' && target instanceof HTMLInputElement) {
    event.preventDefault()
    if (target.dataset.kind) tagTyped(target, true)
    else target.blur()
  } else if (target.matches('[role="radio"]') && /^Arrow/.test(event.key)) {
    const by = /Left|Up/.test(event.key) ? -1 : 1
    const others = all('[role="radio"]', target.parentElement!)
    others[others.indexOf(target) + by]?.focus()
    event.preventDefault()
  }
}

/** Escape leaves a field first, then the screen. What lies over it was closed by the shell. */
function onEscape(event: KeyboardEvent): void {
  if ((event.key !== 'Escape' && event.key !== 'Esc') || event.isComposing || event.keyCode === 229) return
  if (event.defaultPrevented || activeScreen() !== SCREEN || qwEscOpen().length) return
  const at = document.activeElement
  if (at instanceof HTMLElement && at.matches('input, textarea, select, [contenteditable]')) {
    at.blur()
    return
  }
  event.preventDefault()
  goBack()
}

noteView.provide({ draw: qwNoteRender, redrawRow, qnStatus, qnMarkBad })
actions('tap', {
  qwNoteJump: el => qwNoteJump(el.dataset.sec ?? 'ren'),
  qnSaveAsNew: () => {
    saveAsNew()
  },
})
