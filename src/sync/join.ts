/**
 * Joins a chart that two devices have changed apart. Of the version from which both have gone on only a hash is known, but it
 * can be told when it is found: what only one side has changed, the other still has as it was.
 */
import { type Chart, contentHash, sameContent } from '../archive/content.ts'
import { orderRels, recRels, withRels } from '../archive/rel_tags.ts'
import { notes } from './ports.ts'

/** What is changed as one thing: the birth with the marks of its corrections, and the tags. Any other field is one by itself. */
const BIRTH =
  'cal y m d h mi hu leap dst gan zhi src prov place dist south tzid lng np rv sr fixLog fixHold bazi'.split(' ')
const TAGS = ['rel', 'rels']
const IDS = ['id', 'rev', 'updatedAt']
/** How many beginnings are tried. */
const MOST = 600

/** How a thing may have been before, and what has become of it since. */
interface Way {
  before: Partial<Chart>
  after: Partial<Chart>
}

/** Both as one, beginning with `theirs`; null when they have changed the same thing. `hash` is that of their beginning. */
export function joinCharts(mine: Chart, theirs: Chart, hash: number): Chart | null {
  const single = Object.keys({ ...mine, ...theirs }).filter(key => ![...BIRTH, ...TAGS, ...IDS, 'notes'].includes(key))
  const changed = [BIRTH, ...single.map(key => [key])].flatMap(keys => {
    const [here, there] = [fieldsOf(mine, keys), fieldsOf(theirs, keys)]
    return sameContent(here as Chart, there as Chart) ? [] : [[way(here, there), way(there, here)]]
  })
  const tags = [recRels(mine), recRels(theirs)] as const
  if (String(tags[0]) !== String(tags[1])) changed.push(tagWays(...tags))
  const beginnings = [...ways(changed)].map(({ before, after }) => ({
    after,
    isBefore: (written: unknown) => contentHash({ ...theirs, ...before, notes: written }) === hash,
  }))
  for (const { after, isBefore } of beginnings) {
    if (isBefore(mine.notes)) return { ...theirs, ...after }
    if (isBefore(theirs.notes)) return { ...theirs, ...after, notes: mine.notes }
  }
  for (const { after, isBefore } of beginnings) {
    const written = notes.qnJoin(mine.notes, theirs.notes, isBefore)
    if (written) return { ...theirs, ...after, notes: written }
  }
  return null
}

const way = (before: Partial<Chart>, after: Partial<Chart>): Way => ({ before, after })

/** These fields, also those that the chart lacks. */
const fieldsOf = (chart: Chart, keys: readonly string[]): Partial<Chart> =>
  Object.fromEntries(keys.map(key => [key, (chart as unknown as Record<string, unknown>)[key]]))

/** Each side may have given tags and taken others away. */
function tagWays(mine: readonly string[], theirs: readonly string[]): Way[] {
  const all = [...new Set([...mine, ...theirs])]
  const fields = (tags: readonly string[]) => ({ rels: undefined, ...withRels({}, tags) })
  const found: Way[] = []
  for (let choice = 0; choice < 2 ** Math.min(all.length, 6); choice++) {
    const before = all.filter((_, i) => (choice >> i) & 1)
    const stays = (tag: string) => (mine.includes(tag) && theirs.includes(tag)) || !before.includes(tag)
    const after = fields(orderRels(all.filter(stays)))
    for (const tags of new Set([before, orderRels(before)])) found.push({ before: fields(tags), after })
    // a chart that never had a tag may lack the field
    if (!before.length) found.push({ before: { rel: undefined, rels: undefined }, after })
  }
  return found
}

/** Every choice of one way for each thing, as one. */
function* ways([first, ...rest]: readonly (readonly Way[])[]): Generator<Way> {
  if (!first) return yield way({}, {})
  let tried = 0
  for (const { before, after } of ways(rest))
    for (const one of first) {
      if (tried++ >= MOST) return
      yield way({ ...before, ...one.before }, { ...after, ...one.after })
    }
}
