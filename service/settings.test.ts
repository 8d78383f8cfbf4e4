import { expect, test } from 'vitest'
import { withoutAddresses } from './log.ts'
import { readSettings } from './settings.ts'

test('settings that cannot work are named in one sentence, before anything begins', () => {
  const cases = {
    PORT: ['http', '70000', '1.5'],
    DATABASE_URL: ['localhost:4435/x', 'mysql://u@h/d'],
    SMTP_URL: ['mail.example', 'https://mail.example'],
    PUBLIC_URL: ['app.example'],
    AI_URL: ['localhost:8080/v1'],
  }
  for (const [name, values] of Object.entries(cases))
    for (const value of values) expect(() => readSettings({ [name]: value }), value).toThrow(name)
  // a socket has no host
  expect(readSettings({ DATABASE_URL: 'postgresql:///qingwu', PORT: ' ' })).toMatchObject({ port: 4173 })
})

test('beside a proxy only this machine can call, unless HOST says otherwise', () => {
  const host = (env: Record<string, string>) => readSettings(env).host
  expect([host({}), host({ BEHIND_PROXY: '1' }), host({ BEHIND_PROXY: '1', HOST: '10.0.0.2' })]).toEqual([
    undefined,
    '127.0.0.1',
    '10.0.0.2',
  ])
})

test('the log keeps where something failed, and no address of anybody', () => {
  const failed =
    '550 <li.na+x@mail.example.cn>: unknown\n at send (file:///srv/node_modules/@hono/node-server/dist/index.mjs:1)'
  expect(withoutAddresses(failed)).toBe(failed.replace('li.na+x@mail.example.cn', '…@…'))
})
