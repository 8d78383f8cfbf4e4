/** All ways in and out of the records. */
import { ppSeeRecords } from '../../archive/store.ts'
import { ppOpenTrash } from '../../archive/trash_sheet.ts'
import { html } from '../../base/html.ts'
import { qnT } from '../../i18n/lang.ts'
import { appDialog } from '../../shell/dialog.ts'
import { optExportRows, optNoteWarn, ppExportDo } from './export.ts'
import { optCancelBtn, optRow } from './options.ts'
import { openImportSheet } from './sheet.ts'

export async function recMoreMenu(): Promise<void> {
  // The dialog answers with the key of the tapped row, which optPick passes on when it closes the
  // dialog, or with an empty string when the user cancels.
  const key = await appDialog({
    type: 'neutral',
    title: qnT('导入 · 导出 · 备份', 'Import · Export · Backup'),
    message: html`<div class="ways"><h3>${qnT('导出 / 发送', 'Export / Send')}</h3>
${optExportRows()}${optNoteWarn(ppSeeRecords())}
<h3>${qnT('导入与找回', 'Import & restore')}</h3>
${optRow('imp', qnT('导入', 'Import'), qnT('JSON 备份 · CSV · 文本', 'JSON backup · CSV · text'))}
${optRow('trash', qnT('最近删除', 'Recently deleted'), qnT('删除的记录逐条找回', 'Bring deleted records back'))}</div>`,
    buttons: optCancelBtn(),
    cancelValue: '',
    wide: true,
  })
  // Only import and trash have branches of their own. Any other key goes to ppExportDo, the empty
  // one of a cancelled dialog included, so a new way that is no export needs its own branch here.
  if (key === 'imp') await openImportSheet()
  else if (key === 'trash') await ppOpenTrash()
  else await ppExportDo(String(key))
}
