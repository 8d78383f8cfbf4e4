/** What somebody has saved of the lines and terms, on this device. Each with its words, so that it opens without a network. */
import { asRecord, local } from '../../base/storage.ts'
import type { ContentItem, ContentKind } from '../../cloud/wire.ts'
import { itemOf, kindOf } from './items.ts'

const KEY = 'qw_ct_fav'
const MOST = 300

export interface Favourite {
  k: ContentKind
  id: string
  /** When it was saved, in ms. */
  at: number
  s: ContentItem | null
}

/** The latest first. */
export function favs(): Favourite[] {
  const { items } = asRecord(local.readJson(KEY))
  return (Array.isArray(items) ? items : []).map(asRecord).flatMap(({ k: kind, id, at, s }) => {
    const k = kindOf(kind)
    return typeof id === 'string' && id ? [{ k, id, at: Number(at) || 0, s: itemOf(k, s) }] : []
  })
}

export const isFav = (k: ContentKind, id: string) => favs().some(entry => entry.k === k && entry.id === id)

/** Saves an item or lets it go, also when another tab has done so already; false when the device has not stored it. */
export function setFav(k: ContentKind, item: ContentItem, saves: boolean): boolean {
  const others = favs().filter(entry => entry.k !== k || entry.id !== item.id)
  const items = saves ? [{ k, id: item.id, at: Date.now(), s: item }, ...others].slice(0, MOST) : others
  // what cannot be read is not written over
  return local.find(KEY) !== undefined && local.writeJson(KEY, { v: 1, items })
}
