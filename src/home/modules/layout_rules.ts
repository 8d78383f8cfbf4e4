/** How the home layout of the service is read. Nothing in it is trusted: lists may hold anything. */
import { asRecord } from '../../base/storage.ts'
import { type IconName, namedIcon } from '../../shell/icons.ts'
import { isOutsideLink } from '../../shell/links.ts'

/** What the layout says about a module. */
export interface LayoutEntry {
  id: string
  /** False hides the module on home. */
  on?: boolean
  /** True takes it down, where that is allowed. */
  off?: boolean
  /** The share of users who see it, in percent. */
  pct?: unknown
  /** In place of the module's own texts. */
  title?: string
  sub?: string
}

const text = (value: unknown, length = 200) => (typeof value === 'string' ? value.trim().slice(0, length) : '')

/** The usable entries of a list. */
export function layoutEntries(list: unknown): LayoutEntry[] {
  if (!Array.isArray(list)) return []
  return list.map(asRecord).flatMap(({ id, on, off, pct, title, sub }) => {
    if (typeof id !== 'string' || !id) return []
    const entry: LayoutEntry = { id, on: on !== false, off: off === true }
    if (pct !== undefined && pct !== null) entry.pct = pct
    if (text(title)) entry.title = text(title)
    if (text(sub)) entry.sub = text(sub)
    return [entry]
  })
}

/**
 * The entries of all modules in their order: those of the layout, then what it does not mention. An entry that names
 * no module is left out.
 */
export function mergeLayout(
  given: readonly LayoutEntry[],
  standard: readonly LayoutEntry[],
  extra: readonly string[],
  known: (id: string) => boolean,
): LayoutEntry[] {
  const base = given.length ? given : standard
  const more = [...standard, ...extra.map(id => ({ id, on: true }))]
  return [...base.filter(({ id }) => known(id)), ...more.filter(({ id }) => !base.some(entry => entry.id === id))]
}

/** A tile that the service adds. */
export interface ExtraTile {
  id: string
  title: string
  titleEn: string
  sub: string
  subEn: string
  icon: IconName
  act: 'url' | 'expert' | 'soon'
  /** Only with the act "url". */
  url: string
}

/** The usable extra tiles of a layout, each id once. */
export function extraTiles(list: unknown): ExtraTile[] {
  const tiles: ExtraTile[] = []
  for (const item of (Array.isArray(list) ? list : []).slice(0, 24).map(asRecord)) {
    const id = typeof item.id === 'string' && /^x_[a-z0-9]{1,16}$/.test(item.id) ? item.id : ''
    const title = text(item.title, 12)
    if (!id || !title || tiles.some(tile => tile.id === id)) continue
    const url = text(item.url, 500)
    const act = item.act === 'url' && isOutsideLink(url) ? 'url' : item.act === 'expert' ? 'expert' : 'soon'
    tiles.push({
      id,
      title,
      titleEn: text(item.titleEn, 24),
      sub: text(item.sub, 24),
      subEn: text(item.subEn, 40),
      icon: namedIcon(item.icon, 'more'),
      act,
      url: act === 'url' ? url : '',
    })
  }
  return tiles
}

const INTERNAL = new Map([
  ['qw:jq', 'huangli'],
  ['qw:records', 'records'],
  ['qw:ai', 'ai'],
])

/** The module that a link of a notice or tile leads to, or the empty text. */
export function qwLinkMod(link: unknown): string {
  const address = text(link, 2000)
  const id = /^qw:mod\/([a-z0-9_-]{1,40})$/.exec(address)?.[1]
  if (id) return id === 'instant' ? 'live' : id
  if (INTERNAL.has(address)) return INTERNAL.get(address)!
  if (!/^https:\/\//i.test(address)) return ''
  if (/^[^#]*[?&]jq=[a-z]/.test(address)) return 'huangli'
  const place = /#(paipan|library|knowledge|records|huangli|qingwu)$/.exec(address)?.[1] ?? ''
  return place === 'qingwu' ? 'quiz' : place
}
