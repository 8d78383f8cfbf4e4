/**
 * What there is to read today: what the service has chosen, else what the app's own tables have for this date. What came
 * from the service holds for its day, also without a network.
 */
import { loadOnce } from '../../base/load_once.ts'
import { asRecord, local } from '../../base/storage.ts'
import { ymd } from '../../calendar/date_text.ts'
import { type Day, dayNumber, localDay } from '../../calendar/dates.ts'
import { mod } from '../../calendar/ganzhi.ts'
import { qwCfgRefresh } from '../../cloud/config_refresh.ts'
import { QC } from '../../cloud/qc.ts'
import { ApiError, ask } from '../../cloud/request.ts'
import type { ContentItem, ContentKind } from '../../cloud/wire.ts'
import { type ContentEntry, itemOf } from './items.ts'
import type { Seeds } from './seeds.ts'

// ---- The app's own tables ----

let seeds: Seeds | null = null
export const loadSeeds = loadOnce(async () => {
  seeds = (await import('./seeds.ts')).SEEDS
})

const EPOCH = dayNumber(2026, 1, 1)
/** Days since the first of 2026. */
const dayIndex = ({ y, m, d }: Day) => dayNumber(y, m, d) - EPOCH

/** The one at a place, which may lie past either end; null while the tables are not there. */
export function seedAt(k: ContentKind, place = dayIndex(localDay())): ContentEntry | null {
  const list = seeds?.[k] ?? []
  if (!list.length) return null
  const pos = mod(place, list.length)
  return { k, pos, n: list.length, item: list[pos]!, from: 'seed' }
}

/** The place of an id, or -1. */
export const seedIndex = (k: ContentKind, id: string) => seeds?.[k].findIndex(item => item.id === id) ?? -1

// ---- The service ----

const PATIENCE = 4000

/** Whoever has switched a kind off there wants its cards gone: the layout that says so is read at once. */
let offAt = Number.NEGATIVE_INFINITY

async function asked(k: ContentKind, call: Promise<unknown>): Promise<Found | null> {
  try {
    const answer = asRecord(await call)
    const item = itemOf(k, answer.item)
    return item && { item, pos: Number(answer.pos) || 0, n: Number(answer.n) || 0, raw: answer.item }
  } catch (error) {
    const off = error instanceof ApiError && error.status === 404 && error.refusal === 'off'
    if (off && Date.now() - offAt >= 60_000) {
      offAt = Date.now()
      void qwCfgRefresh(true)
    }
    return null
  }
}

interface Found {
  item: ContentItem
  pos: number
  n: number
  /** As it came. */
  raw: unknown
}

const HOW = { asGuest: true, once: true, patience: PATIENCE }

/** Null when there is none, or no answer within 4 s. */
export const askItem = (k: ContentKind, id: string) => asked(k, ask('GET /content/item', { k, id }, HOW))
export const askAt = (k: ContentKind, pos: number) => asked(k, ask('GET /content/at', { k, pos }, HOW))

// ---- Today's ----

const KEYS: Readonly<Record<ContentKind, string>> = { read: 'qw_ct_read', word: 'qw_ct_word' }
const FRESH = 600_000
const APART = 60_000

const kept = (k: ContentKind) => asRecord(local.readJson(KEYS[k]))

const busy = new Map<ContentKind, Promise<boolean>>()
const lastAsked = new Map<ContentKind, number>()

/** Asks for today's item, not too often unless forced; true when another one is stored now. Never fails. */
export function refresh(k: ContentKind, force = false): Promise<boolean> {
  const d = ymd(localDay())
  const now = Date.now()
  const since = (at: unknown) => {
    const passed = now - Number(at || Number.NEGATIVE_INFINITY)
    // a clock that was ahead has put it into the future
    return passed < 0 ? Number.POSITIVE_INFINITY : passed
  }
  const before = kept(k)
  if (!QC.base || (!force && before.d === d && since(before.at) < FRESH)) return Promise.resolve(false)
  const running = busy.get(k)
  if (running) return running
  if (!force && since(lastAsked.get(k)) < APART) return Promise.resolve(false)
  lastAsked.set(k, now)
  const asking = asked(k, ask('GET /content/today', { k, d }, HOW)).then(found => {
    busy.delete(k)
    if (!found) return false
    const { pos, n, raw: item } = found
    const old = kept(k)
    const same = old.d === d && JSON.stringify(old.item) === JSON.stringify(item)
    return local.writeJson(KEYS[k], { d, pos, n, item, at: now }) && !same
  })
  busy.set(k, asking)
  return asking
}

/** Today's item. Without the app's own tables it may be missing though they have one. */
export function today(k: ContentKind): ContentEntry {
  const d = ymd(localDay())
  const { d: of, pos, n, item } = kept(k)
  const known = of === d ? itemOf(k, item) : null
  if (known) return { k, d, pos: Number(pos) || 0, n: Number(n) || 0, item: known, from: 'net' }
  return { ...(seedAt(k) ?? { k, pos: -1, n: 0, item: null, from: 'none' }), d }
}
