import { expect, test } from 'vitest'
import { DAY } from '../http/times.ts'
import { testService } from '../testing.ts'

const { app, call, person, pass } = await testService()

const page = async (path: string, language = 'zh-CN,zh;q=0.9,en;q=0.8') => {
  const answer = await app.request(path, { headers: { 'Accept-Language': language } })
  return { status: answer.status, text: await answer.text(), type: answer.headers.get('Content-Type') }
}

test('a short link is the same for the same thing, and opens a page that leads there', async () => {
  const { record } = await person('sender@example.com')
  const params = { jq: 'dahan', y: 2027, ref: record.shareCode }
  const made = await call('POST /share/link', { kind: 'jq', params, lang: 'zh', plat: 'web' })
  const again = await call('POST /share/link', {
    kind: 'jq',
    params: { ref: record.shareCode, y: '2027', jq: 'dahan' },
  })
  expect(again.body).toEqual(made.body)
  expect(made.body.url).toMatch(/^\/s\/[2-9A-HJKMNP-Z]{8}$/)
  const code = made.body.url.slice(3)
  expect((await call(`GET /share/resolve/${code}?sc=1`)).body).toEqual({ ok: true, kind: 'jq', params })

  const opened = await page(made.body.url)
  expect(opened).toMatchObject({ status: 200, type: 'text/html; charset=utf-8' })
  expect(opened.text).toContain('大寒 · 2027')
  expect(opened.text).toContain(`href="/?jq=dahan&amp;ref=${record.shareCode}&amp;y=2027"`)
  const english = await page(made.body.url, 'en-GB,en')
  expect(english.text).toContain('Open QingWu Dao')
  expect(english.text).toContain('&amp;y=2027&amp;lang=en"')
  expect((await page(`/u/${record.shareCode.toLowerCase()}`, 'zh-TW')).text).toContain('分享碼')
})

test('links that nobody knows lead to the app all the same', async () => {
  for (const path of ['/s/ABCDEFGH', '/u/ABCDEF', '/s/%3Cscript%3E']) {
    expect(await page(path)).toMatchObject({ status: 404, text: expect.stringContaining('href="/"') })
  }
  expect((await call('GET /share/resolve/ABCDEFGH')).status).toBe(404)
})

test('a link carries nothing but what it may', async () => {
  for (const params of [{ ref: '"><script>' }, { jq: 'a b' }, { y: 3000 }]) {
    expect((await call('POST /share/link', { kind: 'jq', params })).status).toBe(400)
  }
  const odd = await call('POST /share/link', { kind: 'constructor' })
  expect((await page(odd.body.url)).text).toContain('一位朋友请你来坐坐')
  const { body } = await call('POST /share/link', { kind: 'invite', params: { name: 'x' } })
  expect((await call(`GET /share/resolve/${body.url.slice(3)}`)).body.params).toEqual({})
})

test('a referrer is named once, within a week, by code or link, and is never oneself', async () => {
  const friend = await person('friend@example.com')
  const late = await person('late@example.com')
  const claim = (who: typeof friend, ref: string) => call('POST /ref/claim', { ref }, who.token)
  const code = friend.record.shareCode
  pass(7 * DAY - 1000)
  const fresh = await person('fresh@example.com')
  expect((await claim(fresh, 'ZZZZZZ')).body.error).toBe('ref_not_found')
  expect((await claim(fresh, fresh.record.shareCode)).body.error).toBe('ref_self')
  const { body } = await call('POST /share/link', { kind: 'invite', params: { ref: code } })
  const taken = await claim(fresh, `https://share.example${body.url}`)
  expect(taken.body).toEqual({ ok: true, referrer: code, referredBy: friend.record.id })
  expect((await claim(fresh, code)).body.error).toBe('ref_already')
  pass(2000)
  expect((await claim(late, code)).body.error).toBe('ref_window_closed')

  const mine = await call('GET /ref/mine', undefined, friend.token)
  expect(mine.body).toMatchObject({ ok: true, count: 1, list: [{ at: expect.stringMatching(/^\d{4}-\d\d-\d\d$/) }] })
  expect((await call('GET /ref/mine', undefined, late.token)).body).toEqual({ ok: true, count: 0, list: [] })
})
