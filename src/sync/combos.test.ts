// @vitest-environment happy-dom
/** Saved comparisons on several devices: histories made by dice, as for charts (`histories.test.ts`). */
import { afterAll, expect, test, vi } from 'vitest'
import type { ComboRecord } from '../archive/ports.ts'
import type { ComboRow } from '../cloud/wire.ts'
import { type ComboMerge, mergeCombos } from './combo_merge.ts'
import { Cloud, Device, enter, leave, openPage, type Page, signIn, World } from './test_devices.ts'

/**
 * Each test puts a fresh world and cloud in place of these, so `enter` is handed functions that
 * return the present ones. `network` stays the same object throughout, and only its `trouble` is
 * changed.
 */
let world = new World(0)
let cloud = new Cloud()
const network = { trouble: 0 }
enter(
  () => world,
  () => cloud,
  network,
)
afterAll(() => void vi.unstubAllGlobals())

/**
 * A failure names its seed. With SEED=17 and HISTORIES=1 only that history is played again;
 * without them the seeds 1 to 60 run.
 */
const FIRST = Number(process.env.SEED ?? 1)
const COUNT = Number(process.env.HISTORIES ?? 60)

/**
 * The defaults here, in `row` and in `seen` agree on revision 1 and time 5. A case therefore
 * spells out only what differs, and an untouched combo counts as already known to the cloud.
 */
const combo = (id: string, more: Partial<ComboRecord> = {}): ComboRecord => ({
  id,
  people: [],
  rev: 1,
  updatedAt: 5,
  ...more,
})
/**
 * The name and the cursor differ from what `combo` gives, so a merged result shows which side each
 * part came from.
 */
const row = (cid: string, more: Partial<ComboRow> = {}): ComboRow => ({
  id: `r${cid}`,
  owner: 'a',
  cid,
  kind: 'duibi',
  rev: 1,
  cupd: 5,
  deleted: false,
  data: { id: cid, people: [], name: 'there', cursor: 2000 },
  ...more,
})
const seen = new Map([['a', { rev: 1, cupd: 5 }]])

// Each case gives the list here, the rows of the cloud, the marks, and the part of the merge that
// matters. A `list` of null means that nothing is to be written here. A change that survives a
// deletion must get above it: revision 2 here against a deletion with revision 2 becomes 3. Of two
// combos with the same `sig`, the one of time 9 stays, and the row of time 5 is to be deleted.
test.each<[string, ComboRecord[], ComboRow[], object, Partial<ComboMerge>]>([
  ['new on this device', [combo('a')], [], {}, { list: null, toPush: [{ id: 'a', row: null }] }],
  [
    'changed there: this device goes on looking at its own year',
    [combo('a', { cursor: 1990 })],
    [row('a', { rev: 2 })],
    { seen },
    { list: [combo('a', { name: 'there', cursor: 1990, rev: 2, mt: 5 })], toPush: [] },
  ],
  [
    'changed on both: the newer one wins',
    [combo('a', { rev: 3 })],
    [row('a', { rev: 2 })],
    { seen },
    { list: null, toPush: [{ id: 'a', row: row('a', { rev: 2 }) }] },
  ],
  ['deleted there', [combo('a')], [row('a', { rev: 2, deleted: true })], { seen }, { list: [], toPush: [] }],
  [
    'deleted there, changed here',
    [combo('a', { rev: 2 })],
    [row('a', { rev: 2, deleted: true })],
    { seen },
    { list: [combo('a', { rev: 3 })], toPush: [{ id: 'a', row: row('a', { rev: 2, deleted: true }) }] },
  ],
  [
    'deleted there, while the change that was sent from here was refused',
    [combo('a', { rev: 2 })],
    [row('a', { rev: 2, cupd: 9, deleted: true, past: '1,5 ' })],
    { seen, sent: () => [{ rev: 2, cupd: 5 }] },
    { list: [combo('a', { rev: 3 })] },
  ],
  [
    'an answer that is older than what is known',
    [combo('a', { rev: 2 })],
    [row('a')],
    { seen: new Map([['a', { rev: 2, cupd: 5 }]]) },
    { list: null, toPush: [{ id: 'a', row: row('a') }] },
  ],
  [
    'saved for the same people on two devices',
    [combo('a', { sig: 'x', updatedAt: 9 })],
    [row('b', { data: { id: 'b', people: [], sig: 'x' } })],
    {},
    { list: null, toPush: [{ id: 'a', row: null }], toDelete: [row('b', { data: { id: 'b', people: [], sig: 'x' } })] },
  ],
])('%s', (_, list, rows, marks, wanted) => {
  // Marks that a case leaves out are empty. `toMatchObject` looks only at the fields named in
  // `wanted`, so a case without `toDelete` says nothing about deletions.
  expect(mergeCombos(list, rows, { seen: new Map(), sent: () => [], ...marks })).toMatchObject(wanted)
})

