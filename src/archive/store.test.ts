// @vitest-environment happy-dom
import { beforeEach, describe, expect, test, vi } from 'vitest'

/** A device whose storage can be full or refuse. */
const disk = { texts: new Map<string, string>(), room: 0, refuses: (_key: string) => false, deaf: false }
/**
 * The cost of an entry is its key plus its text, in string length units: 'ab' with 'xyz' costs 5.
 * The check in `setItem` counts the same way, so a room worked out with `used()` is exact.
 */
const size = (texts: Iterable<[string, string]>) => Array.from(texts, ([key, text]) => key.length + text.length)
/**
 * `without` leaves out the entry that is about to be replaced, since its old text gives its room
 * back. An empty device counts as 0.
 */
const used = (without?: string) => size([...disk.texts].filter(([key]) => key !== without)).reduce((a, b) => a + b, 0)
/**
 * It reads `disk` anew on each call and keeps nothing itself, so a test may change the room or the
 * refusals halfway, also after the modules were loaded.
 */
const storage = {
  getItem(key: string) {
    if (disk.deaf) throw new Error('no answer')
    return disk.texts.get(key) ?? null
  },
  // With `key` this allows walking over the stored keys by index, as in a browser; `deaf` stops
  // neither of the two, only `getItem`.
  get length() {
    return disk.texts.size
  },
  key: (i: number) => [...disk.texts.keys()][i] ?? null,
  setItem(key: string, text: string) {
    // Both refusals throw before the map is touched, so the old text still stands afterwards. This
    // one is a plain error, and only the lack of room below has the name QuotaExceededError.
    if (disk.refuses(key)) throw new Error('refused')
    // With `room` set to `used()` an entry can still be replaced by a text of equal or shorter
    // length, while one more character, or a new key, is refused.
    if (used(key) + key.length + text.length > disk.room) throw new DOMException('full', 'QuotaExceededError')
    disk.texts.set(key, text)
  },
  removeItem: (key: string) => void disk.texts.delete(key),
}

/** The native shell's key-value store. */
const native = { texts: new Map<string, string>(), fails: false }
const preferences = {
  async get({ key }: { key: string }) {
    // The value is taken before the wait: what is set during the wait is not in the answer, just
    // as a slow reading would miss it. `fails` is looked at after the wait, so it counts as it
    // stands when the answer is due.
    const value = native.texts.get(key) ?? null
    await new Promise(done => setTimeout(done))
    if (native.fails) throw new Error('no answer')
    return { value }
  },
  set: async ({ key, value }: { key: string; value: string }) => void native.texts.set(key, value),
  remove: async ({ key }: { key: string }) => void native.texts.delete(key),
}
/** Lets everything run that was asked for: each step of it takes a turn. */
async function settled() {
  // One `get` of the native store takes one timer turn, so twenty turns leave room for a chain of
  // readings and writings. A longer chain would be cut short here.
  for (let turn = 0; turn < 20; turn++) await new Promise(done => setTimeout(done))
}

/**
 * Writes the session and calls no module. The tests that sign in after `load()` rely on the key of
 * the list being worked out from it at each access.
 */
const signIn = (id: string) => disk.texts.set('qc_auth', JSON.stringify({ token: 't', user: { id } }))
/**
 * Neither `rev` nor `updatedAt` is set unless `more` brings them, so two such charts with one id
 * have nothing that makes one the later version.
 */
const chart = (id: string, more = {}) => ({ id, name: id, cal: 'solar' as const, y: 1990, m: 3, d: 7, ...more })
/**
 * The default lets a key that is not stored count as an empty list.
 */
const ids = (text = '[]') => JSON.parse(text).map((record: { id: string }) => record.id)

/** The archive as it is after the page was loaded: what it remembers in memory starts anew. */
async function load() {
  // Only the modules are forgotten. `disk` and `native` belong to the test file and stay, so a
  // second `load()` in one test is the same device after a reload.
  vi.resetModules()
  // All are imported after the same reset and so share one set of module state: a port provided
  // through one of them is seen by the others.
  const modules = await Promise.all([
    import('./store.ts'),
    import('./change.ts'),
    import('./trash.ts'),
    import('./native_copy.ts'),
    import('./ports.ts'),
    import('./store_warning.ts'),
    import('./damage.ts'),
    import('./move_lists.ts'),
  ])
  // Spreading the modules into `Object.assign` loses their types, and the intersection gives them
  // back, so a test can take functions of several modules in one step.
  return Object.assign({}, ...modules) as (typeof modules)[0] &
    (typeof modules)[1] &
    (typeof modules)[2] &
    (typeof modules)[3] &
    (typeof modules)[4] &
    (typeof modules)[5] &
    (typeof modules)[6] &
    (typeof modules)[7]
}

