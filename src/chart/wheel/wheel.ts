/**
 * The wheel picker of the whole app: one sheet, one wheel for each hidden select. The selects hold the values. A wheel
 * that comes to rest chooses its option and fires the select's `change`, so whoever owns the select follows at once;
 * what need not follow before the sheet closes waits for that (`wsDefer`).
 */
import './wheel.css'
import { actions } from '../../base/actions.ts'
import { all, byId, focusBack } from '../../base/dom.ts'
import { guard } from '../../base/guard.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { qnT } from '../../i18n/lang.ts'
import { i18nText } from '../../i18n/text.ts'
import { overlay } from '../../shell/overlays.ts'
import { ppGZPaintHtml } from '../pillar_markup.ts'
import { chartCalls } from '../ports.ts'
import { WheelColumn, type WheelRow } from './column.ts'
import { fillDecades, markDecade } from './decades.ts'
import { areYears, wheelLabel } from './wheel_rules.ts'

export interface WheelOptions {
  onDone?: () => void
  onCancel?: () => void
  /** Ids of the selects whose wheels have no end. */
  cyclic?: readonly string[]
  /** What the wheels are called, shown above them. */
  heads?: readonly string[]
  /** The same where nothing need stand above them: only read out. */
  names?: readonly string[]
  /** What a wheel shows for an option, where that is not the option's own text. */
  label?: (option: HTMLOptionElement) => string
  /** Shows the chart's pillars and the tick for an unknown hour below the wheels. */
  gzRow?: boolean
  /** The options begin with pillars, which are drawn in the colours of their elements. */
  pillars?: boolean
  /** Shows a search field. What it gives for a text takes the place of the wheels; null brings them back. */
  search?: (text: string) => Promise<Markup | null>
  /** Lies over another sheet. */
  top?: boolean
}

interface Column {
  id: string
  wheel: WheelColumn
  /** Options at the head of the select that the wheel leaves out. */
  off: number
  /** The row it was last set to; undefined while it must be set before it may choose anything. */
  row?: number
}

interface WheelConfig extends WheelOptions {
  ids: readonly string[]
  onCommit: ((id: string) => void) | null
  columns: readonly Column[]
  /** What the selects held before, by their ids. */
  before: ReadonlyMap<string, string>
  /** Selects that the wheels have changed, in the order of their first change. */
  dirty: Set<string>
  /** What waits for the sheet to close. */
  later: Map<string, () => void>
  /** What had the focus. */
  focus: Element | null
}

/** What the open sheet was opened for; null while it is closed. */
export let wsCfg: Readonly<WheelConfig> | null = null

/** Opens the sheet over selects, one wheel for each. `onCommit` is called after it was closed, for each one changed. */
export function wheelOpen(
  title: string,
  ids: readonly string[],
  onCommit: ((id: string) => void) | null = null,
  options: WheelOptions = {},
): void {
  wheelDone()
  const sheet = byId('wheel-sheet')
  if (!sheet) return
  const columns = ids.map((id, i) => newColumn(id, i, options))
  const before = new Map(ids.map(id => [id, selectOf(id)?.value ?? '']))
  const focus = document.activeElement
  wsCfg = { ...options, ids, onCommit, columns, before, dirty: new Set(), later: new Map(), focus }

  setHtml(byId('ws-title'), html`${title}`)
  show('ws-heads', !!options.heads)
  setHtml(byId('ws-heads'), html`${options.heads?.map(head => html`<span>${head}</span>`)}`)
  show('ws-search-wrap', !!options.search)
  const field = byId<HTMLInputElement>('ws-search')
  if (field) field.value = ''
  showResults(null)
  byId('ws-cols')?.append(...columns.map(({ wheel }) => wheel.el))
  guard('pillars in the wheel', chartCalls.ppWsGzSync)
  guard('unknown hour in the wheel', chartCalls.ppHuSheetSync)

  sheet.classList.toggle('ws-top', !!options.top)
  sheet.classList.toggle('ws-pillars', !!options.pillars)
  sheet.classList.add('show')
  fillDecades(columns.find(({ id }) => areYears(rowsOf(selectOf(id)).rows.map(row => row.value)))?.wheel)
  wheelSyncCol()
  columns[0]?.wheel.el.focus({ preventScroll: true })
  listen(sheet)
}

