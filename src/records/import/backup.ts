/** Backups, from a file or pasted: what is in them is shown, and added when the user agrees. */
import { withoutMark } from '../../archive/import/text_formats.ts'
import { CHARTS } from '../../archive/list_store.ts'
import { outsideRecord } from '../../archive/record.ts'
import { salvage } from '../../archive/salvage.ts'
import { ppSeeRecords } from '../../archive/store.ts'
import { html } from '../../base/html.ts'
import { parseJson } from '../../base/storage.ts'
import { qnT } from '../../i18n/lang.ts'
import { appDialog } from '../../shell/dialog.ts'
import { appToast } from '../../shell/toast.ts'
import { commitBackup, newFromBackup } from './commit.ts'
import { Known } from './duplicates.ts'
import { importLabel } from './preview_result.ts'
import { rowHtml } from './preview_rows.ts'

export interface Backup {
  list: readonly unknown[]
  /** The text is cut off or has grown on its way; the list is what can still be read of it. */
  damaged: boolean
}

/** The backup that a text holds, or null when it is none. */
export function backupIn(given: string): Backup | null {
  const text = withoutMark(given).trim()
  if (!text.startsWith('[')) return null
  const value = parseJson(text)
  if (value !== undefined) return Array.isArray(value) ? { list: value, damaged: false } : null
  const { records } = salvage(text, CHARTS.fits)
  return records.length ? { list: records, damaged: true } : null
}

/** Shows which charts a backup would add, and adds them when the user agrees. True when nothing of it is left to add. */
export async function openBackup({ list, damaged }: Backup): Promise<boolean> {
  if (!list.length) {
    appToast(
      qnT(
        '没有识别出记录：请用本应用的 JSON 备份，或含「姓名 / 性别 / 出生日期 / 时间」列的 CSV 表格',
        'No records found. Use a JSON backup, or a CSV with Name / Gender / Birth date / Time columns',
      ),
      3200,
    )
    return false
  }
  const { records, skipped } = newFromBackup(list, ppSeeRecords())
  // in a colleague's backup the same people are other charts
  const known = new Known(ppSeeRecords())
  const again = records.filter(record => known.find(record)?.stored).length
  const rows = records.slice(0, 5).map((record, i) => {
    const rec = outsideRecord(record, record.id)!
    return rowHtml({ n: i + 1, name: '', lv: 'ok', rec, issues: [] })
  })
  const agreed =
    !records.length ||
    (await appDialog({
      type: 'neutral',
      title: qnT('识别预览', 'Import preview'),
      message: html`<p class="sum num">${qnT(
        html`<span>JSON 备份 · 共 ${list.length} 条</span> · <span>可导入 <b>${records.length}</b></span>${skipped > 0 && html` · <span>跳过重复 ${skipped}</span>`}`,
        html`<span>JSON backup</span> · <span><b>${records.length}</b> to import</span>${skipped > 0 && html` · <span>${skipped} duplicate${skipped === 1 ? '' : 's'} skipped</span>`}`,
      )}</p>
${
  damaged &&
  html`<p class="note warn">${qnT(
    '这份备份不完整：能读出来的记录都在这里，其余的已经损坏。',
    'This backup is damaged. These are all the records that can still be read.',
  )}</p>`
}${
  again > 0 &&
  html`<p class="note warn">${qnT(
    `其中 ${again} 人你的记录里已经有了，会另起名字再存一份。`,
    `${again} of them are in your records already. They will be added once more, under other names.`,
  )}</p>`
}<p class="pc">${records.length > 5 ? qnT('前 5 条', 'First 5') : qnT('解析结果', 'Parsed')}</p>${rows}`,
      buttons: [
        { label: importLabel(records.length), value: true, primary: true },
        { label: '取消', value: false },
      ],
      dock: true,
      tall: true,
    }))
  return !!agreed && commitBackup(list)
}
