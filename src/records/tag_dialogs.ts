/** Relation tags and stars of saved charts, given in a dialog to one or to many. */
import { changeRecords } from '../archive/change.ts'
import { ppNoName } from '../archive/names.ts'
import type { ChartRecord } from '../archive/record.ts'
import { redrawRecords } from '../archive/redraw.ts'
import { orderRels, qwRelIcon, qwRelLabel, qwRelList, recRels, withRels } from '../archive/rel_tags.ts'
import { ppSeeRecords } from '../archive/store.ts'
import { recSummary } from '../archive/summary.ts'
import { actions } from '../base/actions.ts'
import { all, byId, markPressed } from '../base/dom.ts'
import { html, type Markup } from '../base/html.ts'
import { columnsHtml } from '../chart/pillar_markup.ts'
import { qnEn, qnT } from '../i18n/lang.ts'
import { appDialog } from '../shell/dialog.ts'
import { icon } from '../shell/icons.ts'
import { appToast } from '../shell/toast.ts'
import { recSelected } from './selection.ts'

type Records = readonly Readonly<ChartRecord>[]

/** Whose tags these are: one record in full, of several the first letters of their names. */
function b19Thumb(records: Records): Markup {
  const [record] = records
  if (!record) return html``
  if (records.length > 1) {
    const more = records.length - AVATARS
    const words =
      more > 0
        ? qnT(`等 ${records.length} 条`, `and ${more} more`)
        : qnT(`共 ${records.length} 条`, `${records.length} in all`)
    return html`<p class="thumb">${records.slice(0, AVATARS).map(b19Ava)}<small>${words}</small></p>`
  }
  const { sz } = recSummary(record)
  const pillars = sz.split(' ')
  return html`<p class="thumb">${b19Ava(record)}<b class="qw-raw">${record.name || ppNoName()}</b>${
    pillars.length === 4
      ? html`<span class="gz wx low">${columnsHtml(pillars, html`<i class="none">—</i>`)}</span>`
      : html`<small>${sz}</small>`
  }</p>`
}

const AVATARS = 6

function b19Ava({ name = '', gender }: ChartRecord): Markup {
  const [first = '·'] = name.trim()
  return html`<i class="ava-s qw-raw${!gender && ' f'}" aria-hidden="true">${/[a-z]/.test(first) ? first.toUpperCase() : first}</i>`
}

/** The tags on offer as buttons; those chosen are pressed. */
function tagButtons(chosen: readonly string[]): Markup {
  return html`<div class="fs-set">${qwRelList().map(({ v }) => {
    const on = chosen.includes(v)
    return html`<button class="chip${on && ' on'}" data-tap="recTagTog" data-v="${v}" aria-pressed="${String(on)}">${qwRelIcon(v)}${qwRelLabel(v)}</button>`
  })}</div>`
}

const pressed = (selector: string) =>
  all(`#app-dialog ${selector}[aria-pressed="true"]`).map(({ dataset }) => dataset.v ?? '')

/**
 * Asks for the tags of something, which stands in the head. Answers how its tags change, whatever they are by then: those that
 * it has got elsewhere meanwhile stay. Null when nothing is to change.
 */
export async function askTags(
  head: Markup,
  had: readonly string[],
): Promise<((now: readonly string[]) => string[]) | null> {
  const ok = await appDialog({
    type: 'neutral',
    title: qnT('标记分类', 'Tags'),
    message: html`<div class="fs">${head}<p class="note">${qnT('可多选，与排盘时的关系标记是同一份。', 'Pick any; same tags as on the chart form.')}</p>${tagButtons(had)}</div>`,
    buttons: [
      { label: '确定', value: true, primary: true },
      { label: '取消', value: false },
    ],
    cancelValue: false,
  })
  if (!ok) return null
  const chosen = pressed('[data-tap="recTagTog"]')
  // only buttons that are on offer can take a tag away
  const offered = qwRelList().map(({ v }) => v)
  const taken = had.filter(tag => offered.includes(tag) && !chosen.includes(tag))
  const given = chosen.filter(tag => !had.includes(tag))
  return now => orderRels([...now.filter(tag => !taken.includes(tag)), ...given])
}

/** Says which tags something has now. */
export function sayTags(tags: readonly string[]): void {
  const labels = tags.map(qwRelLabel).join(qnEn() ? ', ' : '、')
  appToast(tags.length ? qnT(`已标记：${labels}`, `Tagged: ${labels}`) : qnT('已清除标记', 'Tags cleared'))
}

