/** The saved records that the list shows: in their order, those that pass the filters and the search. */
import { PYMAP } from '../i18n/pinyin.ts'
import type { Kind, Saved, SortOption, Test } from './kind.ts'

/** What was found, or what there is of it so far. */
export let recFound: readonly Saved[] = []
/** Whether all records were looked at. */
export let foundAll = true

/** How long the page may wait for a search, in ms: on a slow phone a first one by pillars takes half a second. */
const SLICE = 6

let next: ReturnType<typeof setTimeout> | undefined

/**
 * Looks through sorted records. `show` is called at once, unless nothing was found yet in the time that a key may take; and
 * once more with `goesOn` when there was more to look through. With `whole` it is called only once, with all.
 */
export function findRecords(
  sorted: readonly Saved[],
  test: Test<Saved>,
  show: (goesOn: boolean) => void,
  whole = false,
): void {
  clearTimeout(next)
  const found: Saved[] = []
  recFound = []
  let i = 0
  let shown = false
  const look = () => {
    const end = performance.now() + SLICE
    while (i < sorted.length && (i % 16 || performance.now() < end)) {
      const record = sorted[i++]!
      if (test(record)) found.push(record)
    }
    foundAll = i === sorted.length
    const first = !whole && !shown && found.length > 0
    // what was found first is painted before the search goes on
    if (!foundAll) next = setTimeout(look, first ? 24 : 0)
    if (!foundAll && !first) return
    recFound = [...found]
    show(shown)
    shown = true
  }
  look()
}

let last: { records: readonly Saved[]; order: SortOption; pinyin: unknown; sorted: Saved[] } | undefined

/** The records of a kind in an order; the last answer is kept, for nothing of it changes while somebody types. */
export function sortedRecords(kind: Kind, records: readonly Saved[], order: SortOption): readonly Saved[] {
  if (last?.records !== records || last.order !== order || last.pinyin !== PYMAP) {
    last = { records, order, pinyin: PYMAP, sorted: kind.sorted(records, order) }
  }
  return last.sorted
}
