/** Files that the user picks: backups, workbooks, tables and other texts. */
import { decodeText } from '../../archive/import/decode.ts'
import type { Runner } from '../../archive/import/steps.ts'
import { readXlsx } from '../../archive/import/xlsx/read.ts'
import { qnT } from '../../i18n/lang.ts'
import { appToast } from '../../shell/toast.ts'
import { backupIn, openBackup } from './backup.ts'
import { openPreview } from './preview.ts'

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
  const backup = backupIn(text)
  if (backup) await openBackup(backup)
  // no text holds this sign
  else if (text.includes('\0')) WRONG()
  else await openPreview(text)
}

async function openBook(bytes: Uint8Array): Promise<void> {
  let unreadable = false
  const read = (run: Runner) =>
    readXlsx(bytes, { run }).catch(error => {
      unreadable = true
      throw error
    })
  try {
    await openPreview(read)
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
