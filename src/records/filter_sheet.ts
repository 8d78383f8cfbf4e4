/** The filters in force: their button, the chips above the list, and the sheet in which they are chosen. */
import { qwRelIcon } from '../archive/rel_tags.ts'
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { qnT, qwL3 } from '../i18n/lang.ts'
import { appDialog } from '../shell/dialog.ts'
import { icon } from '../shell/icons.ts'
import { CHARTS } from './charts.ts'
import { filterLabel } from './filters.ts'
import { recFound } from './found.ts'
import { type FilterGroup, type Filters, type Kind, UNTAGGED } from './kind.ts'
import { recKind } from './other_lists.ts'
import { recCalls } from './ports.ts'

const NONE: Filters = { show: [], n: [], rel: [] }
/** The order in which their chips stand. */
const GROUPS: readonly FilterGroup[] = ['show', 'n', 'rel']

/** Each kind of record has its own. They hold until the page is loaded anew. */
const chosen = new Map<string, Filters>()

export const recFilters = ({ key }: Kind = recKind()): Filters => chosen.get(key) ?? NONE

/** How many there are. */
export function recFltN(): number {
  return GROUPS.reduce((n, group) => n + recFilters()[group].length, 0)
}

/** Switches the filters of a kind off, or all there are, without drawing the list. */
export function forgetFilters(kind?: Kind): void {
  if (kind) chosen.delete(kind.key)
  else chosen.clear()
}

function b20FltTog(group: FilterGroup, value: string): void {
  const now = recFilters()[group]
  const next = now.includes(value) ? now.filter(other => other !== value) : [...now, value]
  setFilters({ ...recFilters(), [group]: next })
}

function setFilters(filters: Filters): void {
  chosen.set(recKind().key, filters)
  recFltRender(true)
  recCalls.listAnew()
}

/** Draws the button, and the chips while there is something to filter. */
export function recFltRender(chips: boolean): void {
  const count = recFltN()
  const button = byId('rec-fbtn')!
  button.classList.toggle('on', count > 0)
  const chosen = count > 0 ? qwL3(` · 已选 ${count} 项`, ` · ${count} selected`) : ''
  button.setAttribute('aria-label', qwL3('筛选', 'Filter') + chosen)
  setHtml(
    button,
    html`${icon('filter')}${qnT('筛选', 'Filter')}${count > 0 && html`<span class="count">${count}</span>`}`,
  )
  const row = byId('rec-fchips')!
  row.hidden = !chips || !count
  setHtml(row, row.hidden ? html`` : chipsHtml())
}

function chipsHtml(): Markup {
  const chip = (group: FilterGroup) => (value: string) => {
    const label = filterLabel(group, value)
    return html`<button class="chip" data-tap="b20ChipX" data-group="${group}" data-v="${value}" aria-label="${qnT(`移除筛选：${label}`, `Remove filter: ${label}`)}">${label}${icon('x')}</button>`
  }
  return html`${GROUPS.map(group => recFilters()[group].map(chip(group)))}${
    recFltN() > 1 && html`<button class="chip plain" data-tap="recFltClear">${qnT('全部清除', 'Clear all')}</button>`
  }`
}

async function recFltSheet(): Promise<void> {
  const sheet = appDialog({
    type: 'neutral',
    title: qnT('筛选', 'Filter'),
    message: html`<div class="fs" id="rec-fs">${b20FsBody()}</div>`,
    buttons: [
      { label: qnT('清除', 'Clear'), value: '' },
      { label: qnT('完成', 'Done'), value: '', primary: true },
    ],
    cancelValue: '',
    dock: true,
  })
  // it clears the filters and leaves the sheet open
  byId('ad-btns')!.querySelector<HTMLElement>('button')!.dataset.tap = 'recFltClear'
  await sheet
}

function b20FsBody(): Markup {
  const kind = recKind()
  const filters = recFilters()
  const records = kind.all()
  const [found, all] = [recFound.length, records.length]
  const toggle = (group: FilterGroup) => (value: string) => {
    const on = filters[group].includes(value)
    const picture = group === 'rel' && value !== UNTAGGED && qwRelIcon(value)
    return html`<button class="chip${on && ' on'}" data-tap="b20ChipX" data-group="${group}" data-v="${value}" aria-pressed="${String(on)}">${on ? icon('check') : picture}${filterLabel(group, value)}</button>`
  }
  const of = kind === CHARTS && ' records'
  return html`<p class="fs-n num" role="status">${qnT(html`符合 <b>${found}</b> / ${all} 条`, html`<b>${found}</b> of ${all}${of}`)}</p>
${kind
  .filters(records, filters)
  .map(
    ({ title, group, values }) => html`<h3>${qnT(...title)}</h3><div class="fs-set">${values.map(toggle(group))}</div>`,
  )}`
}

/** Brings an open sheet up to date; a toggle keeps the focus. */
export function updateFilterSheet(): void {
  const sheet = document.querySelector<HTMLElement>('#app-dialog.show #rec-fs')
  if (!sheet) return
  const { group, v } = (document.activeElement as HTMLElement | null)?.dataset ?? {}
  setHtml(sheet, b20FsBody())
  if (v === undefined) return
  const again = Array.from(sheet.querySelectorAll<HTMLElement>('.chip')).find(
    ({ dataset }) => dataset.group === group && dataset.v === v,
  )
  again?.focus({ preventScroll: true })
}

actions('tap', {
  recFltSheet,
  b20ChipX: ({ dataset: { group, v = '' } }) => b20FltTog(group as FilterGroup, v),
  recFltClear: () => setFilters(NONE),
})
