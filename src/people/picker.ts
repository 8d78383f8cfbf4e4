/** The sheet on which saved charts are chosen: for a place in a match, or for whoever else hands in a context. */
import { ppNoName } from '../archive/names.ts'
import type { ChartRecord } from '../archive/record.ts'
import { ppSeeRecords } from '../archive/store.ts'
import { recSummary } from '../archive/summary.ts'
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { ppNameTidy } from '../base/text.ts'
import { coloured } from '../chart/pillar_markup.ts'
import { qnT } from '../i18n/lang.ts'
import { loadPinyin, PYMAP } from '../i18n/pinyin.ts'
import { qnRaw } from '../i18n/raw.ts'
import { recFinder, recQueryOf } from '../records/search.ts'
import { icon } from '../shell/icons.ts'
import { appToast } from '../shell/toast.ts'
import { closeSheet, openSheet } from './sheet.ts'
import { hpGs } from './words.ts'

export interface PickContext {
  title: Markup | string
  /** Several may be chosen and are confirmed together: so many at most. */
  max?: number
  /** Said when one more is tapped. */
  maxMsg?: string
  /** Ids of charts that are in already. */
  taken: ReadonlySet<string>
  /** Whether a chart can be chosen; says why not. The list stays then. */
  fits?(record: Readonly<ChartRecord>): boolean
  /** Gets the chosen charts, in the order of the taps, once the sheet is closed. */
  onPick(records: Readonly<ChartRecord>[]): unknown
  /** Offers to cast a new chart. */
  onNew?(): unknown
  /** Offers to take out whoever is there. */
  onRemove?(): unknown
}

const SHEET = 'hp-sheet'
/** More are found by searching. */
const LISTED = 300
/** Rows are drawn as they are scrolled to: each needs its chart worked out. */
const AT_ONCE = 30

let pickCtx: PickContext | null = null
let chosen: string[] = []
let found: readonly Readonly<ChartRecord>[] = []
/** There are more than are listed. */
let hidesSome = false

export function openPicker(context: PickContext): void {
  pickCtx = context
  chosen = []
  const { title, max, onNew, onRemove } = context
  openSheet(
    SHEET,
    title,
    html`${onRemove && html`<button class="sh-new" data-tap="hpPickRemove">${icon('minus')}${qnT('移除这一位', 'Remove')}</button>`}${
      onNew &&
      html`<button class="sh-new" data-tap="hpPickNew">${icon('plus')}${qnT('新排一个（排完自动带回）', 'Chart someone new (comes back here when done)')}</button>`
    }
<label class="search">${icon('search')}<input id="hp-shq" data-input="hpPickFind" aria-label="${qnT('搜索记录', 'Search records')}" placeholder="${qnT('搜索记录里的名字', 'Search your records')}" autocomplete="off"></label>
<ul id="hp-shl"></ul>${max !== undefined && html`<div class="sh-go"><button class="btn primary wide" id="hp-shgo" data-tap="hpPickGo"></button></div>`}`,
  )
  byId('hp-shl')!.onscroll = ({ target }) => {
    const list = target as HTMLElement
    if (list.scrollTop + list.clientHeight * 2 > list.scrollHeight) drawMore(list)
  }
  find()
  // names are found as they stand until the table is there
  if (!PYMAP.size)
    void loadPinyin().then(
      () => byId<HTMLInputElement>('hp-shq')?.value && find(),
      () => {},
    )
}

/** Lists the charts that what is typed finds, as on the records screen. */
function find(): void {
  const query = recQueryOf(byId<HTMLInputElement>('hp-shq')?.value ?? '')
  const records = ppSeeRecords()
  const all = records.filter(recFinder(query))
  found = all.slice(0, LISTED)
  hidesSome = all.length > LISTED
  const list = byId('hp-shl')!
  const none = records.length
    ? qnT('没有找到', 'No match')
    : qnT(
        '还没有排盘记录，点上面「新排一个」',
        'No records yet. Tap “Chart someone new (comes back here when done)” above.',
      )
  setHtml(list, found.length ? html`` : html`<li class="note">${none}</li>`)
  list.scrollTop = 0
  drawMore(list)
  showChosen()
}

function drawMore(list: HTMLElement): void {
  const from = found.length ? list.children.length : 0
  if (from >= found.length) return
  const to = from + AT_ONCE
  const rest =
    hidesSome &&
    to >= found.length &&
    html`<li class="note">${qnT(`这里只列 ${LISTED} 位，其余的输入名字就能找到`, `Only ${LISTED} are listed here. Type a name to find the others.`)}</li>`
  list.insertAdjacentHTML('beforeend', html`${found.slice(from, to).map(row)}${rest}`.toString())
}

function row(record: Readonly<ChartRecord>): Markup {
  const { max, taken } = pickCtx!
  const id = String(record.id)
  const { sz, date } = recSummary(record)
  const on = chosen.includes(id)
  return html`<li><button data-tap="hpPickTap" data-id="${id}"${taken.has(id) && html` disabled`}${max !== undefined && html` aria-pressed="${String(on)}"`} class="${on && 'on'}">${
    max !== undefined && html`<span class="box">${icon('check')}</span>`
  }<span><b>${qnRaw(ppNameTidy(record.name) || ppNoName())}</b>${hpGs(Number(record.gender))}<small class="wx">${coloured(sz)}${date && html` · <span class="num">${date}</span>`}${
    taken.has(id) && ` · ${qnT('已选', 'chosen')}`
  }</small></span></button></li>`
}

function showChosen(): void {
  const go = byId<HTMLButtonElement>('hp-shgo')
  if (!go) return
  go.disabled = !chosen.length
  setHtml(go, html`${qnT(`加入（${chosen.length}）`, `Add (${chosen.length})`)}`)
}

/** Closes the sheet, then tells whoever has opened it. */
function done(tell: (context: PickContext) => unknown): void {
  const context = pickCtx
  closeSheet(SHEET)
  if (context) tell(context)
}

function pick(ids: readonly string[]): void {
  const records = ids.flatMap(id => ppSeeRecords().filter(record => String(record.id) === id))
  if (pickCtx?.fits && !records.every(pickCtx.fits)) return
  done(({ onPick }) => records.length && onPick(records))
}

actions('input', { hpPickFind: find })
actions('tap', {
  hpPickTap(el) {
    const { id = '' } = el.dataset
    const { max, maxMsg } = pickCtx!
    if (max === undefined) return pick([id])
    if (chosen.includes(id)) chosen = chosen.filter(other => other !== id)
    else if (chosen.length >= max) return appToast(maxMsg ?? qnT(`最多再选 ${max} 位`, `Up to ${max} more`))
    else chosen.push(id)
    const on = chosen.includes(id)
    el.classList.toggle('on', on)
    el.setAttribute('aria-pressed', String(on))
    showChosen()
  },
  hpPickGo: () => pick(chosen),
  hpPickNew: () => done(({ onNew }) => onNew?.()),
  hpPickRemove: () => done(({ onRemove }) => onRemove?.()),
})
