/** A version of a record is named by its `rev` and the time of its last change, here and in the cloud. */
import type { Kept } from '../archive/record.ts'
import { asRecord } from '../base/storage.ts'

export interface RowVersion {
  rev: number
  /** In ms. */
  cupd: number
}

/** A version that was seen in the cloud, with a hash of its content: versions also differ where nothing was edited. */
export interface Seen extends RowVersion {
  h?: number
  /** A hash of what the cloud has beside it (`besideHash`). */
  b?: number
  /** The row was deleted. */
  d?: 1
}

/** The service keeps whole numbers from 0 on; a record of a backup can have others. */
const whole = (value: unknown) => Math.max(0, Math.trunc(Number(value)) || 0)

/** The version of a saved record. */
export function versionOf({ rev, updatedAt }: Kept): RowVersion {
  return { rev: whole(rev), cupd: whole(updatedAt) }
}

/** The version of a row of the cloud, or one that was written down. */
export function rowVersion(row: unknown): RowVersion {
  const { rev, cupd } = asRecord(row)
  return { rev: whole(rev), cupd: whole(cupd) }
}

/** One that is not there is not the same as anything. */
export function same(a: RowVersion | null | undefined, b: RowVersion | null | undefined): boolean {
  return !!a && !!b && a.rev === b.rev && a.cupd === b.cupd
}

export function newer(a: RowVersion, b: RowVersion): boolean {
  return a.rev > b.rev || (a.rev === b.rev && a.cupd > b.cupd)
}

/** Whether a row of the cloud had a version before the one that it has now. */
export function hadBefore({ past = '' }: { past?: string }, { rev, cupd }: RowVersion): boolean {
  return ` ${past}`.includes(` ${rev},${cupd} `)
}
