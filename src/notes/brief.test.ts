/*
 * Checks the short forms of notes: the brief as text and as markup, the row in a list, the text
 * that a search looks through, and clipping. The settings of the fields come from a stubbed
 * `window.localStorage`, which is set back to nothing hidden before each test.
 */
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { loadS2t } from '../i18n/s2t.ts'
import { qnBriefHtml, qnClip, qnHasNotes, qnNoteHay, qnRecLine, qwNoteBrief } from './brief.ts'

const notes = {
  ren: { job: '苏绣工作室主理', marriage: '已婚', health: 'Asthma 气喘', x: { f1: '城东' } },
  events: [{ id: 'e1', date: '2021-01', text: '换了工作' }],
  jian: { strength: 4 },
}

/** Settings of the fields in which these are hidden. */
function hide(...ids: string[]) {
  // Has to be called before the brief is asked for; a second call replaces the first, so earlier
  // ids show again.
  const text = JSON.stringify({ ren: ids.map(id => ({ id, hidden: true })) })
  vi.stubGlobal('window', { localStorage: { getItem: (key: string) => (key === 'qw_note_prefs' ? text : null) } })
}

beforeEach(() => hide())
afterAll(() => void vi.unstubAllGlobals())

test('a row and a file say job, relationship, events and strength; hidden fields stay out', () => {
  expect(qwNoteBrief({ notes }, true)).toBe('苏绣工作室主理 · 已婚 · 大事 1 件 · 偏强')
  expect(String(qnRecLine({ notes }))).toContain('大事 1 件 · 偏强')
  hide('job')
  expect(qwNoteBrief({ notes })).toBe('已婚 · 大事 1 件 · 偏强')
  // Hiding a field takes it out of the brief, not out of the search.
  expect(qnNoteHay({ notes })).toContain('苏绣')
})

test('notes that only hold what a brief leaves out still count as notes', () => {
  const only = { notes: { ren: { health: '气喘' } } }
  expect([qwNoteBrief(only), qnBriefHtml(only)]).toEqual(['', ''])
  expect(String(qnRecLine(only))).toContain('有笔记</span>')
  // Filled objects count as empty too when their fields hold nothing, such as an own field with 0.
  for (const none of [undefined, null, 5, {}, { ren: { job: '', x: { f1: 0 } } }]) {
    expect(qnHasNotes({ notes: none })).toBe(false)
    expect(qnRecLine({ notes: none })).toBe('')
  }
})

test('a search finds all that was written, in both scripts, and built-in words in English', async () => {
  expect(qnNoteHay({ notes })).toContain('asthma')
  // The search text of this same object was kept before the tables came, so it must be built anew
  // now.
  await loadS2t()
  for (const word of ['married', '換了工作', '换了工作', '城东', '城東']) expect(qnNoteHay({ notes })).toContain(word)
})

test('what is cut is counted in characters', () => {
  expect(qnClip('a\n\n b', 5)).toBe('a b')
  expect(qnClip('一二三四五六', 5)).toBe('一二三四五…')
  // Each of these characters takes two UTF-16 units: the length is 10, yet only 5 characters
  // count.
  expect(qnClip('𠮷𠮷𠮷𠮷𠮷', 5)).toBe('𠮷𠮷𠮷𠮷𠮷')
})
