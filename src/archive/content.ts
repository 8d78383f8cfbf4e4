/** What a chart says of a person, apart from its versions and marks: the same content is no change. */
import { qwHash } from '../base/hash.ts'
import { isRecord } from '../base/storage.ts'
import type { ChartRecord } from './record.ts'

export type Chart = Readonly<ChartRecord>

/** Fields that say nothing of the person: versions, marks, and what is worked out from the others. */
const BESIDE = new Set([
  'id',
  'updatedAt',
  'rev',
  'deletedAt',
  'tidied',
  'tidyFrom',
  'copyOf',
  'orphan',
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
