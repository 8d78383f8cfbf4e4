import { expect, test } from 'vitest'
import { qwChartKey, qwRqSnap } from '../../src/reading/chart_key.ts'
import { pillarsText, readingInput } from '../../src/reading/input.ts'
import { sql } from '../store/sql.ts'
import { testService } from '../testing.ts'

const BORN = { name: '李<b>', gender: 1, cal: 'solar', y: 1990, m: 5, d: 17, h: 8, mi: 30 } as const
const CHART = readingInput(
  {
    gz4: ['庚午', '辛巳', '乙酉', '庚辰'],
    gender: 1,
    hu: false,
    birthYear: 1990,
    luck: [{ gz: '壬午', startAge: 8, startYear: 1997 }],
  },
  { year: 2026, gan: '丙', zhi: '午' },
  { name: BORN.name, showAnhe: false, famousMatch: null },
)
const INPUT = qwRqSnap(BORN)
const chartKey = qwChartKey(INPUT)
const ABOUT = {
  kind: 'generate',
  reportType: 'baojie',
  chartKey,
  chartName: '李',
  fileName: '',
  client: 'web',
  recId: 'c1',
  input: INPUT,
  pillars: pillarsText(CHART),
  appVersion: '1.0',
}
const REQUEST = { ...ABOUT, cv: '1.40.0', confirm: true, chart: CHART, sig: '漫溯工坊 · 青梧道' }

const service = await testService()

test('a chart is read once, kept, and found again', async () => {
  const { token } = await service.person('a@example.com')
  const generate = (more = {}) => service.call('POST /report/generate', { ...REQUEST, ...more }, token)
  const status = (pillars: string) =>
    service.call(`GET /report/status?chartKey=${chartKey}&pillars=${encodeURIComponent(pillars)}`, undefined, token)

  expect((await generate({ confirm: false })).body.error).toBe('need_confirm')
  expect((await status(ABOUT.pillars)).body).toEqual({})
  const both = await Promise.all([generate(), generate()])
  expect(both.map(({ body }) => body.stored).sort()).toEqual([false, true])
  const { reportId, data } = both[0].body
  expect(both[1].body.reportId).toBe(reportId)
  expect(data.GAN_IMG).toHaveLength(10)
  expect((await generate({ confirm: false })).body).toMatchObject({ ok: true, reportId, stored: false })
  expect((await status(ABOUT.pillars)).body).toEqual({ generated: { reportId } })
  // cast by another rule the same birth has other pillars
  expect((await status('庚午 辛巳 甲申 庚辰')).body).toEqual({})

  const kept = await service.call(`GET /report/item?id=${reportId}`, undefined, token)
  expect(kept.body).toMatchObject({ id: reportId, chartKey, chartName: '李', pillars: ABOUT.pillars, fmt: 'html' })
  expect(kept.body.contentText).toContain('李&lt;b&gt;')
  expect(kept.body.contentText).toContain('乙酉')
  expect(kept.body.contentText).toContain('.bj-cover {')

  const { token: other } = await service.person('b@example.com')
  expect((await service.call(`GET /report/item?id=${reportId}`, undefined, other)).body.error).toBe('no_content')
  const log = await service.call('GET /api/collections/report_log/records?filter=stored=true', undefined, token)
  expect(log.body.items).toMatchObject([{ kind: 'generate', recId: 'c1', stored: true, input: INPUT }])
  expect(log.body.items[0]).not.toHaveProperty('content')
})

test('a chart that is none is refused', async () => {
  const { token } = await service.person('c@example.com')
  for (const wrong of [{ gans: ['<'] }, { zhis: CHART.zhis.slice(1) }, { daYun: [{ gz: '<i>' }] }, { year: '2026' }]) {
    const chart = { ...CHART, ...wrong }
    expect((await service.call('POST /report/generate', { ...REQUEST, chart }, token)).body.error).toBe('bad_chart')
  }
})

