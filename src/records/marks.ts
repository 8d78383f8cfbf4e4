/** The tags and the star of saved records. */
import type { Outcome } from '../archive/list_store.ts'
import { recRels, withRels } from '../archive/rel_tags.ts'
import type { Marks, Saved } from './kind.ts'

/** Gives records other marks: `write` replaces each by what it is handed. Answers how many it were; null when refused. */
export function markAll<T extends Saved>(
  change: (now: Marks) => Marks,
  write: (next: (record: T) => T | null) => Outcome,
): number | null {
  let n = 0
  const outcome = write(record => {
    const next = remarked(record, change)
    if (next) n++
    return next
  })
  return outcome === 'refused' ? null : n
}

/** The record with other marks, or null when it has them already. */
function remarked<T extends Saved>(record: T, change: (now: Marks) => Marks): T | null {
  const now = { tags: recRels(record), fav: !!record.fav }
  const next = change(now)
  const same = next.tags.join('\n') === now.tags.join('\n')
  const starred = next.fav !== now.fav
  if (same && !starred) return null
  return { ...(same ? record : withRels(record, next.tags)), ...(starred && { fav: next.fav }) }
}
