// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { type ErrorLogEntry, qwErrPut, scrub } from './error_log.ts'

const log = (): ErrorLogEntry[] => JSON.parse(localStorage.getItem('qw_err_log') ?? '[]')

beforeEach(() => localStorage.clear())

// The quotes around an address stay, since the pattern stops at them. Seven digits are replaced,
// five are not.
test.each([
  ['cannot mail li.na@example.com now', 'cannot mail [email] now'],
  ['user "a@b.cn" is gone', 'user "[email]" is gone'],
  ['id 1234567 in row 12345', 'id [n] in row 12345'],
  ['one\n  two', 'one two'],
  [undefined, ''],
])('%j is kept as %j', (message, kept) => {
  expect(scrub(message)).toBe(kept)
})

// Scheme, host and query go, then the last 60 characters stay: of 71 here, the x and ten y are
// cut.
test.each([
  ['https://app.example.com/assets/main.js?v=3', 'assets/main.js'],
  ['capacitor://localhost/a/b.js', 'a/b.js'],
  [`x${'y'.repeat(70)}`, 'y'.repeat(60)],
  [undefined, ''],
])('of the script %j stays %j', (file, kept) => {
  qwErrPut('x', file, 'no number', 7)
  expect(log()[0]).toMatchObject({ f: kept, l: 0, c: 7 })
})

test('the 21st entry pushes out the oldest, and a damaged log starts anew', () => {
  localStorage.setItem('qw_err_log', '{"broken')
  for (let i = 1; i <= 21; i++) qwErrPut(`failure ${i}`)
  expect(log()).toHaveLength(20)
  expect(log()[0]!.m).toBe('failure 2')
})

// Each quote takes two characters in JSON, so the entry starts far above 300. Every cut of 20
// quotes saves 40, and after four cuts 120 quotes are left.
test('a message full of escapes is shortened until the entry fits', () => {
  qwErrPut('"'.repeat(200), 'a/b.js')
  expect(log()[0]!.m.length).toBeGreaterThan(60)
  expect(JSON.stringify(log()[0]).length).toBeLessThanOrEqual(300)
})
