import { expect, test, vi } from 'vitest'
import { sql } from '../store/sql.ts'
import { testService } from '../testing.ts'
import { answerOnce } from './once.ts'
import type { Call, Route } from './route.ts'

const { store, person } = await testService()

test('of calls that ask for the same, one sends it; when that fails, the next does', async () => {
  const sent: string[] = []
  let down = true
  const send = async ({ subject }: { subject: string }) => {
    if (!down) sent.push(subject)
    else throw new Error('no mail server')
  }
  const { call, person, pass } = await testService({ store, post: { sms: false, desk: 'desk', send } })
  await store.all(sql`update app_config set enabled = true where key = 'naming'`)
  const ask = async ({ token }: { token: string }) => {
    const about = { purpose: 'baby', scene: '', surname: '', prefs: '', chart: {} }
    const from = { contactType: 'phone', contact: '13800138000', agree: true, lang: 'zh', plat: 'web' }
    return (await call('POST /naming/request', { ...about, ...from }, token)).status
  }
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const [one, another] = [await person('one@a.cn'), await person('another@a.cn')]
  expect(await Promise.all([ask(one), ask(one)])).toEqual([500, 500])
  log.mockRestore()
  down = false
  expect(await Promise.all([ask(one), ask(one), ask(another)])).toEqual([200, 200, 200])
  expect(sent).toEqual(['申请起名', '申请起名'])
  pass(4 * 86_400_000)
  await ask(one)
  expect(sent).toHaveLength(3)
})

test('those who ask for the same at once are refused together, and the next one is heard', async () => {
  const { record: user } = await person('many@a.cn')
  let heard = 0
  const answer = async () => {
    if (++heard === 1) throw new Error('refused')
    return `answer ${heard}`
  }
  const call = { store, user, seal: (text: string) => text, body: {}, now: Date.now } as unknown as Call<'user'>
  const ask = () =>
    answerOnce(call, { path: '/ask', once: { content: () => [], lasts: 1000 }, answer } as unknown as Route)
  const together = await Promise.allSettled(Array.from({ length: 50 }, ask))
  expect(new Set(together.map(({ status }) => status))).toEqual(new Set(['rejected']))
  expect(await Promise.all([ask(), ask()])).toEqual(['answer 2', 'answer 2'])
})
