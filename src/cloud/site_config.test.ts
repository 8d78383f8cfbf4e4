import { expect, test } from 'vitest'
import { type SiteConfig, siteConfig } from './site_config.ts'

test('keeps what is usable of each block', () => {
  const cases: [keyof SiteConfig, unknown, unknown][] = [
    ['auth', { guestApp: true, guestWeb: 'yes', ver: '3', token: 'x' }, { guestApp: true, ver: 3 }],
    ['auth', 'open', undefined],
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
