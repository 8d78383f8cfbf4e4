/** A saved chart, and lists of them as they come from storage, files and servers. */
import type { ChartInput } from '../engine/chart_input.ts'

/**
 * A chart as it is kept: its birth data with an id. Writers change the fields that they mean and leave all others
 * alone, also those that this version of the app does not know.
 */
export interface ChartRecord extends ChartInput {
  /** "c" and the time of creation in ms; a backup brings its own. Never changed. */
  id: string
  /** Time of the last change in ms. */
  updatedAt?: number
  /** Raised by one with every change; missing counts as 0. */
  rev?: number
  /** All relation tags when there are several; the first one is `rel`. */
  rels?: string[]
  /** The case notes; null once they were emptied. */
  notes?: unknown
  /** `updatedAt` of an automatic rename, and the time of the change before it. */
  tidied?: number
  tidyFrom?: number
  /** Marks of the corrections that changed rules brought. */
  fixLog?: unknown[]
  rv?: string
  sr?: string
  fixHold?: string
  /** The server's version that a copy made by the sync holds. */
  copyOf?: { cid: string; rev: number; cupd: number }
  /** What the cloud keeps for its own lists. */
  bazi?: string
  sx?: string
  born?: string
  createdAt?: string
  /** Time of deletion in ms; only in the trash. */
  deletedAt?: number
}

const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** The records of a stored text, or null when it holds no list. */
export function parseRecords(text: string): ChartRecord[] | null {
  try {
    const list: unknown = JSON.parse(text)
    return Array.isArray(list) ? ownIds(list.filter(isObject)) : null
  } catch {
    return null
  }
}

/**
 * Gives each record an id of its own. Two with one id can stand in stores of earlier versions; deleting or saving one
 * of them would take the other with it. The first keeps the id, the other gets the same new one at every reading.
 */
function ownIds(list: Record<string, unknown>[]): ChartRecord[] {
  const records = list as unknown as ChartRecord[]
  const ids = new Set<unknown>(list.map(record => record.id))
  if (ids.size === list.length && !ids.has(undefined)) return records
  const seen = new Set<unknown>([undefined])
  for (const record of records) {
    if (seen.has(record.id)) record.id = freeId(record.id ?? 'c1', ids)
    seen.add(record.id)
    ids.add(record.id)
  }
  return records
}

/** The id itself when it is free, else the next free one after it: ids made in one millisecond count up. */
export function freeId(id: string, taken: ReadonlySet<unknown>): string {
  while (taken.has(id)) {
    const made = /^c(\d{1,15})(d?)$/.exec(id)
    id = made ? `c${Number(made[1]) + 1}${made[2]}` : `${id}_`
  }
  return id
}

/** The first list, followed by those records of the second whose id it lacks. */
export function joinRecords(first: readonly ChartRecord[], second: readonly ChartRecord[]): ChartRecord[] {
  const ids = new Set(first.map(record => record.id))
  return [...first, ...second.filter(record => !ids.has(record.id))]
}

const TEXTS = ['name', 'prov', 'place', 'dist', 'tzid', 'rel', 'rv', 'sr', 'fixHold'] as const
const NUMBERS = ['gender', 'y', 'm', 'd', 'h', 'mi', 'updatedAt', 'rev', 'tidied', 'tidyFrom'] as const
const LISTS = ['gan', 'zhi', 'rels'] as const

/**
 * A record that a server or a file gives under this id, or null when it is none. Numbers written as text become
 * numbers; fields of a kind that the app cannot read are left out.
 */
export function outsideRecord(value: unknown, id: string): ChartRecord | null {
  if (!isObject(value)) return null
  const record: Record<string, unknown> = { ...value, id }
  for (const key of TEXTS) if (key in record && typeof record[key] !== 'string') delete record[key]
  for (const key of LISTS) {
    const list = record[key]
    if (key in record && !(Array.isArray(list) && list.every(item => typeof item === 'string'))) delete record[key]
  }
  for (const key of NUMBERS) {
    if (!(key in record)) continue
    const number = record[key] === '' || record[key] === null ? Number.NaN : Number(record[key])
    if (Number.isFinite(number)) record[key] = number
    else delete record[key]
  }
  return record as unknown as ChartRecord
}
