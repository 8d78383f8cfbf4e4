// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { loadS2t } from '../i18n/s2t.ts'
import { ENMAP } from '../i18n/text.ts'
import { qwFeat, qwFeatExempt, qwFeatLive, qwFeatOff, qwFeaturesI18n, qwFeatVisible } from './features.ts'
import { nick } from './nickname.ts'
import { NICKPOOL } from './nickpool.data.ts'
import { gates } from './ports.ts'
import { _normSupport, relTags, supportNow } from './service_config.ts'
import { present } from './test_service.ts'

beforeEach(() => {
  localStorage.clear()
  present(null)
})

test('off, live and shown are three questions', () => {
  gates.provide({ qwModOff: id => id === 'daily', qwAiPublic: () => false })
  const cases: [entry: object | null, off: boolean, live: boolean, visible: boolean][] = [
    [null, false, true, false],
    [{ id: 'x' }, false, true, true],
    [{ id: 'x', on: false }, true, false, false],
    [{ id: 'x', soon: true }, false, false, true],
    [{ id: 'x', pct: 0 }, false, false, false],
    [{ id: 'x', pct: '' }, false, true, true],
    [{ id: 'ai_x' }, false, true, false],
    [{ id: 'seal_album' }, false, true, false],
  ]
  for (const [entry, off, live, visible] of cases) {
    localStorage.setItem('qw_features', JSON.stringify({ items: entry ? [entry] : [] }))
    const id = (entry as { id?: string } | null)?.id ?? 'x'
    const found = qwFeat(id)
    expect([qwFeatOff(id), qwFeatLive(found), qwFeatVisible(found)], JSON.stringify(entry)).toEqual([
      off,
      live,
      visible,
    ])
  }
})

test('who joined early keeps what is switched off', () => {
  localStorage.setItem('qw_features', '{"items":[{"id":"x","on":false,"exemptBefore":"2026-03-01 08:00"}]}')
  for (const [joinedAt, keeps] of [
    ['2026-02-28 23:00', true],
    ['2026-03-01 00:00', false],
    ['', false],
  ] as const) {
    present('a', { joinedAt })
    expect([qwFeatExempt(qwFeat('x')), qwFeatOff('x')]).toEqual([keeps, !keeps])
  }
})

test('English texts come with the list', () => {
  const items = [
    { id: 'x', label: ' 印谱 ', labelEn: 'Old', sub: '每日' },
    { id: 'y', label: '印谱', labelEn: 'Seals' },
  ]
  localStorage.setItem('qw_features', JSON.stringify({ items }))
  qwFeaturesI18n()
  expect(ENMAP.get('印谱')).toBe('Seals')
})

test('everybody has a name', async () => {
  const { _nickPick, findNick } = await import('./nickname.ts')
  expect([2, 3, 4].map(n => NICKPOOL.filter(name => name.length === n).length)).toEqual([3264, 1369, 911])
  expect(new Set(NICKPOOL).size).toBe(5544)
  // its hash is the most negative number
  expect(_nickPick('polygenelubricants', NICKPOOL)).toBe(NICKPOOL[4160])

  expect(nick()).toBe('朋友')
  localStorage.setItem('qc_nick', '阿青')
  expect(nick()).toBe('阿青')
  present('a')
  expect(nick()).toBe('a')
  await findNick()
  expect(nick()).toBe(_nickPick('a@example.com', NICKPOOL))
  present('lin')
  await findNick()
  // a search for notes loads these tables on a simplified page, too
  await loadS2t()
  expect(nick()).toBe('听松君')
  present('a', { nickname: '小青' })
  expect(nick()).toBe('小青')
  present('b', { email: '' })
  expect(nick()).toBe('朋友')
})

test('tags from outside are cut, and dropped where they could break markup', () => {
  const list = [
    { v: ' 师长 ', en: 'Teacher', ic: 'book' },
    { v: '一二三四五六七八九', ic: 'Book1' },
    { v: '<b>', en: 'x' },
    { v: '客户', en: 'Client "A"' },
    { v: 3 },
    null,
  ]
  expect(relTags(list)).toEqual([
    { v: '师长', en: 'Teacher', ic: 'book' },
    { v: '一二三四五六七八', en: '' },
  ])
  expect(relTags(Array(20).fill({ v: '友' }))).toHaveLength(12)
  expect(relTags({ 0: { v: '友' } })).toEqual([])
})

test('a contact is offered as far as it can be reached', () => {
  const id = 'abcdefghij12345'
  const cases: [pub: unknown, img: string, on: boolean][] = [
    [{ on: true, wechatId: 'qingwu_88' }, '', true],
    [{ on: true, wechatId: 'wxid_abc123' }, '', false],
    [{ on: true, wechatId: 'qwd88' }, '', false],
    [{ on: true }, 'qr.png', true],
    [{ on: true }, '../x', false],
    [{ on: true, qrKind: 'group', qrAt: '2026-01-01 10:00' }, 'qr.png', true],
    ['{"on":true}', 'qr.png', true],
  ]
  for (const [pub, img, on] of cases) {
    const contact = _normSupport({ id, img, pub }, 'https://c')
    expect(contact.on, JSON.stringify(pub)).toBe(on)
    if (contact.img) expect(contact.imgView).toBe(`https://c/api/files/app_config/${id}/qr.png?thumb=0x600`)
    if (contact.qrKind === 'group') {
      const at = (text: string) => supportNow(contact, Date.parse(text)).on
      expect([at('2026-01-08T09:00'), at('2026-01-09T10:00')]).toEqual([true, false])
    }
  }
})