// The fields are replaced and not the objects, because the fake stores above hold on to `disk` and
// `native` themselves. Room without end is the normal case; a test that needs a full device sets
// it.
beforeEach(() => {
  Object.assign(disk, { texts: new Map(), room: Number.POSITIVE_INFINITY, refuses: () => false, deaf: false })
  Object.assign(native, { texts: new Map(), fails: false })
  vi.stubGlobal('localStorage', storage)
  vi.stubGlobal('alert', vi.fn())
  // Without this global the code runs as in a plain browser. Tests about the native shell stub it
  // again themselves.
  vi.stubGlobal('Capacitor', undefined)
})

describe('writing', () => {
  test('each user has a list', async () => {
    const { ppSetRecords, ppGetRecords } = await load()
    ppSetRecords([chart('c1')])
    signIn('u1')
    expect(ppGetRecords()).toEqual([])
    ppSetRecords([chart('c2')])
    expect(ids(disk.texts.get('qingwu_charts@u1'))).toEqual(['c2'])
    expect(ids(disk.texts.get('qingwu_charts'))).toEqual(['c1'])
  })

  test('a full storage keeps the old list, says so, and nothing follows from the write', async () => {
    const { ppSetRecords, ppGetRecords, ppStoreWarn, addRecord, writes } = await load()
    const diff = vi.fn()
    ppSetRecords([chart('c1')])
    writes.provide({ diff })
    // No unit is left from here on. The list with c2 added is longer than the stored one and
    // cannot replace it.
    disk.room = used()
    expect(ppSetRecords([chart('c2'), chart('c1')])).toBe(false)
    expect(addRecord({ name: '张三' })).toBeUndefined()
    expect(ids(JSON.stringify(ppGetRecords()))).toEqual(['c1'])
    expect(ppStoreWarn.full).toBe(true)
    expect(diff).not.toHaveBeenCalled()
    disk.room = Number.POSITIVE_INFINITY
    // An empty list would have fitted before too. What counts is that a write that succeeds takes
    // the warning back.
    expect(ppSetRecords([])).toBe(true)
    expect(ppStoreWarn.full).toBe(false)
  })

  test('what a sync has brought finds no room: nobody is told that a change of theirs is lost', async () => {
    const { ppSetRecords, byItself } = await load()
    document.body.innerHTML = '<div id="app-toast"></div>'
    // Nothing is stored yet, so the room is 0 and any write fails.
    disk.room = used()
    expect(byItself(() => ppSetRecords([chart('c1')]))).toBe(false)
    expect(document.getElementById('app-toast')!.textContent).toContain('云端的新内容放不下')
  })

  // `withOne` in store.ts puts a single new record into the stored text only where the old one
  // occurs exactly once. Here the text of c2 also stands inside the `fixLog` of c1, so a plain
  // replacement could hit the wrong place, and the whole list has to be written instead.
  test('one chart that changes leaves the others as they are, also one that holds a copy of it', async () => {
    const { changeRecord, ppSetRecords, ppGetRecords } = await load()
    const inside = chart('c2', { name: '苏合' })
    ppSetRecords([chart('c1', { fixLog: [inside] }), inside, chart('c3')])
    for (const [id, name] of [
      ['c3', '白鹭'],
      ['c2', '青黛'],
      ['c3', '白芷'],
      ['c1', '顾'],
    ] as const) {
      changeRecord(id, old => ({ ...old, name }))
      // Compares letter by letter: a text put together by replacement must be the one that writing
      // the whole list would give, or the next search for a record in it would fail.
      expect(disk.texts.get('qingwu_charts')).toBe(JSON.stringify(ppGetRecords()))
      expect(ppGetRecords().find(record => record.id === id)!.name).toBe(name)
    }
    // The copy inside c1 keeps the old name, although c2 itself was renamed.
    expect(ppGetRecords()[0]!.fixLog).toEqual([inside])
  })

  test('the log sees the list as it was stored, also when records were changed in place', async () => {
    const { ppSetRecords, ppGetRecords, writes } = await load()
    ppSetRecords([chart('c1')])
    let seen: unknown
    // `before` and `after` are functions that parse their text when called. The old name can only
    // come from the stored text, since the record in memory is renamed before the write.
    writes.provide({ diff: (before, after) => void (seen = [before()[0]?.name, after()[0]?.name]) })
    const records = ppGetRecords()
    records[0]!.name = '张三'
    ppSetRecords(records)
    expect(seen).toEqual(['c1', '张三'])
  })

  test('what the storage cannot read for a moment is not taken for an empty list', async () => {
    const { ppSetRecords, ppGetRecords, ppChangeRecords, removeRecords, changeRecord, addRecord } = await load()
    ppSetRecords([chart('c1'), chart('c2')])
    disk.deaf = true
    // This reading fails and gives an empty list, which looks the same as having no charts.
    // `ppGetRecords` remembers the failure for the next `ppSetRecords`.
    const read = ppGetRecords()
    expect(removeRecords(new Set(['c1']))).toBe('refused')
    expect(changeRecord('c1', record => record)).toBeUndefined()
    expect(addRecord({})).toBeUndefined()
    // The callback would empty the list, but it is not even called when the list could not be
    // read.
    expect(ppChangeRecords(() => [])).toBe('refused')
    disk.deaf = false
    // `read` is empty, so the caller hands over c3 alone. As the last reading had failed,
    // everything stored counts as written since, and c1 and c2 are joined in front.
    ppSetRecords([chart('c3'), ...read])
    expect(ids(disk.texts.get('qingwu_charts'))).toEqual(['c1', 'c2', 'c3'])
  })

  test('who replaces the list keeps what others have written since it was read', async () => {
    const { ppSetRecords, ppGetRecords, changeRecord, addRecord, removeRecords } = await load()
    ppSetRecords([chart('c1'), chart('c2'), chart('c3'), chart('c4')])
    // Each record remembers the text it was read from, and `ppSetRecords` compares that text with
    // the present one to find what others did in between.
    const read = ppGetRecords()
    const { id } = addRecord({})!
    changeRecord('c2', record => ({ ...record, fav: true }))
    removeRecords(new Set(['c3']))
    read[0]!.name = '张三'
    // The caller renamed c1 and dropped c4, others added a chart, starred c2 and removed c3. All
    // five changes must hold: the new chart comes first, c3 does not return from the old reading,
    // and c4 is not brought back from the stored list.
    expect(ppSetRecords(read.filter(record => record.id !== 'c4'))).toBe(true)
    expect(ppGetRecords().map(({ id, name, fav }) => [id, name, fav])).toEqual([
      [id, undefined, undefined],
      ['c1', '张三', undefined],
      ['c2', 'c2', true],
    ])
  })

  test('many charts change in one write', async () => {
    const { ppSetRecords, ppSeeRecords, changeRecords, writes } = await load()
    ppSetRecords([chart('c1'), chart('c2', { rev: 4 }), chart('c3')])
    const qwChartFixKeep = vi.fn()
    writes.provide({ qwChartFixKeep })
    const set = vi.spyOn(storage, 'setItem')
    // Null leaves a chart as it is, so the second call finds nothing to do and does not write. The
    // id 'gone' belongs to no chart and is passed over.
    const star = () => changeRecords(['c1', 'c2', 'gone'], record => (record.fav ? null : { ...record, fav: true }))
    expect([star(), star()]).toEqual(['stored', 'unchanged'])
    expect(set).toHaveBeenCalledTimes(1)
    set.mockRestore()
    // A change counts `rev` up by one, from nothing to 1 and from 4 to 5. The chart that was not
    // asked for gets no `rev`.
    expect(ppSeeRecords().map(({ fav, rev }) => [fav, rev])).toEqual([
      [true, 1],
      [true, 5],
      [undefined, undefined],
    ])
    // After its own write the store keeps the records in memory instead of reading them again, so
    // they must equal what the text holds.
    expect(JSON.parse(disk.texts.get('qingwu_charts')!)).toEqual(ppSeeRecords())
  })

  test('every refusal is told, the first with what to do', async () => {
    const { ppSetRecords, addRecord } = await load()
    const PAGE =
      '<div id="app-dialog"><div class="ad-card"><i id="ad-corner"></i><i id="ad-title"></i><i id="ad-msg"></i><i id="ad-btns"></i></div></div><i id="app-toast"></i>'
    document.body.innerHTML = PAGE
    const said = () => document.body.textContent
    ppSetRecords([chart('c1')])
    disk.room = used()
    addRecord({})
    await settled()
    expect(said()).toContain('请清空回收站')
    // A fresh page removes the first message; otherwise the second check could be met by text that
    // was already there.
    document.body.innerHTML = PAGE
    addRecord({})
    await settled()
    expect(said()).toContain('这次改动没有存进本机')
    vi.stubGlobal('Capacitor', { isNativePlatform: () => true, Plugins: {} })
    disk.refuses = () => true
    document.body.innerHTML = PAGE
    addRecord({})
    await settled()
    expect(said()).toContain('这次改动没有保存')
  })

  // Two traps for reading a broken list: a name made of brackets and a quote, which must not count
  // as structure, and an inner object with an id of its own, which must not be taken for a chart.
  const whole = JSON.stringify([
    chart('c1', { name: '{"[' }),
    chart('c2', { notes: { events: [{ id: 'e1' }] } }),
    chart('c3'),
  ])
  // Each row has the stored text and the ids that must survive. Cutting 20 characters hits only
  // c3, the tear only c2, and without its first bracket the text still holds three whole charts.
  // The last text is valid JSON but no list, so nothing is read from it.
  test.each([
    ['cut off', whole.slice(0, -20), ['c1', 'c2']],
    ['torn in the middle', whole.replace('"name":"c2"', '"na'), ['c1', 'c3']],
    ['without its bracket', whole.slice(1), ['c1', 'c2', 'c3']],
    ['no list', '{}', []],
  ])(
    'of a damaged list what can be read lives on, the rest is kept, and the user is told: %s',
    async (_, text, left) => {
      disk.texts.set('qingwu_charts', text)
      // Sixty units are too few for a second copy of the whole text, so mending has to work with
      // little more than the room the damaged list takes.
      disk.room = used() + 60
      const { ppSeeRecords, mendLists, damageNote, removeRecords } = await load()
      expect(ppSeeRecords().map(record => record.id)).toEqual(left)
      mendLists()
      expect(ids(disk.texts.get('qingwu_charts'))).toEqual(left)
      const rest = [...disk.texts].find(([key]) => key.startsWith('qingwu_charts~damaged'))![1]
      // What was read must not be kept a second time in the rest. With three charts read the rest
      // has to be more than 80 units shorter than the damaged text; with none it may be up to 39
      // longer.
      expect(rest.length + left.length * 40).toBeLessThan(text.length + 40)
      expect(String(damageNote(left.length))).toContain(left.length ? '能读出来的都在这里' : '没有一条能读出来')
      disk.room = Number.POSITIVE_INFINITY
      expect(removeRecords(new Set(left))).toBe(left.length ? 'stored' : 'unchanged')
    },
  )

  test('odd records are put in order where they are read', async () => {
    const odd = [
      { ...chart('c1'), place: null, dist: null, np: { place: 5 }, rev: '3', gender: '0', dst: '0', y: '1990' },
      { ...chart('c2'), id: 17, name: { first: '三' }, gan: [1, 2], cal: 'sun', updatedAt: null },
      { ...chart('c3'), id: null, h: 'x', gender: '男', leap: 1, rels: '家人', unknown: { stays: true } },
    ]
    // The last two entries are no records at all and are dropped: five entries give three charts.
    disk.texts.set('qingwu_charts', JSON.stringify([...odd, null, 'text']))
    const { ppGetRecords, changeRecords, removeRecords } = await load()
    const birth = { cal: 'solar', y: 1990, m: 3, d: 7 }
    // Digits in a string become numbers, '0' for `dst` becomes false, and values that cannot be
    // used go without taking the chart along. A field the code does not know stays. `toEqual`
    // treats an undefined field like a missing one.
    expect(ppGetRecords()).toEqual([
      { ...birth, id: 'c1', name: 'c1', np: { prov: '', place: '', dist: '' }, rev: 3, gender: 0, dst: false },
      { y: 1990, m: 3, d: 7, id: '17' },
      { ...birth, id: expect.any(String), name: 'c3', gender: 1, leap: true, unknown: { stays: true } },
    ])
    // The third id was made up while reading. The changes and the deletion below look charts up by
    // these ids, so a later reading must come to the same ones.
    const all = ppGetRecords().map(record => record.id)
    expect(changeRecords(all, record => ({ ...record, fav: true }))).toBe('stored')
    expect(ppGetRecords().map(({ id, fav }) => id + fav)).toEqual(all.map(id => `${id}true`))
    expect(removeRecords(new Set(all))).toBe('stored')
  })

  test('two charts with one id both live on, and each can be deleted', async () => {
    disk.texts.set(
      'qingwu_charts',
      JSON.stringify([chart('c5', { name: 'a' }), chart('c5', { name: 'b' }), chart('c6')]),
    )
    const { ppGetRecords, removeRecords, ppGetTrash } = await load()
    // The second c5 gets a new id, and c6 is passed over because the third chart has it already.
    expect(ppGetRecords().map(record => record.id)).toEqual(['c5', 'c7', 'c6'])
    removeRecords(new Set(['c5']))
    expect(ppGetRecords().map(record => record.name)).toEqual(['b', 'c6'])
    expect(ppGetTrash().map(record => record.name)).toEqual(['a'])
  })

  test('charts saved in one millisecond get ids of their own, also next to deleted ones', async () => {
    vi.spyOn(Date, 'now').mockReturnValue(1_700_000_000_000)
    const { addRecord, removeRecords } = await load()
    const first = addRecord({ name: 'a' })!
    removeRecords(new Set([first.id]))
    // The first chart is already deleted, yet its id is not given out again, so it cannot clash
    // with the one in the trash. The last three characters are cut off and left open; the part
    // before them counts on by one for each chart.
    const ids = [first, addRecord({}), addRecord({})].map(record => record!.id)
    expect(ids.map(id => id.slice(0, -3))).toEqual(['c1700000000', 'c1700000001', 'c1700000002'])
    vi.restoreAllMocks()
  })
})

