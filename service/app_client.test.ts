// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { QC } from '../src/cloud/qc.ts'
import { sql } from './store/sql.ts'
import { PASSWORD, testService } from './testing.ts'

/** The app's client on a service of its own. */
async function clientAndService() {
  localStorage.clear()
  const service = await testService()
  QC.base = 'https://cloud.example'
  vi.stubGlobal('fetch', async (url: string, { method = 'GET', body, headers }: RequestInit = {}) => {
    const path = url.replace(QC.base, '')
    const given = { ...(headers as Record<string, string>) }
    const answer = await service.call(`${method} ${path}`, body && JSON.parse(String(body)), '', given)
    return new Response(answer.status === 204 ? null : JSON.stringify(answer.body), answer)
  })
  onTestFinished(() => void vi.unstubAllGlobals())
  const letter = () => service.letters.at(-1)!
  return { ...service, letter, linkToken: () => letter().link!.split('=')[1]! }
}

test('the app signs people up and in, keeps what they change, and lets them go', async () => {
  const service = await clientAndService()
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
})

test('codes and links by e-mail and SMS', async () => {
  const { register, letter, linkToken, store } = await clientAndService()
  await store.all(sql`update app_config set pub = '{"phoneVerify":"aliyun"}' where key = 'auth'`)
  await register('li@example.com')

  const otpId = await QC.requestOTP('li@example.com')
  expect(await QC.loginOTP(otpId, letter().code!)).toMatchObject({ email: 'li@example.com', verified: true })
  expect(QC.idOK()).toBe(true)

  await QC.requestPasswordReset('li@example.com')
  await QC.confirmPasswordReset(linkToken(), 'another password')
  expect(await QC.refresh()).toBeNull()
  await QC.login('li@example.com', 'another password')
  await QC.requestEmailChange('wang@example.com')
  await QC.confirmEmail(linkToken(), 'another password')
  await QC.login('wang@example.com', 'another password')

  expect(await QC.loadSmsStatus()).toBe(true)
  await QC.smsSend('13800138000', 'bind')
  expect(await QC.bindPhone({ phone: '13800138000', code: letter().code! })).toMatchObject({ ok: true })
  expect(QC.phoneVerified()).toBe(true)
  const { id } = QC.user()!
  QC.logout()
  await QC.smsSend('13900139000', 'login')
  await QC.loginSms('13900139000', letter().code!)
  expect([QC.user()!.id === id, QC.lastAuth()?.isNew]).toEqual([false, true])
})
