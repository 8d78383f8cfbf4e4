import { expect, test } from 'vitest'
import { splashWanted } from './wanted.ts'

test('the sign-in splash opens for who must sign in, or has not skipped this version of it', () => {
  const cases: [Partial<Parameters<typeof splashWanted>[0]>, boolean][] = [
    [{ app: true, auth: { guestApp: true } }, true],
    [{ app: true, auth: { guestApp: true }, skipped: 1 }, false],
    [{ app: true, auth: { guestApp: true, ver: 2 }, skipped: 1 }, true],
    [{ app: true, auth: { guestApp: true, splash: false } }, false],
    [{ app: true, auth: { guestApp: true, splash: false }, asked: true }, true],
    [{ app: true, auth: { splash: false }, skipped: 9 }, true],
    [{ app: true, auth: {}, token: true }, false],
    [{ app: false, auth: {} }, false],
    [{ app: false, auth: {}, asked: true }, false],
    [{ app: false, auth: { guestWeb: false } }, true],
  ]
  for (const [given, shown] of cases) {
    const all = { app: false, auth: {}, token: false, skipped: 0, asked: false, ...given }
    expect(splashWanted(all), JSON.stringify(given)).toBe(shown)
  }
})
