// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

type Service = typeof import('./test_service.ts')
let cloud: Awaited<ReturnType<typeof freshPage>>
let service: Service['service']

/** The client as a page finds it that has just been opened; its memory is empty, the storage is not. */
async function freshPage() {
  // Modules keep their state for as long as they are registered. All imports below have to come
  // after this reset, so that they share one new set of modules.
  vi.resetModules()
  ;({ service } = await import('./test_service.ts'))
  const { QC } = await import('./qc.ts')
  const { gates, received } = await import('./ports.ts')
  // The ports are new with each page too, so the gate has to be provided again.
  gates.provide({ accepted: () => true })
  return { QC, received, ...(await import('./config_refresh.ts')) }
}

const SITE = 'langs holidays brand widget_feed picker shensha palette auth release notify fab poster shell share'.split(
  ' ',
)
/**
 * The order counts: the first test compares this list with the keys in the order in which the
 * request names them.
 */
const ALL = 'features tags daily expert naming telemetry ai home support'.split(' ').concat(SITE)
/**
 * Expects a decoded path; in an encoded one the quotes would be `%22` and nothing would match.
 */
const keysOf = (path: string) => Array.from(path.matchAll(/key="(\w+)"/g), ([, key]) => key!)
/**
 * The clock is a fake one, so waiting means moving it; the async variant also lets pending
 * promises run in between.
 */
const settled = () => vi.advanceTimersByTimeAsync(10)

/** Answers reads of configuration records; a key without a record is missing on the service. */
const store = (records: Record<string, object>) =>
  service(({ path }) => {
    const items = keysOf(path).flatMap(key => (records[key] ? [{ key, ...records[key] }] : []))
    return [200, { items }]
  })

beforeEach(async () => {
  localStorage.clear()
  // Takes away the `?preview=` that an earlier test may have left in the address.
  window.history.replaceState(null, '', '/')
  // Comes before the page is opened, so that times noted while it loads are from this clock as
  // well.
  vi.useFakeTimers({ now: 1e12 })
  cloud = await freshPage()
})
afterEach(() => void vi.useRealTimers())

test('the first start asks once for everything, and again when the page has been open for a while', async () => {
  const log = store(
    Object.fromEntries(ALL.map(key => [key, { enabled: true, pub: { live: { modules: [], items: [] } } }])),
  )
  cloud.startConfig()
  await settled()
  // The layout is part of the batch that is already under way, so this call must not add a request
  // to the log.
  await cloud.QC.loadLayout()
  expect(log.map(({ path }) => keysOf(path))).toEqual([ALL])
  expect(cloud.QC.telemetryEnabled()).toBe(true)
  vi.advanceTimersByTime(61_000)
  await cloud.qwCfgRefresh()
  expect(log.length).toBe(2)
  // After 61 s the keys are asked for again in another order, and without `tags`, `daily` and
  // `telemetry`. The refresh right after this one finds everything recent and sends nothing.
  expect(keysOf(log[1]!.path)).toEqual(['features', 'home', 'expert', 'naming', 'ai', 'support', ...SITE])
  await cloud.qwCfgRefresh()
  expect(log.length).toBe(2)
})

test('what shows a configuration is drawn when that has come, however slow the line', async () => {
  const { QC, received, startConfig } = cloud
  service(async () => {
    await new Promise(done => setTimeout(done, 8000))
    return [200, { items: [{ key: 'expert', enabled: true, pub: { title: { zh: '请教老师' } } }] }]
  })
  // Returns what `expertOn` says at the moment of drawing, which shows that the configuration was
  // in place before the callback ran.
  const drawn = vi.fn(() => QC.expertOn())
  received.provide({ expert: drawn })
  startConfig()
  // a button that was tapped meanwhile waits only for a while
  const tapped = QC.loadExpert(true, 4000)
  // The answer takes 8 s. At 4 s the tapped button gives up and gets the state known so far, which
  // is off; 5 s later, at 9 s, the answer has come and the drawing follows it.
  await vi.advanceTimersByTimeAsync(4000)
  expect((await tapped).on).toBe(false)
  await vi.advanceTimersByTimeAsync(5000)
  expect(drawn).toHaveLastReturnedWith(true)
})

test('without a service nothing is asked', async () => {
  const log = store({})
  cloud.QC.base = ''
  cloud.startConfig()
  await cloud.qwCfgRefresh()
  expect(log).toEqual([])
})

