/** Lists of records as texts in the device's storage: read afresh each time, and never written over damaged ones. */
import { faults } from '../base/guard.ts'
import { local } from '../base/storage.ts'
import { type ChartRecord, parseRecords } from './record.ts'

export const CHARTS = 'qingwu_charts'
export const TRASH = 'qingwu_charts_trash'

/** The text last known to hold a list, by key, so that a write need not parse what it replaces. */
const readable = new Map<string, string>()

/** The stored list; empty when there is none or it cannot be read. */
export function readList(key: string): ChartRecord[] {
  const text = local.read(key)
  const records = text === null ? null : parseRecords(text)
  if (text !== null && records) readable.set(key, text)
  return records ?? []
}

export interface Written {
  /** False when the storage refused; then the old list still stands. */
  stored: boolean
  /** The list that was there before, as text. */
  old: string
}

/** Replaces the stored text of a list. */
export function writeList(key: string, text: string): Written {
  let old = local.read(key) ?? '[]'
  if (old !== readable.get(key) && !parseRecords(old)) {
    if (!putAside(key, old)) return { stored: false, old: '[]' }
    old = '[]'
  }
  const stored = local.write(key, text)
  if (stored) readable.set(key, text)
  return { stored, old }
}

/**
 * Keeps a text that is no list under a key of its own, since somebody may still get charts out of it. It is moved
 * rather than copied: a full storage has no room for it twice.
 */
function putAside(key: string, text: string): boolean {
  const spare = `${key}~damaged-${Date.now()}`
  local.remove(key)
  if (!local.write(spare, text)) {
    local.write(key, text)
    return false
  }
  faults.note('chart store', new Error(`unreadable list kept as ${spare}`))
  return true
}
