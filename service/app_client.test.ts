// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { takeFromDeleted } from '../src/cloud/delete_account.ts'
import { QC } from '../src/cloud/qc.ts'
import type { SignIn } from '../src/cloud/wire.ts'
import { columns, type Sql, sql } from './store/sql.ts'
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
  await QC.deleteAccount()
  expect(QC.loggedIn()).toBe(false)
  await expect(QC.login('li@example.com', 'another password')).rejects.toMatchObject({ status: 400 })
})

test('an older backup is put back: who registered since keeps what is on the device, and nobody else loses theirs', async () => {
  const { person, store, app } = await clientAndService()
  const enter = ({ token, record }: SignIn) =>
    localStorage.setItem('qc_auth', JSON.stringify({ token, user: { id: record.id } }))
  const me = await person('new@example.com')
  const { id } = me.record
  const kept = () => ['', `@${id}`].map(whose => localStorage.getItem(`qw_note_draft${whose}`))
  const away = async (what: Sql) => {
    enter(me)
    localStorage.setItem(`qw_note_draft@${id}`, '{"id":"c1"}')
    await store.all(what)
    expect(await QC.refresh()).toBeNull()
    return [QC.loggedIn(), ...kept()]
  }
  const theirs = [false, null, '{"id":"c1"}']
  expect(await away(sql`update sessions set expires = 1`), 'expired').toEqual(theirs)
  expect(await away(sql`delete from sessions`), 'ended by a new password').toEqual(theirs)

  // others have left something here, too, and come back to it
  localStorage.setItem('qw_note_draft@somebodyelse000', '{"id":"c2"}')
  localStorage.setItem(`qc_gone@${id}`, '["c9"]')
  const before = await store.one<Record<string, unknown>>(sql`select * from users where id = ${id}`)
  // while it starts, the service says nothing that counts
  const answers = vi.spyOn(app, 'request').mockImplementation(async path => {
    const status = String(path).includes('auth-refresh') ? 401 : 503
    return new Response('{}', { status })
  })
  expect(await away(sql`delete from users where id = ${id}`), 'starting').toEqual([true, null, '{"id":"c1"}'])
  answers.mockRestore()
  expect(await away(sql`delete from sessions`), 'unknown').toEqual([false, '{"id":"c1"}', null])
  await takeFromDeleted()
  expect(localStorage.getItem('qw_note_draft@somebodyelse000')).toBe('{"id":"c2"}')

  // the newer backup is found after all
  const { names, values } = columns(before!)
  await store.all(sql`insert into users (${names}) values (${values})`)
  await QC.login('new@example.com', PASSWORD)
  expect([...kept(), localStorage.getItem(`qc_gone@${id}`)]).toEqual([null, '{"id":"c1"}', '["c9"]'])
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
