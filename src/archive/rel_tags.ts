/** Relation tags: which there are, what they are called, and those of a record. */
import type { Markup } from '../base/html.ts'
import { tagsCfg } from '../cloud/config.ts'
import type { RelTag } from '../cloud/service_config.ts'
import { qnEn } from '../i18n/lang.ts'
import { type IconName, icon, namedIcon } from '../shell/icons.ts'
import type { ChartRecord } from './record.ts'

const QW_REL_DEFAULT: readonly RelTag[] = [
  { v: '本人', en: 'Self', ic: 'person' },
  { v: '家人', en: 'Family', ic: 'family' },
  { v: '朋友', en: 'Friend', ic: 'friend' },
  { v: '同事', en: 'Colleague', ic: 'partner' },
  { v: '伙伴', en: 'Partner', ic: 'partner' },
  { v: '其他', en: 'Other', ic: 'more' },
]

/** The tags on offer: the service's, as they were last received, else the built-in ones. */
export function qwRelList(): readonly RelTag[] {
  return tagsCfg()?.list ?? QW_REL_DEFAULT
}

/** What a tag is called on this page. */
export function qwRelLabel(tag: string): string {
  return (qnEn() && qwRelList().find(({ v }) => v === tag)?.en) || tag
}

/** The icon of a tag, hidden from assistive technology. */
export function qwRelIcon(tag: string): Markup {
  return icon(qwRelIcKey(tag))
}

/** The service's icon for a tag, else the built-in one. */
function qwRelIcKey(tag: string): IconName {
  const icons = [qwRelList(), QW_REL_DEFAULT].map(list => list.find(({ v }) => v === tag)?.ic)
  return namedIcon(icons[0], namedIcon(icons[1], 'tag'))
}

/** The tags of a record. `rels` counts only while it begins with `rel`: whoever changes `rel` alone leaves one tag. */
export function recRels(record: Pick<ChartRecord, 'rel' | 'rels'> | null | undefined): string[] {
  const { rel = '', rels } = record ?? {}
  const all = Array.isArray(rels) && rels.length > 1 && rels[0] === rel ? rels : [rel]
  return Array.from(new Set(all)).filter(Boolean)
}

/** The place of a record's main tag among those on offer; 99 when it has none of them. */
export function recRelOrd({ rel }: Pick<ChartRecord, 'rel'>): number {
  const at = qwRelList().findIndex(({ v }) => v === rel)
  return at < 0 ? 99 : at
}

/** Tags in the order in which they are on offer, each once; others follow as they were. */
export function orderRels(tags: readonly string[]): string[] {
  const offered = qwRelList().map(({ v }) => v)
  const own = Array.from(new Set(tags)).filter(Boolean)
  return [...offered.filter(tag => own.includes(tag)), ...own.filter(tag => !offered.includes(tag))]
}

/** The record with these tags and no others. */
export function withRels<T extends Pick<ChartRecord, 'rel' | 'rels'>>(record: T, tags: readonly string[]): T {
  const { rels: _, ...rest } = record
  return { ...rest, rel: tags[0] ?? '', ...(tags.length > 1 && { rels: [...tags] }) } as T
}
