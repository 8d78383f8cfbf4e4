/** The notes of the chart on the result in one line, with the way to them. */
import './card.css'
import { seeRecord } from '../archive/store.ts'
import { byId } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { ppNoteBtnOn } from '../chart/result/header.ts'
import { ppFamousView, ppShownId } from '../chart/state.ts'
import { qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { eventsText, qnClip } from './brief.ts'
import { qnDateParts, qnEvSort, qnGzYear } from './events.ts'
import { isShown, type NotePrefs, qnF, qwNotePrefs } from './fields.ts'
import { type CaseNotes, qnNorm } from './record.ts'
import { QN_DEF, QN_STR, qnL, qnLab, qnWord, qnWxHtml } from './words.ts'

/** A part of the notes: its name and what is in it. */
type SummaryRow = readonly [label: string, content: Markup | null]

/** What each part of the notes says in a few words; parts that say nothing are left out. */
function qnSummaryRows(notes: CaseNotes, prefs: NotePrefs): SummaryRow[] {
  // Each row function answers null when it has nothing to show, be it empty or hidden by the
  // settings.
  const rows: SummaryRow[] = [
    [qnT('其人', 'The person'), personRow(notes, prefs)],
    [qnT('其事', 'Events'), eventsRow(notes)],
    [qnT('我见', 'My view'), viewRow(notes, prefs)],
  ]
  // With no row left the list is empty, and the card invites to take notes instead.
  return rows.filter(([, content]) => content)
}

/**
 * Parts that are missing go first, so that the separator stands only between parts that are there:
 * false, a, b with ' · ' becomes "a · b". Null, not empty markup, when nothing is left, for the
 * rows are filtered by that.
 */
const joined = (parts: readonly (Markup | string | false)[], by: string) => {
  const there = parts.filter(Boolean)
  return there.length ? html`${there.map((part, i) => html`${i > 0 && by}${part}`)}` : null
}

/**
 * The settings decide field by field; a hidden field is left out even when it is filled in.
 */
function personRow({ ren }: CaseNotes, prefs: NotePrefs): Markup | null {
  const shown = (id: string) => isShown(prefs, 'ren', id)
  // Works only for fields of QN_DEF.ren that have options; any other id would throw.
  const words = (id: string) => QN_DEF.ren.find(field => field.id === id)!.options!
  // Wealth counts from 1. With 0 the index is -1 and the level undefined, which leaves the part
  // out below.
  const level = words('wealth')[ren.wealth - 1]
  return joined(
    [
      shown('job') && ren.job.trim() !== '' && qnRaw(qnClip(ren.job, 16)),
      shown('edu') && ren.edu !== '' && qnWord(ren.edu, words('edu')),
      shown('marriage') && ren.marriage !== '' && qnWord(ren.marriage, words('marriage')),
      shown('wealth') && level !== undefined && html`${qnLab(qnF(prefs, 'ren', 'wealth')!)} · ${qnL(level)}`,
    ],
    ' ',
  )
}

function eventsRow({ events }: CaseNotes): Markup | null {
  // The first after sorting is taken as the latest; with no events it is undefined and the row
  // falls away.
  const [latest] = qnEvSort(events)
  if (!latest) return null
  const count = qnT(`记了 ${events.length} 件大事 · 最近：`, `${eventsText(events.length)} · latest: `)
  // Just the year of the date is shown, followed by its stem and branch; month and day stay out.
  const year = `${qnDateParts(latest.date).y} ${qnGzYear(latest.date).gz}${qnT('年', '')}`
  return html`${count}${year} ${qnRaw(qnClip(latest.text, 14))}`
}

function viewRow({ jian }: CaseNotes, prefs: NotePrefs): Markup | null {
  // Counts from 1 like wealth: 4 takes the entry at index 3, and 0 finds none.
  const strength = isShown(prefs, 'jian', 'strength') && QN_STR[jian.strength - 1]
  // One setting governs both the favourable and the unfavourable elements.
  const elements = isShown(prefs, 'jian', 'xiji')
  return joined(
    [
      strength ? qnL(strength) : false,
      elements && jian.xi.length > 0 && html`${qnT('喜', 'Favourable')} ${qnWxHtml(jian.xi)}`,
      elements && jian.ji.length > 0 && html`${qnT('忌', 'Unfavourable')} ${qnWxHtml(jian.ji)}`,
    ],
    ' · ',
  )
}

function cardHtml(): Markup {
  // Empty markup, not an early end of the drawing, so that a card from before disappears from its
  // places.
  if (ppFamousView || !ppNoteBtnOn()) return html``
  const record = seeRecord(ppShownId)
  const seal = html`<i class="stamp small" aria-hidden="true">记</i>`
  const card = (content: Markup) =>
    html`<section class="card nt-card" aria-label="${qnT('案主笔记', 'Case Notes')}">${content}</section>`
  // Without a stored record there is nothing to attach notes to, so the card offers saving in
  // place of the notes.
  if (!record) {
    const save = qnT('这张盘还没存进记录，保存后可以记笔记', 'Save this chart to your records to start taking notes')
    return card(html`<p>${seal}<span>${save}</span></p><button data-tap="ppHeadAction">${qnT('保存', 'Save')}</button>`)
  }
  const rows = qnSummaryRows(qnNorm(record.notes), qwNotePrefs())
  // The label of the button is either the rows or the invitation, so it is never blank.
  const line = rows.length
    ? html`${rows.map(([label, content], i) => html`${i > 0 && ' · '}<b>${label}</b> ${content}`)}`
    : qnT('案主笔记 · 记下情况、大事与判断', 'Case Notes · who they are, events, your reading')
  return card(
    html`<button data-tap="qwNoteOpen" title="${qnT('打开笔记', 'Open notes')}">${seal}<span class="wx">${line}</span></button><button data-tap="qwNoteOpen" data-add="1">${qnT('＋ 记一件事', '+ Add event')}</button>`,
  )
}

/** Draws the card into its places on the result. */
export function qwNoteCardRender(): void {
  const slots = ['pp-notes-slot', 'pp-notes-slot2'].map(id => byId(id))
  // Spares the work of building the card when neither place is on the page. One place is enough;
  // both get the same card.
  if (!slots.some(Boolean)) return
  const card = cardHtml()
  for (const slot of slots) setHtml(slot, card)
}
