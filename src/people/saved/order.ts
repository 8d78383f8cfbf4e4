/** The order and the search of saved matches and comparisons. */
import type { ComboKind, ComboRecord } from '../../archive/ports.ts'
import { qwRelLabel, qwRelList, recRels } from '../../archive/rel_tags.ts'
import { local } from '../../base/storage.ts'
import { qwNsKey } from '../../cloud/keys.ts'
import { pyIni, pyOf } from '../../i18n/pinyin.ts'
import type { IconName } from '../../shell/icons.ts'

type Words = readonly [zh: string, en: string]

/** When one was changed last, in ms. */
export const changedAt = ({ updatedAt, createdAt }: ComboRecord): number => updatedAt || createdAt || 0

export interface GroupOrder {
  key: string
  icon: IconName
  label: Words
  about: Words
  /** What is compared, from the smallest; of equals the latest comes first. */
  by(combo: ComboRecord): number | string
}

export const CMB_SORT: readonly GroupOrder[] = [
  {
    ...{ key: 'recent', icon: 'clock', by: () => 0 },
    ...{ label: ['最近编辑', 'Recently edited'], about: ['最近改过的排在前面', 'Last edited first'] },
  },
  {
    ...{ key: 'created', icon: 'created', by: combo => -(combo.createdAt || changedAt(combo)) },
    ...{ label: ['创建时间', 'Created'], about: ['新建的排在前面', 'Newest first'] },
  },
  {
    ...{ key: 'name', icon: 'az', by: ({ name = '' }) => pyOf(name) || name },
    ...{ label: ['名称 A–Z', 'Name A–Z'], about: ['按拼音首字母', 'By pinyin'] },
  },
  {
    ...{ key: 'count', icon: 'person', by: ({ people }) => -people.length },
    ...{ label: ['人数', 'People'], about: ['人多的排在前面', 'Most people first'] },
  },
  {
    ...{ key: 'rel', icon: 'tag', by: () => 0 },
    ...{ label: ['关系分组', 'By relation'], about: ['按标记分组 · 多标记各组都列', 'Grouped by tag'] },
  },
]

const keyOf = (kind: ComboKind) => qwNsKey(`qw_rec_sort_${kind}`)

/** The order that the user has chosen for a kind. */
export function cmbSortGet(kind: ComboKind): GroupOrder {
  const key = local.read(keyOf(kind))
  return CMB_SORT.find(order => order.key === key) ?? CMB_SORT[0]!
}

export function cmbSortSet(kind: ComboKind, key: string): void {
  local.write(keyOf(kind), key)
}

export function cmbSortBy(list: readonly ComboRecord[], { by }: GroupOrder): ComboRecord[] {
  return list
    .map(combo => ({ combo, key: by(combo) }))
    .sort((a, b) => (a.key < b.key ? -1 : a.key > b.key ? 1 : changedAt(b.combo) - changedAt(a.combo)))
    .map(({ combo }) => combo)
}

/** Whether one has what is looked for: in its name and tags, its people's names, or their pillars, blanks or not. */
export function cmbMatch(combo: ComboRecord, query: string): boolean {
  if (!query) return true
  const { name = '', people } = combo
  const texts = [name, ...people.map(person => String(person.name ?? ''))].flatMap(text => [
    text,
    pyOf(text),
    pyIni(text),
  ])
  const tags = recRels(combo).flatMap(tag => [tag, qwRelLabel(tag)])
  const pillars = query.replace(/\s/g, '')
  return (
    [...texts, ...tags].some(text => text.toLowerCase().includes(query)) ||
    (!!pillars && people.some(({ gz }) => Array.isArray(gz) && gz.join('').includes(pillars)))
  )
}

/** By their tags, in the order of the tags; those without any come last, under ''. */
export function byTags(list: readonly ComboRecord[]): (readonly [tag: string, combos: ComboRecord[]])[] {
  const tags = qwRelList().map(({ v }) => v)
  const own = (combo: ComboRecord) => recRels(combo).filter(tag => tags.includes(tag))
  return [...tags, '']
    .map(tag => [tag, list.filter(combo => (tag ? own(combo).includes(tag) : !own(combo).length))] as const)
    .filter(([, combos]) => combos.length)
}
