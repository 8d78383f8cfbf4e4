/** The charts saved last, below the form. */
import type { ChartRecord } from '../../archive/record.ts'
import { ppSeeRecords } from '../../archive/store.ts'
import { ppGetTrash } from '../../archive/trash.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { qnT } from '../../i18n/lang.ts'
import { recRowHtml, redrawRows } from '../record_row.ts'
import { ppFormRecId } from '../state.ts'

/** What the list was drawn from: rows that are the same stay. */
let drawn = ''

/** Draws the charts saved last, and the way to deleted ones; nothing where there are none. */
export function renderPaipanRecent(): void {
  const list = byId('pp-recent')
  const records = ppSeeRecords()
  const rows = html`${records.length > 0 && recentHtml(records, ppFormRecId)}${ppGetTrash().length > 0 && html`<button class="rec-all" data-tap="ppOpenTrash">最近删除</button>`}`
  if (!list || (list.firstChild && String(rows) === drawn)) return
  drawn = String(rows)
  redrawRows(list, () => setHtml(list, rows))
}

export function recentHtml(records: readonly ChartRecord[], current: string | null): Markup {
  const count = records.length
  const more =
    count > SHOWN
      ? qnT(`查看全部 ${count} 条 · 搜索 · 导入导出 ›`, `View all ${count} · search · import / export ›`)
      : '管理记录 · 导入导出 · 最近删除 ›'
  return html`<h2 class="cap">排 盘 记 录</h2><ul>${recentRecords(records).map(record =>
    recRowHtml(record, record.id === current),
  )}</ul><button class="rec-all" data-tap="openRecords">${more}</button>`
}

const SHOWN = 6

/** The records that are shown: starred ones first, each kind in the order of the store. */
export function recentRecords(records: readonly ChartRecord[]): ChartRecord[] {
  return [...records.filter(({ fav }) => fav), ...records.filter(({ fav }) => !fav)].slice(0, SHOWN)
}
