/** The records screen: all saved charts, to be searched, sorted, filtered and opened. */
import './records.css'
import { damageNote } from '../archive/damage.ts'
import { actions, tapAction } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { guard } from '../base/guard.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { loadOnce } from '../base/load_once.ts'
import { atRest } from '../base/slices.ts'
import { afterPaint } from '../chart/keep/after_paint.ts'
import { redrawRows } from '../chart/record_row.ts'
import { syncOn } from '../cloud/sync_switch.ts'
import { qwTerm } from '../i18n/brand.ts'
import { qnT, qwL3 } from '../i18n/lang.ts'
import { loadPinyin, PYMAP } from '../i18n/pinyin.ts'
import { qnRaw } from '../i18n/raw.ts'
import { isChinese, loadS2t } from '../i18n/s2t.ts'
import { icon, qwEyeSvg } from '../shell/icons.ts'
import { modules, perUser, redraw } from '../shell/ports.ts'
import { activeScreen, show } from '../shell/screens.ts'
import { CHARTS } from './charts.ts'
import { forgetFilters, recFilters, recFltN, recFltRender, updateFilterSheet } from './filter_sheet.ts'
import { findRecords, foundAll, recFound, sortedRecords } from './found.ts'
import type { Kind, RecordGroup, Saved } from './kind.ts'
import { recIdxRender } from './letter_index.ts'
import { drawList, drawNear, type ListGroup, type ListRows } from './long_list.ts'
import { leaveOffList, otherList, recKind, recKindBar } from './other_lists.ts'
import { recCalls, recViews } from './ports.ts'
import { startRowActions } from './row_actions.ts'
import { keepPlaces, toListStart } from './scrolling.ts'
import { forgetSearch, recPillar, recQuery, recScopeSync } from './search_field.ts'
import { recBatchBar, recSelMode, recSelRowHtml, startSelection } from './selection.ts'
import { forgetOrders, recSort, recSortSync } from './sorting.ts'
import { recStoreSync, startStorageState } from './storage_state.ts'

/** What the list was last drawn from. */
let kind: Kind = CHARTS
/**
 * The records of `kind` as the last `draw` read them. `listAnew` sorts and searches these without
 * asking the store, so a change in the store shows only after another `draw`.
 */
let records: readonly Saved[] = []

/** Draws the screen from the store. With `follow` it is in sight: rows that are seen stay in their places. */
function draw(follow: boolean): void {
  // A missing list stands for a missing screen: the lookups with `!` below count on this check.
  if (!byId('rec-list')) return
  leaveOffList()
  const other = otherList()
  kind = recKind()
  // a list that draws itself, and the charts behind it
  const itself = !!other && kind === CHARTS
  const charts = !other
  records = kind.all()
  // A list that draws itself counts as having nothing, however many charts lie behind it, so that
  // their tools and hint do not stand above it.
  const some = records.length > 0 && !itself
  guard('report marks', recViews.qwRqMarksPull)
  recStoreSync()
  byId('rec-acct')!.hidden = !tapAction('openAccount')
  recKindBar()
  const find = byId('rec-find')!
  // A list whose place is `tab` keeps this block even without rows; `bare` then marks it.
  find.hidden = !some && other?.place !== 'tab'
  find.classList.toggle('bare', !some)
  byId('rec-tools')!.hidden = !some
  byId('rec-hint')!.hidden = !some || !charts
  byId('rec-trash')!.hidden = !charts
  recScopeSync(other?.search)
  recFltRender(some)
  recSortSync()
  const more = byId('rec-more')!
  more.setAttribute('aria-label', qwL3(...kind.waysLabel))
  more.querySelector('span')!.textContent = qwL3(...kind.waysWord)
  bdaySync(charts)
  const damage = damageNote(records.length)
  setHtml(byId('rec-damage'), html`${charts && damage}`)
  // Charts get the invitation to cast one only without records and without a damage note, as
  // "nothing saved yet" would contradict that note. Where there are records, `findAmong` asks
  // `hiddenNote` and leaves this markup unused.
  const none = !charts ? kind.none?.() : records.length || damage ? html`` : nothingSaved()
  renderList(sortedRecords(kind, records, recSort(kind)), { follow, none })
}

