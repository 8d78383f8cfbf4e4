/** What the lists can be narrowed to, besides a search: what the filters are called, and those of saved charts. */
import { views } from '../archive/ports.ts'
import type { ChartRecord } from '../archive/record.ts'
import { qwRelLabel, recRels } from '../archive/rel_tags.ts'
import { tapAction } from '../base/actions.ts'
import { guard } from '../base/guard.ts'
import { ppRecNoHour, ppRecNoPlace } from '../engine/record_input.ts'
import { qnT } from '../i18n/lang.ts'
import { qnHasNotes } from '../notes/brief.ts'
import { type FilterGroup, type Filters, UNTAGGED } from './kind.ts'

interface ShowFilter {
  id: string
  label: readonly [zh: string, en: string]
  passes(record: ChartRecord): boolean
  /** Whether it can lead to anything; always when missing. */
  offered?(records: readonly ChartRecord[]): boolean
}

const SHOW: readonly ShowFilter[] = [
  { id: 'notes', label: ['有笔记', 'With notes'], passes: qnHasNotes },
  {
    id: 'rq',
    label: ['已出报告', 'Exported'],
    passes: record => guard('report mark', () => (views.reportMark(record)?.count ?? 0) > 0, false),
    offered: () => !!tapAction('qwMyReports'),
  },
  { id: 'fav', label: ['星标', 'Starred'], passes: ({ fav }) => !!fav },
  {
    id: 'nopl',
    label: ['缺出生地', 'No birthplace'],
    passes: ppRecNoPlace,
    offered: records => records.some(ppRecNoPlace),
  },
  {
    id: 'nohu',
    label: ['时辰未知', 'Hour unknown'],
    passes: ppRecNoHour,
    offered: records => records.some(ppRecNoHour),
  },
  { id: 'now', label: ['即时盘', 'Now charts'], passes: ({ src }) => src === 'now' },
]

/** The filters to choose from for these records; those in force always. */
export function offeredFilters(records: readonly ChartRecord[], { show }: Pick<Filters, 'show'>): string[] {
  return SHOW.filter(({ id, offered }) => show.includes(id) || !offered || offered(records)).map(({ id }) => id)
}

/** What a filter is called. */
export function filterLabel(group: FilterGroup, value: string): string {
  if (group === 'n') return qnT(`${value} 人`, `${value} people`)
  if (group === 'rel') return value === UNTAGGED ? qnT('未标记', 'Untagged') : qwRelLabel(value)
  const filter = SHOW.find(({ id }) => id === value)
  return filter ? qnT(...filter.label) : value
}

/** The test whether a chart passes the filters. */
export function recFilter({ show, rel }: Pick<Filters, 'show' | 'rel'>): (record: ChartRecord) => boolean {
  const all = SHOW.filter(({ id }) => show.includes(id))
  return record =>
    all.every(({ passes }) => passes(record)) && (!rel.length || recRels(record).some(tag => rel.includes(tag)))
}
