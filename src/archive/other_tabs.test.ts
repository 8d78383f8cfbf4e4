// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { isLater, type Kept } from './record.ts'

/**
 * One write on its way between tabs; a null value is a removal. `from` lets a tab know its own
 * write when it comes back.
 */
type Message = { key: string; value: string | null; from: Tab }

/** A tab as browsers have them: with a storage of its own, whose changes reach the others a while later. */
class Tab {
  here = new Map<string, string>()
  sent: Message[] = []
  coming: Message[] = []
  hear: (event: unknown) => void = () => {}

  getItem = (key: string) => this.here.get(key) ?? null
  setItem = (key: string, value: string) => this.put(key, value)
  removeItem = (key: string) => this.put(key, null)
  key = (i: number) => [...this.here.keys()][i] ?? null
  get length() {
    return this.here.size
  }

  private put(key: string, value: string | null) {
    set(this.here, key, value)
    this.sent.push({ key, value, from: this })
  }

  /** Another tab's change arrives, or the tab's own comes back. */
  receive({ key, value, from }: Message) {
    // The value has stood here since `put`, and browsers send no storage event to the tab that
    // wrote.
    if (from === this) return
    // what was written here meanwhile is on its way, and will stand
    const own = [...this.sent, ...this.coming].some(message => message.from === this && message.key === key)
    // An own write still in `sent` or `coming` comes later in the common order, so storing the
    // older value would leave this tab different from the others. The listener hears of it all the
    // same, and gets the text that the storage here does not show.
    if (!own) set(this.here, key, value)
    this.hear({ key, newValue: value, storageArea: this })
  }
}

const set = (map: Map<string, string>, key: string, value: string | null) =>
  value === null ? map.delete(key) : map.set(key, value)

async function open() {
  // Modules keep state of their own, such as timers and waiting lists, so each tab needs fresh
  // ones. The imports below follow a single reset and share their common modules; calls of `open`
  // must therefore come one after another.
  vi.resetModules()
  const tab = new Tab()
  const [change, store, combos, moves, tabs] = await Promise.all([
    import('./change.ts'),
    import('./store.ts'),
    import('./combos.ts'),
    import('./move_lists.ts'),
    import('./other_tabs.ts'),
  ])
  // All tabs share one window here. The storage listener is caught instead of registered, so that
  // `receive` can call that of one tab alone.
  const listen = vi.spyOn(window, 'addEventListener').mockImplementation((type, hear) => {
    if (type === 'storage') tab.hear = hear as () => void
  })
  tabs.watchOtherTabs()
  listen.mockRestore()
  return { tab, removed: new Set<string>(), ...change, ...store, ...combos, ...moves }
}

const SEEDS = 60

/** The same numbers for the same seed. */
function dice(seed: number) {
  // The seed stays below 2^31, so a roll lies between 0 and sides - 1. Seed 1 turns into
  // 1103527590, about 0.51 of the range, and a roll of 10 gives 5.
  return (sides: number) => {
    seed = (seed * 1_103_515_245 + 12_345) % 2_147_483_648
    return Math.floor((seed / 2_147_483_648) * sides)
  }
}

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

/** What the tabs do later, each with its own storage. */
function timers() {
  let waiting: { id: number; at: number; tab: unknown; run: () => void }[] = []
  let id = 0
  vi.stubGlobal('setTimeout', (run: () => void, ms = 0) => {
    // The storage of the tab that sets the timer is kept with it, since another tab's may be in
    // place when it runs.
    waiting.push({ id: ++id, at: Date.now() + ms, tab: localStorage, run })
    return id
  })
  vi.stubGlobal('clearTimeout', (old: number) => void (waiting = waiting.filter(timer => timer.id !== old)))
  // Moves the clock and runs what is due. A timer set during the run waits for the next call, even
  // without a delay. Afterwards the storage of the last timer's tab is in place, so callers choose
  // theirs again.
  return (ms: number) => {
    vi.setSystemTime(Date.now() + ms)
    const due = waiting.filter(({ at }) => at <= Date.now())
    waiting = waiting.filter(({ at }) => at > Date.now())
    for (const { tab, run } of due) {
      vi.stubGlobal('localStorage', tab)
      run()
    }
  }
}

type Page = Awaited<ReturnType<typeof open>>
interface Stored extends Kept {
  fav?: boolean
}

