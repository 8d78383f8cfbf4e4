/** The records screen: all saved charts, to be searched, sorted and opened. */
import './records.css'
import { damageNote } from '../archive/damage.ts'
import type { ChartRecord } from '../archive/record.ts'
import { ppSeeRecords } from '../archive/store.ts'
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { loadOnce } from '../base/load_once.ts'
import { recRowHtml, redrawRows } from '../chart/record_row.ts'
import { qwTerm } from '../i18n/brand.ts'
import { qnT } from '../i18n/lang.ts'
import { loadPinyin, PYMAP } from '../i18n/pinyin.ts'
import { qnRaw } from '../i18n/raw.ts'
import { navStack } from '../shell/back_stack.ts'
import { qwEyeSvg } from '../shell/icons.ts'
import { withPart } from '../shell/part.ts'
import { modules, perUser, redraw } from '../shell/ports.ts'
import { activeScreen, qwOnShowAdd, show } from '../shell/screens.ts'
import { recIdxRender } from './letter_index.ts'
import { drawList, drawNear, type Portion } from './long_list.ts'
import { letterGroups, recSorted } from './order.ts'
import { startRowActions } from './row_actions.ts'
import { recFound, recQueryOf } from './search.ts'
import { recSort, recSortSync, reloadRecSort } from './sorting.ts'

/** What is searched for; empty for everything. It stays until the page is loaded anew. */
let recQuery = ''

/** Draws the screen from the store. */
export function renderRecords(): void {
  const list = byId('rec-list')
  if (!list) return
  needPinyin()
  const records = ppSeeRecords()
  const found = recQuery ? records.filter(record => recFound(record, recQuery)) : records
  for (const id of ['rec-head', 'rec-hint']) byId(id)!.hidden = !records.length
  recSortSync()
  setHtml(byId('rec-count'), html`${countText(found.length, records.length)}`)
  const damage = damageNote(records.length)
  setHtml(byId('rec-damage'), html`${damage}`)
  setHtml(byId('rec-none'), found.length ? html`` : records.length ? noMatch() : damage ? html`` : nothingSaved())

  const sorted = recSorted(found, recSort)
  const groups = recSort.key === 'name' && !recQuery && found.length >= GROUPED ? letterGroups(sorted) : null
  recIdxRender(groups?.map(({ letter }) => letter))
  const portions = groups ? groups.flatMap(({ letter, records }) => portionsOf(records, letter)) : portionsOf(sorted)
  redrawRows(list, () => drawList(list, portions))
}

/** From so many records on, names are grouped by their first letters. */
const GROUPED = 12
const PORTION = 10

/** The rows of a group, the first below its letter. */
function portionsOf(records: readonly ChartRecord[], letter?: string): Portion[] {
  const portions: Portion[] = []
  for (let from = 0; from < records.length; from += PORTION) {
    const part = records.slice(from, from + PORTION)
    const head = from === 0 && letter
    portions.push({
      letter: head || undefined,
      rows: part.length,
      draw: () =>
        html`${head && html`<h2 class="cap">${head}</h2>`}<ul>${part.map(record => recRowHtml(record, false))}</ul>`,
    })
  }
  return portions
}

function countText(found: number, all: number): string {
  if (recQuery) return qnT(`${found} / ${all} 条`, `${found} of ${all}`)
  return qnT(`${all} 条`, `${all} record${all === 1 ? '' : 's'}`)
}

function nothingSaved(): Markup {
  const cast = qwTerm('tPaipan')
  return html`<div class="empty">${qwEyeSvg()}<b>还没有保存的时间局。</b><p class="note">${qnT(
    `去「${cast}」排一盘，会自动保存到这里。`,
    `Tap ${cast} to cast one — it is saved here automatically.`,
  )}</p><button class="btn primary" data-tap="openPaiPan">开始排盘</button></div>`
}

function noMatch(): Markup {
  const query = qnRaw(recQuery)
  return html`<div class="empty"><b>${qnT(html`没有匹配「${query}」的记录。`, html`No match for "${query}".`)}</b><p class="note">${qnT(
    '支持中文 / 拼音全拼 / 首字母 / 四柱。',
    'Try Chinese / pinyin / initials / pillars.',
  )}</p></div>`
}

/** Names are searched and sorted by their pinyin, whose table is loaded for the first time here. */
function needPinyin(): void {
  if (PYMAP.size) return
  const again = () => activeScreen() === 'screen-records' && (recQuery || recSort.key === 'name') && renderRecords()
  // without a network the table is asked for again at the next drawing
  loadPinyin().then(again, () => {})
}

function search(typed: string): void {
  recQuery = recQueryOf(typed)
  byId('rec-clear')!.hidden = !recQuery
  renderRecords()
}

/** Import and export, loaded when they are opened. */
const ways = loadOnce(() => import('./import/menu.ts'))

/** How far the list was scrolled, and how deep the way back was when a chart was opened from it. */
let place = 0
let openedAt = -1

/** The way back from a chart leads to the place in the list from which it was opened. */
function keepPlace(screen: string): void {
  if (screen === 'screen-records') {
    if (navStack.length === openedAt) window.scrollTo(0, place)
    openedAt = -1
  } else if (navStack[navStack.length - 1] === 'screen-records') openedAt = navStack.length - 1
}

/** Plugs the screen in. Called once. */
export function startRecords(): void {
  reloadRecSort()
  redraw.provide({ renderRecords })
  perUser.provide({ reloadRecSort })
  actions('tap', {
    openRecords: () => modules.qwGateOK('records') && show('screen-records'),
    recMoreMenu: () => withPart(ways, ({ recMoreMenu }) => recMoreMenu()),
    recSearchClear() {
      const field = byId<HTMLInputElement>('rec-search')!
      field.value = ''
      field.focus()
      search('')
    },
  })
  actions('input', { recSearchInput: el => search((el as HTMLInputElement).value) })
  const near = () => {
    if (activeScreen() !== 'screen-records') return
    place = window.scrollY
    drawNear()
  }
  qwOnShowAdd(keepPlace)
  window.addEventListener('scroll', near, { passive: true })
  window.addEventListener('resize', near)
  startRowActions()
}
