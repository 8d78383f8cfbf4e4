/*
 * Checks `QW_APP` and `QW_LOCAL` for a table of addresses and devices. Both are constants worked
 * out while `mode.ts` loads, so `modeOf` first forgets the loaded modules, then puts a fake
 * `window` in place, and only then imports. In any other order a case would see the result of an
 * earlier one. The stubs and modules are cleared again after each test.
 */
import { afterEach, expect, test, vi } from 'vitest'

afterEach(() => {
  vi.unstubAllGlobals()
  vi.resetModules()
  vi.useRealTimers()
})

async function modeOf(address: string, { native = false, preview = 0 } = {}) {
  const { protocol, hostname, search } = new URL(address)
  vi.resetModules()
  vi.stubGlobal('window', {
    location: { protocol, hostname, search },
    localStorage: { getItem: (key: string) => (key === 'qw_pv' ? JSON.stringify({ exp: preview }) : null) },
    Capacitor: { isNativePlatform: () => native },
  })
  return import('./mode.ts')
}

test('app mode: in the native shell, or asked for where previews are allowed', async () => {
  const soon = Date.now() + 60_000
  const cases: [string, Parameters<typeof modeOf>[1], app: boolean, local: boolean][] = [
    ['https://qw.example/', {}, false, false],
    ['https://qw.example/?app=1', {}, false, false],
    ['https://qw.example/?app=1', { preview: soon }, true, false],
    ['https://qw.example/?app=1', { preview: soon - 120_000 }, false, false],
    ['https://qw.example/?app=10', { preview: soon }, false, false],
    ['http://localhost:4173/?x=1&app=1', {}, true, true],
    ['http://[::1]/?app=1', {}, true, true],
    ['http://192.168.1.5:4173/?app=1', {}, false, true],
    ['https://localhost/', { native: true }, true, false],
    ['https://localhost/?app=0', { native: true }, false, false],
  ]
  for (const [address, device, app, local] of cases) {
    const { QW_APP, QW_LOCAL } = await modeOf(address, device)
    expect([QW_APP, QW_LOCAL], `${address} ${JSON.stringify(device)}`).toEqual([app, local])
  }
})
