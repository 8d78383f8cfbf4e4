/** What a write has done to the saved charts, as the change log tells it. */
import type { ChartRecord } from '../record.ts'
import { ppGetTrash } from '../trash.ts'
import { type Candidate, why } from './entries.ts'

type Action = 'new' | 'restore' | 'edit' | 'delete' | 'fix'

/** Where a write comes from. */
export interface Context {
  act: string
  src: string
  sub: string
}

/** How many charts of a group get entries of their own. */
export const SINGLE = 20

/** Many charts at once: the first ones by themselves, the rest together. */
function folded(group: readonly Candidate[]): Candidate[] {
  const next = group[SINGLE]
  if (!next) return [...group]
  const rest = { ...next, cid: '*', n: group.length - SINGLE, end: { synced: false, why: why() || 'bulk' } }
  return [...group.slice(0, SINGLE), rest]
}

/** How a chart came here first. */
export const sourceOf = ({ src }: ChartRecord) => (src === 'now' || src === 'ganzhi' ? src : 'form')

/** What differs between two states of the list, as entries for the log. */
export function changes(before: readonly ChartRecord[], after: readonly ChartRecord[], from?: Context): Candidate[] {
  const old = new Map(before.map(record => [record.id, record]))
  const trashed = new Set(ppGetTrash().map(({ id }) => id))
  const groups: Record<'added' | 'removed' | 'edited' | 'marked', Candidate[]> = {
    added: [],
    removed: [],
    edited: [],
    marked: [],
  }
  for (const record of after) {
    const { id } = record
    const was = old.get(id)
    old.delete(id)
    const src = sourceOf(record)
    if (!was) {
      const act: Action = trashed.has(id) ? 'restore' : 'new'
      const sub = act === 'restore' ? 'trash' : id.endsWith('d') && record.copyOf ? 'copy' : ''
      groups.added.push({ cid: id, act: from?.act || act, src: from?.src || src, sub: from?.sub || sub })
    } else if (was.rev !== record.rev || Number(was.updatedAt) !== Number(record.updatedAt)) {
      const act: Action = from?.act === 'restore' ? 'restore' : 'edit'
      groups.edited.push({ cid: id, act, src, sub: from?.sub || editKind(was, record) })
    } else if (was.sr !== record.sr || was.rv !== record.rv) {
      const rule = was.sr !== record.sr ? record.sr : record.rv
      groups.marked.push({ cid: id, act: rule ? 'fix' : 'restore', src, sub: rule?.slice(0, 16) || 'unfix' })
    }
  }
  for (const [id, record] of old) {
    const sub = from?.sub || (trashed.has(id) ? 'trash' : '')
    groups.removed.push({ cid: id, act: 'delete', src: sourceOf(record), sub })
  }
  const { added, removed, edited, marked } = groups
  return [added, removed, edited, marked].flatMap(folded)
}

/** Fields that say nothing of what the user has done. */
const SILENT = new Set('updatedAt rev bazi sx born createdAt tidied tidyFrom rv sr fixLog'.split(' '))
const KINDS: Readonly<Record<string, string>> = {
  name: 'rename',
  fav: 'fav',
  notes: 'notes',
  rel: 'tag',
  rels: 'tag',
  tstMode: 'tst',
}

/** What the user has changed, when it was one thing. */
function editKind(was: ChartRecord, record: ChartRecord): string {
  if (record.tidied && record.tidied === record.updatedAt) return 'tidy'
  const [a, b] = [was, record] as unknown as Record<string, unknown>[]
  const fields = new Set([...Object.keys(a!), ...Object.keys(b!)].filter(key => !SILENT.has(key)))
  const changed = [...fields].filter(key => JSON.stringify(a![key]) !== JSON.stringify(b![key]))
  const kinds = new Set(changed.map(key => KINDS[key] ?? ''))
  return kinds.size === 1 && (changed.length === 1 || kinds.has('tag')) ? [...kinds][0]! : ''
}
