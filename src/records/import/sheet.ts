/** The ways to bring charts in: a file, a pasted text, and templates to fill in. */
import { byId } from '../../base/dom.ts'
import { html } from '../../base/html.ts'
import { session } from '../../base/storage.ts'
import { ownerNow } from '../../cloud/keys.ts'
import { qnT } from '../../i18n/lang.ts'
import { appDialog } from '../../shell/dialog.ts'
import { appToast } from '../../shell/toast.ts'
import { backupIn, openBackup } from './backup.ts'
import { pickFile } from './files.ts'
import { optCancelBtn, optRow } from './options.ts'
import { openPreview } from './preview.ts'
import { loadReader } from './services.ts'
import { saveTemplate } from './template.ts'

/**
 * Waits for one choice, then hands over to the file picker, the paste dialog or the template
 * download. Dismissing the dialog gives the empty `cancelValue`, which matches no branch below, so
 * nothing happens.
 */
export async function openImportSheet(): Promise<void> {
  const key = await appDialog({
    type: 'neutral',
    title: qnT('导入记录', 'Import records'),
    message: html`<div class="ways">${optRow('imp', qnT('选择文件', 'Choose a file'), qnT('Excel · CSV · JSON 备份', 'Excel · CSV · JSON'), true)}
${optRow('paste', qnT('粘贴文本', 'Paste text'), qnT('键值文本或表格，可多条', 'Labeled text or a table'))}
${optRow('tplx', qnT('下载 Excel 模板', 'Excel template'), qnT('.xlsx · 含说明与两行示例', '.xlsx with notes & examples'))}
${optRow('tpl', qnT('下载 CSV 模板', 'CSV template'), qnT('.csv · 同样 10 列', '.csv · same 10 columns'))}
<p class="note warn">${qnT(
      '问真八字导出的记录总表（.xlsx）可直接选。导入前先出识别预览，确认后才写入；同名同生辰的自动跳过。',
      'A Wenzhen BaZi export (.xlsx) can be picked as is. You will see a preview first; nothing is saved until you confirm. Duplicates are skipped.',
    )}</p></div>`,
    buttons: optCancelBtn(),
    cancelValue: '',
    wide: true,
  })
  // The last branch takes every other non-empty key, so a new option row needs its own branch
  // before it, or it would download the CSV template.
  if (key === 'imp') pickFile()
  else if (key === 'paste') await b21ImportPaste()
  else if (key) await saveTemplate(key === 'tplx' ? 'xlsx' : 'csv')
}

/** What was pasted last, until it is imported: whoever changes their mind or loads the page anew need not look for it again. */
const PASTED = 'b21_pasted'
/**
 * Read before session storage, which is what survives a reload. An empty string here falls through
 * to the stored text, so `keep('')` has to clear both.
 */
const pasted = new Map<string, string>()

async function b21ImportPaste(): Promise<void> {
  // Started without waiting, so that the reader can load while the user pastes. The empty catch
  // keeps a failed load from surfacing as an unhandled rejection; pasting goes on regardless.
  loadReader().catch(() => {})
  // Taken once, so the text stays with the owner who opened the dialog, even if `ownerNow()`
  // changes before it closes.
  const key = PASTED + ownerNow()
  const keep = (text: string) => {
    pasted.set(key, text)
    if (text) session.write(key, text)
    else session.remove(key)
  }
  // Not awaited yet: the promise settles only when the dialog is answered, and the text box must
  // be found and given its listener while it is open.
  const answer = appDialog({
    type: 'neutral',
    title: qnT('粘贴文本', 'Paste text'),
    message: html`<textarea class="paste" data-kept id="b21-paste" rows="7" aria-label="${qnT('粘贴要导入的文本', 'Text to import')}" placeholder="${qnT(
      '姓名：张三　性别：男　公历：1990-05-06 08:30　出生地：杭州\n多条用空行隔开；也可以直接粘贴表格',
      'Name: Zhang San  Gender: Male  Solar: 1990-05-06 08:30  Birthplace: Hangzhou\nSeparate people with a blank line, or paste a table',
    )}">${pasted.get(key) || session.read(key)}</textarea>`,
    buttons: [
      { label: qnT('识别', 'Recognize'), value: 'ok', primary: true },
      { label: '取消', value: '' },
    ],
    cancelValue: '',
    wide: true,
  })
  const box = byId<HTMLTextAreaElement>('b21-paste')
  box?.focus()
  box?.addEventListener('input', () => keep(box.value))
  const agreed = (await answer) === 'ok'
  const text = box?.value ?? ''
  // Comes before the check for agreement, so a cancelled text is offered again next time. `box`
  // still holds its value after the dialog has closed.
  keep(text)
  if (!agreed) return
  if (!text.trim()) return appToast(qnT('没有粘贴内容', 'Nothing pasted'))
  // A backup is tried first, as it is restored by its own path and not through the preview. The
  // text is dropped only if `openBackup` reports success.
  const backup = backupIn(text)
  if (backup) {
    if (await openBackup(backup)) keep('')
    return
  }
  const done = await openPreview(text)
  // who was left out for want of an answer is still there
  if (done && !done.open) keep('')
}
