/*
 * Pins the rules for text and links that come from the service: which lines of a notice are shown,
 * that markup in them stays text, how a date is shortened and which web addresses count as our
 * own. Where a result would depend on the clock, the language or the site's settings, the test
 * passes these in, so the cases give the same result on any day.
 */
import { expect, test } from 'vitest'
import type { Notice } from '../cloud/wire.ts'
import { isOwnPage } from './links.ts'
import { qwNtcBody, qwNtcDate, qwNtcPlain, qwNtcRich } from './texts.ts'

/**
 * The defaults come first, so a case names only the fields it is about.
 */
const notice = (more: Partial<Notice>) => ({ kind: 'system', title: '', body: '', startAt: '', ...more }) as Notice

test('a notice of the system leaves out what this user cannot have, and nothing else', () => {
  const points = ['· 记录按标签筛选', '• AI 小助理', ' · 合盘，即将推出']
  const body = (lines: string[], more = {}) => notice({ body: lines.join('\n'), ...more })
  // The assistant's point needs the flag, while the announced one is dropped either way. A heading
  // left without points goes with them. Other kinds are untouched, and so is a plain line that is
  // no point.
  const cases: [Notice, boolean, string][] = [
    [body(['更新了', ...points]), false, `更新了\n${points[0]}`],
    [body(['更新了', ...points]), true, `更新了\n${points[0]}\n${points[1]}`],
    [body(['谢谢你。', '已为你开通：', points[2]!]), true, '谢谢你。'],
    [body(['更新了', ...points], { kind: 'feature' }), false, ['更新了', ...points].join('\n')],
    [body(['即将推出：AI']), false, '即将推出：AI'],
  ]
  for (const [given, ai, shown] of cases) expect(qwNtcBody(given, ai, 'zh')).toBe(shown)
})

test('texts from outside stay texts', () => {
  // Bold must close on its own line, so the pair split by a line break keeps its asterisks.
  expect(String(qwNtcRich('**今天**<img src=x>**a\nb**'))).toBe('<b>今天</b>&lt;img src=x&gt;**a\nb**')
  expect(qwNtcPlain(' **今天**\n 好 ')).toBe('今天 好')
})

test('the date names the year when it is another one', () => {
  // Months count from zero: 5 is June.
  const now = new Date(2026, 5, 21)
  const date = (startAt: string, lang: 'zh' | 'en' = 'zh') => qwNtcDate(notice({ startAt }), now, lang)
  expect([date('2026-06-09 12:00:00'), date('2026-06-09T12:00:00', 'en')]).toEqual(['6 月 9 日', 'Jun 9'])
  // A text that is no date gives an empty one instead of an error.
  expect([date('2025-06-09 12:00:00'), date('soon')]).toEqual(['2025-06-09', ''])
})

test('web links lead to our own hosts only', () => {
  const hosts = ['app.example']
  for (const link of ['https://app.example', 'https://app.example/a/b?c=d#e'])
    expect(isOwnPage(link, hosts), link).toBe(true)
  const foreign = [
    'http://app.example/',
    'https://app.example:8080/',
    'https://app.example.evil/',
    'https://app.example@evil/',
    'https://evil/https://app.example',
    'javascript:alert(1)',
    'https://app.example/<b>',
    'https://www.app.example/',
  ]
  for (const link of foreign) expect(isOwnPage(link, hosts), link).toBe(false)
})
