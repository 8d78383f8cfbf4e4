/** What a chart says of a person, apart from its versions and marks: the same content is no change. */
import { type ChartRecord, outsideRecord } from '../archive/record.ts'
import { qwHash } from '../base/hash.ts'
import { isRecord } from '../base/storage.ts'
import type { ChartRow } from '../cloud/wire.ts'
import { rowVersion, type Seen } from './versions.ts'

export type Chart = Readonly<ChartRecord>

/** The record that a row holds; null when it holds none. */
export function recordOf(row: ChartRow): ChartRecord | null {
  const record = outsideRecord(row.data, row.cid)
  const { rev, cupd } = rowVersion(row)
  return record && { ...record, rev, updatedAt: cupd }
}

/** Fields that say nothing of the person: versions, marks, and what is worked out from the others. */
const BESIDE = new Set([
  'id',
  'updatedAt',
  'rev',
  'deletedAt',
  'tidied',
  'tidyFrom',
  'copyOf',
  'bazi',
  'sx',
  'born',
  'createdAt',
  'rv',
  'sr',
  'fixLog',
  'fixHold',
])

/** When notes were edited last says nothing either. */
const said = (name: string, value: unknown) => (name === 'notes' && isRecord(value) ? { ...value, at: 0 } : value)

function contentOf(record: Chart): string {
  const fields = Object.entries(record)
    .filter(([name, value]) => !BESIDE.has(name) && value != null)
    .map(([name, value]) => [name, said(name, value)] as const)
  return JSON.stringify(fields.sort(([a], [b]) => (a < b ? -1 : 1)))
}

export const sameContent = (a: Chart, b: Chart) => contentOf(a) === contentOf(b)
export const contentHash = (record: Chart) => qwHash(contentOf(record))

/** A hash of the texts and marks beside the content that a device brings up to date in the cloud. */
export const besideHash = ({ bazi, rv, sr }: Record<string, unknown>) => qwHash(JSON.stringify([bazi, rv, sr]))

/** What is to be remembered of a row. */
export function seenOf(row: ChartRow): Seen {
  const record = recordOf(row)
  const hashes = { ...(record && { h: contentHash(record) }), b: besideHash(row.data ?? {}) }
  return { ...rowVersion(row), ...hashes, ...(row.deleted && { d: 1 }) }
}
