/**
 * What this page has written to the stored lists in the last seconds. Another tab that was busy meanwhile may have read an
 * older list, and written over it (`other_tabs.ts`).
 */

/** Longer than a page is ever kept from hearing of a write; a person takes longer to open another tab and change the list there. */
const SECONDS = 5

interface Recent {
  /** The texts that stood there before, about one for each second. */
  before: { at: number; text: string }[]
  /** The text written last. */
  text: string
  timer: ReturnType<typeof setTimeout>
}

const writes = new Map<string, Recent>()

export function noteWrite(key: string, before: string, text: string): void {
  const recent = writes.get(key)
  const now = Date.now()
  const older = (recent?.before ?? []).filter(({ at }) => now - at < SECONDS * 1000)
  if (now - (older[older.length - 1]?.at ?? 0) > 1000) older.push({ at: now, text: before })
  clearTimeout(recent?.timer)
  writes.set(key, { before: older, text, timer: setTimeout(() => writes.delete(key), SECONDS * 1000) })
}

/** The list before those writes and after them; undefined when there were none. */
export function recentWrites(key: string): { before: string; after: string } | undefined {
  const recent = writes.get(key)
  return recent && { before: recent.before[0]!.text, after: recent.text }
}
