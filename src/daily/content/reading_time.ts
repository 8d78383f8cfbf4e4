/** How long somebody reads, and what else is done with an item: for the usage statistics. */
import type { ContentItem, ContentKind } from '../../cloud/wire.ts'
import { type ContentUse, qwTrack } from '../../shell/ports.ts'

type Use = 'content_open' | 'content_fav' | 'content_share' | 'content_dwell'

export function used(type: Use, { k, item }: Read, src: string, more: ContentUse = {}): void {
  if (item) qwTrack.content(type, { ck: k, cid: item.id, tags: item.tags.slice(0, 3), src, ...more })
}

interface Read {
  k: ContentKind
  item: ContentItem | null
}

const LONGEST = 1_800_000

let running: { read: Read; since: number } | null = null

/** Ends what ran before. */
export function startReading(read: Read): void {
  endReading()
  running = { read, since: Date.now() }
}

export function endReading(): void {
  if (!running) return
  const { read, since } = running
  running = null
  const dur = Math.min(Date.now() - since, LONGEST)
  if (dur >= 1000) used('content_dwell', read, 'detail', { dur, bkt: bucket(dur) })
}

/** Below 5, 15, 30, 60 and 180 s, and everything above. */
function bucket(ms: number): string {
  const i = [5, 15, 30, 60, 180].findIndex(seconds => ms < seconds * 1000)
  return `b${i < 0 ? 5 : i}`
}