/** Takes what the wheels show and closes the sheet. */
export function wheelDone(): void {
  const cfg = wsCfg
  if (!cfg) return
  for (const column of cfg.columns) {
    column.wheel.stop()
    commit(column)
  }
  close(cfg, cfg.onDone)
}

/** Gives every select its former value and closes the sheet. */
export function wheelCancel(): void {
  const cfg = wsCfg
  if (!cfg) return
  for (const { wheel } of cfg.columns) wheel.stop()
  for (const [id, value] of cfg.before) {
    const select = selectOf(id)
    if (!select || select.value === value) continue
    select.value = value
    changed(select)
  }
  cfg.dirty.clear()
  close(cfg, cfg.onCancel)
}

/** Sets a wheel, by its place in the sheet, to what its select holds now; without a place all of them. */
export function wheelSyncCol(index?: number): void {
  wsCfg?.columns.forEach((column, i) => {
    if (index === undefined || index === i) sync(column)
  })
}

/** While the sheet is open, keeps `run` for its closing and answers true. A later one of the same key takes its place. */
export function wsDefer(key: string, run: () => void): boolean {
  wsCfg?.later.set(key, run)
  return !!wsCfg
}

/** Locks the wheels of these selects, and frees the others. */
export function wheelLock(ids: readonly string[]): void {
  for (const { id, wheel } of wsCfg?.columns ?? []) wheel.lock(ids.includes(id))
}

/** What waited for the closing comes first, so that the callbacks find it done. */
function close({ later, dirty, onCommit, focus }: WheelConfig, then?: () => void): void {
  wsCfg = null
  byId('wheel-sheet')?.classList.remove('show', 'ws-top')
  setHtml(byId('ws-cols'), html``)
  focusBack(focus)
  for (const [key, run] of later) guard(`after the wheel: ${key}`, run)
  if (onCommit) for (const id of dirty) guard(`wheel over ${id}`, () => onCommit(id))
  if (then) guard('after the wheel', then)
}

// ---- Wheels and their selects ----

function selectOf(id: string): HTMLSelectElement | null {
  return byId<HTMLSelectElement>(id)
}

/** Tells the owner of a select that it was changed. */
export function changed(select: HTMLSelectElement): void {
  select.dispatchEvent(new Event('change', { bubbles: true }))
}

function newColumn(id: string, i: number, options: WheelOptions): Column {
  const column: Column = {
    id,
    off: 0,
    wheel: new WheelColumn({
      name: (options.heads ?? options.names)?.[i] ?? '',
      endless: !!options.cyclic?.includes(id),
      draw: options.pillars ? drawPillar : label => html`${label}`,
      onTake: () => settleOthers(column),
      onRow: markDecade,
      onRest: () => commit(column),
    }),
  }
  return column
}

/** Ends the turns of the other wheels: what they come to may decide what this one offers. */
function settleOthers(column: Column): void {
  for (const other of wsCfg?.columns ?? []) {
    if (other === column || !other.wheel.moving) continue
    other.wheel.stop()
    commit(other)
  }
}

function drawPillar(label: string): Markup {
  const pillar = ppGZPaintHtml(label.slice(0, 2))
  return html`${pillar}${pillar ? label.slice(2) : label}`
}

/** What a wheel shows: all options but the first ones that are marked as not for it. */
function rowsOf(select: HTMLSelectElement | null): { off: number; rows: WheelRow[] } {
  const options = Array.from(select?.options ?? [])
  const first = options.findIndex(option => !option.hasAttribute('data-nowheel'))
  const off = first < 0 ? options.length : first
  const label = wsCfg?.label ?? (option => wheelLabel(option.text))
  return { off, rows: options.slice(off).map(option => ({ value: option.value, label: label(option) })) }
}