test('a read is answered from the batch only when it has all of it', async () => {
  const log = store({ home: { pub: {} }, ai: { pub: { x: 1 }, enabled: true } })
  const read = (query: string) => cloud.QC._req('GET', `/api/collections/app_config/records?${query}`, undefined, true)
  const filter = (...keys: string[]) => `filter=${encodeURIComponent(keys.map(key => `key="${key}"`).join(' || '))}`
  // The first read of `home` takes its answer out of the batch, so the second has to go to the
  // service. `tags` was in the batch but has no record there, and `other` was never part of it;
  // both are sent.
  const cases: [query: string, sent: boolean][] = [
    [`perPage=1&${filter('home')}`, false],
    [`perPage=1&${filter('home')}`, true],
    [`perPage=1&fields=key,pub&${filter('ai')}`, false],
    [`perPage=1&${filter('tags')}`, true],
    [`perPage=1&${filter('other')}`, true],
    [`perPage=01&${filter('daily')}`, true],
    [`perPage=1&sort=key&${filter('daily')}`, true],
    [`perPage=1&${filter('daily', 'none')}`, true],
  ]
  cloud.cfgPrefetch(['home', 'ai', 'tags', 'daily'])
  for (const [query, sent] of cases) {
    // Counted after the prefetch, so that the batch's own request is not taken for one of the
    // read.
    const before = log.length
    const answer = await read(query)
    expect(log.length > before, query).toBe(sent)
    if (query.includes('fields')) expect(answer).toMatchObject({ items: [{ key: 'ai', pub: { x: 1 } }] })
  }
  cloud.cfgPrefetch(['home'])
  // A batch that was never read is too old after 61 s, and the read goes out by itself.
  vi.advanceTimersByTime(61_000)
  const before = log.length
  await read(`perPage=1&${filter('home')}`)
  expect(log.length).toBe(before + 1)
})

test('a busy service is asked again after a while, twice at most', async () => {
  const log = service(() => [429])
  cloud.startConfig()
  await settled()
  expect(log.length).toBe(1)
  // The first repeat comes later than 4.9 s after the start has settled, and at the latest 10.2 s
  // after that.
  await vi.advanceTimersByTimeAsync(4_900)
  expect(log.length).toBe(1)
  await vi.advanceTimersByTimeAsync(10_200)
  expect(log.length).toBe(2)
  // Sorted, because a repeat has to name all the keys again but may do so in another order.
  expect(keysOf(log[1]!.path).sort()).toEqual([...ALL].sort())
  await vi.advanceTimersByTimeAsync(60_000)
  expect(log.length).toBe(3)
  // Ten more minutes bring no fourth request: the first one and two repeats are all.
  await vi.advanceTimersByTimeAsync(600_000)
  expect(log.length).toBe(3)
})

test('what was received holds for the next start, and through failures', async () => {
  store({
    auth: { pub: { guestApp: false } },
    shell: { enabled: false, pub: { rotate: true } },
    holidays: { enabled: false, pub: { on: ['cn'] } },
    home: { pub: { live: { modules: [{ id: 'paipan' }] } } },
    tags: { pub: { list: [{ v: '挚友' }], ver: 3 } },
    daily: { showQuote: false },
    expert: { pub: '{"title":{"zh":"专家"},"gets":{"zh":["一","","二"]}}' },
    features: { pub: { live: { items: [{ id: 'x', on: false }] } } },
  })
  cloud.startConfig()
  await cloud.QC.loadLayout()
  await settled()
  // Takes the page as an argument, so that the same questions can be put to this page and to the
  // one opened after it.
  const known = ({ QC }: typeof cloud) => [
    QC.siteCfg(),
    QC.authCfg().guestApp,
    QC.layout(),
    QC.tagsCfg(),
    QC.dailyCfg()?.showQuote,
    [QC.expertOn(), QC.expertText('title', 'tw'), QC.expertText('title', 'en'), QC.expertText('gets', 'zh')],
    [QC.namingOn(), QC.feat('x'), QC.feat('y'), QC.aiPub()],
  ]
  // Of the blocks that are switched off, `shell` is gone and `holidays` is left empty. Expert
  // texts arrive as JSON in a string: `tw` falls back to `zh`, `en` gives an empty text, and the
  // empty entry of `gets` is dropped.
  const all = [
    { auth: { guestApp: false }, holidays: { on: [], extra: {} } },
    false,
    { modules: [{ id: 'paipan' }] },
    { list: [{ v: '挚友', en: '' }], ver: 3 },
    false,
    [true, '专家', '', ['一', '二']],
    [false, { id: 'x', on: false }, null, { enabled: false, pub: {} }],
  ]
  expect(known(cloud)).toEqual(all)

  // The new page has an empty memory and gets no answer, so whatever it knows comes from the
  // storage.
  cloud = await freshPage()
  service(() => 'lost')
  cloud.startConfig()
  await cloud.qwCfgRefresh(true)
  expect(known(cloud)).toEqual(all)
  // Asking for the release does not fall back on what is stored; the caller learns that the line
  // is down.
  await expect(cloud.QC.fetchRelease()).rejects.toMatchObject({ offline: true })
})

