/**
 * Notes that could not be saved, kept until they are: the chart may be deleted, the storage full, a limit passed. Those of
 * the last chart stand first, and older ones of other charts in it, so that none takes another's place.
 */
import type { ChartRecord } from '../archive/record.ts'
import { asRecord, local, session } from '../base/storage.ts'
import { qwNsKey } from '../cloud/keys.ts'

/** An event as it stood on its sheet. */
export interface EventForm {
  /** The event that is changed; null for a new one. */
  id: string | null
  y: string
  m: string
  d: string
  cat: string
  text: string
  hit: boolean
}

export interface NoteDraft {
  /** The chart's id. */
  id: string
  /** When these notes were opened: tells them from others of the same chart that wait for an answer. */
  from?: number
  /** The notes as they stood. */
  d: unknown
  at: number
  /** The key of the notes that they were made from, so that what was saved since can be joined. */
  base?: string
  /** The chart, for the case that it is gone. */
  chart?: ChartRecord
  /** An event that was not recorded yet. */
  ev?: EventForm
}

export const GUEST_DRAFTS = 'qw_note_draft'
export const draftKey = () => qwNsKey(GUEST_DRAFTS)

const PLACES = [local, session] as const

type Which = Pick<NoteDraft, 'id' | 'from'>
const isSame = (a: Which, b: Which) => a.id === b.id && a.from === b.from

/** All drafts of a user, the latest first. */
export function drafts(key = draftKey()): NoteDraft[] {
  const found = PLACES.flatMap(place => listIn(place, key)).sort((a, b) => b.at - a.at)
  return found.filter((draft, i) => found.findIndex(other => isSame(other, draft)) === i)
}

function listIn(place: typeof local, key: string): NoteDraft[] {
  const { more, ...first } = asRecord(place.readJson(key))
  return [first, ...(Array.isArray(more) ? more.map(asRecord) : [])]
    .filter(({ id, d }) => typeof id === 'string' && typeof d === 'object' && d !== null)
    .map(draft => ({ ...(draft as unknown as NoteDraft), at: Number(draft.at) || 0 }))
}

/** Room that is kept free, for the storage may be full when a draft is needed. */
const ROOM = 'qw_note_room'

export function keepRoom(): void {
  if (local.read(ROOM) === null) local.write(ROOM, ' '.repeat(70_000))
}

export function putDraft(draft: NoteDraft, key: string): void {
  write(key, [draft, ...drafts(key).filter(other => !isSame(other, draft))])
}

const textOf = ([first, ...more]: NoteDraft[]) => JSON.stringify(more.length ? { ...first, more } : first)

function write(key: string, list: NoteDraft[]): void {
  const text = textOf(list)
  if (!local.write(key, text)) {
    local.remove(ROOM)
    if (!local.write(key, text)) {
      session.write(key, text)
      return
    }
  }
  session.remove(key)
}

/** Forgets a draft that was saved or is not wanted. */
export function qnDraftDrop(dropped: Which, key = draftKey()): void {
  for (const place of PLACES) {
    if (place.read(key) === null) continue
    const left = listIn(place, key).filter(draft => !isSame(draft, dropped))
    if (left.length) place.write(key, textOf(left))
    else place.remove(key)
  }
}