test('a comparison that the cloud does not take holds back no other, and is told once', async () => {
  // The toast is the only element of the page, so the text of the body is exactly the message
  // shown.
  document.body.innerHTML = '<p id="app-toast"></p>'
  world = new World(1)
  cloud = new Cloud()
  let asked = 0
  // Bound and kept before `answer` is replaced: the replacement passes all calls but those for c3
  // on to it, and would otherwise call itself.
  const take = cloud.answer.bind(cloud)
  cloud.answer = call => {
    if (call.body.cid !== 'c3') return take(call)
    asked++
    // This has to be a refusal that concerns one record. `send` throws other errors on, which ends
    // the run and would leave the rest unsent.
    return [413, { message: 'too large' }]
  }
  const page = await openPage(world, new Device(1, 0))
  await world.act(page, () => signIn(page, 'strict'))
  // Twelve are fewer than the 60 rows that one run writes, and c3 stands among others that must
  // still get through.
  const list = Array.from({ length: 12 }, (_, n) => combo(`c${n}`, { updatedAt: 20 - n }))
  await world.act(page, () => page.app.cmbChange('db', () => list))
  await world.pass(60_000)
  expect(cloud.rows).toHaveLength(list.length - 1)
  expect(document.body.textContent).toBe('这条记录太大，只存在本机')
  document.body.innerHTML = ''
  // Another sync is asked for while c3 is unchanged. `changeOf` finds its version among the
  // refused ones and makes no write of it, so `asked` stays at 1.
  await world.act(page, () => void page.app.qcSyncIfStale(0))
  await world.pass(60_000)
  expect(asked).toBe(1)
  leave(page)
})

