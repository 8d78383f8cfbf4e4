/** What the account screen says of the assistant: where conversations are kept, and how they are deleted. */
import { accountScreen } from '../account/ports.ts'
import { html, type Markup } from '../base/html.ts'
import { QC } from '../cloud/qc.ts'
import { qnT } from '../i18n/lang.ts'
import { icon } from '../shell/icons.ts'
import { qwAiEntryOn } from './availability.ts'
import { qwAiHasData } from './stored.ts'

/** Nothing for a guest, and for who neither has the assistant nor ever asked it. */
export function qwAiAcctHtml(): Markup | null {
  if (!QC.loggedIn()) return null
  const has = qwAiHasData(accountScreen.renderAccount)
  if (!qwAiEntryOn() && !has) return null
  const clear = qnT('删除云端已存对话', 'Delete chats stored in the cloud')
  return html`<div class="card">
${QC.aiLocalOnly() && localOnlyRow()}
<button class="row" data-tap="qwAiClearAll" data-from="account">${clear}</button>
</div>`
}

function localOnlyRow(): Markup {
  const title = qnT('AI 对话只存本机', 'Keep AI chats on this device')
  const state = qnT('已开启 · 新对话只保存在这台设备', 'On · new chats stay on this device')
  return html`<div class="row">${icon('chat')}<span>${title}<small>${state}</small></span><button class="switch on" data-tap="qwAiLocalToggle" role="switch" aria-checked="true" aria-label="AI 对话只存本机开关"></button></div>`
}