describe('deleting', () => {
  // `deletedAt` equals the number in the id, so a higher number means deleted later.
  const many = (n: number, from = 0) =>
    Array.from({ length: n }, (_, i) => chart(`c${from + i}`, { deletedAt: from + i }))

  test('the trash keeps 100, but all charts that were deleted together', async () => {
    const { ppSetRecords, removeRecords, ppGetTrash } = await load()
    // Reversed, the newest entry comes first, from c99 down to c0. One more makes 101, so c0 falls
    // out and c1 is the last.
    disk.texts.set('qingwu_charts_trash', JSON.stringify(many(100).reverse()))
    ppSetRecords(many(151, 200))
    removeRecords(new Set(['c200']))
    expect(ppGetTrash().length).toBe(100)
    expect(ppGetTrash()[0]?.id).toBe('c200')
    expect(ppGetTrash()[99]?.id).toBe('c1')
    // The clock jumps far ahead so that this deletion cannot share its millisecond with that of
    // c200. The 150 charts stay together beyond the limit of 100, and everything older goes.
    vi.spyOn(Date, 'now').mockReturnValue(5_000_000_000_000)
    removeRecords(new Set(many(150, 201).map(record => record.id)))
    expect(ppGetTrash().length).toBe(150)
    vi.restoreAllMocks()
  })

  test('in a full storage older entries make room, and without them the shorter list does', async () => {
    const { ppSetRecords, ppGetRecords, removeRecords, ppGetTrash } = await load()
    ppSetRecords(many(3))
    // The new trash needs 19 units for its key and some 70 for the chart, more than the 60 that
    // are free. It only fits because the list gets shorter in the same step.
    disk.room = used() + 60
    expect(removeRecords(new Set(['c0']))).toBe('stored')
    expect(ppGetTrash().map(record => record.id)).toEqual(['c0'])
    // Now there is no spare room, and the older entry c0 is given up for c1.
    disk.room = used()
    expect(removeRecords(new Set(['c1']))).toBe('stored')
    expect(ppGetTrash().map(record => record.id)).toEqual(['c1'])
    expect(ppGetRecords().map(record => record.id)).toEqual(['c2'])
  })

  test('a chart that the trash cannot take stays in the list', async () => {
    const { ppSetRecords, ppGetRecords, removeRecords, ppGetTrash } = await load()
    ppSetRecords(many(3))
    // Taking c1 out of the list would free 73 units, but a trash holding it needs at least 93, and
    // there are no older entries to drop.
    disk.room = used()
    expect(removeRecords(new Set(['c1']))).toBe('refused')
    expect(ppGetRecords().map(record => record.id)).toEqual(['c0', 'c1', 'c2'])
    disk.room = Number.POSITIVE_INFINITY
    // This time the trash has room and the list itself is refused. The trash must then be empty as
    // before, or the chart would be in both.
    disk.refuses = key => key === 'qingwu_charts'
    expect(removeRecords(new Set(['c1']))).toBe('refused')
    expect(ppGetTrash()).toEqual([])
  })

  test('for good, in a storage that has not even room for an empty trash', async () => {
    const { ppSetRecords, ppGetRecords, removeRecords, addRecord } = await load()
    ppSetRecords(many(3))
    disk.room = used()
    expect(removeRecords(new Set(['c1']))).toBe('refused')
    // With the second argument the chart skips the trash, so the list only gets shorter and fits.
    // The room this frees is enough for the new chart below.
    expect(removeRecords(new Set(['c1']), true)).toBe('stored')
    expect(addRecord({})).toBeDefined()
    expect(ppGetRecords().length).toBe(3)
  })

  test('a deletion that could not be written down for the cloud does not happen', async () => {
    const { ppSetRecords, ppGetRecords, removeRecords, cloud } = await load()
    ppSetRecords(many(3))
    cloud.provide({ syncOn: () => true })
    // Only the note of ids for the cloud is refused. The list could be written, but a deletion the
    // cloud never hears of must not be stored.
    disk.refuses = key => key === 'qc_pending_del'
    expect(removeRecords(new Set(['c1']))).toBe('refused')
    expect(ppGetRecords().length).toBe(3)
    disk.refuses = () => false
    removeRecords(new Set(['c1', 'c2']))
    // c1 stands here once, so the refused attempt has left nothing behind.
    expect(disk.texts.get('qc_pending_del')).toBe('["c1","c2"]')
  })

  test('charts come back out of the trash in one write', async () => {
    const { ppSetRecords, ppGetRecords, ppGetTrash, removeRecords, putBack } = await load()
    ppSetRecords([chart('c1'), chart('c2'), chart('c3')])
    removeRecords(new Set(['c1', 'c2']))
    // Two charts need more than 30 units in the list, so the trash has to give up its room in the
    // same write.
    disk.room = used() + 30
    expect(putBack(() => ppGetTrash().map(({ deletedAt: _, ...copy }) => copy))).toBe('stored')
    expect(ppGetRecords().map(({ id }) => id)).toEqual(['c1', 'c2', 'c3'])
    expect(ppGetTrash()).toEqual([])
    expect(putBack(() => [])).toBe('unchanged')
  })
})

