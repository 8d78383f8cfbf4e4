/** Saved charts on the records screen: their orders, filters and rows, and what is done to many at once. */
import { changeRecords } from '../archive/change.ts'
import { ppNoName } from '../archive/names.ts'
import type { ChartRecord } from '../archive/record.ts'
import { redrawRecords } from '../archive/redraw.ts'
import { qwRelList } from '../archive/rel_tags.ts'
import { ppSeeRecords } from '../archive/store.ts'
import { recSummary } from '../archive/summary.ts'
import { deleteRecords, pushedOutNote } from '../archive/trash_sheet.ts'
import { html, type Markup } from '../base/html.ts'
import { loadOnce } from '../base/load_once.ts'
import { columnsHtml } from '../chart/pillar_markup.ts'
import { recDateLine, recRowHtml, recStar, recTags } from '../chart/record_row.ts'
import { qnT } from '../i18n/lang.ts'
import { sureToDelete } from '../shell/deleting.ts'
import { bringOn, withPart } from '../shell/part.ts'
import { appToast } from '../shell/toast.ts'
import { offeredFilters, recFilter } from './filters.ts'
import type { Kind } from './kind.ts'
import { markAll } from './marks.ts'
import { CHART_ORDERS, letterGroups, recSorted, relGroups } from './order.ts'
import { recFinder } from './search.ts'
import { recPillar, recQuery } from './search_field.ts'

/** From so many records on, names are grouped by their first letters. */
const GROUPED = 12

/**
 * Fetched by a dynamic import, so the export code does not come in with this module. `send`
 * reaches it through `withPart`.
 */
const exports = loadOnce(() => import('./import/export.ts'))
bringOn('screen-records', exports)
/** All ways in and out of the records. */
const ways = loadOnce(() => import('./import/menu.ts'))
bringOn('screen-records', ways)

/**
 * What the records screen needs to know about charts, in the shape that other kinds of records
 * share. `batch.ts` works through `send` and `remove` without knowing which kind it has, and falls
 * back to this one when tags are asked for.
 */
export const CHARTS: Kind<ChartRecord> = {
  key: '',
  all: ppSeeRecords,
  total: n => `${n} record${n === 1 ? '' : 's'}`,
  orders: CHART_ORDERS,
  sorted: recSorted,
  // By tag there are groups however few records were found. By name they need an empty search and
  // at least twelve: 11 give a plain list, 12 give letters. Any other order gives null.
  groups(found, { key }) {
    if (key === 'rel') return relGroups(found)
    return key === 'name' && !recQuery && found.length >= GROUPED ? letterGroups(found) : null
  },
  filters: (records, chosen) => [
    { title: ['显示', 'Show'], group: 'show', values: offeredFilters(records, chosen) },
    { title: ['关系标记（可多选）', 'Tags (pick any)'], group: 'rel', values: qwRelList().map(({ v }) => v) },
  ],
  finder(filters, query) {
    // Both tests are built once and then run on each record, so the pillar that is searched for is
    // the one set at the moment of this call. The filters go first, which spares the search for
    // records they turn away.
    const [passes, isFound] = [recFilter(filters), recFinder(query, recPillar)]
    return record => passes(record) && isFound(record)
  },
  row: record => recRowHtml(record, false),
  height: ({ notes }) => (notes ? 79 : 64),
  choice,
  choiceHeight: 56,
  thumb,
  stars: true,
  mark(ids, change) {
    // A null from `markAll` skips the redraw and is passed on to the caller. The check is against
    // null because a count of 0 is an answer too and still redraws.
    const n = markAll<ChartRecord>(change, next => changeRecords(ids, next))
    if (n !== null) redrawRecords()
    return n
  },
  remove,
  send: records => withPart(exports, part => part.ppExportRecords(records)),
  ways: () => withPart(ways, part => part.recMoreMenu()),
  waysLabel: ['导入 · 导出 · 备份', 'Import · Export · Backup'],
  waysWord: ['导入导出', 'Import / export'],
}

function choice(record: ChartRecord): Markup {
  const { date, sx, sz } = recSummary(record)
  const born = recDateLine({ date, sx, sz })
  return html`<span class="rec-who"><span class="nm"><b class="qw-raw">${record.name || ppNoName()}</b>${recTags(record)}${record.fav && recStar()}</span><span class="note num">${born && html`<span>${born}</span> · `}<span>${sz}</span></span></span>`
}

const AVATARS = 6

/** One record in full, of several the first letters of their names. */
function thumb(records: readonly ChartRecord[]): Markup {
  const [record] = records
  if (!record) return html``
  if (records.length > 1) {
    // Nine records show six avatars; the Chinese then names the total of 9, the English the 3 that
    // are left. With six or fewer both give the total.
    const more = records.length - AVATARS
    const words =
      more > 0
        ? qnT(`等 ${records.length} 条`, `and ${more} more`)
        : qnT(`共 ${records.length} 条`, `${records.length} in all`)
    return html`<p class="thumb">${records.slice(0, AVATARS).map(avatar)}<small>${words}</small></p>`
  }
  const { sz } = recSummary(record)
  // Only a summary of exactly four parts is set in columns; anything else is shown as the text it
  // is.
  const pillars = sz.split(' ')
  return html`<p class="thumb">${avatar(record)}<b class="qw-raw">${record.name || ppNoName()}</b>${
    pillars.length === 4
      ? html`<span class="gz wx low">${columnsHtml(pillars, html`<i class="none">—</i>`)}</span>`
      : html`<small>${sz}</small>`
  }</p>`
}

function avatar({ name = '', gender }: ChartRecord): Markup {
  // Destructuring takes a whole code point, so a rare character is not cut in half as `name[0]`
  // would do. A name that is empty or all spaces gives the dot. Only a to z are raised to
  // capitals.
  const [first = '·'] = name.trim()
  return html`<i class="ava-s qw-raw${!gender && ' f'}" aria-hidden="true">${/[a-z]/.test(first) ? first.toUpperCase() : first}</i>`
}

async function remove(records: readonly ChartRecord[]): Promise<boolean> {
  // A set, so that a record passed twice counts once in the question and in the toast.
  const ids = new Set(records.map(({ id }) => id))
  const n = ids.size
  const sure = await sureToDelete({
    title: qnT(`删除 ${n} 条记录`, `Delete ${n} record${n === 1 ? '' : 's'}`),
    message: html`删除后可在「最近删除」中逐条找回。${pushedOutNote(ids)}`,
  })
  // Nothing is deleted before the answer is yes. Refusal and a failed deletion both end in false
  // without a toast, and `recBatchDelete` then keeps the selection, which it clears only on true.
  const done = sure && (await deleteRecords(ids))
  if (!done) return false
  appToast(
    done === 'trash'
      ? qnT(
          `已删除 ${n} 条，可在「最近删除」找回`,
          `Deleted ${n}; find ${n === 1 ? 'it' : 'them'} under Recently deleted`,
        )
      : qnT(`已彻底删除 ${n} 条`, `Deleted ${n} for good`),
  )
  return true
}
