/**
 * Lists of records as texts in the device's storage. Whoever changes one gives a function from the list as it stands to
 * the new one: reading, changing and writing are one synchronous step, so nobody's change is written over.
 */
import { isRecord, local, writeError } from '../base/storage.ts'
import { qwNsKey } from '../cloud/keys.ts'
import { type Changes, noteChanges, tellDeleted } from './recent_changes.ts'
import { type ChartRecord, chartInOrder, freeId, type Kept } from './record.ts'
import { salvage } from './salvage.ts'

type Raw = Record<string, unknown>

/** A list that each user has one of. */
export interface RecordList<R extends Kept> {
  /** Its storage key, to which the signed-in user's id is added. */
  readonly name: string
  /** Puts the fields of a record in order, in place; its id is seen to already. */
  readonly inOrder: (record: Raw) => void
  /** Tells a record from the objects inside one, when a damaged list is read. */
  readonly fits: (value: Raw) => boolean
  /** Only for the type. */
  readonly record?: R
}

const isChart = (value: Raw) => 'id' in value && ['cal', 'y', 'gan'].some(key => key in value)
export const CHARTS: RecordList<ChartRecord> = { name: 'qingwu_charts', inOrder: chartInOrder, fits: isChart }
export const TRASH: RecordList<ChartRecord> = { ...CHARTS, name: 'qingwu_charts_trash' }

export const keyOf = (list: { name: string }) => qwNsKey(list.name)

/** What became of a change: stored, refused by the storage, or nothing was to be changed. */
export type Outcome = 'stored' | 'refused' | 'unchanged'

export interface Reading<R> {
  /** The stored text; null when there is none. */
  text: string | null
  records: R[]
  /** The text is no list any more; the records are what could still be read of it. */
  damaged: boolean
}

/** The list as it stands, parsed afresh; null when the storage refuses to be read, for then nobody knows what it holds. */
export function readStored<R extends Kept>(list: RecordList<R>, key = keyOf(list)): Reading<R> | null {
  const text = local.find(key)
  if (text === undefined) return null
  if (text === null) return { text, records: [], damaged: false }
  const records = parseRecords(text, list)
  if (records) sound.set(key, text)
  return { text, records: records ?? salvaged(text, list), damaged: !records }
}

/** The same for looking on: empty when the storage refuses. */
export function readList<R extends Kept>(list: RecordList<R>, key = keyOf(list)): R[] {
  return readStored(list, key)?.records ?? []
}

/** The records of a text, whole or damaged. */
export function recordsOf<R extends Kept>(text: string, list: RecordList<R>): R[] {
  return parseRecords(text, list) ?? salvaged(text, list)
}

const salvaged = <R extends Kept>(text: string, list: RecordList<R>) => inOrder(salvage(text, list.fits).records, list)

/** The records of a stored text, or null when it holds no list. */
export function parseRecords<R extends Kept>(text: string, list: RecordList<R>): R[] | null {
  try {
    const value: unknown = JSON.parse(text)
    return Array.isArray(value) ? inOrder(value.filter(isRecord), list) : null
  } catch {
    return null
  }
}

/**
 * Gives each record an id of its own, as a text. Two with one id can stand in stores of earlier versions; deleting or
 * saving one of them would take the other with it. The first keeps the id, the other gets the same new one at every reading.
 */
function inOrder<R extends Kept>(values: Raw[], list: RecordList<R>): R[] {
  const ids = new Set<unknown>()
  for (const record of values) {
    if (typeof record.id === 'number') record.id = String(record.id)
    else if (typeof record.id !== 'string' || !record.id) record.id = undefined
    ids.add(record.id)
    list.inOrder(record)
  }
  if (ids.size < values.length || ids.has(undefined)) {
    const seen = new Set<unknown>([undefined])
    for (const record of values) {
      if (seen.has(record.id)) record.id = freeId(String(record.id ?? 'c1'), ids)
      seen.add(record.id)
      ids.add(record.id)
    }
  }
  return values as unknown as R[]
}

/** The text last known to hold a list, by key, so that a write need not parse what it replaces. */
const sound = new Map<string, string>()

/** A text to be stored; null removes what is there. */
export interface Put<T extends string | null = string | null> {
  key: string
  text: T
  /** The list that it replaces, if it is one. */
  list?: RecordList<Kept>
  /** What it changes there, for other tabs that write the list at the same time. */
  changes?: Changes
}

/**
 * Stores texts: all of them, or none when the storage refuses one. Answers what stood there before ('[]' for nothing), or
 * null when nothing was written.
 */
export function writeLists(...puts: readonly Put[]): string[] | null {
  const texts: Change[] = []
  const before: string[] = []
  for (const { key, text, list } of puts) {
    const old = local.find(key)
    if (old === undefined) return null
    texts.push({ key, text, old })
    if (!list || old === null || old === sound.get(key) || parseRecords(old, list)) before.push(old ?? '[]')
    else {
      // of a damaged list somebody may still get more than its records
      const { records, rest } = salvage(old, list.fits)
      texts.push({ key: `${key}~damaged-${Date.now()}`, text: rest, old: null })
      before.push(JSON.stringify(records))
    }
  }
  for (const { key, changes } of puts) if (changes) tellDeleted(key, changes)
  if (!writeAll(texts) && !writeFull(texts)) return null
  for (const { key, text, list, changes } of puts) {
    if (list && text !== null) sound.set(key, text)
    if (changes) noteChanges(key, changes)
  }
  return before
}

interface Change extends Put {
  old: string | null
}

function writeAll(changes: readonly Change[]): boolean {
  const failed = changes.findIndex(({ key, text }) => !putText(key, text))
  for (const { key, old } of changes.slice(0, Math.max(0, failed)).reverse()) putText(key, old)
  return failed < 0
}

function putText(key: string, text: string | null): boolean {
  if (text !== null) return local.write(key, text)
  local.remove(key)
  return true
}

/** In a full storage what becomes shorter makes room for the rest. */
function writeFull(changes: readonly Change[]): boolean {
  if (changes.length < 2 || !ppStoreFull(writeError())) return false
  const growth = ({ text, old }: Change) => (text?.length ?? 0) - (old?.length ?? 0)
  return writeAll([...changes].sort((a, b) => growth(a) - growth(b)))
}

/** Whether a storage error says that there is no room left. */
export function ppStoreFull(error: unknown): boolean {
  const { name, code } = (error ?? {}) as { name?: unknown; code?: unknown }
  return name === 'QuotaExceededError' || name === 'NS_ERROR_DOM_QUOTA_REACHED' || code === 22 || code === 1014
}