/** Answers how many times something was sent. */
async function live(seed: number): Promise<number> {
  // what a page remembers of one history must not reach into the next
  const user = `a${seed}`
  world = new World(seed)
  cloud = new Cloud()
  // Taken from the seed and not from the dice, so any five seeds in a row include one such
  // history.
  cloud.old = seed % 5 === 0
  const { roll } = world
  const pages: Page[] = []
  network.trouble = 0
  // Even seeds have two devices, odd ones three. All of them sign in while the network is still
  // without trouble.
  for (let n = 1; n <= 2 + (seed % 2); n++) {
    const page = await openPage(world, new Device(n, [0, 40_000, -3_600_000][roll(3)]!))
    pages.push(page)
    await world.act(page, () => signIn(page, user))
  }
  await world.pass(10_000)
  network.trouble = [0, 20, 50][roll(3)]!
  /** Each text that somebody has typed, with the people whom it is about. */
  const typed = new Map<string, string>()
  /** Texts that somebody has written over or deleted, having seen them. */
  const [replaced, deleted] = [new Set<string>(), new Set<string>()]
  // Between 10 and 39 steps, each by one device that the dice choose.
  for (let step = 10 + roll(30); step > 0; step--) {
    const page = pages[roll(pages.length)]!
    await world.act(page, () => {
      const { app, device } = page
      // Of ten results, 0 to 3 add a comparison, 4 and 5 delete one, 6 only moves its cursor, and
      // 7 to 9 write a new text. An empty list always gets a new one, as there is no `old`.
      const what = roll(10)
      const now = Date.now()
      app.cmbChange('db', list => {
        const at = roll(list.length)
        const old = list[at]
        if (!old || what < 4) {
          // With just 30 signs, devices often save one for the same people independently, which
          // the merge has to bring down to one.
          const sig = `s${roll(30)}`
          // `typed` grows with each new text, so its size makes ids and names unique: the fifth
          // text, if added on device 2, is d2x4.
          const id = `d${device.n}x${typed.size}`
          typed.set(id, sig)
          return [combo(id, { name: id, sig, createdAt: now, updatedAt: now }), ...list]
        }
        if (what < 6) {
          deleted.add(String(old.name))
          return list.filter(record => record !== old)
        }
        // Neither `rev` nor `updatedAt` moves here. `contentOf` leaves the cursor out, so this
        // alone marks nothing as changed, and the comparison at the end ignores it too.
        if (what < 7) return list.map(record => (record === old ? { ...old, cursor: 1900 + roll(200) } : record))
        const name = `${old.id} ${typed.size}`
        typed.set(name, old.sig!)
        replaced.add(String(old.name))
        const next = { ...old, name, rev: (old.rev ?? 0) + 1, updatedAt: now }
        return [next, ...list.filter(record => record !== old)]
      })
    })
    // 10 ms is shorter than the usual delay of 1500 ms before a sync, so changes pile up; the
    // longer pauses let syncs come in between.
    await world.pass([10, 2000, 20_000][roll(3)]!)
  }
  network.trouble = 0
  await world.pass(60_000)
  let before = -1
  // Goes round all devices until a whole round has written nothing to the cloud. Starting from -1
  // makes the first round certain. Devices that keep answering each other's writes fail at the
  // limit of 12.
  for (let round = 0; before !== cloud.writes; round++) {
    expect(round, `seed ${seed}: the devices go on sending`).toBeLessThan(12)
    before = cloud.writes
    for (const page of pages) {
      await world.act(page, () => void page.app.qcSyncIfStale(0))
      await world.pass(40_000)
    }
  }
  const brief = ({ id, name, rev }: { id: unknown; name?: unknown; rev?: number }) => `${id} ${name} ${rev}`
  const rows = cloud.rows.filter(there => (there as ComboRow).kind && !there.deleted)
  const there = rows.map(({ cid, data, rev }) => brief({ id: cid, name: data?.name, rev })).sort()
  for (const { device } of pages) {
    // Read from the disk of the device, under the key of this user, so that what was really stored
    // is compared.
    const here = JSON.parse(device.disk.get(`qingwu_duibi@${user}`) ?? '[]') as ComboRecord[]
    expect(here.map(brief).sort(), `seed ${seed}, device ${device.n}`).toEqual(there)
  }
  const signs = rows.map(({ data }) => String(data?.sig))
  expect(new Set(signs).size, `seed ${seed}: one for the same people`).toBe(signs.length)
  // there is one for all people for whom there was any, unless somebody has deleted one as it was last
  const last = [...typed].filter(([text]) => !replaced.has(text))
  // If d1x0 was rewritten as "d1x0 1", only the second text counts as last. When that one was
  // deleted, its sign may be missing from the cloud; the sign of any other last text must be
  // there.
  const gone = new Set(last.filter(([text]) => deleted.has(text)).map(([, sig]) => sig))
  const lost = last.map(([, sig]) => sig).filter(sig => !gone.has(sig) && !signs.includes(sig))
  expect(lost, `seed ${seed}: nothing is lost`).toEqual([])
  for (const page of pages) leave(page)
  return cloud.writes
}

test(
  'whatever happens, all devices end up with the same comparisons',
  async () => {
    let sent = 0
    for (let seed = FIRST; seed < FIRST + COUNT; seed++) sent += await live(seed)
    // Histories in which nothing was ever sent would agree trivially, so at least one write is
    // required.
    expect(sent).toBeGreaterThan(0)
  },
  60_000 + 200 * COUNT,
)