test('whatever two or three tabs do at the same time, all end up with all of it', async () => {
  vi.useFakeTimers({ now: 1_700_000_000_000, toFake: ['Date'] })
  for (let seed = 1; seed <= SEEDS; seed++) {
    const disk = new Map<string, string>()
    const roll = dice(seed)
    const random = vi.spyOn(Math, 'random')
    const pages: Page[] = []
    for (const number of seed % 3 ? [0.2, 0.7] : [0.2, 0.7, 0.4]) {
      // Whatever a tab draws while its modules load is fixed and differs from tab to tab. Later
      // draws come from the seeded dice, so a failing seed can be repeated.
      random.mockReturnValue(number)
      pages.push(await open())
    }
    random.mockImplementation(() => roll(1000) / 1000)
    const pass = timers()
    const added = new Set<string>()
    const starred = new Set<string>()
    /** The versions that were deleted. */
    const deleted = new Map<string, Kept>()

    const act = (page: Page) => {
      // sometimes in the same millisecond as another tab
      pass(roll(50))
      vi.stubGlobal('localStorage', page.tab)
      // nobody looks for what they have just deleted
      const shown = page.ppSeeRecords().filter(({ id }) => !page.removed.has(id))
      // With nothing shown the roll is 0 and finds no record, and the tab adds one instead.
      const record = shown[roll(shown.length)]
      const what = roll(5)
      if (what < 2 || !record) {
        const { id } = page.addRecord({ name: `${Date.now()}` })!
        expect(added.has(id), `seed ${seed}: two charts are ${id}`).toBe(false)
        added.add(id)
      } else if (what < 4) {
        page.changeRecord(record.id, old => ({ ...old, fav: true }))
        starred.add(record.id)
      } else {
        page.removeRecords(new Set([record.id]))
        page.removed.add(record.id)
        // Two tabs may delete different versions of one chart. The latest is kept, as a chart that
        // survives has to be later than that.
        const before = deleted.get(record.id)
        if (!before || isLater(record, before)) deleted.set(record.id, record)
      }
      page.cmbChange('db', list => [{ id: `d${Date.now()}`, people: [] }, ...list.slice(0, 2)])
    }
    // Takes the tab's oldest write to the disk and posts it to all tabs, its own included. This
    // gives the writes one common order, which `receive` relies on.
    const carry = ({ tab }: Page) => {
      const message = tab.sent.shift()
      if (!message) return
      set(disk, message.key, message.value)
      for (const other of pages) other.tab.coming.push(message)
    }
    const receive = ({ tab }: Page) => {
      vi.stubGlobal('localStorage', tab)
      const message = tab.coming.shift()
      if (message) tab.receive(message)
    }

    for (let step = 0; step < 200; step++) {
      const page = pages[roll(pages.length)]!
      // One step in ten acts, four carry and five receive, so tabs often work on lists that are
      // out of date.
      const what = roll(10)
      if (what === 0) act(page)
      else if (what < 5) carry(page)
      else receive(page)
    }
    // Ends after 30 rounds in a row, 150 ms of the clock, without a message under way. Timers run
    // first in each round, so a late write starts the count again.
    for (let rounds = 0, quiet = 0; quiet < 30; rounds++) {
      expect(rounds, `seed ${seed}: the tabs go on answering each other`).toBeLessThan(1000)
      pass(5)
      quiet = pages.some(({ tab }) => tab.sent.length + tab.coming.length > 0) ? 0 : quiet + 1
      pages.forEach(carry)
      pages.forEach(receive)
    }

    const stored = new Map(
      (JSON.parse(disk.get('qingwu_charts') ?? '[]') as Stored[]).map(record => [record.id, record]),
    )
    for (const id of added) {
      const record = stored.get(id)
      // a chart that one tab has deleted and another has changed lives on
      if (!deleted.has(id)) expect(record, `seed ${seed}: ${id} is lost`).toBeDefined()
      else if (record) expect(isLater(record, deleted.get(id)!), `seed ${seed}: ${id} is back`).toBe(true)
      if (record && starred.has(id)) expect(record.fav, `seed ${seed}: the star of ${id} is lost`).toBe(true)
    }
    vi.unstubAllGlobals()
    // Compares whole storages, which also covers the combos and any key left behind.
    for (const { tab } of pages) expect([...tab.here].sort()).toEqual([...disk].sort())
  }
})

test('what a busy tab has changed goes along when the list moves, and nowhere when it is taken off the device', async () => {
  vi.useFakeTimers({ now: 1_700_000_000_000, toFake: ['Date'] })
  const pages = [await open(), await open()] as const
  const [busy, other] = pages
  const pass = timers()
  const use = ({ tab }: Page) => vi.stubGlobal('localStorage', tab)
  // Delivers all writes and then lets 10 ms pass, twenty times over, so that answers to answers
  // arrive too.
  const exchange = () => {
    for (let i = 0; i < 20; i++) {
      const messages = pages.flatMap(({ tab }) => tab.sent.splice(0))
      for (const { tab } of pages) tab.coming.push(...messages)
      for (const page of pages) {
        use(page)
        while (page.tab.coming.length) page.tab.receive(page.tab.coming.shift()!)
      }
      pass(10)
    }
  }
  const lists = () => {
    const found = [...other.tab.here].filter(([key]) => key.startsWith('qingwu'))
    return Object.fromEntries(found.map(([key, text]) => [key, (JSON.parse(text) as Stored[]).map(({ fav }) => fav)]))
  }
  use(busy)
  const { id } = busy.addRecord({ name: '白鹭' })!
  exchange()

  // The change is not exchanged yet, and the other tab is left in place: what follows runs there
  // without knowing of it.
  const star = (fav: boolean) => {
    use(busy)
    busy.changeRecord(id, old => ({ ...old, fav }))
    use(other)
  }
  star(true)
  other.adoptLists('u1')
  // Written through the tab, so that the busy one hears of the sign-in as well.
  other.tab.setItem('qc_auth', JSON.stringify({ token: 't', user: { id: 'u1' } }))
  exchange()
  // The star was set under the guest's key and has to arrive under the user's, with no guest list
  // left over.
  expect(lists()).toEqual({ 'qingwu_charts@u1': [true] })

  star(false)
  // The list goes while a change to it is still under way; that change must bring back neither
  // this key nor the guest's.
  other.tab.removeItem('qingwu_charts@u1')
  other.tab.removeItem('qc_auth')
  exchange()
  expect(lists()).toEqual({})
})
