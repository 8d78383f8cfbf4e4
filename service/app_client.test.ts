// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { QC } from '../src/cloud/qc.ts'
import { PASSWORD, testService } from './testing.ts'

test('the app signs people up and in, keeps what they change, and lets them go', async () => {
  const service = await testService()
  QC.base = 'https://cloud.example'
  vi.stubGlobal('fetch', async (url: string, { method = 'GET', body, headers }: RequestInit = {}) => {
    const path = url.replace(QC.base, '')
    const given = { ...(headers as Record<string, string>) }
    const answer = await service.call(`${method} ${path}`, body && JSON.parse(String(body)), '', given)
    return new Response(answer.status === 204 ? null : JSON.stringify(answer.body), answer)
  })
  const session = () => localStorage.getItem('qc_auth')!

  const { t, minMs } = await QC.regToken()
  service.pass(minMs + 1000)
  const user = await QC.register('li@example.com', PASSWORD, { ftok: t, realName: '李明' })
  expect(user).toMatchObject({ email: 'li@example.com', realName: '李明', shareCode: expect.stringMatching(/^\w{6}$/) })
  const phone = session()
  await QC.setNickname('小青')
  expect(await QC.setPrefs({ tst: { on: false, at: 1 } })).toBe(true)

  QC.logout()
  localStorage.clear()
  expect(await QC.login('LI@example.com', PASSWORD)).toMatchObject({ nickname: '小青', prefs: { tst: { on: false } } })

  const before = session()
  await expect(QC.changePassword('wrong', 'another password')).rejects.toMatchObject({ status: 400 })
  expect(session()).toBe(before)
  await QC.changePassword(PASSWORD, 'another password')
  expect(await QC.refresh()).toMatchObject({ nickname: '小青' })

  const here = session()
  localStorage.setItem('qc_auth', phone)
  expect(await QC.refresh()).toBeNull()
  expect(QC.loggedIn()).toBe(false)

  localStorage.setItem('qc_auth', here)
  expect(await QC.deleteAccount()).toBe(0)
  await expect(QC.login('li@example.com', 'another password')).rejects.toMatchObject({ status: 400 })
  vi.unstubAllGlobals()
})