export const renderRecords = () => draw(false)

function bdaySync(charts: boolean): void {
  const button = byId('rec-bday')!
  const count = guard('birthdays', recViews.birthdaysToday, 0)
  button.hidden = !count || !charts || !tapAction('bdayOpen')
  button.setAttribute('aria-label', qwL3(`今天生日 ${count} 位`, `${count} birthday${count === 1 ? '' : 's'} today`))
  // One birthday shows the cake alone, three show the cake and a 3. The label above names the
  // number in both cases.
  setHtml(button, html`${icon('cake')}${count > 1 && html`<span class="num">${count}</span>`}`)
}

interface Drawing {
  /** Every row looks as it did (`drawList`). */
  sameRows?: boolean
  /** Rows that are seen stay in their places. */
  follow?: boolean
  /** Stands where nothing is saved. */
  none?: Markup
}

/** Draws what the screen lists. */
function renderList(among: readonly Saved[], how: Drawing): void {
  const other = otherList()
  // A list that names no kind draws itself into the same element. The letter index gets no keys
  // and the note is emptied, or those of the list before would stay around it.
  if (other && !other.kind?.()) {
    recIdxRender()
    setHtml(byId('rec-none'), html``)
    other.draw(byId('rec-list')!)
  } else findAmong(among, how)
}

/** Lists those records that pass the filters and the search. */
function findAmong(among: readonly Saved[], { sameRows, follow, none }: Drawing): void {
  needPinyin()
  // Each drawing starts the wait anew, so the tables are asked for 400 ms after the last one, and
  // only while the query is Chinese. A failed load is swallowed: the list stays as it was found.
  clearTimeout(pause)
  if (isChinese(recQuery)) pause = window.setTimeout(() => bothScripts().catch(() => {}), 400)
  findRecords(
    among,
    kind.finder(recFilters(kind), recQuery),
    goesOn => {
      // Results are dropped once the screen has turned to another kind, or they would be drawn
      // over its list. The kind alone does not tell when a list draws itself, since `kind` is
      // `CHARTS` then too; hence the second test.
      if (recKind() !== kind || (otherList() && kind === CHARTS)) return
      // `keepPlaces` measures the rows before and after the change, so the list has to be drawn
      // within its callback.
      if (follow) keepPlaces(() => listRecords(false))
      else listRecords(sameRows || goesOn)
      setHtml(byId('rec-count'), html`${countText(records.length)}`)
      setHtml(
        byId('rec-none'),
        html`${records.length ? hiddenNote(records.length) : none}${kind.foot && html`<p class="note" id="rec-under">${kind.foot()}</p>`}`,
      )
      // The bar tells how many chosen records are not shown, which it works out from `recFound`;
      // it has to be drawn after the finding.
      recBatchBar()
      updateFilterSheet()
    },
    follow,
  )
}

function listRecords(sameRows: boolean): void {
  // Without groups the index gets no keys, and everything found goes into a single group with an
  // empty key and no heading.
  const groups = kind.groups(recFound, recSort(kind))
  // those by letters do not tell their numbers
  recIdxRender(groups?.flatMap(({ counted, key }) => (counted ? [] : key)))
  const list = byId('rec-list')!
  redrawRows(list, () => drawList(list, groups?.map(withHead) ?? [{ key: '', items: recFound }], rows(), sameRows))
}

/**
 * The number in a heading is that of the found records in the group, not of all that are saved,
 * because the groups are made from `recFound`.
 */
function withHead({ key, label, counted, records }: RecordGroup): ListGroup<Saved> {
  return {
    key,
    head: html`<h2 class="grp">${label}${counted && html`<small class="num">${records.length}</small>`}</h2>`,
    items: records,
  }
}

