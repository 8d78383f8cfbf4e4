/** What the address of the page asks of notices, and how it is taken out again. */
import { dropParams } from '../base/address.ts'

/** The notice that the address names; empty when there is none, or once it was opened. */
export let QW_NTC_ID = /[?&]ntc=([a-z0-9]{1,30})(?=&|#|$)/i.exec(window.location.search)?.[1] ?? ''

/** The app was entered through a link to a place in it: nothing else may open by itself. */
export let deep =
  !!QW_NTC_ID ||
  /[?&](jq|f)=/.test(window.location.search) ||
  /^#(paipan|qingwu|library|knowledge|records|huangli)$/.test(window.location.hash)

/** The same for what the phone's home screen has opened. */
export function openedByLink(): void {
  deep = true
}

/** It was opened, or is not wanted. */
export function dropNotice(): void {
  QW_NTC_ID = ''
  dropParams('ntc')
}
