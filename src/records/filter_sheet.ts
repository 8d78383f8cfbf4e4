/** The filters in force: their button, the chips above the list, and the sheet in which they are chosen. */
import { qwRelIcon, qwRelList } from '../archive/rel_tags.ts'
import { ppSeeRecords } from '../archive/store.ts'
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { qnT, qwL3 } from '../i18n/lang.ts'
import { appDialog } from '../shell/dialog.ts'
import { icon } from '../shell/icons.ts'
import { b20FltLab, b20ShowOpts, type FilterGroup, type Filters } from './filters.ts'
import { recFound } from './found.ts'
import { recCalls } from './ports.ts'

const NONE: Filters = { show: [], rel: [] }

/** They hold until the page is loaded anew. */
export let recFilters = NONE

/** How many there are. */
export function recFltN(): number {
  return recFilters.show.length + recFilters.rel.length
}

/** Switches all filters off, without drawing the list. */
export function forgetFilters(): void {
  recFilters = NONE
}

function b20FltTog(group: FilterGroup, value: string): void {
  const now = recFilters[group]
  const next = now.includes(value) ? now.filter(other => other !== value) : [...now, value]
  setFilters({ ...recFilters, [group]: next })
}

function setFilters(filters: Filters): void {
  recFilters = filters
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
    const label = b20FltLab(group, value)
    return html`<button class="chip" data-tap="b20ChipX" data-group="${group}" data-v="${value}" aria-label="${qnT(`移除筛选：${label}`, `Remove filter: ${label}`)}">${label}${icon('x')}</button>`
  }
  return html`${recFilters.show.map(chip('show'))}${recFilters.rel.map(chip('rel'))}${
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
  const records = ppSeeRecords()
  const [found, all] = [recFound.length, records.length]
  const toggle = (group: FilterGroup, value: string, picture?: Markup) => {
    const on = recFilters[group].includes(value)
    return html`<button class="chip${on && ' on'}" data-tap="b20ChipX" data-group="${group}" data-v="${value}" aria-pressed="${String(on)}">${on ? icon('check') : picture}${b20FltLab(group, value)}</button>`
  }
  return html`<p class="fs-n num" role="status">${qnT(html`符合 <b>${found}</b> / ${all} 条`, html`<b>${found}</b> of ${all} records`)}</p>
<h3>${qnT('显示', 'Show')}</h3><div class="fs-set">${b20ShowOpts(records, recFilters).map(id => toggle('show', id))}</div>
<h3>${qnT('关系标记（可多选）', 'Tags (pick any)')}</h3><div class="fs-set">${qwRelList().map(({ v }) => toggle('rel', v, qwRelIcon(v)))}</div>`
}

/** Brings an open sheet up to date; a toggle keeps the focus. */
export function b20FsSync(): void {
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
  b20ChipX: ({ dataset: { group, v = '' } }) => b20FltTog(group === 'rel' ? 'rel' : 'show', v),
  recFltClear: () => setFilters(NONE),
})
