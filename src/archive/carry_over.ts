/** Joins what two writers made of one list. */
import type { Kept } from './record.ts'

/** Whether the first is a later version of the record than the second. */
export function isLater(a: Kept, b: Kept): boolean {
  const revs = (a.rev ?? 0) - (b.rev ?? 0)
  return revs > 0 || (revs === 0 && (a.updatedAt ?? 0) > (b.updatedAt ?? 0))
}

/**
 * Brings into `onto` what was changed between `base` and `changed`: records added, deleted or written anew. Of a record
 * that was changed in both the later version stays; one that `onto` has deleted stays deleted. Null when `onto` has it all.
 */
export function carryOver<R extends Kept>(base: readonly R[], changed: readonly R[], onto: readonly R[]): R[] | null {
  const before = byId(base)
  const after = byId(changed)
  const there = byId(onto)
  const replaced = new Map<string, R>()
  const first: R[] = []
  const last: R[] = []
  let old = false
  for (const record of changed) {
    const [was, is] = [before.get(record.id), there.get(record.id)]
    old ||= was !== undefined
    if (is) {
      // some writers change a record without counting it as another version
      const unseen = was && !isLater(is, record) && same(is, was) && !same(record, was)
      if (isLater(record, is) || unseen) replaced.set(record.id, record)
    } else if (!was) (old ? last : first).push(record)
  }
  const deleted = ({ id }: R) => {
    const was = before.get(id)
    return was !== undefined && !after.has(id) && !isLater(there.get(id)!, was)
  }
  const kept = onto.filter(record => !deleted(record))
  if (!replaced.size && !first.length && !last.length && kept.length === onto.length) return null
  return [...first, ...kept.map(record => replaced.get(record.id) ?? record), ...last]
}

const byId = <R extends Kept>(records: readonly R[]) => new Map(records.map(record => [record.id, record]))
const same = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b)
