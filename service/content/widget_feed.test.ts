import { expect, test } from 'vitest'
import { testService } from '../testing.ts'

const { call, pass } = await testService()

test('widgets get the next days as the phone counts them', async () => {
  pass(Date.UTC(2026, 1, 3, 17) - Date.now())
  const feed = async (query: string) => (await call(`GET /widget/feed?${query}`)).body
  const { ok, days } = await feed('days=7&tz=Asia%2FShanghai')
  expect([ok, days.length]).toEqual([true, 7])
  const spring = { date: '2026-02-04', pillars: ['丙午', '庚寅', '己酉'], lunar: '腊月十七', term: '立春' }
  expect(days[0]).toMatchObject({ ...spring, line: { en: expect.any(String) } })
  expect((await feed('tz=America%2FLos_Angeles')).days[0]).toMatchObject({ date: '2026-02-03', term: '' })
  expect((await feed('days=900&tz=UTC')).days).toHaveLength(14)
  expect((await call('GET /widget/feed?tz=Mars%2FBase')).status).toBe(400)
})
