// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { changeRecord, putBack, removeRecords } from '../archive/change.ts'
import type { ChartRecord } from '../archive/record.ts'
import { ppGetRecords, ppSetRecords, seeRecord } from '../archive/store.ts'
import { ppGetTrash } from '../archive/trash.ts'
import { present } from '../cloud/test_service.ts'
import { drafts, keepRoom } from './drafts.ts'
import { qnNorm } from './record.ts'
import { closeNotes, openNotes, QN, qnTouch, qnUserChanged, qwNoteFlush, qwNoteReload, saveAsNew } from './saving.ts'

const chart = (id: string, more: Partial<ChartRecord> = {}): ChartRecord => ({
  id,
  name: id,
  gender: 1,
  cal: 'solar',
  y: 1990,
  m: 3,
  d: 7,
  h: 9,
  mi: 5,
  leap: false,
  rev: 1,
  prov: '',
  place: '',
  dist: '',
  dst: false,
  fav: false,
  rel: '',
  ...more,
})

// Fake timers come first, so that the pause before a save runs on them. c1 starts with a job in
// its notes, c2 without any notes.
beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  sessionStorage.clear()
  ppSetRecords([chart('c1', { notes: { ren: { job: '教师' } } }), chart('c2')])
})

afterEach(() => {
  // `QN` and its timer are shared by all tests here. Closing comes before the real timers return,
  // so that a pending save is cleared on the clock that it was set on.
  closeNotes()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const open = (id: string) => openNotes(seeRecord(id)!)
const stored = (id: string) => ppGetRecords().find(record => record.id === id)
const notes = (id: string) => qnNorm(stored(id)?.notes)

/**
 * Changes the open notes in place and reports it, as the controls of the screen do.
 */
function type(job: string) {
  QN.d!.ren.job = job
  qnTouch()
}

/** Another device or tab has changed the notes. */
function elsewhere(id: string, change: object) {
  // Goes past the open notes, so `QN.base` no longer fits what is stored. The spread is shallow: a
  // `ren` in the change replaces the whole person.
  changeRecord(id, record => ({ ...record, notes: { ...qnNorm(record.notes), ...change } }))
}

/** The device's storage as it is, with room for so many characters more. */
function room(more: number) {
  const texts = new Map(Object.keys(localStorage).map(key => [key, localStorage.getItem(key)!]))
  const size = () => [...texts].reduce((sum, [key, text]) => sum + key.length + text.length, 0)
  const limit = size() + more
  const disk = {
    getItem: (key: string) => texts.get(key) ?? null,
    removeItem: (key: string) => void texts.delete(key),
    setItem(key: string, text: string) {
      const old = texts.get(key)
      // A new key costs its own length as well: without an old text, minus `-key.length` adds it.
      // Key 'ab' with 'xyz' takes 5; replacing that by 'wxyz' takes 1 more.
      if (size() + text.length - (old?.length ?? -key.length) > limit) throw new DOMException('', 'QuotaExceededError')
      texts.set(key, text)
    },
  }
  vi.spyOn(window, 'localStorage', 'get').mockReturnValue(disk as unknown as Storage)
}

test('a run of edits is stored once, 600 ms after the last; emptied notes are null', () => {
  open('c1')
  // The edits come at 0, 200 and 400 ms and the loop ends at 600, so the save is due 400 ms later,
  // at 1000.
  for (const text of ['医', '医生', '医生。']) {
    type(text)
    vi.advanceTimersByTime(200)
  }
  expect(stored('c1')?.rev).toBe(1)
  vi.advanceTimersByTime(400)
  expect([notes('c1').ren.job, stored('c1')?.rev, QN.dirty]).toEqual(['医生。', 2, false])
  type('')
  qwNoteFlush()
  expect(stored('c1')).toMatchObject({ notes: null, rev: 3 })
})

test('a chart that never had notes is not touched by empty ones', () => {
  open('c2')
  type('a')
  // The notes are dirty but empty again, so the flush succeeds without writing and `rev` stays.
  type('')
  expect(qwNoteFlush()).toBe(true)
  expect(stored('c2')?.rev).toBe(1)
})

test('what another device has changed is joined; the same thing changed twice goes into a copy of the chart', () => {
  open('c1')
  type('医生')
  // Job and summary are different places, so both changes survive the merge, and the screen takes
  // over the joined notes.
  elsewhere('c1', { jian: { summary: '好' } })
  qwNoteFlush()
  expect(notes('c1')).toMatchObject({ ren: { job: '医生' }, jian: { summary: '好' } })
  expect(QN.d?.jian.summary).toBe('好')

  type('护士')
  // Both sides now changed the job since the last save. The merge gives nothing, and the copy goes
  // to the front of the list and becomes the open chart.
  elsewhere('c1', { ren: { job: '律师' } })
  expect(qwNoteFlush()).toBe(true)
  const [copy, source] = ppGetRecords()
  expect(copy).toMatchObject({ id: expect.stringMatching(/^c\d+d$/), name: 'c1（另一版本）', rev: 1 })
  expect([qnNorm(copy!.notes).ren.job, qnNorm(source!.notes).ren.job, QN.id]).toEqual(['护士', '律师', copy!.id])
})

test('a copy is used again only when it is one of the same chart', () => {
  // First in the list, and its id ends in d as well, but name and year of birth belong to someone
  // else. A search by id alone would overwrite it.
  const theirs = chart('c9d', { name: '王五（另一版本）', y: 1971 })
  // c8d fits in name and birth data, and like c2 it has no notes, which is what the open notes
  // started from.
  ppSetRecords([theirs, chart('c8d', { name: 'c2（另一版本）' }), chart('c2')])
  open('c2')
  type('护士')
  elsewhere('c2', { ren: { job: '律师' } })
  qwNoteFlush()
  expect(QN.id).toBe('c8d')
  expect(ppGetRecords()).toHaveLength(3)
  expect(stored('c9d')).toEqual(theirs)
})

test('a copy of a chart with a long name keeps whole characters and says what it is', () => {
  // The last character takes two UTF-16 units, so the name has 45. A cut between them would leave
  // half a character; the copy's name drops both.
  ppSetRecords([chart('c1', { name: 'a'.repeat(43) + '𠮷' })])
  open('c1')
  type('a')
  elsewhere('c1', { ren: { job: 'b' } })
  qwNoteFlush()
  expect(QN.name).toBe(`${'a'.repeat(43)}（另一版本）`)
})

test('notes over a limit stay, are kept as a draft, and leave none once they are saved', () => {
  open('c1')
  // One character over the limit of 200 for this field.
  type('字'.repeat(201))
  vi.advanceTimersByTime(600)
  expect([QN.err?.k, QN.dirty, notes('c1').ren.job]).toEqual(['ren.job', true, '教师'])
  expect(drafts()).toMatchObject([{ id: 'c1', d: { ren: { job: '字'.repeat(201) } } }])
  type('字'.repeat(200))
  vi.advanceTimersByTime(600)
  expect([QN.err, drafts()]).toEqual([null, []])
})

test('notes of a chart that was deleted meanwhile are kept, and saved with a new record of it', () => {
  open('c1')
  type('医生')
  // The save no longer meets the record, so the notes count as `gone`; the draft carries the
  // chart's data from `QN.chart`, from which a new record can be made.
  removeRecords(new Set(['c1']))
  expect(qwNoteFlush()).toBe(false)
  expect(QN.err?.gone).toBe(true)
  expect(drafts()).toMatchObject([{ id: 'c1', chart: { name: 'c1', y: 1990 } }])
  expect(saveAsNew()).toBe(true)
  expect(ppGetRecords()[0]).toMatchObject({ name: 'c1', y: 1990, notes: { ren: { job: '医生' } } })
  expect([QN.err, drafts()]).toEqual([null, []])
})

test('a deleted chart that is there again takes the notes that waited for it', () => {
  open('c1')
  type('医生')
  removeRecords(new Set(['c1']))
  qwNoteFlush()
  putBack(ppGetTrash)
  // The failed flush left `err.gone` set. With that and the record back, reloading saves the
  // waiting notes instead of reading over them.
  qwNoteReload()
  expect([QN.err, QN.dirty, notes('c1').ren.job, drafts()]).toEqual([null, false, '医生', []])
})

test('a full storage: the draft finds the room that is kept for it, and takes no other from its place', () => {
  open('c2')
  // Too long to be saved, so this flush leaves a draft of c2 that the later one must not push out.
  type('字'.repeat(201))
  qwNoteFlush()
  open('c1')
  // Has to run before the storage is frozen, as the reserved room must already be part of what is
  // counted as used.
  keepRoom()
  room(0)
  type('医'.repeat(200))
  expect(qwNoteFlush()).toBe(false)
  // What is listed below can then come from `localStorage` alone.
  sessionStorage.clear()
  expect(drafts()).toMatchObject([{ id: 'c1', d: { ren: { job: '医'.repeat(200) } } }, { id: 'c2' }])
})

test('what was stored elsewhere is read anew, but not over changes', () => {
  open('c1')
  elsewhere('c1', { ren: { job: '律师' } })
  qwNoteReload()
  expect(QN.d?.ren.job).toBe('律师')
  type('护士')
  elsewhere('c1', { jian: { summary: '好' } })
  // The notes are dirty, so nothing is read; the summary would be joined at the next save.
  qwNoteReload()
  expect(QN.d?.ren.job).toBe('护士')
})

test('unsaved notes of who leaves are kept for them alone, also when the next user has the same chart', () => {
  present('u1')
  ppSetRecords([chart('c5')])
  open('c5')
  type('教师')
  // The user changes while the notes are dirty. `QN.draftKey` still points to the drafts of u1, so
  // the text goes there and not into the chart of u2 that has the same id.
  present('u2')
  ppSetRecords([chart('c5')])
  qnUserChanged()
  expect([QN.id, drafts(), notes('c5').ren.job]).toEqual([null, [], ''])
  present('u1')
  expect(drafts()).toMatchObject([{ id: 'c5', d: { ren: { job: '教师' } } }])
  // Signs out, so that the user does not carry over into another test.
  present(null)
})
