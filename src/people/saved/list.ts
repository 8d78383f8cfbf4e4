/** The saved matches or comparisons on the records screen. */
import './saved.css'
import { cmbGet } from '../../archive/combos.ts'
import { type ComboKind, type ComboRecord, combos } from '../../archive/ports.ts'
import { qwRelLabel, recRels } from '../../archive/rel_tags.ts'
import { actions } from '../../base/actions.ts'
import { guard } from '../../base/guard.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { ymd } from '../../calendar/date_text.ts'
import { localDay } from '../../calendar/dates.ts'
import { columnsHtml } from '../../chart/pillar_markup.ts'
import { recSyncIco } from '../../chart/record_marks.ts'
import { analyze } from '../../engine/match/match.ts'
import { qnT } from '../../i18n/lang.ts'
import { loadPinyin, PYMAP } from '../../i18n/pinyin.ts'
import { qnRaw } from '../../i18n/raw.ts'
import { optList } from '../../records/option_list.ts'
import { appDialog } from '../../shell/dialog.ts'
import { icon } from '../../shell/icons.ts'
import { redraw } from '../../shell/ports.ts'
import { activeScreen } from '../../shell/screens.ts'
import { qwCmbCloudOn } from '../../sync/combo_queue.ts'
import { type PersonSnapshot, personInOrder } from '../snapshot.ts'
import { mark } from '../wheel.ts'
import { cmbRecDel, cmbRecRename, cmbRecTag } from './edit.ts'
import { cmbExport } from './export.ts'
import { groupOf } from './groups.ts'
import { byTags, CMB_SORT, changedAt, cmbMatch, cmbSortBy, cmbSortGet, cmbSortSet } from './order.ts'
import { GROUP_TEXTS, titleOf } from './words.ts'

/** Draws those of a kind that hold the search text. */
export function drawSaved(list: HTMLElement, kind: ComboKind, query: string): void {
  needPinyin()
  const texts = GROUP_TEXTS[kind]
  const all = cmbGet(kind)
  const order = cmbSortGet(kind)
  const found = cmbSortBy(
    all.filter(combo => cmbMatch(combo, query)),
    order,
  )
  const cards = (some: readonly ComboRecord[]) => html`<ul>${some.map(combo => card(combo, kind))}</ul>`
  const groups = order.key === 'rel' ? byTags(found) : []
  const shown = groups.length
    ? groups.map(
        ([tag, some]) =>
          html`<h2 class="grp">${tag ? qwRelLabel(tag) : qnT('未标记', 'Untagged')}<small class="num">${some.length}</small></h2>${cards(some)}`,
      )
    : found.length > 0 && cards(found)
  const none = all.length
    ? qnT(html`没有匹配「${qnRaw(query)}」的记录。`, html`No match for "${qnRaw(query)}".`)
    : html`${qnT(...texts.none)}`
  setHtml(
    list,
    html`${all.length > 0 && tools(kind, found.length, all.length, !!query)}${shown || html`<p class="note cmb-none">${none}</p>`}<p class="note cmb-foot">${qnT(...texts.foot[place()])}</p>`,
  )
}

/** Where they are kept: in the cloud, not there yet, or only here. */
function place(): 0 | 1 | 2 {
  if (guard('cloud', qwCmbCloudOn, false)) return 0
  return combos.syncOn() ? 1 : 2
}

function tools(kind: ComboKind, found: number, all: number, narrowed: boolean): Markup {
  const count = narrowed ? qnT(`${found} / ${all} 条`, `${found} of ${all}`) : qnT(`${all} 条`, `${all} saved`)
  const order = qnT(...cmbSortGet(kind).label)
  return html`<div class="cmb-tools"><button data-tap="cmbSortMenu" data-kind="${kind}" aria-label="${qnT('排序：', 'Sort: ')}${order}">${icon('sort')}${order}</button><span class="num" role="status">${count}</span><button data-tap="cmbExport" data-kind="${kind}">${icon('upload')}${qnT('导出', 'Export')}</button></div>`
}

function card(combo: ComboRecord, kind: ComboKind): Markup {
  const people = combo.people.map(personInOrder)
  const date = changedAt(combo) && ymd(localDay(new Date(changedAt(combo))))
  const tags = recRels(combo).map(tag => html`<span class="tag${tag === '本人' && ' self'}">${qwRelLabel(tag)}</span>`)
  const columns = people.map(
    ({ name: who, gz }) =>
      html`<span class="cp"><b class="${who.length > 4 && 'long'}" title="${who}">${qnRaw(who)}</b><span class="wx" role="img" aria-label="${gz.join(' ')}">${columnsHtml(gz, html`<i class="none">—</i>`)}</span></span>`,
  )
  const of = html`data-id="${combo.id}" data-kind="${kind}"`
  return html`<li class="cmb" data-tap="cmbOpen" ${of}><p><button class="cmb-t">${titleOf(combo, kind)}</button>${recSyncIco(combos.state(combo), combos.syncOn() ? qnT(...GROUP_TEXTS[kind].local) : undefined)}<button class="cmb-r" data-tap="cmbTag" ${of} aria-label="${[qnT('标记分类', 'Tags'), ...recRels(combo).map(qwRelLabel)].join(' ')}">${tags.length ? tags : icon('tag')}</button><time class="num">${date}</time><button data-tap="cmbRename" ${of}>${qnT('改名', 'Rename')}</button><button data-tap="cmbDel" ${of}>${qnT('删除', 'Delete')}</button></p><div class="cps">${columns}${kind === 'hp' && figure(people)}</div></li>`
}

/** The small figure of a match. A damaged one is listed without, so that it can be deleted. */
function figure(people: readonly PersonSnapshot[]): Markup | undefined {
  return guard('figure', () => {
    const input = people.map(({ name, gender, gz, hu }, i) => ({ key: 'ABC'.charAt(i), name, gender, gz, hu }))
    const { people: sitting, pairs, trio } = analyze(input)
    return mark(
      sitting,
      trio ? [...trio.combos, ...trio.xing] : pairs.flatMap(({ combos, zhi }) => [...combos, ...zhi]),
    )
  })
}

/** Names are found and ordered by their pinyin too. */
function needPinyin(): void {
  if (PYMAP.size) return
  const again = () => activeScreen() === 'screen-records' && redraw.renderRecords()
  void loadPinyin().then(again, () => {})
}

async function cmbSortMenu(kind: ComboKind): Promise<void> {
  const now = cmbSortGet(kind)
  const key = await appDialog({
    type: 'neutral',
    title: qnT('排序', 'Sort'),
    message: optList(
      CMB_SORT.map(order => ({
        key: order.key,
        icon: icon(order.icon),
        title: qnT(...order.label),
        about: qnT(...order.about),
        on: order === now,
      })),
    ),
    buttons: [{ label: '取消', value: '' }],
    cancelValue: '',
  })
  if (!key || key === now.key) return
  cmbSortSet(kind, String(key))
  redraw.renderRecords()
}

const kindOf = ({ dataset }: HTMLElement) => dataset.kind as ComboKind

actions('tap', {
  cmbOpen: el => groupOf(kindOf(el)).open(el.dataset.id ?? ''),
  cmbRename: el => cmbRecRename(kindOf(el), el.dataset.id ?? ''),
  cmbTag: el => cmbRecTag(kindOf(el), el.dataset.id ?? ''),
  cmbDel: el => cmbRecDel(kindOf(el), el.dataset.id ?? ''),
  cmbSortMenu: el => cmbSortMenu(kindOf(el)),
  cmbExport: el => cmbExport(kindOf(el)),
})
