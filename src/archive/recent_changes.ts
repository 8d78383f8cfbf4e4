/**
 * What this tab has changed in the stored lists in the last minute. Another tab that was busy meanwhile may have read an
 * older list and written over it: then the changes are made once more (`other_tabs.ts`).
 */
import { local } from '../base/storage.ts'
import { isNativeApp } from '../shell/bridge.ts'
import { isLater, type Kept } from './record.ts'

/** Records added or written anew, and records deleted. */
export interface Changes<R extends Kept = Kept> {
  put: readonly R[]
  gone: readonly Kept[]
}

/** Longer than a busy device keeps a page from hearing of a write, in ms. */
const RECENT = 60_000

interface Change {
  /** The version that was written, or deleted. */
  version: Kept
  /** The record as text; null when it was deleted. */
  text: string | null
  at: number
}

/** This tab's last change of each record, by key of the list. */
const own = new Map<string, Map<string, Change>>()
/** The versions that other tabs have deleted. */
const deleted = new Map<string, Map<string, Kept>>()

const versionOf = ({ id, rev, updatedAt }: Kept): Kept => ({ id, rev, updatedAt })

/** The versions of a list, to be taken before its records are changed in place. */
export function versionsOf(records: readonly Kept[]): Map<string, Kept> {
  return new Map(records.map(record => [record.id, versionOf(record)]))
}

/** What a list has changed since its versions were taken. */
export function changesSince<R extends Kept>(versions: ReadonlyMap<string, Kept>, records: readonly R[]): Changes<R> {
  const left = new Map(versions)
  const put = records.filter(record => {
    const was = versions.get(record.id)
    left.delete(record.id)
    return !was || isLater(record, was)
  })
  return { put, gone: [...left.values()] }
}

/** With an older version that had come back, the one that this tab has written is deleted too. */
function lastVersion(key: string, record: Kept): Kept {
  const written = own.get(key)?.get(record.id)?.version
  return written && isLater(written, record) ? written : versionOf(record)
}

const GONE = '~gone'

/**
 * Other tabs hear what was deleted before they hear of the shorter list, and do not take it for lost. Only the news counts:
 * the text itself does not stay.
 */
export function tellDeleted(key: string, { gone }: Changes): void {
  // the native shell has one page
  if (!gone.length || isNativeApp()) return
  const versions = gone.map(record => lastVersion(key, record))
  local.writeJson(key + GONE, versions)
  local.remove(key + GONE)
}

const MOVED = '~moved'

/** A list goes to another key. Other tabs hear of it before they hear that it is gone, and their changes go there too. */
export function tellMoved(from: string, to: string): void {
  if (isNativeApp()) return
  own.delete(from)
  local.write(from + MOVED, to)
  local.remove(from + MOVED)
}

/** Notes what another tab has moved or deleted. False when the text under this key says nothing about that. */
export function hearNews(key: string, text: string | null): boolean {
  if (key.endsWith(MOVED)) {
    const from = key.slice(0, -MOVED.length)
    if (text !== null) {
      rename(own, from, text)
      rename(deleted, from, text)
    }
    return true
  }
  if (!key.endsWith(GONE)) return false
  const list = key.slice(0, -GONE.length)
  const versions = deleted.get(list) ?? new Map<string, Kept>()
  for (const version of JSON.parse(text ?? '[]') as Kept[]) {
    const known = versions.get(version.id)
    if (!known || isLater(version, known)) versions.set(version.id, version)
  }
  deleted.set(list, versions)
  return true
}

function rename<C>(changes: Map<string, Map<string, C>>, from: string, to: string): void {
  const moved = changes.get(from)
  if (moved) changes.set(to, new Map([...moved, ...(changes.get(to) ?? [])]))
  changes.delete(from)
}

/** This tab has written a list. */
export function noteChanges(key: string, { put, gone }: Changes): void {
  if (isNativeApp()) return
  const at = Date.now()
  const changes = new Map([...(own.get(key) ?? [])].filter(([, change]) => at - change.at < RECENT))
  for (const record of put) changes.set(record.id, { version: versionOf(record), text: JSON.stringify(record), at })
  for (const record of gone) changes.set(record.id, { version: lastVersion(key, record), text: null, at })
  own.set(key, changes)
}

/** The list with what this tab has changed; null when it has all of it. */
export function withOwnChanges<R extends Kept>(key: string, records: readonly R[]): R[] | null {
  const since = Date.now() - RECENT
  const changes = [...(own.get(key)?.values() ?? [])].filter(({ at }) => at > since)
  const put = changes.filter(({ text }) => text !== null).map(({ text }): R => JSON.parse(text!))
  const gone = changes.filter(({ text }) => text === null).map(({ version }) => version)
  return withChanges(records, { put, gone }, record => {
    const end = deleted.get(key)?.get(record.id)
    return end !== undefined && !isLater(record, end)
  })
}

/**
 * The list with changes that somebody has made to another state of it; null when it has them all. What it holds in a later
 * version stays, and what `isDeleted` there stays deleted.
 */
export function withChanges<R extends Kept>(
  records: readonly R[],
  { put, gone }: Changes<R>,
  isDeleted: (record: R) => boolean,
): R[] | null {
  const list = new Map(records.map(record => [record.id, record]))
  const missing = put.filter(record => {
    const there = list.get(record.id)
    return there ? isLater(record, there) : !isDeleted(record)
  })
  const left = gone.filter(record => list.has(record.id) && !isLater(list.get(record.id)!, record))
  if (!missing.length && !left.length) return null
  const added = missing.filter(record => !list.has(record.id))
  for (const record of missing) if (list.has(record.id)) list.set(record.id, record)
  for (const { id } of left) list.delete(id)
  return [...added, ...list.values()]
}
