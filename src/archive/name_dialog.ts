/** Asking for a name: once, and again while the wanted one is taken. */
import { ppNameKey, ppNameTidy } from '../base/text.ts'
import './dialogs.css'
import { byId } from '../base/dom.ts'
import { html, type Markup } from '../base/html.ts'
import { qnEn, qnT } from '../i18n/lang.ts'
import { appDialog, appDialogClose, type DialogOptions } from '../shell/dialog.ts'
import { NAME_MAX } from './names.ts'
import { ppGetRecords } from './store.ts'
import { ppUniqueName } from './unique_names.ts'

/** A free name for the record `except` (null for a chart not saved yet), or null when the user cancels. */
export async function ppNameGate(wanted: unknown, except: string | null): Promise<string | null> {
  let name = ppNameTidy(wanted)
  for (let asked = 0; asked < 30; asked++) {
    // afresh each time: a sync may have brought records while the dialog was open
    const records = ppGetRecords()
    if (!name) return ppUniqueName('', records, except)
    const key = ppNameKey(name)
    const other = records.find(record => record.id !== except && ppNameKey(record.name) === key)
    if (!other) return name
    const suggestion = ppUniqueName(name, records, except)
    if (!(await ask(other.name, suggestion))) return null
    name = ppNameTidy(byId<HTMLInputElement>('ad-input')?.value) || suggestion
  }
  return null
}

function ask(taken: unknown, suggestion: string): Promise<boolean> {
  const bold = html`<b class="qw-raw">${String(taken)}</b>`
  const message = qnEn()
    ? html`A record named "${bold}" already exists. Please choose another name.`
    : html`已有同名记录「${bold}」，请换一个名字`
  return askName(suggestion, { type: 'warn', title: qnT('已有同名记录', 'Name already used'), message })
}

interface NameQuestion extends Pick<DialogOptions, 'type' | 'title'> {
  message?: Markup
  /** Below the field. */
  note?: string
  /** In the empty field. */
  hint?: string
}

/** Shows a name to be changed; true once it is confirmed. It is then read from the field `ad-input`. */
export async function askName(
  name: string,
  { message, note, hint = qnT('请输入名字', 'Enter a name'), ...dialog }: NameQuestion,
): Promise<boolean> {
  const answer = appDialog({
    ...dialog,
    message: html`${message}<form><label class="field name-ask"><input id="ad-input" maxlength="${NAME_MAX}" value="${name}" placeholder="${hint}" aria-label="${hint}" autocomplete="off" enterkeyhint="done"></label></form>${note && html`<p class="note">${note}</p>`}`,
    cancelValue: false,
    buttons: [
      { label: qnT('取消', 'Cancel'), value: false },
      { label: qnT('确定', 'OK'), value: true, primary: true },
    ],
  })
  const field = byId<HTMLInputElement>('ad-input')
  field?.focus({ preventScroll: true })
  field?.select()
  field?.form?.addEventListener('submit', event => {
    event.preventDefault()
    appDialogClose(true)
  })
  return (await answer) === true
}
