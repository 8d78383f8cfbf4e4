/**
 * The copy of the lists in the phone's own key-value store. It outlives a cleared web view: a list that is empty here
 * is filled from it, and the copy is not written over before that has happened.
 */
import { asRecord, local } from '../base/storage.ts'
import { qwNsKey } from '../cloud/keys.ts'
import { capPlugin, type Plugin } from '../shell/bridge.ts'
import { CHARTS, readList, TRASH, writeList } from './list_store.ts'
import { joinRecords, parseRecords } from './record.ts'
import { redrawRecords } from './redraw.ts'

/** Keys whose copy may be written over: it was taken back, or it is older than the list here. */
const settled = new Set<string>()
/** Keys whose copy is being taken back. */
const running = new Map<string, Promise<void>>()
/** Written lists that have not reached their copy yet. */
const waiting = new Map<string, string>()
let timer: ReturnType<typeof setTimeout> | undefined

/** Sends a written list to its copy, after the present turn. `filled`: it replaces a list that held records. */
export function mirrorList(key: string, text: string, filled: boolean): void {
  if (!capPlugin('Preferences')) return
  if (filled && !running.has(key) && !waiting.has(key)) settled.add(key)
  waiting.set(key, text)
  clearTimeout(timer)
  timer = setTimeout(sendWaiting)
}

function sendWaiting(): void {
  const store = capPlugin('Preferences')
  if (!store) return
  for (const [key, text] of waiting) {
    if (settled.has(key)) {
      waiting.delete(key)
      set(store, key, text).catch(ignore)
    } else {
      void takeBack(store, key)
    }
  }
}

/** At the start of the app: fills an empty list of charts from its copy. Never fails. */
export async function ppHydrateFromNative(): Promise<void> {
  const store = capPlugin('Preferences')
  if (!store) return
  const key = qwNsKey(CHARTS)
  const written = !settled.has(key) && (running.has(key) || waiting.has(key))
  if (written || readList(key).length === 0) return takeBack(store, key)
  if (key !== CHARTS && (await ppNativeAdopt(store))) redrawRecords()
}

/** Takes a copy back, once at a time. After a failure the next write tries again. */
function takeBack(store: Plugin, key: string): Promise<void> {
  const done =
    running.get(key) ??
    join(store, key)
      .catch(ignore)
      .then(() => void running.delete(key))
  running.set(key, done)
  return done
}

async function join(store: Plugin, key: string): Promise<void> {
  const guestKey = key.replace(/@.*/, '')
  const own = await get(store, key)
  const copy = own ?? (guestKey === key ? null : await get(store, guestKey))
  // what was saved here while the copy was read stays, and stays first
  const written = waiting.get(key)
  const here = (written && parseRecords(written)) || readList(key)
  const there = copy && parseRecords(copy)
  const text = there ? (here.length ? JSON.stringify(joinRecords(here, there)) : copy) : written
  // without room here, the copy is the only place that holds all records: the next write joins it again
  if (!there || writeList(key, text!).stored) {
    settled.add(key)
    waiting.delete(key)
  }
  if (there) redrawRecords()
  if (text && text !== own) await set(store, key, text)
  if (there && copy !== own) await store.remove?.({ key: guestKey })
}

/**
 * Joins the guest's copies to the lists of who is signed in, and removes them. A copy that finds no room here stays
 * for the next start. Answers whether records came in.
 */
async function ppNativeAdopt(store: Plugin): Promise<boolean> {
  let changed = false
  for (const guestKey of [CHARTS, TRASH]) {
    try {
      const key = qwNsKey(guestKey)
      const copy = await get(store, guestKey)
      const there = copy && parseRecords(copy)
      if (!there || key === guestKey) continue
      const here = readList(key)
      const joined = joinRecords(here, there)
      if (joined.length > here.length) {
        if (!writeList(key, JSON.stringify(joined)).stored) continue
        waiting.delete(key)
        changed = true
      }
      await set(store, key, local.read(key) ?? '[]')
      await store.remove?.({ key: guestKey })
    } catch {
      // the copy stays where it is
    }
  }
  return changed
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