/**
 * Made anew for each drawing, as `recSelMode` and `kind` change. How a row is drawn and how high
 * it is are switched together: rows to choose from share one height per kind, the others are asked
 * record by record.
 */
const rows = (): ListRows<Saved> => ({
  id: ({ id }) => id,
  ...(recSelMode
    ? { draw: record => recSelRowHtml(kind, record), height: () => kind.choiceHeight }
    : { draw: record => kind.row(record), height: record => kind.height(record) }),
})

const narrowed = () => !!recQuery || recFltN() > 0

/**
 * With 120 records of which 7 are found this says "7 of 120". A query or filter that hides nothing
 * still gives "120 of 120"; only without either does the kind word its total.
 */
function countText(all: number): string {
  if (narrowed()) return qnT(`${recFound.length} / ${all} 条`, `${recFound.length} of ${all}`)
  return qnT(`${all} 条`, kind.total(all))
}

function nothingSaved(): Markup {
  const cast = qwTerm('tPaipan')
  return html`<div class="empty">${qwEyeSvg()}<b>还没有保存的时间局。</b><p class="note">${qnT(
    `去「${cast}」排一盘，会自动保存到这里。`,
    `Tap ${cast} to cast one — it is saved here automatically.`,
  )}</p>${
    syncOn() &&
    html`<p class="note">${qnT('在别的设备上存过？在那台设备上打开一次青梧道，记录就会到这里来。', 'Saved charts on another device? Open QingWu Dao there once, and they come here.')}</p>`
  }<button class="btn primary" data-tap="openPaiPan">开始排盘</button><button class="btn" data-tap="recMoreMenu">导入导出</button></div>`
}

const footNote = () =>
  qnT(
    html`记录自动保存在本机；App 内为<b>原生持久化存储</b>，不随浏览器清理而丢失。右上「导入导出」可<b>导出 / 发送、导入备份、查看最近删除</b>；「选择」可批量标记、导出或删除。删除的记录进入「最近删除」，随时可恢复；在那里清空后才彻底删除，云端的也一起删。`,
    html`Records are saved on this device automatically; in the app they are kept in <b>storage of its own</b> and survive a cleaned browser. Use Import / export at the top to <b>export, send, restore backups and see what was deleted</b>, and Select to tag, export or delete several at once. Deleted records go to Recently deleted and can be restored. Emptying it deletes them for good, in the cloud, too.`,
  )

/** What search and filters hide, and the way to see it again. */
function hiddenNote(all: number): Markup {
  // Until `foundAll` is set, the difference may also hold records that were not looked at yet, so
  // nothing is said about it.
  const hidden = all - recFound.length
  if (!hidden || !foundAll) return html``
  const everything = html`<button class="btn low" data-tap="recShowAll">${qnT(`显示全部 ${all} 条`, `Show all ${all}`)}</button>`
  if (recFound.length) {
    // With 120 records, 7 found and both a query and a filter set, this reads "113 hidden by
    // search and filters". Whichever of the two is not set drops out, and the "and" with it.
    const by = [recQuery && qnT('搜索', 'search'), recFltN() > 0 && qnT('筛选', 'filters')].filter(Boolean)
    const words = by.join(qnT('和', ' and '))
    return html`<p class="rec-rest note"><span>${qnT(`${words}隐藏了 ${hidden} 条`, `${hidden} hidden by ${words}`)}</span>${everything}</p>`
  }
  // Nothing was found and there is no query, so only the filters can have hidden everything.
  if (!recQuery)
    return html`<div class="empty"><b>${qnT('没有符合这个筛选的记录。', 'No records match this filter.')}</b>${everything}</div>`
  const query = qnRaw(recQuery)
  const nothing = html`<b>${qnT(html`没有匹配「${query}」的记录。`, html`No match for "${query}".`)}</b>`
  return html`<div class="empty">${nothing}${kind === CHARTS && searchHint()}${everything}</div>`
}

