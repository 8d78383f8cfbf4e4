/**
 * The notes that are open, and how they get into their chart: by themselves, soon after the last change and whenever the
 * page or the screen is left. Reading the chart, joining what another device has changed and writing is one synchronous
 * step. What cannot be saved stays on the screen and is kept as a draft.
 */
import { addRecord, changeRecords } from '../archive/change.ts'
import { otherVersionName } from '../archive/names.ts'
import { type ChartRecord, freeId } from '../archive/record.ts'
import { ppSameInput } from '../archive/same_chart.ts'
import { ppChangeRecords, ppSeeRecords, seeRecord } from '../archive/store.ts'
import { ppStoreWarn } from '../archive/store_warning.ts'
import { qcPushNow } from '../archive/sync_queue.ts'
import { freeNameFor } from '../archive/unique_names.ts'
import { html } from '../base/html.ts'
import { ppShownBind, ppShownSync } from '../chart/keep/shown.ts'
import { ppShownId } from '../chart/state.ts'
import { qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { appToast } from '../shell/toast.ts'
import { draftKey, type EventForm, GUEST_DRAFTS, type NoteDraft, putDraft, qnDraftDrop } from './drafts.ts'
import type { LifeContext } from './events.ts'
import { type NoteViolation, qnCheck } from './limits.ts'
import { qnMerge } from './merge.ts'
import { noteView } from './ports.ts'
import { type CaseNotes, qnEmpty, qnKey, qnNorm } from './record.ts'

/** What the notes show of their chart. */
export interface ChartContext extends LifeContext {
  gender: 0 | 1
  /** Those that are known. */
  pillars: readonly string[]
}

interface OpenNotes {
  /** The chart's id; null before the first one is opened. */
  id: string | null
  /** The notes as they stand on the screen. Whoever changes them calls `qnTouch`. */
  d: CaseNotes | null
  /** The key of the notes as they were last read or stored. */
  base: string
  ctx: ChartContext
  /** They hold something that is not stored. */
  dirty: boolean
  err: NoteViolation | null
  /** Time of the last save in ms; 0 when there was none since they were opened. */
  savedAt: number
  name: string
  /** The one editor that is open on the screen: a person field's id, "traits" or "patterns"; empty for none. */
  edit: string
  /** When they were opened. */
  from: number
  /** The chart without its notes, for the case that it is deleted meanwhile. */
  chart: ChartRecord | null
  /** Where drafts of their user are kept. */
  draftKey: string
}

export const QN: OpenNotes = {
  id: null,
  d: null,
  base: '',
  ctx: { gender: 0, pillars: [], daYun: [], birthY: 0 },
  dirty: false,
  err: null,
  savedAt: 0,
  name: '',
  edit: '',
  from: 0,
  chart: null,
  draftKey: '',
}

let timer = 0

/** How long nobody may have changed anything before the notes are saved, in ms. */
const PAUSE = 600
/** With thousands of charts on a slow phone a save holds up who writes. One that took longer than this waits, too, … */
const SLOW = 50
/** … until nobody has written for so long. Meanwhile a draft keeps the text. */
const REST = 4000
/** How long the last save took. */
let took = 0

function saveSoon(): void {
  clearTimeout(timer)
  timer = window.setTimeout(() => {
    if (took <= SLOW) return void qwNoteFlush()
    qnDraftSave()
    timer = window.setTimeout(qwNoteFlush, REST)
  }, PAUSE)
}

/** Opens the notes of a chart as they are stored. */
export function openNotes(record: Readonly<ChartRecord>): void {
  Object.assign(QN, { from: Date.now(), draftKey: draftKey(), edit: '' })
  take(record)
}

function take(record: Readonly<ChartRecord>): void {
  const { notes, ...chart } = record
  const d = qnNorm(notes)
  const { id, name = '' } = record
  Object.assign(QN, { id, name, chart, d, base: qnKey(d), dirty: false, err: null, savedAt: 0 })
}

/** No notes are open any more. */
export function closeNotes(): void {
  clearTimeout(timer)
  Object.assign(QN, { id: null, d: null, chart: null, name: '', base: '', dirty: false, err: null, savedAt: 0 })
}

/** The notes were changed on the screen: they are saved soon. */
export function qnTouch(): void {
  if (QN.id === null || !QN.d) return
  QN.d.at = Date.now()
  QN.dirty = true
  QN.err = qnCheck(qnNorm(QN.d))
  noteView.qnMarkBad()
  noteView.qnStatus()
  saveSoon()
}

/** Saves the open notes. False when that failed: why stands in `QN.err` and on the screen. */
export function qwNoteFlush(): boolean {
  clearTimeout(timer)
  const { id, d, base } = QN
  if (!QN.dirty || id === null || !d) return true
  const mine = qnNorm(d)
  const broken = qnCheck(mine)
  if (broken) return notSaved(broken)

  const begun = performance.now()
  const save = { there: false, notes: mine as CaseNotes | null }
  const outcome = changeRecords([id], record => {
    save.there = true
    const stored = qnNorm(record.notes)
    if (qnKey(stored) !== base) save.notes = qnMerge(qnNorm(JSON.parse(base)), mine, stored)
    const { notes } = save
    // a chart that never had notes is left alone
    if (!notes || (qnEmpty(notes) && !record.notes)) return null
    return { ...record, notes: qnEmpty(notes) ? null : notes }
  })
  took = performance.now() - begun
  if (outcome === 'refused') return notSaved({ k: '', msg: qnStoreMsg() })
  if (!save.there) return notSaved(gone())
  if (!save.notes) return qnFork(mine)

  const merged = save.notes !== mine
  isSaved(save.notes, outcome === 'stored')
  if (merged) {
    QN.d = save.notes
    noteView.draw()
  }
  if (ppShownId === id) ppShownSync()
  noteView.qnStatus()
  return true
}

function isSaved(notes: CaseNotes, written: boolean): void {
  Object.assign(QN, { dirty: false, err: null, base: qnKey(notes) })
  if (written) QN.savedAt = Date.now()
  dropDraft()
}

/** The notes on the screen need no draft any more. */
export function dropDraft(): void {
  if (QN.id !== null) qnDraftDrop({ id: QN.id, from: QN.from }, QN.draftKey)
}

function notSaved(why: NoteViolation): false {
  QN.err = why
  qnDraftSave()
  noteView.qnMarkBad()
  noteView.qnStatus()
  return false
}

const gone = (): NoteViolation => ({
  k: '',
  msg: qnT('这条记录已不在，笔记没有保存', 'This record no longer exists; notes were not saved'),
  gone: true,
})

/** Why the device did not store them. */
function qnStoreMsg(): string {
  return ppStoreWarn.full === false
    ? qnT('本机存储不可用，笔记没有保存', 'Local storage is unavailable; notes were not saved')
    : qnT('本机存储已满，笔记没有保存', 'Local storage is full; notes were not saved')
}

// ---- Another device has changed the same ----

/** Saves the notes into a copy of their chart, which is open from then on. The chart keeps what the other device wrote. */
function qnFork(notes: CaseNotes): boolean {
  const now = Date.now()
  let copy: ChartRecord | undefined
  const outcome = ppChangeRecords(records => {
    const source = records.find(({ id }) => id === QN.id)
    if (!source) return null
    const name = otherVersionName(source.name)
    // the sync makes such copies too: one that holds what these notes were made from needs no second beside it
    const other = records.find(
      record =>
        record !== source &&
        record.id.endsWith('d') &&
        record.name?.startsWith(name) &&
        ppSameInput(record, source) &&
        qnKey(record.notes) === QN.base,
    )
    if (other) {
      copy = { ...other, notes, updatedAt: now, rev: (other.rev ?? 0) + 1 }
      return records.map(record => (record === other ? copy! : record))
    }
    const { copyOf: _, ...chart } = source
    const id = freeId(`c${now}d`, new Set(records.map(record => record.id)))
    copy = { ...chart, id, name, notes, updatedAt: now, rev: 1 }
    return [copy, ...records]
  })
  if (!copy || outcome !== 'stored') return notSaved(copy ? { k: '', msg: qnStoreMsg() } : gone())
  moveTo(copy)
  void qcPushNow(copy)
  appToast(
    qnT(
      html`另一台设备也改了这条笔记的同一处，你的改动已另存为「${qnRaw(copy.name)}」，两版都在`,
      html`This note was also edited on another device; your changes were saved as "${qnRaw(copy.name)}". Both versions are kept.`,
    ),
    4200,
  )
  return true
}

/** The notes on the screen were saved with another chart, and belong to it now. */
function moveTo(record: ChartRecord): void {
  dropDraft()
  take(record)
  QN.savedAt = Date.now()
  noteView.draw()
}

/** Saves a chart that was deleted as a new record. Undefined when the device could not store it. */
export function addAgain({ id, copyOf, updatedAt, rev, ...chart }: ChartRecord): ChartRecord | undefined {
  return addRecord({ ...chart, name: freeNameFor(chart.name, ppSeeRecords()).name })
}

/** From now on the notes on the screen belong to another record, whose own are joined when they are saved. */
export function takeOver(record: Readonly<ChartRecord>): void {
  const { notes, ...chart } = record
  dropDraft()
  Object.assign(QN, { id: record.id, name: record.name ?? '', chart, base: qnKey(notes), dirty: true, err: null })
}

/** Saves notes whose chart was deleted, with a new record of the chart. */
export function saveAsNew(): boolean {
  const { id, chart } = QN
  const record = chart && addAgain(chart)
  if (!record) return notSaved({ k: '', msg: qnStoreMsg(), gone: true })
  if (ppShownId === id) ppShownBind(record.id)
  takeOver(record)
  return qwNoteFlush()
}

// ---- Reading again ----

/** Goes on with notes that were left unsaved. What was stored since is joined when they are saved. */
export function resume({ d, from = QN.from, base = QN.base }: NoteDraft): void {
  const notes = qnNorm(d)
  const changed = qnKey(notes) !== qnKey(QN.d)
  Object.assign(QN, { d: notes, from, base })
  noteView.draw()
  if (changed) qnTouch()
}

/** Takes in what was stored meanwhile, unless there are changes that are not: those are joined when they are saved. */
export function qwNoteReload(): void {
  if (QN.id === null) return
  const record = seeRecord(QN.id)
  if (QN.dirty) {
    // a deleted chart is there again
    if (QN.err?.gone && record) qwNoteFlush()
    return
  }
  if (!record) {
    QN.err = gone()
    return
  }
  const { savedAt, d } = QN
  take(record)
  if (JSON.stringify(QN.d) === JSON.stringify(d && qnNorm(d))) QN.savedAt = savedAt
}

/**
 * Keeps the notes as they stand, or with a word that was not added yet, and an event that is being written. With a `from` of its
 * own a draft stays when the notes are saved.
 */
export function qnDraftSave(ev?: EventForm, d = QN.d, from = QN.from): void {
  const { id, base, chart } = QN
  if (id !== null && d) putDraft({ id, from, d, at: Date.now(), base, chart: chart ?? undefined, ev }, QN.draftKey)
}

/** Somebody else is signed in, or nobody. A guest's notes move along with their charts, those of a user are closed. */
export function qnUserChanged(): void {
  const now = draftKey()
  if (QN.draftKey === GUEST_DRAFTS) QN.draftKey = now
  const own = QN.draftKey === now
  if (own) qwNoteFlush()
  // a backup may have brought a chart with the same id to the next user, too
  else if (QN.dirty) qnDraftSave()
  if (!own || !seeRecord(QN.id)) closeNotes()
  noteView.draw()
}
