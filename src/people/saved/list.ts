/** Saved matches and comparisons as the records screen lists them, with all that can be done there. */
import { syncOn } from '../../cloud/sync_switch.ts'
import { cmbSyncState } from '../../sync/combo_state.ts'
import './saved.css'
import { cmbGet } from '../../archive/combos.ts'
import type { ComboKind, ComboRecord } from '../../archive/ports.ts'
import { qwRelLabel, recRels } from '../../archive/rel_tags.ts'
import { actions } from '../../base/actions.ts'
import { guard } from '../../base/guard.ts'
import { html, type Markup } from '../../base/html.ts'
import { ymd } from '../../calendar/date_text.ts'
import { localDay } from '../../calendar/dates.ts'
import { columnsHtml } from '../../chart/pillar_markup.ts'
import { recSyncIco } from '../../chart/record_marks.ts'
import { analyze } from '../../engine/match/match.ts'
import { qnT } from '../../i18n/lang.ts'
import { qnRaw } from '../../i18n/raw.ts'
import { recTagPick } from '../../records/batch.ts'
import type { Kind } from '../../records/kind.ts'
import { relGroups } from '../../records/order.ts'
import { addRowActs } from '../../records/row_acts.ts'
import { icon, qwEyeSvg } from '../../shell/icons.ts'
import { qwCmbCloudOn } from '../../sync/combo_queue.ts'
import { type PersonSnapshot, personInOrder } from '../snapshot.ts'
import { mark } from '../wheel.ts'
import { cmbDelMany, cmbMark, cmbRecDel, cmbRecRename } from './edit.ts'
import { cmbExport } from './export.ts'
import { groupOf } from './groups.ts'
import { CMB_SORT, changedAt, cmbFilter, cmbFilters, cmbMatch, cmbSortBy } from './order.ts'
import { GROUP_TEXTS, titleOf } from './words.ts'

/**
 * Describes one kind of record to the records screen. Both kinds are built once, when this module
 * loads, so whatever can change, such as the list, the texts and the backup state, is read inside
 * functions at each call.
 */
const savedOf = (key: ComboKind): Kind<ComboRecord> => ({
  key,
  all: () => cmbGet(key),
  total: n => `${n} saved`,
  orders: CMB_SORT,
  sorted: cmbSortBy,
  // Only the order by tag has groups. Its `by` gives 0 for every record, so cmbSortBy leaves them
  // latest first.
  groups: (found, order) => (order.key === 'rel' ? relGroups(found) : null),
  filters: cmbFilters,
  // The filter test is built once per search and then run on each record, before the dearer search
  // through names, tags and pillars.
  finder(filters, query) {
    const passes = cmbFilter(filters)
    return combo => passes(combo) && cmbMatch(combo, query)
  },
  row: combo => row(combo, key),
  // The same for every record, however many people it has, and equal to `choiceHeight`; markup and
  // styles of a row have to keep to it.
  height: () => 105,
  choice: combo =>
    html`<span class="cmb"><span class="cmb-h">${title(combo, key)}${backup(combo, key)}<span class="cmb-e">${date(combo)}</span></span>${people(combo, key)}</span>`,
  choiceHeight: 105,
  // One record shows its title and names, any other number only the count. The people are read as
  // stored here, hence the String and the fallback for a missing name.
  thumb(list) {
    const [combo] = list
    if (!combo || list.length > 1) return html`<p>${qnT(`共 ${list.length} 条`, `${list.length} in all`)}</p>`
    const names = combo.people.map(({ name }) => String(name ?? '')).join(' · ')
    return html`<p class="cmb-of"><b>${titleOf(combo, key)}</b><small>${qnRaw(names)}</small></p>`
  },
  none() {
    const { none, next, tap } = GROUP_TEXTS[key]
    return html`<div class="empty">${qwEyeSvg()}<p class="note">${qnT(...none)}</p><button class="btn primary" data-tap="${tap}">${qnT(...next)}</button></div>`
  },
  foot: () => html`${qnT(...GROUP_TEXTS[key].foot[place()])}`,
  // Only state 1 gets this note: sync is on, yet these records are not in the cloud. With sync
  // off, the foot alone says that they stay on the device.
  onlyHere: () => (place() === 1 ? [GROUP_TEXTS[key].local, GROUP_TEXTS[key].localHint] : null),
  mark: (ids, change) => cmbMark(key, ids, change),
  remove: list => cmbDelMany(key, list),
  send: list => cmbExport(key, list),
  // Exports all saved ones of the kind, while `send` takes just the list it is handed.
  ways: () => cmbExport(key, cmbGet(key)),
  waysLabel: ['导出', 'Export'],
  waysWord: ['导出', 'Export'],
})

const KINDS = { hp: savedOf('hp'), db: savedOf('db') }

export const savedKind = (kind: ComboKind): Kind => KINDS[kind]

/** Where they are kept: in the cloud, not there yet, or only here. */
function place(): 0 | 1 | 2 {
  // A check that fails counts as not in the cloud, so the foot never promises a backup on the
  // strength of an error. The number is the index into `foot` of GROUP_TEXTS.
  if (guard('cloud', qwCmbCloudOn, false)) return 0
  return syncOn() ? 1 : 2
}

// ---- A saved one as a row ----

const tags = (combo: ComboRecord) =>
  recRels(combo).map(tag => html`<span class="tag${tag === '本人' && ' self'}">${qwRelLabel(tag)}</span>`)

