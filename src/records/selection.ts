/** Choosing several records, for what is done to all of them at once. */
import { actions, tapAction } from '../base/actions.ts'
import { all, byId, markPressed } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { qnT, qwL3 } from '../i18n/lang.ts'
import { type IconName, icon } from '../shell/icons.ts'
import { modules, phoneBack, redraw } from '../shell/ports.ts'
import { activeScreen } from '../shell/screens.ts'
import { CHARTS } from './charts.ts'
import { foundAll, recFound } from './found.ts'
import type { Kind, Saved } from './kind.ts'
import { recKind } from './other_lists.ts'

export let recSelMode = false
const recSel = new Set<string>()

/** The chosen records of a kind as they are stored now, in the order of the store. */
export function recSelected<T extends Saved>(kind: Kind<T>): Readonly<T>[] {
  return kind.all().filter(({ id }) => recSel.has(id))
}

/** A record as a row that can be chosen. */
export function recSelRowHtml(kind: Kind, record: Saved): Markup {
  const { id } = record
  return html`<li class="rec-row" data-id="${id}"><button class="rec-in" role="checkbox" aria-checked="${String(recSel.has(id))}" data-tap="recToggleSel" data-id="${id}"><span class="box">${icon('check')}</span>${kind.choice(record)}</button></li>`
}

/** Begins or ends the choosing, with nothing chosen. */
function setSelMode(on: boolean): void {
  recSelMode = on
  recSel.clear()
  paintButton()
  if (activeScreen() === 'screen-records') redraw.renderRecords()
  else recBatchBar()
}

/** Other screens end it too. */
function recExitSel(): void {
  if (recSelMode) setSelMode(false)
}

function paintButton(): void {
  const button = byId('rec-selbtn')
  if (!button) return
  button.textContent = recSelMode ? qwL3('完成', 'Done') : qwL3('选择', 'Select')
  markPressed(button, recSelMode)
}

function recToggleSel(id: string): void {
  if (!recSel.delete(id)) recSel.add(id)
  paintRows()
}

/** All that are shown, or none when all of them are chosen. What is hidden is not chosen any more. */
function recSelAll(): void {
  const ids = recFound.map(({ id }) => id)
  const none = ids.length > 0 && ids.every(id => recSel.has(id))
  recSel.clear()
  if (!none) for (const id of ids) recSel.add(id)
  paintRows()
}

/** After a deletion. */
export function recSelClear(): void {
  recSel.clear()
  paintRows()
}

function paintRows(): void {
  for (const row of all('#rec-list [role="checkbox"]')) {
    row.setAttribute('aria-checked', String(recSel.has(row.dataset.id ?? '')))
  }
  recBatchBar()
}

/** Draws the bar with what can be done to the chosen records. It takes the place of the tab bar. */
export function recBatchBar(): void {
  const bar = byId('rec-batch')
  if (!bar || (!recSelMode && bar.hidden)) return
  bar.hidden = !recSelMode
  document.documentElement.classList.toggle('selecting', recSelMode)
  const focused = bar.contains(document.activeElement) && (document.activeElement as HTMLElement).dataset.tap
  setHtml(bar, recSelMode ? barHtml() : html``)
  if (focused) bar.querySelector<HTMLElement>(`[data-tap="${focused}"]`)?.focus({ preventScroll: true })
}

function barHtml(): Markup {
  const kind = recKind()
  const count = recSelected(kind).length
  const seen = recFound.filter(({ id }) => recSel.has(id)).length
  const unseen =
    seen < count && foundAll && qnT(`，其中 ${count - seen} 条没有显示`, `, ${count - seen} of them hidden`)
  const button = (tap: string, picture: IconName, label: string, cls = '', least = 1) =>
    html`<button class="${cls}" data-tap="${tap}"${count < least && html` disabled`}>${icon(picture)}${label}</button>`
  const compare = kind === CHARTS && tapAction('dbFromRecSel') && !modules.qwModOff('duibi')
  return html`<p><b class="num" role="status">${qnT(`已选 ${count} 条`, `${count} selected`)}${unseen && html`<small>${unseen}</small>`}</b><button data-tap="recSelAll">${qnT('全选 / 全不选', 'Select all / none')}</button></p>
<div>${button('recBatchMark', 'tag', qnT('标记', 'Tag'))}${compare && button('dbFromRecSel', 'duibi', qnT('对比', 'Side by side'), '', 2)}${button('recBatchExport', 'upload', qnT('导出', 'Export'))}${button('recBatchDelete', 'trash', qnT('删除', 'Delete'), 'del')}${button('recToggleSelMode', 'check', qnT('完成', 'Done'), 'done', 0)}</div>`
}

actions('tap', {
  recToggleSelMode: () => setSelMode(!recSelMode),
  recSelAll,
  recToggleSel: ({ dataset }) => recToggleSel(dataset.id ?? ''),
})

/** Plugs the mode in. Called once. */
export function startSelection(): void {
  redraw.provide({ recExitSel })
  phoneBack.provide({ recSelecting: () => recSelMode })
  document.addEventListener('keydown', event => {
    if (event.key === 'Escape' && recSelMode && !event.defaultPrevented) recExitSel()
  })
}