describe('moving between the guest and a user', () => {
  // Names and not ids, because the tests below have two versions of a chart under one id.
  const names = (key: string) => JSON.parse(disk.texts.get(key) ?? '[]').map(({ name }: { name: string }) => name)

  test("the guest's lists join the user's, also without room for both, and come back", async () => {
    disk.texts.set('qingwu_charts', JSON.stringify([chart('c1', { name: 'newer', rev: 3 }), chart('c2'), chart('c3')]))
    disk.texts.set('qingwu_charts@u1', JSON.stringify([chart('c4'), chart('c1'), chart('c3', { name: 'mine' })]))
    disk.texts.set('qingwu_hepan', JSON.stringify([{ id: 'h1', name: 'a & b', people: [] }]))
    // Too little for the guest's lists to stand beside the joined ones: the old place has to be
    // given up as the new one is written.
    disk.room = used() + 20
    const { adoptLists, releaseLists } = await load()
    expect(adoptLists('u1')).toEqual(['qingwu_charts', 'qingwu_hepan'])
    // The guest's c1 has the higher `rev` and takes the place of the user's. For c3 neither side
    // has one, and the user's stays. What only the guest has, c2, comes last.
    expect(names('qingwu_charts@u1')).toEqual(['c4', 'newer', 'mine', 'c2'])
    expect(disk.texts.has('qingwu_charts')).toBe(false)
    releaseLists('u1')
    expect(names('qingwu_charts')).toEqual(['c4', 'newer', 'mine', 'c2'])
    expect(names('qingwu_hepan')).toEqual(['a & b'])
    expect([...disk.texts.keys()].filter(key => key.includes('@'))).toEqual([])
  })

  test("a list without room stays the guest's", async () => {
    disk.texts.set('qingwu_charts', JSON.stringify([chart('c1'), chart('c2')]))
    disk.refuses = key => key.includes('@')
    const { adoptLists } = await load()
    // The answer names the lists that have moved. After a refusal it is empty, and the same page
    // can try again later.
    expect(adoptLists('u1')).toEqual([])
    expect(names('qingwu_charts')).toEqual(['c1', 'c2'])
    disk.refuses = () => false
    expect(adoptLists('u1')).toEqual(['qingwu_charts'])
    expect(names('qingwu_charts@u1')).toEqual(['c1', 'c2'])
  })

  test('what came from the guest goes back as it was, and leaves the user theirs', async () => {
    const guests = {
      qingwu_charts: [chart('c3'), chart('c1', { name: 'newer', rev: 3, updatedAt: 4 }), chart('c2')],
      qingwu_charts_trash: [chart('c7')],
      qingwu_hepan: [{ id: 'h1', name: 'a & b', people: [] }],
    }
    // changed after the other, and less often: neither was made from the other
    const own = [chart('c4'), chart('c1', { name: 'older', rev: 2, updatedAt: 5 })]
    for (const [key, list] of Object.entries(guests)) disk.texts.set(key, JSON.stringify(list))
    disk.texts.set('qingwu_charts@u1', JSON.stringify(own))
    const { adoptLists, guestRecords, giveBack } = await load()
    // Has to be taken before the lists are joined, since afterwards the guest's entries can no
    // longer be told from the user's by looking at the lists.
    const before = guestRecords('u1')
    expect(before.n).toBe(4)
    adoptLists('u1')
    // The guest's c1 has the higher `rev` but the earlier time, so neither version replaces the
    // other: one takes the place in the list, and the other is added at the end with a mark in its
    // name.
    const all = ['c4', 'newer', 'c3', 'c2', 'older（另一版本）']
    expect(names('qingwu_charts@u1')).toEqual(all)
    // Giving back needs the guest's list to be written. When that fails, the user's joined list
    // must stay whole, or the charts would be in neither.
    disk.refuses = key => key === 'qingwu_charts'
    expect(giveBack('u1', before)).toBe(false)
    expect(names('qingwu_charts@u1')).toEqual(all)
    disk.refuses = () => false
    expect(giveBack('u1', before)).toBe(true)
    for (const [key, list] of Object.entries(guests)) expect(JSON.parse(disk.texts.get(key)!)).toEqual(list)
    expect(JSON.parse(disk.texts.get('qingwu_charts@u1')!)).toEqual(own)
    expect(names('qingwu_charts_trash@u1')).toEqual([])
  })

  test('what a deleted account says otherwise of a chart stays beside the later version, once', async () => {
    // c2 is the same in both accounts except for `rev` and `updatedAt`. That alone is no
    // difference worth a second copy, so only c1 appears twice below.
    const version = (name: string, rev: number, updatedAt: number) =>
      JSON.stringify([chart('c1', { name, rev, updatedAt }), chart('c2', { rev, updatedAt })])
    disk.texts.set('qingwu_charts@k3x9f0q2m7ab1cd', version('theirs', 2, 5))
    disk.texts.set('qingwu_charts@u1', version('mine', 7, 9))
    await load()
    // Imported after `load()` without another reset, so these modules share its ports, and what
    // `startArchive` plugs in is what the sign-in code finds.
    const { startArchive } = await import('./start.ts')
    const { nsAdopt, nsRelease } = await import('../cloud/namespace.ts')
    const { keepBrought, returnBrought } = await import('../cloud/brought.ts')
    startArchive()
    nsRelease('k3x9f0q2m7ab1cd')
    const all = ['mine', 'c2', 'theirs（另一版本）']
    // The second round shows that bringing the charts back after returning them gives the same
    // three, with no further copy.
    for (const _ of ['put back', 'brought again']) {
      nsAdopt('u1', true)
      expect(names('qingwu_charts@u1')).toEqual(all)
      returnBrought()
      expect([names('qingwu_charts'), names('qingwu_charts@u1')]).toEqual([
        ['theirs', 'c2'],
        ['mine', 'c2'],
      ])
    }
    nsAdopt('u1', true)
    keepBrought()
    // the guest's own charts are no such ones
    disk.texts.set('qingwu_charts', version('older', 1, 4))
    // Without the second argument an older version simply loses to the stored one, and the list
    // stays as it was.
    nsAdopt('u1')
    expect(names('qingwu_charts@u1')).toEqual(all)
  })

  test('their native copies follow, with what only those still hold', async () => {
    vi.stubGlobal('Capacitor', { isNativePlatform: () => true, Plugins: { Preferences: preferences } })
    // c9 exists only in the native copy, so adopting must read that copy before it is replaced or
    // removed.
    native.texts.set('qingwu_charts', JSON.stringify([chart('c1'), chart('c9')]))
    disk.texts.set('qingwu_charts', JSON.stringify([chart('c1')]))
    signIn('u1')
    const { adoptLists, releaseLists } = await load()
    adoptLists('u1')
    await settled()
    expect(names('qingwu_charts@u1')).toEqual(['c1', 'c9'])
    expect([...native.texts]).toEqual([['qingwu_charts@u1', disk.texts.get('qingwu_charts@u1')]])
    releaseLists('u1')
    await settled()
    expect([...native.texts]).toEqual([['qingwu_charts', disk.texts.get('qingwu_charts')]])
  })
})