/** Sets a wheel to what its select holds, unless the user is turning it and its rows are still right. */
function sync(column: Column): void {
  const { wheel } = column
  const select = selectOf(column.id)
  const { off, rows } = rowsOf(select)
  const same = rows.length === wheel.rows.length && rows.every((row, i) => isSame(row, wheel.rows[i]!))
  if (column.row !== undefined && same && wheel.moving) return
  if (!same) wheel.fill(rows)
  column.off = off
  column.row = Math.max(0, (select?.selectedIndex ?? 0) - off)
  wheel.put(column.row)
}

/** The page's language may have rewritten an option since it was read. */
function isSame(now: WheelRow, then: WheelRow): boolean {
  return now.value === then.value && (now.label === then.label || now.label === i18nText(then.label))
}

/** Chooses the option that a wheel shows. */
function commit(column: Column): void {
  const { id, off, wheel } = column
  const select = selectOf(id)
  const { shown } = wheel
  if (!wsCfg || column.row === undefined || !select || !shown) return
  // an untouched wheel chooses nothing where nothing was chosen
  if (select.selectedIndex < 0 && wheel.row === column.row) return
  const values = Array.from(select.options, option => option.value)
  const there = off + wheel.row
  const index = values[there] === shown.value ? there : values.indexOf(shown.value, off)
  if (index < 0) sync(column)
  if (index < 0 || index === select.selectedIndex) return
  select.selectedIndex = index
  changed(select)
  wsCfg.dirty.add(id)
  wheelSyncCol()
}

// ---- The sheet around them ----

function show(id: string, on: boolean): void {
  const el = byId(id)
  if (el) el.hidden = !on
}

/** Answers every key press; what was typed meanwhile makes an answer void. */
async function wheelSearch(field: HTMLElement): Promise<void> {
  const text = (field as HTMLInputElement).value
  const asked = wsCfg
  const results = (await asked?.search?.(text)) ?? null
  if (!asked || asked !== wsCfg || text !== (field as HTMLInputElement).value) return
  showResults(results)
  // wheels that are hidden choose nothing until they were set anew
  for (const column of asked.columns) {
    column.wheel.stop()
    column.row = undefined
    if (!results) sync(column)
  }
}

function showResults(results: Markup | null): void {
  show('ws-results', !!results)
  show('ws-cols', !results)
  const list = byId('ws-results')!
  setHtml(list, html`${results}`)
  // with every letter: a long list is told by its length
  const places = all('button', list).length
  byId('ws-found')!.textContent = places > 1 ? qnT(`${places} 个地点`, `${places} places`) : list.textContent
}

/** A tap beside the sheet is done; one that began inside it, or that still belongs to opening it, is none. */
function listen(sheet: HTMLElement): void {
  const opened = performance.now()
  let besides = false
  sheet.onmousedown = event => {
    besides = event.target === sheet && performance.now() - opened > 350
  }
  sheet.onclick = event => {
    if (event.target === sheet && besides) wheelDone()
  }
  sheet.onkeydown = onKey
}

/** From wheel to wheel by the arrows to the sides; Enter is done. */
function onKey(event: KeyboardEvent): void {
  const at = wsCfg?.columns.findIndex(({ wheel }) => wheel.el === event.target) ?? -1
  if (at < 0 || event.isComposing) return
  if (event.key === 'ArrowLeft') wsCfg?.columns[at - 1]?.wheel.el.focus()
  else if (event.key === 'ArrowRight') wsCfg?.columns[at + 1]?.wheel.el.focus()
  else if (event.key === 'Enter') wheelDone()
  else return
  event.preventDefault()
}

actions('tap', { wheelDone, wheelCancel })
actions('input', { wheelSearch })
overlay({ id: 'wheel-sheet', close: wheelCancel, leave: wheelDone })
