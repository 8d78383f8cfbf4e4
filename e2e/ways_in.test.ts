/*
 * Runs the ways of signing in, and what an account can change about itself, against a service that
 * the tests can configure. `open` stores a sign-in configuration there and starts the page with
 * it; a session put into storage beforehand makes the page start signed in. Codes and links are
 * read with `lastLetter` from what the service sent, by number or address, so a test has to ask
 * for a code before it reads one. The phone's plugins are played by a bridge with prepared
 * answers. Results are read from `qc_auth` in localStorage or from what the page shows.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { BridgeSetup } from './bridge.ts'
import { bridgeCalls, closePages, openPage, type PageOptions, pageErrors, started } from './browser.ts'
import { savedChart } from './charts.ts'
import { call, crowd, people, type Session } from './people.ts'
import { says } from './seen.ts'
import { configure, lastLetter, nextCall } from './service_door.ts'
import { answer, tap } from './user.ts'

/**
 * The common ground of the tests: `open` lays a test's own values over it, so a test names only
 * what differs.
 */
const AUTH = {
  ver: 1,
  splash: true,
  email: true,
  phone: true,
  phoneVerify: 'aliyun',
  guestApp: true,
  guestWeb: true,
  wechat: true,
  huawei: true,
  fusion: true,
  requirePhone: false,
  phoneLegacy: 'off',
}

/**
 * Six tests below take one session each from it, as many as the number given here.
 */
const somebody = crowd(6)
const signedInAs = ({ token, user }: Session) => ({ qc_auth: { token, user } })

/** The page as it starts with another sign-in configuration. */
async function open(auth: object = {}, { storage = {}, ...options }: PageOptions = {}): Promise<Page> {
  // Starts on another page of the same origin, so that the service is configured before the app
  // itself is loaded.
  const page = await openPage({ service: true, path: 'privacy.html', storage, ...options })
  await configure(page, 'auth', { ...AUTH, ...auth })
  await page.goto(process.env.QW_SERVICE!)
  await started(page)
  // The text is searched as it is stored. An override that turns `fusion` off would make this wait
  // until it times out.
  await page.waitForFunction(() => localStorage.getItem('qw_site')?.includes('"fusion":true'))
  // The configuration came while the page was already running; after this reload the page has it
  // from its start.
  await page.reload()
  await started(page)
  return page
}

/** The box is ticked for whoever has agreed before. */
async function agree(page: Page): Promise<void> {
  // A click toggles the box, so without the check it would take the tick away again.
  if (!(await page.isChecked('#sp-agree'))) await page.click('#sp-agree-row .box')
}
/**
 * Eleven digits: 13 and the last nine of the clock in milliseconds, so 1700000123456 gives
 * 13000123456. Two calls within one millisecond give the same number.
 */
const newNumber = () => `13${String(Date.now()).slice(-9)}`
/**
 * Undefined when nobody is signed in, since the missing entry is read as an empty object.
 */
const user = (page: Page) => page.evaluate(() => JSON.parse(localStorage.getItem('qc_auth') ?? '{}').user)

async function bind(page: Page, number: string): Promise<void> {
  await page.fill('#bp-tel', number)
  await page.click('#bp-get')
  // The field takes the number without its country code, but the letter is found under the number
  // with `+86`.
  await page.fill('#bp-code', (await lastLetter(page, `+86${number}`)).code!)
  await page.press('#bp-code', 'Enter')
}

test('a phone number is bound, and another one only after the first was proved again', async () => {
  const page = await open({}, { storage: signedInAs(await somebody()) })
  await tap(page, 'openAccount')
  const first = newNumber()
  await page.click('[data-tap="qwBindSelf"]')
  await bind(page, first)
  await says(page, '手机号已绑定')
  expect((await user(page)).phone).toBe(`+86${first}`)

  await page.click('[data-tap="qwBindSelf"]')
  expect(await page.textContent('#bp-h')).toBe('更换手机号')
  const second = newNumber()
  await page.fill('#bp-tel', second)
  await page.click('#bp-get')
  // Asking for a code for the new number first brings up a dialog that wants a code sent to the
  // old one. The form with the new number stays behind it and is finished afterwards.
  await page.waitForSelector('#ad-pw-get')
  await page.click('#ad-pw-get')
  await says(page, '验证码已发送')
  await page.fill('#ad-input', (await lastLetter(page, `+86${first}`)).code!)
  await page.press('#ad-input', 'Enter')
  // the code that was asked for is on its way now
  await page.fill('#bp-code', (await lastLetter(page, `+86${second}`)).code!)
  await page.press('#bp-code', 'Enter')
  // The entry is searched as text, so the bare digits match the stored number with its `+86`.
  await page.waitForFunction(number => localStorage.getItem('qc_auth')!.includes(number), second)
  expect(pageErrors(page)).toEqual([])
})

