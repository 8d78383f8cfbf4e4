/** Sheets that come from below, each made when it is opened first and filled anew every time. */
import './sheet.css'
import { actions } from '../base/actions.ts'
import { byId, focusBack } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { qnT } from '../i18n/lang.ts'
import { icon } from '../shell/icons.ts'
import { overlay } from '../shell/overlays.ts'

/** What had the focus before a sheet was opened. */
const before = new Map<string, Element | null>()

/** Opens a sheet with a heading and whatever stands below it. */
export function openSheet(id: string, heading: Markup | string, content: Markup): HTMLElement {
  const sheet = byId(id) ?? make(id)
  setHtml(
    sheet,
    html`<div class="sh" role="dialog" aria-modal="true" aria-labelledby="${id}-h" tabindex="-1"><div class="sh-hd"><h2 id="${id}-h">${heading}</h2><button class="tap" data-tap="hpSheetClose" data-sheet="${id}" aria-label="${qnT('关闭', 'Close')}">${icon('x')}</button></div>${content}</div>`,
  )
  if (!sheet.classList.contains('show')) before.set(id, document.activeElement)
  sheet.classList.add('show')
  sheet.querySelector<HTMLElement>('.sh')!.focus({ preventScroll: true })
  return sheet
}

function make(id: string): HTMLElement {
  const sheet = Object.assign(document.createElement('div'), { id, className: 'veil hp-veil' })
  sheet.dataset.tap = 'hpVeil'
  document.body.append(sheet)
  overlay({ id, close: () => closeSheet(id) })
  return sheet
}

/** Hides a sheet; whoever opened it by key goes on from there. */
export function closeSheet(id: string): void {
  const sheet = byId(id)
  if (!sheet?.classList.contains('show')) return
  sheet.classList.remove('show')
  focusBack(before.get(id))
  before.delete(id)
}

/** Somebody else uses the app now: the sheets show people who are not theirs. */
export function closeSheets(): void {
  for (const id of Array.from(before.keys())) closeSheet(id)
}

actions('tap', {
  hpSheetClose: el => closeSheet(el.dataset.sheet ?? ''),
  // taps inside the sheet arrive here too
  hpVeil: (el, event) => event.target === el && closeSheet(el.id),
})
