// @vitest-environment happy-dom
import jsQR from 'jsqr'
import { expect, test, vi } from 'vitest'

const host = vi.hoisted(() => ({ value: '' }))
vi.mock('../../cloud/shipped_config.ts', async original => ({
  ...(await original<object>()),
  SHARE_HOST: 'qw.example',
}))
vi.mock('../../cloud/share_host.ts', () => ({ qwShareHost: () => host.value }))
vi.mock('../sharing/share_links.ts', () => ({ qwShareFallback: () => 'https://qw.example/u/K7M2QD' }))

const { QWQR, qwQrSafe } = await import('./qr.ts')

/** The code as a reader sees it: 4 pixels to the module, and the rim that readers expect. */
function read(rows: readonly (readonly boolean[])[]): string | undefined {
  const side = (rows.length + 8) * 4
  const pixels = new Uint8ClampedArray(side * side * 4).fill(255)
  for (let i = 0; i < side * side; i++) {
    const [r, c] = [Math.floor(i / side / 4) - 4, Math.floor((i % side) / 4) - 4]
    if (rows[r]?.[c]) pixels.fill(0, 4 * i, 4 * i + 3)
  }
  return jsQR(pixels, side, side)?.data
}

test('codes of every size are read, and what is too long gets none', () => {
  const sizes = [
    ['', 21],
    ['a'.repeat(14), 21],
    ['a'.repeat(15), 25],
    ['五行木火土', 25],
    ['https://qw.example/s/7KQ2MWAB', 29],
    ['a'.repeat(62), 33],
    ['a'.repeat(84), 37],
  ] as const
  for (const [text, size] of sizes) {
    const rows = QWQR.make(text)!
    expect(rows).toHaveLength(size)
    expect(read(rows) ?? '').toBe(text)
  }
  expect(QWQR.make('a'.repeat(85))).toBeNull()
})

test('only share pages of ours get into a code', () => {
  const landing = 'https://qw.example/u/K7M2QD'
  const ours = ['https://qw.example', 'https://QW.example/s/7KQ2MW', 'https://a.qw.example/x?y=1']
  const others = [
    'http://qw.example/',
    'https://qw.example:8080/',
    'https://qw.example?x=1',
    'https://qw.example/a b',
    'https://me@qw.example/',
    'https://badqw.example/',
    'https://qw.example.evil.com/',
    'weixin://x',
    null,
    undefined,
  ]
  for (const address of ours) expect(qwQrSafe(address)).toBe(address)
  for (const address of others) expect(qwQrSafe(address)).toBe(landing)
  expect(qwQrSafe('https://share.test/s/1')).toBe(landing)
  host.value = 'share.test'
  expect(qwQrSafe('https://share.test/s/1')).toBe('https://share.test/s/1')
  expect(qwQrSafe('https://a.share.test/s/1')).toBe(landing)
})