test('before a number is bound the mailbox is shown to be the user’s, so that the number stays', async () => {
  const [who] = await people(1, false)
  const { email } = who!.user
  const page = await open({}, { storage: signedInAs(who!) })
  await tap(page, 'openAccount')
  await page.click('[data-tap="qwBindSelf"]')
  const number = newNumber()
  await page.fill('#bp-tel', number)
  await page.click('#bp-get')
  // Gives the subject of the last letter, not its code. Both letters of this test go to one
  // mailbox, and the subject tells which of them has come.
  const code = async () => (await lastLetter(page, email)).subject
  await expect.poll(code).toContain('邮箱验证码')
  await page.fill('#ad-input', (await lastLetter(page, email)).code!)
  await page.press('#ad-input', 'Enter')
  // the code that was asked for is on its way now
  await page.fill('#bp-code', (await lastLetter(page, `+86${number}`)).code!)
  await page.press('#bp-code', 'Enter')
  await says(page, '手机号已绑定')
  expect(await user(page)).toMatchObject({ verified: true, ownerProved: true })

  // signing in by a code from the mail ends nothing
  await page.click('[data-tap="qcLogout"]')
  await page.fill('#ga-email', email)
  await page.click('#ga-otp-ask')
  // Without this wait the letter read next could still be the earlier one, with a code for another
  // purpose.
  await expect.poll(code).toContain('登录验证码')
  await page.fill('#ga-code', (await lastLetter(page, email)).code!)
  await page.press('#ga-code', 'Enter')
  // The user is missing until the sign-in is through, hence the `?.` while polling. The same
  // number as before shows that the binding outlived it.
  await expect.poll(async () => (await user(page))?.phone).toBe(`+86${number}`)
  expect(pageErrors(page)).toEqual([])
})

test('the account’s form offers what works there: a code by SMS in every browser, WeChat in the app', async () => {
  const web = await open()
  await tap(web, 'openAccount')
  expect(await web.locator('#ga-wx').count()).toBe(0)
  await web.click('[data-mode="phone"]')
  const number = newNumber()
  await web.fill('#ga-tel', number)
  await web.click('#ga-getcode')
  await web.fill('#ga-code', (await lastLetter(web, `+86${number}`)).code!)
  await web.press('#ga-code', 'Enter')
  await web.waitForSelector('#ga-phone-row')
  expect((await user(web)).phone).toBe(`+86${number}`)
  expect(pageErrors(web)).toEqual([])
  // The page in the browser is done with before one with a bridge is opened for the second half.
  await closePages()

  // The WeChat code is made from the clock, so a later run brings a new one. The other plugin
  // refuses to start, which leads to the field for a typed number.
  const answers = { 'QwAuth.login': { code: `p${Date.now()}` }, 'QwFusion.start': { reject: 'broken' } }
  const app = await open({}, { bridge: withAnswers(answers) })
  await tap(app, 'openAccount')
  // where the phone's own number cannot be verified, a code goes to one that is typed in
  await app.click('#ga-fz')
  await app.waitForSelector('#ga-tel')
  await app.click('#ga-wx')
  await expect.poll(async () => (await user(app))?.id).toBeTruthy()
})

test('where a number is required, the sheet stays until there is one, or the user has signed out', async () => {
  const page = await open({ requirePhone: true, phoneLegacy: 'hard' }, { storage: signedInAs(await somebody()) })
  await page.waitForSelector('#qw-bindph.show')
  // With `phoneLegacy: 'hard'` Escape must not close the sheet; in the next test, where it is off,
  // the same key does.
  await page.keyboard.press('Escape')
  // Tab has to keep the focus inside the sheet, so that the page behind it cannot be reached by
  // keyboard either.
  for (let i = 0; i < 9; i++) await page.keyboard.press('Tab')
  expect(await page.evaluate(() => !!document.activeElement?.closest('#qw-bindph'))).toBe(true)
  await page.click('#bp-out')
  await page.waitForSelector('#qw-bindph', { state: 'hidden' })
  expect(await page.evaluate(() => localStorage.getItem('qc_auth'))).toBe(null)
})

