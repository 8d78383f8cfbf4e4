/** Saved charts leave the device: as a sheet for other programs, as a backup, by mail. */
import { writes } from '../../archive/ports.ts'
import type { ChartRecord } from '../../archive/record.ts'
import { ppRecordsCsv } from '../../archive/records_csv.ts'
import { ppSeeRecords } from '../../archive/store.ts'
import { guard } from '../../base/guard.ts'
import { html, type Markup } from '../../base/html.ts'
import { ppDateStamp } from '../../calendar/date_text.ts'
import { qnT } from '../../i18n/lang.ts'
import { appDialog } from '../../shell/dialog.ts'
import { ppExportFile } from '../../shell/export_file.ts'
import { qwTrack } from '../../shell/ports.ts'
import { appToast } from '../../shell/toast.ts'
import { optCancelBtn, optRow } from './options.ts'
import { mailExport } from './ports.ts'

type Records = readonly Readonly<ChartRecord>[]

/** Asks how these charts shall leave, and does it. */
export async function ppExportRecords(records: Records): Promise<void> {
  // An empty list is turned away before the dialog opens, so nobody picks a way only to learn that
  // there is nothing to send. ppExportDo checks again, since it can also be called with its
  // default, all stored charts.
  if (!records.length) return nothing()
  const mode = await appDialog({
    type: 'neutral',
    title: qnT('导出 / 发送', 'Export / Send'),
    message: html`<div class="ways">${optExportRows()}${optNoteWarn(records)}</div>`,
    buttons: optCancelBtn(),
    cancelValue: '',
    wide: true,
  })
  // A cancelled dialog answers with its cancelValue '', which ppExportDo takes as no mode and
  // leaves without a toast.
  await ppExportDo(String(mode), records)
}

/** Delivers charts as `csv` or `json`, or by `mail`. */
export async function ppExportDo(mode: string, records: Records = ppSeeRecords()): Promise<void> {
  if (!mode) return
  if (!records.length) return nothing()
  // Mail goes its own way here, so this function neither counts its use nor writes a change log
  // entry for it.
  if (mode === 'mail') return mailExport.qwMxRecords(records)
  guard('usage', () => qwTrack.feature(`export_${mode}`))
  // The entry is written before the file is handed over, so it tells that an export was begun, not
  // that it arrived.
  guard('change log', () =>
    writes.actMany(
      'export',
      records.map(({ id }) => id),
      { sub: mode },
    ),
  )
  // Whatever mode is neither empty, mail nor csv ends up as JSON; a new format needs its own
  // branch before the else.
  if (mode === 'csv') {
    const name = `qingwu-charts-${ppDateStamp()}.csv`
    await ppExportFile(name, ppRecordsCsv(records), 'text/csv;charset=utf-8', '青梧道 · 排盘记录（CSV）')
  } else {
    const name = `qingwu-wuxing-charts-export-${ppDateStamp()}.json`
    // The records go out whole, with their ids: newFromBackup in commit.ts needs these to leave
    // out charts that are already there.
    await ppExportFile(name, JSON.stringify(records, null, 2), 'application/json', '青梧道 · 排盘记录（备份）')
  }
}

const nothing = () => appToast('还没有记录可导出')

export function optExportRows(): Markup {
  return html`${optRow('csv', qnT('CSV 表格', 'CSV sheet'), qnT('Excel / WPS 直接打开', 'Opens in Excel / Numbers'), true)}
${optRow('json', qnT('JSON 备份', 'JSON backup'), qnT('完整数据 · 换设备可恢复', 'Full data · restore anywhere'))}
${
  mailExport.ready() &&
  optRow('mail', qnT('发送到邮箱', 'Send to email'), qnT('CSV 作附件 · 发到你填的邮箱', 'CSV attached · to any inbox'))
}`
}

/** A word of warning when notes leave with the charts. */
export function optNoteWarn(records: Records): Markup | false {
  // One chart with a notes object is enough for the warning, even if that object is empty. Without
  // any, the result is false instead of markup.
  return (
    records.some(record => record.notes && typeof record.notes === 'object') &&
    html`<p class="note warn">${qnT(
      'CSV 只有笔记摘要，没有断语和导入时的备注；JSON 含完整案主笔记。发给他人前请留意。',
      'CSV has a notes summary, without judgments or imported remarks. JSON has the full client notes. Check before sending.',
    )}</p>`
  )
}