function searchHint(): Markup {
  // A search in one pillar looks at nothing but that pillar, so advice about pinyin and notes
  // would mislead there; a way back to the whole search is offered instead.
  if (!recPillar)
    return html`<p class="note">${qnT('支持中文 / 拼音全拼 / 首字母，也会搜笔记内容。', 'Try Chinese / pinyin / initials; notes are searched too.')}</p>`
  return html`<p class="note">${qnT(`现在只在${recPillar}柱里找干支。`, 'Only one pillar is being searched now.')}</p><button class="btn low" data-tap="recSearchAll">${qnT('改为全局搜索', 'Search everywhere')}</button>`
}

/** Names are searched and sorted by their pinyin, whose table is loaded for the first time here. */
function needPinyin(): void {
  if (PYMAP.size) return
  // A function, because it is asked twice: now, and when the table has come, by which time the
  // query or the order may have changed.
  const isUsed = () => !!recQuery || recSort(kind).key === 'name'
  const again = () => activeScreen() === 'screen-records' && isUsed() && renderRecords()
  // without a network the table is asked for again at the next drawing
  const load = () => void loadPinyin().then(again, () => {})
  // A search or an order by name needs the table at once. Otherwise it waits until the screen is
  // painted and is merely there for later.
  if (isUsed()) load()
  else afterPaint(load)
}

/** Notes are found in both scripts: the tables come with the first search for Chinese, once nobody is typing. */
let pause = 0
const bothScripts = loadOnce(async () => {
  await loadS2t()
  // The query is run again, now with the tables, unless another screen has been opened meanwhile.
  if (activeScreen() === 'screen-records') renderRecords()
})

/** Works out what the screen shows first: among thousands of charts that would hold up who opens it. */
function prepare(): void {
  recViews.birthdaysToday()
  // The rows made here are thrown away; what counts is the work done ahead in the functions
  // called. It is the charts that are prepared, the first 15 in their chosen order, whatever list
  // is open.
  for (const record of sortedRecords(CHARTS, CHARTS.all(), recSort(CHARTS)).slice(0, 15)) CHARTS.row(record)
}

/** Plugs the screen in. Called once. */
export function startRecords(): void {
  redraw.provide({ renderRecords, followRecords: () => draw(true) })
  recCalls.provide({
    listAnew(narrower) {
      toListStart()
      // Going from "zh" to "zha" searches only what "zh" found. That needs a search that came to
      // its end, or records it had not reached would be lost; in any other case all records are
      // sorted and searched again.
      renderList(narrower && foundAll ? recFound : sortedRecords(kind, records, recSort(kind)), { sameRows: true })
    },
    renderAnew() {
      // Unlike `listAnew` this reads the store again and does not promise that rows look as they
      // did.
      toListStart()
      renderRecords()
    },
  })
  perUser.provide({
    reloadRecSort() {
      forgetOrders()
      // the next user does not see what the last one was looking for
      forgetSearch()
      forgetFilters()
    },
  })
  actions('tap', {
    openRecords: () => modules.qwGateOK('records') && show('screen-records'),
    recMoreMenu: () => recKind().ways(),
    recShowAll() {
      // Both are forgotten before the drawing, which reads them; `forgetSearch` itself does not
      // draw the list.
      forgetSearch()
      forgetFilters(kind)
      recCalls.renderAnew()
    },
  })
  // The listeners stay for as long as the page does, so they do nothing while another screen is
  // open. A resized window can bring further rows into sight just as scrolling does.
  const near = () => activeScreen() === 'screen-records' && drawNear()
  window.addEventListener('scroll', near, { passive: true })
  window.addEventListener('resize', near)
  atRest(() => guard('first rows', prepare))
  // Written once; `draw` only shows or hides it.
  setHtml(byId('rec-hint'), footNote())
  // These add listeners to the document without checking for earlier ones, so a second start would
  // answer each event twice.
  startRowActions()
  startSelection()
  startStorageState()
}
