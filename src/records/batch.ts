/** What is done to all chosen records at once: tags and stars, export, deletion. */
import { deleteRecords, pushedOutNote } from '../archive/trash_sheet.ts'
import { actions } from '../base/actions.ts'
import { html } from '../base/html.ts'
import { loadOnce } from '../base/load_once.ts'
import { qnT } from '../i18n/lang.ts'
import { appDialog } from '../shell/dialog.ts'
import { withPart } from '../shell/part.ts'
import { appToast } from '../shell/toast.ts'
import { recSelClear, recSelected } from './selection.ts'

const tagDialogs = loadOnce(() => import('./tag_dialogs.ts'))
const exports = loadOnce(() => import('./import/export.ts'))

/** Asks for the tags of one record. */
export function recTagPick(id: string): void {
  void withPart(tagDialogs, part => part.recTagPick(id))
}

async function recBatchDelete(): Promise<void> {
  const ids = new Set(recSelected().map(({ id }) => id))
  const n = ids.size
  if (!n) return
  const sure = await appDialog({
    type: 'danger',
    icon: 'trash',
    title: qnT(`删除 ${n} 条记录`, `Delete ${n} record${n === 1 ? '' : 's'}`),
    message: html`删除后可在「最近删除」中逐条找回。${pushedOutNote(ids)}`,
    buttons: [
      { label: '删除', value: true, danger: true },
      { label: '取消', value: false },
    ],
  })
  const done = sure && (await deleteRecords(ids))
  if (!done) return
  recSelClear()
  appToast(
    done === 'trash'
      ? qnT(
          `已删除 ${n} 条，可在「最近删除」找回`,
          `Deleted ${n}; find ${n === 1 ? 'it' : 'them'} under Recently deleted`,
        )
      : qnT(`已彻底删除 ${n} 条`, `Deleted ${n} for good`),
  )
}

actions('tap', {
  recBatchMark: () => withPart(tagDialogs, part => part.recBatchMark()),
  recBatchExport: () => withPart(exports, part => recSelected().length > 0 && part.ppExportRecords(recSelected())),
  recBatchDelete,
})