test('a sync that has waited for a phone number comes on by itself once nobody needs one, but not for who has switched it off', async () => {
  // Sync starts switched off, and is switched on only after `open` has gone through its own
  // reload.
  const storage = { qingwu_charts: [savedChart('c1', '白鹭')], qc_sync: '0' }
  const page = await open({ requirePhone: true }, { storage: { ...storage, ...signedInAs(await somebody()) } })
  // refused earlier, it would ask for the number on the page before
  await page.evaluate(() => localStorage.setItem('qc_sync', '1'))
  await page.reload()
  // A locator looks its element up anew at each use, so this one stays good across the reloads
  // below.
  const state = page.locator('.ac-sync small')
  await page.waitForSelector('#qw-bindph.show')
  await page.keyboard.press('Escape')
  await tap(page, 'openAccount')
  expect(await state.textContent()).toContain('绑定手机号后自动开启')
  await configure(page, 'auth', { ...AUTH, requirePhone: false })
  await page.reload()
  await started(page)
  // The new configuration has to be stored before the account is opened, or the page could still
  // go by the old one.
  await page.waitForFunction(() => localStorage.getItem('qw_site')?.includes('"requirePhone":false'))
  await tap(page, 'openAccount')
  await expect.poll(() => state.textContent()).toContain('已开启')

  await page.click('#ga-qcToggleSync')
  await answer(page, '留着备份')
  await page.reload()
  await started(page)
  // Listened for before the tap that causes it, as the answer could otherwise be over before
  // anybody waits.
  const renewed = page.waitForResponse(/auth-refresh/)
  await tap(page, 'openAccount')
  await renewed
  // Nothing is expected to happen, so there is nothing to poll for: a sync that came back on
  // wrongly gets half a second to show itself.
  await page.waitForTimeout(500)
  expect(await state.textContent()).toContain('已关闭')
  expect(pageErrors(page)).toEqual([])
})

test('another e-mail address is set by the link that goes there', async () => {
  const who = await somebody()
  const page = await open({}, { storage: signedInAs(who) })
  await tap(page, 'openAccount')
  await page.click('[data-tap="qwEmailSet"]')
  // The same address in capitals must count as the same.
  await page.fill('#ad-input', who.user.email.toUpperCase())
  await page.press('#ad-input', 'Enter')
  await says(page, '和现在的邮箱一样')
  const email = `new-${Date.now()}@example.com`
  await page.fill('#ad-input', email)
  await page.press('#ad-input', 'Enter')
  const { link } = await lastLetter(page, email)
  // Going to the same address with only another hash would not load the page anew. Another page in
  // between makes the link open as it does from a mail.
  await page.goto(`${process.env.QW_SERVICE}privacy.html`)
  // Only the hash is taken from the letter; the host is that of the service under test.
  await page.goto(process.env.QW_SERVICE! + new URL(link!).hash)
  await page.waitForSelector('#qw-tkpg.show')
  expect(await page.textContent('#tk-sub')).toContain(email)
  await page.fill('#tk-p1', 'not my password')
  await page.press('#tk-p1', 'Enter')
  await says(page, '密码不对，或链接已失效')
})

test('a link that signs in ends as every sign-in does', async () => {
  const page = await open({ requirePhone: true, phoneLegacy: 'hard' })
  const { token, user: record } = await somebody()
  const email = `new-${Date.now()}@example.com`
  // The change is asked for directly at the service, with the token of a user who is not signed in
  // on the page.
  await call('api/collections/users/request-email-change', { newEmail: email }, token)
  // The answer to the confirmation is laid ready: a token and a record, as a sign-in gives them.
  // What is tested is what the page does with it.
  await nextCall(page, 'POST /auth/email-confirm', { status: 200, body: { token, record } })
  const { hash } = new URL((await lastLetter(page, email)).link!)
  await page.goto(`${process.env.QW_SERVICE}privacy.html`)
  await page.goto(process.env.QW_SERVICE! + hash)
  await page.fill('#tk-p1', 'correct horse')
  await page.press('#tk-p1', 'Enter')
  // whoever has signed in without a number is led to the sheet
  await page.waitForSelector('#qw-bindph.show')
})

const PLUGINS: BridgeSetup = {
  answers: {
    'QwAuth.available': { wechat: true, huawei: false },
    'QwFusion.available': { sdk: true, pkg: 'cn.example' },
  },
}
/**
 * A test's answers replace those of the same name, and the others stay: giving `QwAuth.login`
 * keeps both `available` answers.
 */
const withAnswers = (answers: Record<string, unknown>): BridgeSetup => ({ answers: { ...PLUGINS.answers, ...answers } })
const GUEST = { qw_splash_skip: '0' }

