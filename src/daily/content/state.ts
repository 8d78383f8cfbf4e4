/** What the reading screen shows, and under which title. */
import { asRecord } from '../../base/storage.ts'
import { CRUMBS } from '../../shell/top_bar.ts'
import { type ContentEntry, itemOf, kindOf } from './items.ts'

export const SCREEN = 'screen-cread'

export const TITLES = { read: '今日一读', word: '今日一词' } as const

export let cur: ContentEntry | null = null

export function setCur(entry: ContentEntry): void {
  cur = entry
  CRUMBS.set(SCREEN, [
    ['首页', 'screen-cover'],
    [TITLES[entry.k], ''],
  ])
}

/** An entry that was kept as plain data; null when nothing of it can be shown. */
export function entryOf(data: unknown): ContentEntry | null {
  const { k: kind, pos, n, item: words, from } = asRecord(data)
  const k = kindOf(kind)
  const item = itemOf(k, words)
  return item && { k, pos: Number(pos) || 0, n: Number(n) || 0, item, from: from === 'seed' ? 'seed' : 'net' }
}
