// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { local } from '../base/storage.ts'
import { present } from '../cloud/test_service.ts'
import { qwAiHistory, qwAiPersist, qwAiRestore, storedThread, withOwn } from './conversation.ts'
import { QW_AI, qwAiReset, type ShownMessage } from './state.ts'
import { type AnswerState, qwAiCache, qwAiCacheSave, qwAiKey } from './stored.ts'

beforeEach(() => {
  localStorage.clear()
  present('li')
  qwAiReset()
  // The uid has to equal the user signed in above, or qwAiPersist would return without storing.
  // Limits of null let qwAiHistory use its own defaults.
  Object.assign(QW_AI, { uid: 'li', limits: null })
})

const question = (text: string): ShownMessage => ({ role: 'user', text, rid: '', sig: '', state: '' })
/**
 * The rid is made from the text, so the same answer here and in the cloud has the same rid, by
 * which withOwn recognises it.
 */
const answer = (text: string, state: AnswerState = 'answered'): ShownMessage => ({
  role: 'assistant',
  text,
  rid: `r${text}`,
  sig: '',
  state,
})
const pair = (n: number, state?: AnswerState) => [question(`q${n}`), answer(`a${n}`, state)]

/**
 * Marks the conversation as changed; without that, qwAiPersist stores nothing.
 */
function say(...msgs: ShownMessage[]): void {
  QW_AI.msgs.push(...msgs)
  QW_AI.dirty = true
}

const sent = (text = '?') => qwAiHistory(text).map(({ content }) => content)

test('the newest exchanges go along with a question, as many as fit', () => {
  // The default of six turns includes the new question, which leaves room for five exchanges; with
  // maxTurns at 2 just one goes along.
  for (let n = 0; n < 10; n++) say(...pair(n))
  expect(sent()).toEqual(['q5', 'a5', 'q6', 'a6', 'q7', 'a7', 'q8', 'a8', 'q9', 'a9', '?'])
  QW_AI.limits = { maxTurns: 2, maxHistChars: 4000 }
  expect(sent()).toEqual(['q9', 'a9', '?'])

  QW_AI.limits = null
  // The pair q10 and a10 takes 6 characters. The long exchange adds 4004, which passes the budget
  // of 4000 and ends the search.
  say(question('long'), answer('x'.repeat(4000)), ...pair(10))
  // older ones are not reached over it, however short they are
  expect(sent()).toEqual(['q10', 'a10', '?'])
})

test('what failed or was withdrawn goes out with its question; what was stopped stays', () => {
  say(...pair(1), ...pair(2, 'error'), ...pair(3, 'retract'), ...pair(4, 'cancelled'))
  expect(sent()).toEqual(['q1', 'a1', 'q4', 'a4', '?'])
})

test('a conversation is stored under its first question, with its last messages, and comes back', () => {
  // Thirty messages and the open question make 31, since the empty failed answer is not stored.
  // The last 24 begin with a3, so q0 survives only as the title, which is taken before the cut.
  for (let n = 0; n < 15; n++) say(...pair(n))
  say(question('no answer'), answer('', 'error'))
  qwAiPersist()
  const [thread] = qwAiCache().threads
  expect(thread).toMatchObject({ title: 'q0', tid: '', chart: null })
  expect(thread!.msgs).toHaveLength(24)
  qwAiReset()
  qwAiRestore()
  // the question can be asked again
  expect(QW_AI.msgs.slice(-2)).toMatchObject([{ text: 'no answer' }, { err: 'interrupted', retry: true }])
})

// In the first case a2 is known to both sides, so only what precedes its question, q1 and a1, is
// put before the cloud's messages. In the fourth a1 is the first match, so nothing precedes it and
// q2 is dropped. In the last no rid matches, but q1 is among the cloud's questions, so the former
// pair goes.
test.each<[string, ShownMessage[], ShownMessage[], string]>([
  ['what was said before the cloud kept it', [...pair(1), ...pair(2)], [...pair(2), ...pair(3)], 'q1 a1 q2 a2 q3 a3'],
  ['a first question that broke off', [...pair(1), question('q2')], [], 'q1 a1 q2'],
  ['one that the cloud has an answer to', [...pair(1), question('q2')], [...pair(1), ...pair(2)], 'q1 a1 q2 a2'],
  ['not what was replaced elsewhere', [...pair(1), ...pair(2)], [...pair(1), ...pair(3)], 'q1 a1 q3 a3'],
  ['not what was asked anew elsewhere', pair(1), [...pair(2), question('q1'), answer('b1')], 'q2 a2 q1 b1'],
])('the cloud takes nothing from a conversation of this device: %s', (_, own, cloud, all) => {
  const texts = withOwn(own, cloud).map(({ text }) => text)
  expect(texts.join(' ')).toBe(all)
})

test('a long conversation is as the cloud has it, for what lies between that and what is here would be missing', () => {
  // With whole false, q1 and a1 are left out, while the unanswered q9 still follows at the end.
  expect(withOwn([...pair(1), question('q9')], pair(8), false).map(({ text }) => text)).toEqual(['q8', 'a8', 'q9'])
})

test('a deleted conversation does not return with a tab that has it open', () => {
  say(...pair(1))
  qwAiPersist()
  localStorage.removeItem(qwAiKey())
  // The first call has cleared the dirty mark, so this one has nothing new to store and does not
  // write the conversation back.
  qwAiPersist()
  expect(qwAiCache().threads).toEqual([])
})

test('the device keeps the latest twenty, and what cannot be read counts as none', () => {
  const thread = (at: number) => ({ lid: `l${at}`, tid: '', title: '', at, chart: null, msgs: [] })
  // Saved oldest first, from 0 to 20; they are read newest first, and 0 is the one dropped.
  qwAiCacheSave({ v: 1, cur: '', threads: Array.from({ length: 21 }, (_, at) => thread(at)) })
  expect(qwAiCache().threads.map(({ at }) => at)).toEqual(Array.from({ length: 20 }, (_, i) => 20 - i))
  // All the threads here have an empty tid, which must not count as a match, or any of them would
  // be found.
  expect(storedThread({ lid: 'l0', tid: '' })).toBeUndefined()

  // Only the first write fails. The save then succeeds with fewer conversations, and six are left.
  vi.spyOn(local, 'writeJson').mockReturnValueOnce(false)
  qwAiCacheSave(qwAiCache())
  expect(qwAiCache().threads).toHaveLength(6)

  // Broken JSON, a list at the top, threads that are no list, and entries that are no
  // conversations.
  for (const text of ['no', '[]', '{"threads":{}}', '{"threads":[null,{"msgs":3}]}']) {
    localStorage.setItem(qwAiKey(), text)
    expect(qwAiCache().threads, text).toEqual([])
  }
  // Without a user there is no key, and so nothing stored to read.
  present(null)
  expect([qwAiKey(), qwAiCache().threads]).toEqual(['', []])
})