test('exports are logged; one chart only so often a day', async () => {
  const { token } = await service.person('d@example.com')
  const consume = (key: string) => service.call('POST /report/consume', { ...ABOUT, chartKey: key }, token)
  for (let i = 0; i < 20; i++) await consume(chartKey)
  expect((await consume(chartKey)).body.error).toBe('reexport_limit')
  expect((await consume('another')).status).toBe(200)
  // whatever the caller names them
  let refused = 0
  for (let i = 0; i < 45; i++) if ((await consume(`made up ${i}`)).body.error === 'log_limit') refused++
  expect(refused).toBe(6)
  service.pass(86_400_000)
  expect((await consume(chartKey)).status).toBe(200)
})

test('requests go to the desk, at most three at a time', async () => {
  const { token } = await service.person('e@example.com')
  const chart = { gans: ['庚', '辛', '乙', '庚'], zhis: ['午', '巳', '酉', '辰'], dayGan: '乙', gender: 1, hu: true }
  const request = {
    contactType: 'phone',
    contact: '+86（138）0013-8000',
    question: '换工作？',
    agree: true,
    lang: 'en',
    plat: 'web',
    chart,
  }
  const ask = (more = {}) => service.call('POST /expert/request', { ...request, ...more }, token)

  expect((await ask()).body.error).toBe('off')
  await service.store.all(sql`update app_config set enabled = true where key = 'expert'`)
  expect((await ask({ agree: false })).body.error).toBe('agree_required')
  expect((await ask({ contact: '12345' })).body.error).toBe('bad_contact')
  expect((await ask({ question: '？'.repeat(201) })).body.error).toBe('too_long')
  expect((await ask()).body).toEqual({ ok: true, within: '3 business days' })
  const letter = service.letters.at(-1)!
  expect(letter.to).toBe('desk')
  expect(letter.text).toContain('+8613800138000')
  expect(letter.text).toContain('庚午 辛巳 乙酉 — · 乾造')
  expect(letter.text).toContain('平台：web')

  // also from another device the same is the same request
  const count = service.letters.length
  expect((await ask({ plat: 'ios', lang: 'zh' })).status).toBe(200)
  expect(service.letters.length).toBe(count)
  await ask({ question: '搬家？' })
  await ask({ question: '读书？' })
  expect((await ask({ question: '远行？' })).body.error).toBe('quota')
  expect((await ask()).status).toBe(200)
  service.pass(3 * 86_400_000)
  expect((await ask({ question: '远行？' })).status).toBe(200)
})

test('files go to an address, when it may get them', async () => {
  const { token } = await service.person('f@example.com')
  const send = (more: Record<string, string> = {}, text = '%PDF-1.4') => {
    const form = new FormData()
    const fields = { kind: 'report_pdf', name: '青梧道时间局深度解读_李', to: 'friend@example.com', ...more }
    for (const [name, value] of Object.entries(fields)) form.append(name, value)
    form.append('file', new Blob([text]), 'file')
    return service.call('POST /mail/export', form, token)
  }
  expect((await send()).body.error).toBe('need_verify')
  await service.store.all(sql`update users set verified = true`)
  expect((await send({ to: 'a friend' })).body.error).toBe('bad_to')
  expect((await send({}, '<html>')).body.error).toBe('bad_file')
  expect((await send({}, '')).body.error).toBe('empty')
  expect((await send({}, `%PDF-${'x'.repeat(6 * 1024 * 1024)}`)).status).toBe(413)
  expect((await send()).body).toEqual({ ok: true, to: 'friend@example.com' })
  const sent = () => service.letters.at(-1)!.file
  expect(sent()).toMatchObject({ name: expect.stringMatching(/^qingwu-reading-\d{8}\.pdf$/), type: 'application/pdf' })
  await send({ to: 'F@example.com' })
  expect(sent()!.name).toBe('青梧道时间局深度解读_李.pdf')
  // the same file to the same address is on its way already
  const count = service.letters.length
  await send()
  expect(service.letters.length).toBe(count)
  for (let i = 0; i < 4; i++) await send({}, `%PDF-1.4 ${i}`)
  expect((await send({}, '%PDF-1.4 4')).body).toMatchObject({
    error: 'limit',
    reason: 'export_rcpt_cap',
    retryAfter: 86_400,
  })
  expect((await send({ kind: 'records_csv', to: 'other@example.com' }, 'a,b')).status).toBe(200)
})