/** Asks for the tags of one record. */
export async function recTagPick(id: string): Promise<void> {
  const record = ppSeeRecords().find(other => other.id === id)
  const next = record && (await askTags(b19Thumb([record]), recRels(record)))
  if (!next) return
  let tags: string[] = []
  const outcome = changeRecords([id], record => {
    const old = recRels(record)
    tags = next(old)
    return tags.join('\n') === old.join('\n') ? null : withRels(record, tags)
  })
  if (outcome === 'refused' || !ppSeeRecords().some(record => record.id === id)) return
  redrawRecords()
  sayTags(tags)
}

/** Asks for tags and stars of the chosen records. */
export async function recBatchMark(): Promise<void> {
  const records = recSelected()
  const n = records.length
  if (!n) return
  const star = (value: string, label: string, picture?: Markup) =>
    html`<button data-tap="b19BtFav" data-v="${value}" aria-pressed="${String(value === 'keep')}" class="${value === 'keep' && 'on'}">${picture}${label}</button>`
  const dialog = appDialog({
    type: 'neutral',
    title: qnT(`批量标记 · ${n} 条`, `Batch tag · ${n}`),
    message: html`<div class="fs">${b19Thumb(records)}<h3>${qnT('关系标记（可多选）', 'Tags (pick any)')}</h3>${tagButtons([])}
<button class="tick" id="rec-bt-add" data-tap="b19BtAdd" role="checkbox" aria-checked="false"><span class="box">${icon('check')}</span>${qnT('保留原有标记，只添加', 'Keep existing tags, add only')}</button>
<h3>${qnT('星标', 'Star')}</h3><div class="seg">${star('keep', qnT('不变', 'No change'))}${star('on', qnT('加星标', 'Star'), icon('star', 'full'))}${star('off', qnT('取消星标', 'Unstar'), icon('star'))}</div></div>`,
    buttons: [
      { label: qnT('清除标记', 'Clear tags'), value: 'clear' },
      { label: qnT('应用', 'Apply'), value: 'apply', primary: true },
      { label: '取消', value: '' },
    ],
    cancelValue: '',
  })
  b19BtSync()
  const answer = await dialog
  const ids = records.map(({ id }) => id)
  if (answer === 'clear') return report(ids, true, record => (recRels(record).length ? withRels(record, []) : null))
  if (answer !== 'apply') return
  const tags = orderRels(pressed('[data-tap="recTagTog"]'))
  const [fav = 'keep'] = pressed('[data-tap="b19BtFav"]')
  const add = byId('rec-bt-add')?.getAttribute('aria-checked') === 'true'
  report(ids, false, record => {
    const old = recRels(record)
    const next = add ? [...old, ...tags.filter(tag => !old.includes(tag))] : tags
    return marked(record, tags.length ? next : old, fav)
  })
}

/** The record with these tags and its star, or null when it has them already. */
function marked(record: ChartRecord, tags: readonly string[], fav: string): ChartRecord | null {
  const starred = fav === 'keep' ? !!record.fav : fav === 'on'
  const same = recRels(record).join('\n') === tags.join('\n')
  if (same && starred === !!record.fav) return null
  return { ...(same ? record : withRels(record, tags)), ...(starred !== !!record.fav && { fav: starred }) }
}

/** Changes the records in one write and says how many it were. */
function report(ids: readonly string[], cleared: boolean, change: (record: ChartRecord) => ChartRecord | null): void {
  let n = 0
  const outcome = changeRecords(ids, record => {
    const next = change(record)
    if (next) n++
    return next
  })
  // the user has been told why
  if (outcome === 'refused') return
  redrawRecords()
  const records = `record${n === 1 ? '' : 's'}`
  appToast(
    cleared
      ? qnT(`已清除 ${n} 条的标记`, `Tags cleared on ${n} ${records}`)
      : qnT(`已更新 ${n} 条`, `Updated ${n} ${records}`),
  )
}

/** There is something to apply only once a tag or a star was chosen. */
function b19BtSync(): void {
  const apply = document.querySelector<HTMLButtonElement>('#ad-btns .primary')
  if (!byId('rec-bt-add') || !apply) return
  apply.disabled = !pressed('[data-tap="recTagTog"]').length && pressed('[data-tap="b19BtFav"]')[0] === 'keep'
}

actions('tap', {
  recTagTog(button) {
    markPressed(button, button.getAttribute('aria-pressed') !== 'true')
    b19BtSync()
  },
  b19BtAdd: box => box.setAttribute('aria-checked', String(box.getAttribute('aria-checked') !== 'true')),
  b19BtFav(button) {
    for (const other of all('#app-dialog [data-tap="b19BtFav"]')) markPressed(other, other === button)
    b19BtSync()
  },
})