describe('the native copy', () => {
  const KEY = 'qingwu_charts'
  // Runs after the outer `beforeEach`, which empties the native store and takes the shell away, so
  // each test here starts with a native copy and an empty web storage.
  beforeEach(() => {
    vi.stubGlobal('Capacitor', { isNativePlatform: () => true, Plugins: { Preferences: preferences } })
    native.texts.set(KEY, JSON.stringify([chart('c1'), chart('c2')]))
  })

  test('fills an empty list unchanged', async () => {
    const { ppHydrateFromNative } = await load()
    await ppHydrateFromNative()
    expect(disk.texts.get(KEY)).toBe(native.texts.get(KEY))
  })

  test('follows the list', async () => {
    const { addRecord, removeRecords } = await load()
    addRecord({})
    await settled()
    removeRecords(new Set(['c1']))
    await settled()
    expect(native.texts.get(KEY)).toBe(disk.texts.get(KEY))
    const { ppHydrateFromNative } = await load()
    // The copy lags behind and still has c1, as if the deletion had not reached it. Reading it
    // after a reload must not bring the chart back.
    native.texts.set(KEY, JSON.stringify([chart('c1')]))
    await ppHydrateFromNative()
    expect(ids(disk.texts.get(KEY))).not.toContain('c1')
  })

  test('of a cleared web view that did not answer brings its charts back later', async () => {
    native.fails = true
    const { addRecord } = await load()
    addRecord({})
    addRecord({})
    await settled()
    // The copy could not be read, so it holds charts this page does not know of. Writing the two
    // new ones over it would lose c1 and c2 for good.
    expect(ids(native.texts.get(KEY))).toEqual(['c1', 'c2'])
    const next = await load()
    next.addRecord({})
    await settled()
    native.fails = false
    await next.ppHydrateFromNative()
    // The first three are the charts added while the copy did not answer, over two page loads; the
    // old ones join behind them.
    expect(ids(disk.texts.get(KEY)).slice(3)).toEqual(['c1', 'c2'])
    next.removeRecords(new Set(['c2']))
    await settled()
    expect(native.texts.get(KEY)).toBe(disk.texts.get(KEY))
  })

  test.each(['before', 'while'])('a chart saved %s it is read stays, with all others', async when => {
    const { ppHydrateFromNative, addRecord } = await load()
    let reading: Promise<void> | undefined
    // Deliberately not awaited: the native store answers a timer turn later, so the chart below is
    // added while the reading is still under way.
    if (when === 'while') reading = ppHydrateFromNative()
    const { id } = addRecord({ name: '张三' })!
    await (reading ?? ppHydrateFromNative())
    await settled()
    expect(ids(disk.texts.get(KEY))).toEqual([id, 'c1', 'c2'])
    expect(native.texts.get(KEY)).toBe(disk.texts.get(KEY))
  })

  test('is not written over while it cannot be read', async () => {
    native.fails = true
    const { ppHydrateFromNative, addRecord } = await load()
    await ppHydrateFromNative()
    const first = addRecord({})!
    await settled()
    expect(ids(native.texts.get(KEY))).toEqual(['c1', 'c2'])
    native.fails = false
    // The next write tries the reading again, and only once c1 and c2 have joined is the copy
    // replaced.
    const second = addRecord({})!
    await settled()
    expect(ids(disk.texts.get(KEY))).toEqual([second.id, first.id, 'c1', 'c2'])
    expect(native.texts.get(KEY)).toBe(disk.texts.get(KEY))
  })

  test('holds all charts when the web view has no room for them', async () => {
    disk.refuses = () => true
    const { ppHydrateFromNative, addRecord } = await load()
    await ppHydrateFromNative()
    // The caller is told that the chart was not saved, yet `refused` in store.ts still hands the
    // list to the native copy, which may have room.
    expect(addRecord({ name: '张三' })).toBeUndefined()
    await settled()
    expect(ids(native.texts.get(KEY)).slice(1)).toEqual(['c1', 'c2'])
  })

  test("a guest's copy joins the list of who signs in", async () => {
    signIn('u1')
    disk.texts.set(`${KEY}@u1`, JSON.stringify([chart('c2', { name: 'mine' })]))
    const { ppHydrateFromNative } = await load()
    await ppHydrateFromNative()
    // c2 is on both sides without a `rev`, so the user's own stays, and only c1 is added. The
    // guest's copy goes once its charts are in the user's list and copy.
    expect(JSON.parse(disk.texts.get(`${KEY}@u1`)!).map((record: { name: string }) => record.name)).toEqual([
      'mine',
      'c1',
    ])
    expect(native.texts.get(`${KEY}@u1`)).toBe(disk.texts.get(`${KEY}@u1`))
    expect(native.texts.has(KEY)).toBe(false)
  })

  test("a guest's copy that finds no room stays where it is", async () => {
    signIn('u1')
    disk.texts.set(`${KEY}@u1`, JSON.stringify([chart('c3')]))
    disk.room = used()
    const { ppHydrateFromNative } = await load()
    await ppHydrateFromNative()
    // The guest's copy is the only place that holds these charts, so it may not be removed before
    // they are stored elsewhere.
    expect(ids(native.texts.get(KEY))).toEqual(['c1', 'c2'])
  })

  test("a guest's copy moves to a user without charts", async () => {
    signIn('u1')
    const { ppHydrateFromNative } = await load()
    await ppHydrateFromNative()
    expect(ids(disk.texts.get(`${KEY}@u1`))).toEqual(['c1', 'c2'])
    expect([...native.texts.keys()]).toEqual([`${KEY}@u1`])
  })
})