test('home is as shipped once its layout was taken back, in all tabs, and stays as it is when an answer has none', async () => {
  const modules = [{ id: 'hepan', off: true }]
  const { QC, received } = cloud
  const shipped = QC.layout()
  const drawn = vi.fn()
  received.provide({ layout: drawn })
  store({ home: { pub: { live: { modules } } } })
  await QC.loadLayout()
  // None of these answers says that the layout was taken back; only a `home` record whose `pub` is
  // null does. A record without `pub` does not count as that.
  for (const answer of [[200, { items: [] }], [200, { items: [{ key: 'home' }] }], [200, {}], [500], 'lost'] as const) {
    service(() => answer)
    const loaded = QC.loadLayout()
    // Waits of the client run on the fake clock, so awaiting `loaded` without moving it could
    // hang.
    await vi.runAllTimersAsync()
    await loaded
    expect([QC.layout(), QC.layoutLive()], JSON.stringify(answer)).toEqual([{ modules }, { modules }])
  }
  expect(drawn).toHaveBeenCalledTimes(1)
  store({ home: { pub: null } })
  // another tab was told first
  localStorage.removeItem('qw_layout')
  // The page still has the old layout in memory and must notice the change although the storage is
  // empty already. The second load changes nothing, so the layout is drawn only once more.
  for (let i = 0; i < 2; i++) await QC.loadLayout()
  expect([QC.layout(), QC.layoutLive()]).toEqual([shipped, shipped])
  expect(drawn).toHaveBeenCalledTimes(2)
  // Now the old layout is known from the storage alone, and has to be removed there too, or it
  // would be back at the next start.
  localStorage.setItem('qw_layout', JSON.stringify({ modules }))
  cloud = await freshPage()
  store({ home: { pub: null } })
  await cloud.QC.loadLayout()
  expect([localStorage.getItem('qw_layout'), cloud.QC.layoutLive()]).toEqual([null, shipped])
})

test('a draft is shown to who asks for it, and never stored', async () => {
  const home = { live: { modules: [{ id: 'paipan' }] }, draft: { modules: [{ id: 'ai' }] } }
  const brand = { name: '青梧道', draft: { name: '新名' } }
  window.history.replaceState(null, '', '/?preview=layout&preview=brand')
  store({ home: { pub: home }, brand: { pub: brand } })
  await cloud.QC.loadLayout()
  await cloud.QC.loadSiteCfg()
  expect([cloud.QC.layout(), cloud.QC.layoutLive(), cloud.QC._layoutPreview]).toEqual([home.draft, home.live, true])
  // The version 1e9 is this test's clock in seconds: 1e12 ms / 1000.
  expect(cloud.QC.brand()).toMatchObject({ name: '新名', ver: 1e9 })
  // `layouts` is not `layout`, so no draft is asked for. Nothing is loaded on this page either: a
  // draft showing here would have come from the storage.
  window.history.replaceState(null, '', '/?preview=layouts')
  cloud = await freshPage()
  expect(cloud.QC.layout()).not.toEqual(home.draft)
  expect(cloud.QC.siteCfg()?.brand?.name).toBe('青梧道')
})

test('the newest versions are fetched anew and kept', async () => {
  store({ auth: { pub: {} }, release: { pub: { web: { latest: 'v1.2' } } } })
  await cloud.QC.loadSiteCfg()
  store({ release: { pub: { web: { latest: '1.3' } } } })
  // Version `v1.2` is known already, yet the service is asked again and its answer replaces it.
  expect((await cloud.QC.fetchRelease())?.web.latest).toBe('1.3')
  expect((await freshPage()).QC.releaseCfg()?.web.latest).toBe('1.3')
  // `cloud` is still the first page, while `service` now belongs to the one opened a line above. A
  // release that is switched off also clears the version known before.
  store({ release: { enabled: false, pub: {} } })
  expect(await cloud.QC.fetchRelease()).toBeNull()
  expect(cloud.QC.releaseCfg()).toBeNull()
})
