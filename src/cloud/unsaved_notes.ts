/** Unsaved notes, as they move between the guest and a user: the last one stands first, and all others in it. */
import { asRecord, parseJson } from '../base/storage.ts'

export const DRAFTS = 'qw_note_draft'

function draftsIn(text: string | null): Record<string, unknown>[] {
  const { more, ...first } = asRecord(parseJson(text))
  return [first, ...(Array.isArray(more) ? more.map(asRecord) : [])].filter(({ id }) => id !== undefined)
}

function textOf([first, ...more]: Record<string, unknown>[]): string | null {
  return first ? JSON.stringify(more.length ? { ...first, more } : first) : null
}

export function bothDrafts(a: string | null, b: string): string {
  return textOf([...draftsIn(a), ...draftsIn(b)]) ?? b
}

/** Parts what both have become: notes on one of these charts are the guest's, and so are those that the guest had. */
export function partDrafts(
  now: string | null,
  ids: readonly string[],
  guests: string | null = null,
): [guests: string | null, own: string | null] {
  const theirs = new Set<unknown>([...ids, ...draftsIn(guests).map(({ id }) => id)])
  const drafts = draftsIn(now)
  return [textOf(drafts.filter(({ id }) => theirs.has(id))), textOf(drafts.filter(({ id }) => !theirs.has(id)))]
}
