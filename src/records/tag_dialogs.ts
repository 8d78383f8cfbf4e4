/** Relation tags and stars of saved records, given in a dialog to one or to many. */
import { orderRels, qwRelIcon, qwRelLabel, qwRelList, recRels } from '../archive/rel_tags.ts'
import { actions } from '../base/actions.ts'
import { all, byId, markPressed } from '../base/dom.ts'
import { html, type Markup } from '../base/html.ts'
import { qnEn, qnT } from '../i18n/lang.ts'
import { appDialog } from '../shell/dialog.ts'
import { icon } from '../shell/icons.ts'
import { appToast } from '../shell/toast.ts'
import type { Kind, Saved } from './kind.ts'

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
async function askTags(head: Markup, had: readonly string[]): Promise<((now: readonly string[]) => string[]) | null> {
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

/** Asks for the tags of one record. */
export async function recTagPick(id: string, kind: Kind): Promise<void> {
  const find = () => kind.all().find(other => other.id === id)
  const record = find()
  const next = record && (await askTags(kind.thumb([record]), recRels(record)))
  if (!next) return
  const marked = kind.mark([id], ({ tags, fav }) => ({ tags: next(tags), fav }))
  const now = find()
  if (marked === null || !now) return
  const labels = recRels(now)
    .map(qwRelLabel)
    .join(qnEn() ? ', ' : '、')
  appToast(labels ? qnT(`已标记：${labels}`, `Tagged: ${labels}`) : qnT('已清除标记', 'Tags cleared'))
}

/** Asks for tags and stars of the chosen records. */
export async function recBatchMark(kind: Kind, records: readonly Saved[]): Promise<void> {
  const n = records.length
  const star = (value: string, label: string, picture?: Markup) =>
    html`<button data-tap="b19BtFav" data-v="${value}" aria-pressed="${String(value === 'keep')}" class="${value === 'keep' && 'on'}">${picture}${label}</button>`
  const stars = html`<h3>${qnT('星标', 'Star')}</h3><div class="seg">${star('keep', qnT('不变', 'No change'))}${star('on', qnT('加星标', 'Star'), icon('star', 'full'))}${star('off', qnT('取消星标', 'Unstar'), icon('star'))}</div>`
  const dialog = appDialog({
    type: 'neutral',
    title: qnT(`批量标记 · ${n} 条`, `Batch tag · ${n}`),
    message: html`<div class="fs">${kind.thumb(records)}<h3>${qnT('关系标记（可多选）', 'Tags (pick any)')}</h3>${tagButtons([])}
<button class="tick" id="rec-bt-add" data-tap="b19BtAdd" role="checkbox" aria-checked="false"><span class="box">${icon('check')}</span>${qnT('保留原有标记，只添加', 'Keep existing tags, add only')}</button>
${kind.stars && stars}</div>`,
    buttons: [
      { label: qnT('清除标记', 'Clear tags'), value: 'clear' },
      { label: qnT('应用', 'Apply'), value: 'apply', primary: true },
      { label: '取消', value: '' },
    ],
    cancelValue: '',
  })
  b19BtSync()
  const answer = await dialog
  const cleared = answer === 'clear'
  if (!cleared && answer !== 'apply') return
  const tags = orderRels(pressed('[data-tap="recTagTog"]'))
  const [fav = 'keep'] = pressed('[data-tap="b19BtFav"]')
  const add = byId('rec-bt-add')?.getAttribute('aria-checked') === 'true'
  const ids = records.map(({ id }) => id)
  const marked = kind.mark(ids, ({ tags: old, fav: starred }) => {
    if (cleared) return { tags: [], fav: starred }
    const next = add ? [...old, ...tags.filter(tag => !old.includes(tag))] : tags
    return { tags: tags.length ? next : old, fav: fav === 'keep' ? starred : fav === 'on' }
  })
  // the user has been told why
  if (marked === null) return
  const many = `record${marked === 1 ? '' : 's'}`
  appToast(
    cleared
      ? qnT(`已清除 ${marked} 条的标记`, `Tags cleared on ${marked} ${many}`)
      : qnT(`已更新 ${marked} 条`, `Updated ${marked} ${many}`),
  )
}

/** There is something to apply only once a tag or a star was chosen. */
function b19BtSync(): void {
  const apply = document.querySelector<HTMLButtonElement>('#ad-btns .primary')
  if (!byId('rec-bt-add') || !apply) return
  const [star = 'keep'] = pressed('[data-tap="b19BtFav"]')
  apply.disabled = !pressed('[data-tap="recTagTog"]').length && star === 'keep'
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
