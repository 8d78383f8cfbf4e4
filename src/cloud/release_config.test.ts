/*
 * Passes a raw release through `siteConfig`, then passes the result through again, which must
 * change nothing.
 */
import { expect, test } from 'vitest'
import { siteConfig } from './site_config.ts'

test('versions and addresses are kept only when they are sound', () => {
  const release = {
    ver: '3',
    android: { latest: ' v1.60.0', minVer: '1.2.3.4.5', url: ' HTTPS://a.com/x ', notes: 'a'.repeat(400) },
    ios: { latest: 2, url: 'https://a.com/"><b>', notes: {} },
    web: 'x',
  }
  const clean = siteConfig({ release })
  const none = { latest: '', minVer: '', url: '', notes: '', notesTw: '', notesEn: '' }
  // Five parts are one too many for `minVer`, and the quote in the iOS address rules it out, so
  // both become ''.
  expect(clean.release).toEqual({
    ver: 3,
    android: { ...none, latest: '1.60.0', url: 'HTTPS://a.com/x', notes: 'a'.repeat(300) },
    ios: { ...none, latest: '2' },
    web: { latest: '' },
  })
  expect(siteConfig(clean)).toEqual(clean)
})