const title = (combo: ComboRecord, kind: ComboKind) => html`<b class="cmb-t">${titleOf(combo, kind)}</b>${tags(combo)}`

/**
 * changedAt gives 0 when a record has neither time; the test keeps that from being formatted as a
 * day in 1970.
 */
const date = (combo: ComboRecord) =>
  html`<time class="num">${changedAt(combo) && ymd(localDay(new Date(changedAt(combo))))}</time>`

const backup = (combo: ComboRecord, kind: ComboKind) =>
  recSyncIco(cmbSyncState(combo), syncOn() ? qnT(...GROUP_TEXTS[kind].local) : undefined)

function row(combo: ComboRecord, kind: ComboKind): Markup {
  // Repeated on the row and on each element with an action, because withOne reads id and kind from
  // the very element it is given.
  const of = html`data-id="${combo.id}" data-kind="${kind}"`
  // An aria-label replaces the button's content for screen readers, so the tags have to be named
  // in it as well.
  const marked = [qnT('标记分类', 'Tags'), ...recRels(combo).map(qwRelLabel)].join(' ')
  // The title button has no action of its own: a tap on it belongs to the surrounding `cmbOpen`,
  // and being a button it can be reached by key.
  return html`<li class="rec-row" ${of}><div class="rec-in cmb" data-tap="cmbOpen" ${of}><p class="cmb-h"><button class="cmb-t">${titleOf(combo, kind)}</button>${backup(combo, kind)}<button class="cmb-r" data-tap="cmbTag" ${of} aria-label="${marked}">${recRels(combo).length ? tags(combo) : icon('tag')}</button><span class="cmb-e">${date(combo)}<button data-tap="cmbRename" ${of}>${qnT('改名', 'Rename')}</button><button data-tap="cmbDel" ${of}>${qnT('删除', 'Delete')}</button></span></p>${people(combo, kind)}</div></li>`
}

function people(combo: ComboRecord, kind: ComboKind): Markup {
  // Stored people may lack fields or hold wrong ones; after personInOrder the name is a text and
  // `gz` has four entries, which the columns and the figure rely on.
  const all = combo.people.map(personInOrder)
  const columns = all.map(
    ({ name, gz }) =>
      html`<span class="cp"><b class="${name.length > 4 && 'long'}" title="${name}">${qnRaw(name)}</b><span class="wx" role="img" aria-label="${gz.join(' ')}">${columnsHtml(gz, html`<i class="none">—</i>`)}</span></span>`,
  )
  return html`<span class="cps">${columns}${kind === 'hp' && figure(all)}</span>`
}

/** The small figure of a match. A damaged one is listed without, so that it can be deleted. */
function figure(people: readonly PersonSnapshot[]): Markup | undefined {
  return guard('figure', () => {
    // Keys go by position: the first person is A, the second B, the third C.
    const input = people.map(({ name, gender, gz, hu }, i) => ({ key: 'ABC'.charAt(i), name, gender, gz, hu }))
    const { people: sitting, pairs, trio } = analyze(input)
    // With three people the relations of the trio are drawn, otherwise those of the pairs. mark
    // picks the few categories it draws and passes over the rest.
    return mark(
      sitting,
      trio ? [...trio.combos, ...trio.xing] : pairs.flatMap(({ combos, zhi }) => [...combos, ...zhi]),
    )
  })
}

// ---- What can be done with one ----

const tag = (id: string, kind: ComboKind) => recTagPick(id, KINDS[kind])

// Runs as the module loads and reads `group.icon` at once, so addGroup must have been called for
// both kinds before; otherwise groupOf finds nothing and this throws.
for (const kind of ['hp', 'db'] as const) {
  // A group without `redo` gets `open` in its place on the left, and its menu leaves the entry
  // out.
  const group = groupOf(kind)
  addRowActs(kind, {
    all: () => cmbGet(kind),
    acts: {
      open: { icon: group.icon, label: () => qnT('打开', 'Open'), run: id => group.open(id) },
      redo: { icon: 'swap', label: () => qnT('换人重合', 'Swap'), run: id => group.redo?.(id) },
      tag: { icon: 'tag', label: () => qnT('标记', 'Tags'), run: id => tag(id, kind) },
      edit: { icon: 'pen', label: () => qnT('改名', 'Rename'), run: id => cmbRecRename(kind, id) },
      del: { icon: 'trash', label: () => qnT('删除', 'Delete'), run: id => cmbRecDel(kind, id) },
    },
    left: [group.redo ? 'redo' : 'open', 'tag'],
    right: ['edit', 'del'],
    menu: ['open', ...(group.redo ? ['redo'] : []), 'edit', null, 'tag', null, 'del'],
  })
}

/**
 * Turns an action on id and kind into a tap handler. A missing id becomes an empty text; the kind
 * is taken as it stands, so the markup must set it.
 */
const withOne = (run: (id: string, kind: ComboKind) => unknown) => (el: HTMLElement) =>
  run(el.dataset.id ?? '', el.dataset.kind as ComboKind)

// These names are the `data-tap` values that row writes; rename both together.
actions('tap', {
  cmbOpen: withOne((id, kind) => groupOf(kind).open(id)),
  cmbRename: withOne((id, kind) => cmbRecRename(kind, id)),
  cmbTag: withOne(tag),
  cmbDel: withOne((id, kind) => cmbRecDel(kind, id)),
})