test('a first sign-in with WeChat ends with a phone number', async () => {
  // With `state: null` the sign-in goes through; the next test gives a state that does not belong
  // to the question, and is refused.
  const bridge = withAnswers({ 'QwAuth.login': { code: `p${Date.now()}`, state: null } })
  const page = await open({ requirePhone: true }, { bridge, storage: GUEST })
  await page.waitForSelector('#sp-wx')
  // Its button stays away because the plugin answers `huawei: false`, although the configuration
  // allows it.
  expect(await page.isVisible('#sp-hw')).toBe(false)
  await agree(page)
  await page.click('#sp-wx')
  await page.waitForSelector('#qw-bindph.show')
  expect(await page.textContent('#bp-sub')).toBe('首次登录，请绑定手机号')
  const number = newNumber()
  await bind(page, number)
  await page.waitForSelector('#qw-splash', { state: 'hidden' })
  expect((await user(page)).phone).toBe(`+86${number}`)
  expect(pageErrors(page)).toEqual([])
})

test('an answer of WeChat to another question signs nobody in', async () => {
  const bridge = withAnswers({ 'QwAuth.login': { code: 'stranger', state: 'another' } })
  const page = await open({}, { bridge, storage: GUEST })
  await agree(page)
  await page.click('#sp-wx')
  await says(page, '授权已失效')
  // The message alone would not do: no user may have been stored either.
  expect(await user(page)).toBeUndefined()
})

test('the phone’s own number registers after a code, and falls back to SMS when it can’t be verified', async () => {
  // The number also serves as the token, so the letter and the account are both looked for under
  // it.
  const phone = `+86${newNumber()}`
  const bridge = withAnswers({ 'QwFusion.start': { verifyToken: phone, node: 'NumberAuth' } })
  const page = await open({}, { bridge, storage: GUEST })
  // the plugin is there
  await page.waitForSelector('#sp-fz')
  await agree(page)
  // Clicked directly, since `agree` leaves a ticked box alone. Taking the tick away has to reach
  // the plugin as `unwarm`.
  await page.click('#sp-agree-row .box')
  await expect.poll(async () => (await bridgeCalls(page)).some(([, method]) => method === 'unwarm')).toBe(true)
  await agree(page)
  await page.click('#sp-fz')
  // Being in the document is enough here; the box itself need not be visible.
  await page.waitForSelector('#fz-agree', { state: 'attached' })
  // Pressed once without the tick, which must be refused and leave the dialog open for the second
  // try.
  await page.click('#ad-btns .primary')
  await says(page, '请先勾选同意用户协议与隐私政策')
  await page.check('#fz-agree')
  await page.click('#ad-btns .primary')
  await page.waitForSelector('#fz-get')
  await page.fill('#ad-input', (await lastLetter(page, phone)).code!)
  await page.press('#ad-input', 'Enter')
  await page.waitForSelector('#qw-splash', { state: 'hidden' })
  expect((await user(page)).phone).toBe(phone)
  // A call is listed as plugin, method and what was passed; the third is what the plugin was told.
  const [, , told] = (await bridgeCalls(page)).find(([plugin, method]) => plugin === 'QwFusion' && method === 'start')!
  expect(told).toMatchObject({ token: 'parameters', templateId: '7', ui: { otherMode: 'app' } })
  expect(pageErrors(page)).toEqual([])
  await closePages()

  const failed = { reject: 'broken', data: { code: 600_011 } }
  const other = await open({}, { bridge: withAnswers({ 'QwFusion.start': failed }), storage: GUEST })
  await agree(other)
  await other.click('#sp-fz')
  await says(other, '请用短信验证码登录')
  expect(await other.isVisible('#sp-tel')).toBe(true)
})

test('a member ID is changed once', async () => {
  const page = await open({}, { storage: signedInAs(await somebody()) })
  await tap(page, 'openAccount')
  await page.click('[data-tap="qwMidEdit"]')
  // Waits for exactly this text, so a longer message that contains it does not count.
  const state = (text: string) =>
    page.waitForFunction(said => document.getElementById('mid-st')!.textContent === said, text)
  // Long enough with four characters, but letters alone are neither digits only nor a mixture.
  await page.fill('#ad-input', 'abcd')
  await state('4–16 位，纯数字或字母与数字组合')
  // The answer about the first ID is held for 900 ms, so that it can come after the second has
  // been typed.
  await nextCall(page, 'GET /acct/member-id/check', { delay: 900 })
  const id = `q${Date.now()}`
  // Ten characters of fourteen: also a well-formed ID, so it is worth asking the service about.
  await page.fill('#ad-input', id.slice(0, 10))
  // Gives the first question time to leave before the field changes.
  await page.waitForTimeout(500)
  await page.fill('#ad-input', id)
  await state('可以使用')
  await page.press('#ad-input', 'Enter')
  await page.click('#ad-btns .primary:has-text("确认修改")')
  await page.waitForFunction(text => document.getElementById('ga-mid-row')?.textContent?.includes(text), id)
  expect(await page.isVisible('[data-tap="qwMidEdit"]')).toBe(false)
})
