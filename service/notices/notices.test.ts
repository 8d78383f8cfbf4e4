import { expect, test } from 'vitest'
import { sql } from '../store/sql.ts'
import { testService } from '../testing.ts'

const { call, person, letters, pass, store } = await testService()
const CONTEXT = { p: 'web', v: '1', lang: 'zh' }
type Item = { id: string; read: boolean; popped: boolean }

test('a notice written as a row reaches those whom it is for, with what they have done with it', async () => {
  const [ann, bo] = [await person('ann@a.cn'), await person('bo@a.cn')]
  await store.all(sql`insert into notices (id, title) values ('all', '给大家')`)
  await store.all(sql`insert into notices (id, title, kind, prio) values ('feast', '中秋', 'event', 5)`)
  await store.all(sql`insert into notices (id, title, user_id) values ('own', '回复', ${ann.record.id})`)
  await store.all(sql`insert into notices (id, title, start_at) values ('later', '明天', now() + interval '1 day')`)
  await store.all(sql`insert into notices (id, title, end_at) values ('past', '昨天', now() - interval '1 day')`)
  await store.all(sql`insert into notices (id, title, start_at) values ('old', '去年', now() - interval '400 days')`)
  // the database has a clock of its own
  pass(60_000)
  const inbox = async (by: string): Promise<Item[]> => (await call('GET /notice/inbox', undefined, by)).body.items
  const ids = async (by: string) => (await inbox(by)).map(({ id }) => id).sort()
  expect([await ids(ann.token), await ids(bo.token)]).toEqual([
    ['all', 'feast', 'own'],
    ['all', 'feast'],
  ])
  expect((await inbox(ann.token))[0]).toMatchObject({
    id: 'feast',
    startAt: expect.stringMatching(/^\d{4}-\d\d-\d\d /),
  })

  const mark = (ev: string, marked: string[]) => call('POST /notice/mark', { ...CONTEXT, ids: marked, ev }, bo.token)
  await mark('pop', ['all', 'own', 'gone'])
  expect(await inbox(bo.token)).toContainEqual(expect.objectContaining({ id: 'all', popped: true, read: false }))
  expect((await mark('drop', ['all'])).status).toBe(400)
  await call('POST /notice/read-all', CONTEXT, bo.token)
  expect((await inbox(bo.token)).every(({ read }) => read)).toBe(true)
  expect((await inbox(ann.token)).some(({ read }) => read)).toBe(false)

  const prefs = await call('POST /notify/prefs', { event: false, mkt: true }, bo.token)
  expect(prefs.body).toMatchObject({ news: true, mkt: true, event: false, mailMktAt: expect.stringMatching(/^20/) })
  expect(await ids(bo.token)).toEqual(['all'])
})

test('feedback is kept and sent on, once for each form', async () => {
  const { token, record } = await person('cy@a.cn')
  const form = async () => (await call('GET /feedback/token', undefined, token)).body.tok
  const send = (tok: string, text = '筛选之后回到列表，希望停在原来的位置。') =>
    call('POST /feedback', { text, tok, hp: '', page: 'me', ver: '1', lang: 'zh', plat: 'web' }, token)
  const tok = await form()
  expect((await send(tok)).body.error).toBe('too_fast')
  pass(3500)
  expect((await send(tok, '太短')).body.error).toBe('too_short')
  const first = (await send(tok)).body
  expect(first).toMatchObject({ ok: true, mailed_user: false })
  expect(letters.at(-1)).toMatchObject({ to: 'desk', text: expect.stringContaining(record.id) })
  expect((await send(tok, '另外一件事，也想说一说。')).body.error).toBe('bad_token')
  expect((await send(`${tok}x`, '另外一件事，也想说一说。')).body.error).toBe('bad_token')
  const again = async (text?: string) => {
    const next = await form()
    pass(3500)
    return send(next, text)
  }
  // whoever has heard nothing sends the same again
  const sent = letters.length
  expect((await again()).body).toEqual(first)
  expect(letters.length).toBe(sent)

  await store.all(sql`update users set verified = true where id = ${record.id}`)
  const { ticket, mailed_user } = (await again('另外一件事，也想说一说。')).body
  expect(mailed_user).toBe(true)
  expect(letters.at(-1)).toMatchObject({ to: 'cy@a.cn', subject: expect.stringContaining(ticket) })

  for (let i = 3; i <= 10; i++) expect((await again(`这是今天写的第 ${i} 封信。`)).status).toBe(200)
  // the same form says the same once more, and what was too much is not taken for sent
  const last = await form()
  pass(3500)
  const eleventh = () => send(last, '这是今天写的第十一封信。')
  expect([(await eleventh()).body.error, (await eleventh()).body.error]).toEqual(['quota', 'quota'])
  pass(86_400_000)
  expect((await again('这是今天写的第十一封信。')).status).toBe(200)
})
