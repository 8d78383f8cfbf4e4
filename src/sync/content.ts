/** Rows of the cloud as charts, and what is remembered of them. */
import { contentHash } from '../archive/content.ts'
import { type ChartRecord, outsideRecord } from '../archive/record.ts'
import { qwHash } from '../base/hash.ts'
import type { ChartRow } from '../cloud/wire.ts'
import { rowVersion, type Seen } from './versions.ts'

/** The record that a row holds; null when it holds none. */
export function recordOf(row: ChartRow): ChartRecord | null {
  const record = outsideRecord(row.data, row.cid)
  const { rev, cupd } = rowVersion(row)
  return record && { ...record, rev, updatedAt: cupd }
}

/** A hash of the texts and marks beside the content that a device brings up to date in the cloud. */
export const besideHash = ({ bazi, rv, sr }: Record<string, unknown>) => qwHash(JSON.stringify([bazi, rv, sr]))

/** What is to be remembered of a row. */
export function seenOf(row: ChartRow): Seen {
  const record = recordOf(row)
  const hashes = { ...(record && { h: contentHash(record) }), b: besideHash(row.data ?? {}) }
  return { ...rowVersion(row), ...hashes, ...(row.deleted && { d: 1 }) }
}
