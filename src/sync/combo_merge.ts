/** Brings the saved comparisons or matches of a device and of the cloud together: the newer version of each wins. */
import type { ComboRecord } from '../archive/ports.ts'
import { isRecord } from '../base/storage.ts'
import type { ComboRow } from '../cloud/wire.ts'
import type { RowHead } from './rows.ts'
import { hadBefore, newer, type RowVersion, rowVersion, same } from './versions.ts'

/** A combo's version: `mt` is the time of its last change here, which moving its view does not touch. */
export function comboVersion({ rev, mt, updatedAt }: ComboRecord): RowVersion {
  return rowVersion({ rev, cupd: mt || updatedAt })
}

/** What this device knows of the cloud's versions. */
export interface Marks {
  seen: ReadonlyMap<string, RowVersion>
  sent: (id: string) => readonly RowVersion[]
}

export type ComboHead = RowHead<ComboRow>

export interface ComboMerge {
  /** The list as it should be; null when it is so already. */
  list: ComboRecord[] | null
  toPush: { id: string; row: ComboHead | null }[]
  toDelete: ComboHead[]
  /** What was saved twice for the same people, with the one that stays. */
  folded: Map<string, string>
}

/** Whether a row is as this device has left it, or older than what it knows. */
export function isKnown(row: ComboHead, { seen, sent }: Marks): boolean {
  const there = rowVersion(row)
  const known = seen.get(row.cid)
  return (!!known && !newer(there, known)) || sent(row.cid).some(version => same(version, there))
}

/** Whether the merge can do without what a row holds: this device has seen it, and has kept it or seen it deleted. */
export function isSettled(row: ComboHead, here: ReadonlySet<string>, { seen }: Marks): boolean {
  return same(seen.get(row.cid), rowVersion(row)) && here.has(row.cid) !== row.deleted
}

/** Rows that are settled may come without what they hold. */
export function mergeCombos(list: readonly ComboRecord[], rows: readonly ComboHead[], marks: Marks): ComboMerge {
  const left = new Map(rows.map(row => [row.cid, row]))
  const merged: ComboRecord[] = []
  const toPush = new Map<string, ComboHead | null>()
  for (const record of list) {
    const { id } = record
    const row = left.get(id) ?? null
    left.delete(id)
    const { kept, push } = decide(record, row, marks)
    if (kept) merged.push(kept)
    if (push) toPush.set(id, row)
  }
  for (const row of left.values()) {
    const record = row.deleted ? null : recordOf(row)
    if (record) merged.push(record)
  }

  const folded = duplicates(merged)
  const survivors = merged.filter(({ id }) => !folded.has(id))
  const changed = survivors.length !== list.length || survivors.some((record, i) => record !== list[i])
  const since = ({ updatedAt, createdAt }: ComboRecord) => updatedAt ?? createdAt ?? 0
  return {
    list: changed ? survivors.sort((a, b) => since(b) - since(a)) : null,
    toPush: [...toPush].filter(([id]) => !folded.has(id)).map(([id, row]) => ({ id, row })),
    toDelete: rows.filter(row => !row.deleted && folded.has(row.cid)),
    folded,
  }
}

function decide(record: ComboRecord, row: ComboHead | null, marks: Marks): { kept: ComboRecord | null; push: boolean } {
  if (!row) return { kept: record, push: true }
  const [mine, there] = [comboVersion(record), rowVersion(row)]
  // that it was sent does not say that it has arrived
  const changedHere = !same(marks.seen.get(record.id), mine) && !hadBefore(row, mine)
  if (row.deleted) {
    if (!changedHere) return { kept: null, push: false }
    // it must go on from the deletion, or other devices would not see it as newer
    return { kept: mine.rev > there.rev ? record : { ...record, rev: there.rev + 1 }, push: true }
  }
  if (same(mine, there)) return { kept: record, push: false }
  const theirs = isKnown(row, marks) || (changedHere && !newer(there, mine)) ? null : recordOf(row, record)
  return theirs ? { kept: theirs, push: false } : { kept: record, push: true }
}

/** The combo that a row holds; where this device looks at it stays its own matter. */
function recordOf(row: ComboHead, here?: ComboRecord): ComboRecord | null {
  if (!isRecord(row.data)) return null
  const { rev, cupd } = rowVersion(row)
  const { cursor: _, page: __, ...data } = row.data
  const people = Array.isArray(data.people) ? data.people.filter(isRecord) : []
  const updatedAt = Number(data.updatedAt) || cupd
  const record: ComboRecord = { ...data, id: row.cid, people, rev, mt: cupd, updatedAt }
  for (const view of ['cursor', 'page']) if (here?.[view] !== undefined) record[view] = here[view]
  return record
}

/** Those saved for the same people as a newer one, with the one that stays for them. */
function duplicates(list: readonly ComboRecord[]): Map<string, string> {
  const best = new Map<string, ComboRecord>()
  for (const record of list) {
    const other = best.get(record.sig ?? '')
    if (record.sig && (!other || wins(record, other))) best.set(record.sig, record)
  }
  const lost = list.filter(({ id, sig }) => sig && best.get(sig)!.id !== id)
  return new Map(lost.map(({ id, sig }) => [id, best.get(sig!)!.id]))
}

function wins(a: ComboRecord, b: ComboRecord): boolean {
  const [mine, other] = [comboVersion(a), comboVersion(b)]
  return newer(mine, other) || (same(mine, other) && a.id < b.id)
}
