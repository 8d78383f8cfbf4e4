/** The question before something is deleted. */
import { appDialog, type DialogOptions } from './dialog.ts'

/** Whether the user agrees. `label` says what the button does. */
export async function sureToDelete(
  asked: Pick<DialogOptions, 'type' | 'icon' | 'title' | 'message'>,
  label = '删除',
): Promise<boolean> {
  const buttons = [
    { label, value: true, danger: true },
    { label: '取消', value: false },
  ]
  return (await appDialog({ type: 'danger', icon: 'trash', ...asked, buttons })) === true
}
