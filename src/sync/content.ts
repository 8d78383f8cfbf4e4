/** What a chart says of a person, apart from its versions and marks: the same content is no change. */
import { type ChartRecord, outsideRecord } from '../archive/record.ts'
import { qwHash } from '../base/hash.ts'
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
  ...['id', 'updatedAt', 'rev', 'deletedAt', 'tidied', 'tidyFrom', 'copyOf'],
  ...['bazi', 'sx', 'born', 'createdAt', 'rv', 'sr', 'fixLog', 'fixHold'],
])

function contentOf(record: Chart): string {
  const fields = Object.entries(record).filter(([name, value]) => !BESIDE.has(name) && value != null)
  return JSON.stringify(fields.sort(([a], [b]) => (a < b ? -1 : 1)))
}

export const sameContent = (a: Chart, b: Chart) => contentOf(a) === contentOf(b)
export const contentHash = (record: Chart) => qwHash(contentOf(record))

/** What is to be remembered of a row. */
export function seenOf(row: ChartRow): Seen {
  const record = recordOf(row)
  return { ...rowVersion(row), ...(record && { h: contentHash(record) }), ...(row.deleted && { d: 1 }) }
}
