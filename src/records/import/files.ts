/** Files that the user picks: backups, workbooks, tables and other texts. */
import { decodeText } from '../../archive/import/decode.ts'
import { QWImport } from '../../archive/import/qw_import.ts'
import type { Runner } from '../../archive/import/steps.ts'
import { withoutMark } from '../../archive/import/text_formats.ts'
import { outsideRecord } from '../../archive/record.ts'
import { ppSeeRecords } from '../../archive/store.ts'
import { html } from '../../base/html.ts'
import { parseJson } from '../../base/storage.ts'
import { qnT } from '../../i18n/lang.ts'
import { appDialog } from '../../shell/dialog.ts'
import { appToast } from '../../shell/toast.ts'
import { commitBackup, newFromBackup } from './commit.ts'
import { b21ImpOpen, importLabel } from './preview.ts'
import { rowHtml } from './preview_rows.ts'

/** Opens the phone's or the computer's own choice of files. */
export function pickFile(): void {
  const picker = document.createElement('input')
  picker.type = 'file'
  picker.id = 'rec-import'
  picker.accept =
    'application/json,.json,text/csv,.csv,.tsv,.txt,.xlsx,application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'
  picker.hidden = true
  // a picker of its own for every choice: the same file can be picked again, and iOS forgets those that are not in the page
  document.getElementById('rec-import')?.remove()
  document.body.append(picker)
  picker.addEventListener('change', () => {
    const file = picker.files?.[0]
    picker.remove()
    if (file) void ppImportRecords(file)
  })
  picker.click()
}

const WRONG = () => appToast(qnT('导入失败：文件格式不正确', 'Import failed: unsupported file format'))

/** Imports a file once the user has seen what is in it. */
async function ppImportRecords(file: File): Promise<void> {
  if (/\.xls$/i.test(file.name)) {
    appToast(
      qnT(
        '老的 .xls 格式读不了：请在 Excel 里另存为 .xlsx 或 CSV',
        'Old .xls files are not supported. Save as .xlsx or CSV',
      ),
      3200,
    )
    return
  }
  let bytes: Uint8Array
  try {
    bytes = new Uint8Array(await new Response(file).arrayBuffer())
  } catch {
    return WRONG()
  }
  const isBook =
    /\.xlsx$/i.test(file.name) || file.type.includes('spreadsheetml') || (bytes[0] === 0x50 && bytes[1] === 0x4b)
  if (isBook) return openBook(bytes)
  const text = decodeText(bytes)
  // no text holds this sign
  if (text.includes('\0')) return WRONG()
  const list = parseJson(withoutMark(text))
  if (Array.isArray(list)) await openBackup(list)
  else await b21ImpOpen(text)
}

async function openBook(bytes: Uint8Array): Promise<void> {
  let unreadable = false
  const read = (run: Runner) =>
    QWImport.readXlsx(bytes, { run }).catch(error => {
      unreadable = true
      throw error
    })
  try {
    await b21ImpOpen(read)
  } catch (error) {
    if (!unreadable) throw error
    appToast(
      qnT(
        '读不了这个 Excel 文件：请另存为 .xlsx 或 CSV 再试',
        'Could not read this Excel file. Save it as .xlsx or CSV and try again',
      ),
      3200,
    )
  }
}

/** Shows which charts a backup would add, and adds them when the user agrees. */
async function openBackup(list: readonly unknown[]): Promise<void> {
  const { records, skipped } = newFromBackup(list, ppSeeRecords())
  if (!list.length) {
    appToast(
      qnT(
        '没有识别出记录：请用本应用的 JSON 备份，或含「姓名 / 性别 / 出生日期 / 时间」列的 CSV 表格',
        'No records found. Use a JSON backup, or a CSV with Name / Gender / Birth date / Time columns',
      ),
      3200,
    )
    return
  }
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
        html`<span>JSON backup</span> · <span><b>${records.length}</b> to import</span>${skipped > 0 && html` · <span>${skipped} duplicates skipped</span>`}`,
      )}</p>
<p class="pc">${records.length > 5 ? qnT('前 5 条', 'First 5') : qnT('解析结果', 'Parsed')}</p>${rows}`,
      buttons: [
        { label: importLabel(records.length), value: true, primary: true },
        { label: '取消', value: false },
      ],
      dock: true,
      tall: true,
    }))
  if (agreed) commitBackup(list)
}
