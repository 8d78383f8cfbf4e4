import { expect, test } from 'vitest'
import { type SiteConfig, siteConfig } from './site_config.ts'

test('keeps what is usable of each block', () => {
  const cases: [keyof SiteConfig, unknown, unknown][] = [
    ['auth', { guestApp: true, guestWeb: 'yes', ver: '3', token: 'x' }, { guestApp: true, ver: 3 }],
    ['auth', 'open', undefined],
    [
      'auth',
      { brandMs: ' 2500.6 ', regPhone: 'optional', brandStyle: 'g', captcha: true },
      { brandMs: 2501, regPhone: 'optional' },
    ],
    ['auth', { brandMs: -20, brandVer: 0 }, { brandMs: 0 }],
    [
      'auth',
      { captcha: { on: 1, prefix: ' ab ', sceneId: 'a b' } },
      { captcha: { on: false, provider: 'aliyun', mode: 'risk', region: 'cn', prefix: 'ab', sceneId: '' } },
    ],
    [
      'holidays',
      {
        on: ['cn', 'hk', 'cn', 'China'],
        extra: {
          cn: {
            2026: {
              off: [
                ['2-30', '10-1', '节', 'Day', 9],
                ['10-1', '9-30', 'x', 'x'],
                ['1-1', '1-2', 1, 'x'],
              ],
            },
            26: {},
          },
          tw: { 2026: { off: [] } },
        },
      },
      { on: ['cn', 'hk'], extra: { cn: { 2026: { off: [['02-30', '10-01', '节', 'Day']], work: [] } } } },
    ],
    ['widget_feed', { ver: 12, ttl: '900000' }, { ver: '12', ttl: 604_800 }],
    ['notify', { ver: 0, on: 'true' }, { ver: 1, on: false }],
    ['notify', { on: true, hosts: ['a.example', 'b.example/x', 7] }, { ver: 1, on: true, hosts: ['a.example'] }],
    [
      'poster',
      {
        formats: [{ id: 'long', order: 5, on: false }, 'wide', 'wide'],
        def: { theme: 'ink' },
        footerLine: { zh: ' 一  二 ' },
      },
      {
        ver: 1,
        formats: [
          { id: 'long', on: false, order: 5 },
          { id: 'wide', on: true, order: 1 },
          { id: 'square', on: true, order: 2 },
          { id: 'tall', on: true, order: 3 },
        ],
        themes: ['ink', 'paper', 'seal'].map(id => ({ id, on: true })),
        def: { format: 'square', theme: 'ink' },
        footerLine: { zh: '一 二', tw: '', en: '' },
        showMemberId: true,
        showQr: true,
      },
    ],
    ['brand', { ver: 2 }, undefined],
    ['langs', { list: ['tw', 'fr', 'tw', 'zh'], def: 'en' }, { list: ['tw', 'zh'], def: 'tw' }],
    ['langs', { list: [] }, undefined],
    ['palette', { list: ['wood', 'wood', 'x'], def: 'fire' }, { list: ['wood', 'mix', 'jieqi'] }],
    [
      'palette',
      { list: ['wood'], seen: ['jieqi'], mix: { list: ['hehe'], def: 'suiri' } },
      { seen: ['jieqi'], list: ['wood'], mix: { list: ['hehe'] } },
    ],
    [
      'palette',
      { def: 'jieqi', accent: { wood: { light: '#aabbcc', dark: 'red' }, fire: 'x' } },
      { accent: { wood: { light: '#AABBCC' } } },
    ],
    ['share', { host: ' https://Go.Example.com/x?y ' }, { host: 'go.example.com' }],
    ['share', { host: 'localhost' }, undefined],
    ['share', { host: '-a.com' }, undefined],
    ['shell', { rotate: 'true' }, { rotate: false }],
    ['picker', { year: 'time', month: 1 }, { year: 'time', month: 'stem', day: 'stem', hour: 'stem' }],
    [
      'fab',
      { items: ['ai', { k: 'ai' }, { k: 'paipan', on: false }, { k: 'A b' }, null] },
      {
        ver: 1,
        style: 'stack',
        items: [
          { k: 'ai', on: true },
          { k: 'paipan', on: false },
        ],
      },
    ],
    [
      'shensha',
      { ver: 7, variants: { kui: 2, 'x y': 'a' }, ext: { a1: true, b: 1 }, order: ['a1', 'a1', '1a'] },
      { ver: '7', variants: { kui: '2' }, ext: { a1: true }, order: ['a1'] },
    ],
  ]
  for (const [key, block, clean] of cases) {
    const site = siteConfig({ [key]: block })
    expect(site[key], `${key} ${JSON.stringify(block)}`).toEqual(clean)
    expect(siteConfig(site)).toEqual(site)
  }
})

test('brand texts are single lines without markup, cut to their length', () => {
  const { brand } = siteConfig({ brand: { name: ` 青\n<b>${'梧'.repeat(30)}`, tPaipan: '起盘', tPreviewEn: '' } })
  expect(brand).toMatchObject({ name: `青b${'梧'.repeat(18)}`, nameTw: '', tPaipan: '起盘' })
  expect(brand).not.toHaveProperty('tPreviewEn')
})

test('names from outside do not reach the prototype', () => {
  const site = siteConfig(
    JSON.parse(
      '{"shensha":{"variants":{"__proto__":"x"},"ext":{"__proto__":true}},"__proto__":{"auth":{"guestApp":true}}}',
    ),
  )
  expect(site).toEqual({ shensha: { ver: '' } })
})
