/** The orders, filters and search of saved matches and comparisons. */
import type { ComboRecord } from '../../archive/ports.ts'
import { qwRelLabel, qwRelList, recRels } from '../../archive/rel_tags.ts'
import { pyOf } from '../../i18n/pinyin.ts'
import { type FilterSet, type Filters, type SortOption, UNTAGGED } from '../../records/kind.ts'
import { sortedBy } from '../../records/order.ts'
import { namedBy, saidIn } from '../../records/search.ts'

/** When one was changed last, in ms. */
export const changedAt = ({ updatedAt, createdAt }: ComboRecord): number => updatedAt || createdAt || 0

/** Of equals the latest comes first. */
export const CMB_SORT: readonly SortOption<ComboRecord>[] = [
  {
    key: 'recent',
    short: 'Recent',
    icon: 'clock',
    by: () => 0,
    label: ['最近编辑', 'Recently edited'],
    about: ['最近改过的排在前面', 'Last edited first'],
  },
  {
    key: 'created',
    short: 'Created',
    icon: 'created',
    by: combo => -(combo.createdAt || changedAt(combo)),
    label: ['创建时间', 'Created'],
    about: ['新建的排在前面', 'Newest first'],
  },
  {
    key: 'name',
    short: 'Name A–Z',
    icon: 'az',
    by: ({ name = '' }) => pyOf(name) || name,
    label: ['名字 A–Z', 'Name A–Z'],
    about: ['按组名 / 第一位的拼音', 'By pinyin'],
  },
  {
    key: 'count',
    short: 'People',
    icon: 'person',
    by: ({ people }) => -people.length,
    label: ['人数', 'People'],
    about: ['人多的排在前面', 'Most people first'],
  },
  {
    key: 'rel',
    short: 'By tag',
    icon: 'tag',
    by: () => 0,
    label: ['关系分组', 'By relation'],
    about: ['按标记分组 · 多标记各组都列', 'Grouped by tag'],
  },
]

export const cmbSortBy = (list: readonly ComboRecord[], { by }: Pick<SortOption<ComboRecord>, 'by'>): ComboRecord[] =>
  sortedBy(
    sortedBy(list, combo => -changedAt(combo)),
    by,
  )

/** Whether one has what is looked for: in its name and tags, its people's names, or their pillars, blanks or not. */
export function cmbMatch(combo: ComboRecord, query: string): boolean {
  if (!query) return true
  const { name = '', people } = combo
  const names = [name, ...people.map(person => String(person.name ?? ''))]
  const tags = recRels(combo).flatMap(tag => [tag, qwRelLabel(tag)])
  const pillars = query.replace(/\s/g, '')
  return (
    names.some(text => saidIn(namedBy(text), query)) ||
    tags.some(text => text.toLowerCase().includes(query)) ||
    (!!pillars && people.some(({ gz }) => Array.isArray(gz) && gz.join('').includes(pillars)))
  )
}

const peopleIn = ({ people }: ComboRecord): string => String(people.length)

/** Numbers of people are offered where there are several; one in force can always be taken back. */
export function cmbFilters(list: readonly ComboRecord[], { n }: Filters): FilterSet[] {
  const counts = Array.from(new Set([...list.map(peopleIn), ...n])).sort()
  const tags = [...qwRelList().map(({ v }) => v), UNTAGGED]
  const people: FilterSet = { title: ['人数（可多选）', 'People (pick any)'], group: 'n', values: counts }
  return [
    ...(counts.length > 1 || n.length ? [people] : []),
    { title: ['关系标记（可多选）', 'Tags (pick any)'], group: 'rel', values: tags },
  ]
}

/** The test whether one passes the filters. */
export function cmbFilter({ n, rel }: Filters): (combo: ComboRecord) => boolean {
  return combo => {
    const tags = recRels(combo)
    const tagged = rel.some(tag => (tag === UNTAGGED ? !tags.length : tags.includes(tag)))
    return (!n.length || n.includes(peopleIn(combo))) && (!rel.length || tagged)
  }
}
