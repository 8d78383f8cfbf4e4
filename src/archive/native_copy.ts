/**
 * The copy of the chart lists in the phone's own key-value store. It outlives a cleared web view, and then brings the charts
 * back. A copy that has not been read is never replaced: it may hold more than the list here.
 */
import { asRecord, local } from '../base/storage.ts'
import { isLeftToGuest } from '../cloud/brought.ts'
import { session } from '../cloud/session.ts'
import { capPlugin, type Plugin } from '../shell/bridge.ts'
import { CHARTS, keyOf, type Put, readList, recordsOf, TRASH, writeLists } from './list_store.ts'
import { isLater, joinRecords, type Kept } from './record.ts'
import { redrawRecords } from './redraw.ts'

const LISTS = [TRASH, CHARTS]

/**
 * The copies that this page has read. A mark beside the list says the same to the next page, and is cleared together with
 * the list.
 */
const read = new Set<string>()
const mark = (key: string) => `${key}~copied`
const isRead = (key: string) => read.has(key) || local.read(mark(key)) === '1'

/** The list has lost something: its copy is to be read again before it is replaced. */
export function distrustCopy(key: string): void {
  read.delete(key)
  local.remove(mark(key))
}

/** Written lists that have not reached their copies yet. */
const waiting = new Map<string, Put<string>>()
/** Keys whose copies are being read. */
const running = new Map<string, Promise<void>>()
let timer: ReturnType<typeof setTimeout> | undefined

/** Sends a written list to its copy, after the present turn. */
export function mirrorList(put: Put<string>): void {
  if (!capPlugin('Preferences')) return
  waiting.set(put.key, put)
  clearTimeout(timer)
  timer = setTimeout(sendWaiting)
}

function sendWaiting(): void {
  const store = capPlugin('Preferences')
  if (!store) return
  for (const { key, text } of waiting.values()) {
    if (running.has(key)) continue
    if (isRead(key)) {
      waiting.delete(key)
      set(store, key, text).catch(ignore)
    } else void takeBack(store, key)
  }
}

/** At the start of the app: brings back what the copies hold and the web view has lost. Never fails. */
export async function ppHydrateFromNative(): Promise<void> {
  const store = capPlugin('Preferences')
  if (!store) return
  for (const list of LISTS) {
    const key = keyOf(list)
    if (!isRead(key) || !readList(list).length) await takeBack(store, key)
  }
  const user = session()?.user?.id
  if (user && !isLeftToGuest(user)) await ppNativeAdopt(store)
}

/** Joins the guest's copies to the lists of who is signed in, and removes them. Never fails. */
async function ppNativeAdopt(store: Plugin): Promise<void> {
  for (const list of LISTS) await moveCopy(store, list.name, keyOf(list))
}

/** Joins a list's copy to it, once at a time. After a failure the next write tries again. */
function takeBack(store: Plugin, key: string): Promise<void> {
  const done =
    running.get(key) ??
    join(store, key, key)
      .catch(ignore)
      .then(() => void running.delete(key))
  running.set(key, done)
  return done
}

/** Joins the copy under one key to the list under another, and removes it. One that finds no room stays where it is. */
export async function moveCopy(store: Plugin, from: string, to: string): Promise<void> {
  waiting.delete(from)
  try {
    if ((await get(store, from)) === null) return
    if (!isRead(to)) await takeBack(store, to)
    if (isRead(to) && (await join(store, from, to))) await store.remove?.({ key: from })
  } catch {
    // the copy stays where it is
  }
}

/** False when the list here has no room for what the copy holds. */
async function join(store: Plugin, from: string, key: string): Promise<boolean> {
  const list = key.startsWith(TRASH.name) ? TRASH : CHARTS
  const copy = await get(store, from)
  // what was saved here while the copy was read stays, and stays first
  const written = waiting.get(key)?.text
  const here = written === undefined ? readList(list, key) : recordsOf(written, list)
  const there = copy === null ? [] : recordsOf(copy, list)
  const joined = joinRecords(here, there.filter(stillHere(list, key)))
  const text = joined.length > here.length ? JSON.stringify(joined) : (written ?? local.read(key))
  const stored = joined.length === here.length || writeLists({ key, text: text!, list }) !== null
  if (stored) {
    read.add(key)
    local.write(mark(key), '1')
    waiting.delete(key)
  }
  if (joined.length > here.length) redrawRecords()
  // without room here, the copy is the only place that holds all records: the next write joins it again
  if (text !== null && (text !== copy || from !== key)) await set(store, key, text)
  return stored
}

/** A copy can be older than the deletion of a chart, or than its restoring. */
function stillHere(list: typeof CHARTS, key: string): (record: Kept) => boolean {
  const other = list === CHARTS ? TRASH : CHARTS
  const twins = new Map(readList(other, key.replace(list.name, other.name)).map(twin => [twin.id, twin]))
  return record => {
    const twin = twins.get(record.id)
    return !twin || (list === CHARTS ? isLater(record, twin) : !isLater(twin, record))
  }
}

async function get(store: Plugin, key: string): Promise<string | null> {
  const { value } = asRecord(await store.get?.({ key }))
  return typeof value === 'string' ? value : null
}

async function set(store: Plugin, key: string, value: string): Promise<void> {
  await store.set?.({ key, value })
}

function ignore(): void {
  // the list here stands; its copy is a second safety
}
