/** The events of a life (其事) on one line, the latest first. */
import { actions } from '../base/actions.ts'
import { all, byId, focusNext } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { two } from '../base/text.ts'
import { qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { toMiddle } from '../shell/keyboard.ts'
import { qnAge, qnDateParts, qnDaYun, qnEvSort, qnGzYear } from './events.ts'
import { type NoteFieldItem, type NotePrefs, qnCatOf, qnColor, qwNotePrefs } from './fields.ts'
import { pillarsHtml } from './pillars.ts'
import { noteView } from './ports.ts'
import type { NoteEvent } from './record.ts'
import { QN, qnTouch } from './saving.ts'
import { qnLab } from './words.ts'

/**
 * Draws the events of the open notes and keeps what depends on them up to date. The full screen
 * draw takes the section from here, while qnReShi later replaces only what is inside it; both use
 * the same content function. QN.d must be set before either draws, because the list is read
 * straight from it. A tap on the confirm button changes the event first, then reports the change
 * with qnTouch, then redraws, as the redraw reads the new state.
 */
export function qnShiSec(prefs: NotePrefs): Markup {
  return html`<section class="nt-sec" id="qn-shi">${content(prefs)}</section>`
}

/** `now`: the event that was just confirmed. */
function content(prefs: NotePrefs, now?: string): Markup {
  const events = qnEvSort(QN.d!.events)
  // The entry for adding stands outside the mapped events, so it remains when there are none. The
  // explaining paragraph appears only then.
  return html`<h2 class="cap"><span><b>${qnT('其事', 'Events')}</b><small>${qnT('按年排，自动标出当年流年与大运', 'Auto-tags year pillar & luck')}</small></span></h2>
<ul class="nt-line"><li class="nt-ev new"><div class="nt-when"></div><i></i><div class="nt-what"><button class="btn low" data-tap="qwNoteEvEdit">${qnT('＋ 记一件事', '+ Add event')}</button>${
    !events.length &&
    html`<p class="note">${qnT('还没有记大事。按年份记下升学、工作、婚恋、搬迁等经历，会自动标出当年的流年与大运。', 'No events yet. Add milestones like school, work, marriage or moves by year — each is tagged with that year’s pillar and luck pillar.')}</p>`
  }</div></li>${events.map(event => eventHtml(event, prefs, event.id === now))}</ul>`
}

function eventHtml({ id, date, cat, text, hit }: NoteEvent, prefs: NotePrefs, now: boolean): Markup {
  const { y, m, d } = qnDateParts(date)
  // The luck pillar is looked up by the year that comes back with the year pillar, while the age
  // below is counted from the year written in the date. Keep the two apart.
  const { gz, y: year } = qnGzYear(date)
  const [luck, age] = [qnDaYun(QN.ctx, year), qnAge(QN.ctx, y)]
  const dotted = (part: number) => `.${two(part)}`
  const confirm = hit ? qnT('✓ 应验', '✓ Confirmed') : qnT('应验', 'Mark confirmed')
  // Month and day are printed only above 0: year 2015, month 3 and day 0 give 2015.03. An age of 0
  // or less is left out. The row's id is how qnJumpEv and the confirm tap find it again.
  return html`<li class="nt-ev${hit && ' hit'}${now && ' now'}" id="qn-ev-${id}"><div class="nt-when num">${y}${m > 0 && dotted(m)}${d > 0 && html`<small>${dotted(d)}</small>`}<p>${pillarsHtml(gz)}${age > 0 && qnT(` · ${age} 岁`, ` · age ${age}`)}</p></div><i></i>
<div class="nt-what" data-tap="qwNoteEvEdit" data-id="${id}"><div class="nt-evh"><button data-tap="qwNoteEvEdit" data-id="${id}" aria-label="${qnT('修改', 'Edit')} ${date} ${text}">${categoryHtml(qnCatOf(prefs, cat))}${luck && html`<span>${qnT('大运', 'Luck')} ${pillarsHtml(luck)}</span>`}</button><button class="ok" role="checkbox" aria-checked="${String(hit)}" data-tap="qnEvHit" data-id="${id}">${confirm}</button></div><p>${qnRaw(text)}</p></div></li>`
}

const categoryHtml = (category: NoteFieldItem) =>
  html`<b class="nt-cat" style="--c:${qnColor(category.color)}">${qnLab(category)}</b>`

/** Draws the events anew, with all that follows from them. */
export function qnReShi(now?: string): void {
  const part = byId('qn-shi')
  const at = document.activeElement
  // Read before setHtml, which may replace the focused button. Its data-tap and data-id are enough
  // to recognise its successor.
  const focused = part?.contains(at) && at instanceof HTMLElement ? at.dataset : undefined
  setHtml(part, content(qwNotePrefs(), now))
  if (focused) {
    const buttons = all('button[data-tap]', part!)
    // Both values are compared because an event's edit and confirm buttons share one id. The add
    // button has no id, so it matches itself.
    const same = buttons.find(({ dataset }) => dataset.tap === focused.tap && dataset.id === focused.id)
    // in place of an event that was deleted: the way to a new one
    const next = same ?? buttons.find(({ dataset }) => dataset.tap === 'qwNoteEvEdit' && !dataset.id)
    focusNext(next)
  }
  qnNavCount()
  // The confirmed events are also listed in the user's view, outside this section. If that row is
  // hidden, redrawRow finds nothing and returns.
  noteView.redrawRow('proof')
}

/** The number of events on the bar of the three parts. */
export function qnNavCount(): void {
  const count = QN.d?.events.length ?? 0
  setHtml(document.querySelector('#qn-nav [data-sec="shi"]'), html`${qnT(`其事 · ${count}`, `Events · ${count}`)}`)
}

/**
 * Gives the stored event itself, so changing the result changes the notes. Without open notes or a
 * match it is undefined.
 */
export const qnEvFind = (id: string | undefined) => QN.d?.events.find(event => event.id === id)

/** Shows an event in the middle of the page, with a ring around it for a moment. */
export function qnJumpEv(id: string): void {
  const row = byId(`qn-ev-${id}`)
  if (!row) return
  toMiddle(row, byId('qn-head'))
  row.classList.add('lit')
  setTimeout(() => row.classList.remove('lit'), 1600)
}

actions('tap', {
  qnEvHit(el) {
    const event = qnEvFind(el.dataset.id)
    if (!event) return
    event.hit = !event.hit
    qnTouch()
    // The id is passed only when the event has just become confirmed, so taking the mark back does
    // not give the row its `now` class.
    qnReShi(event.hit ? event.id : undefined)
    byId(`qn-ev-${event.id}`)?.querySelector<HTMLElement>('.ok')?.focus({ preventScroll: true })
  },
  qnJumpEv: el => qnJumpEv(el.dataset.id ?? ''),
})
