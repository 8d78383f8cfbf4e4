/** Renaming, tagging and deleting saved matches and comparisons. */
import { cmbChange, cmbGet } from '../../archive/combos.ts'
import type { Outcome } from '../../archive/list_store.ts'
import { askName } from '../../archive/name_dialog.ts'
import type { ComboKind, ComboRecord } from '../../archive/ports.ts'
import { byId } from '../../base/dom.ts'
import { guard } from '../../base/guard.ts'
import { html } from '../../base/html.ts'
import { ppNameTidy } from '../../base/text.ts'
import { qnT } from '../../i18n/lang.ts'
import { qnRaw } from '../../i18n/raw.ts'
import type { Marks } from '../../records/kind.ts'
import { markAll } from '../../records/marks.ts'
import { sureToDelete } from '../../shell/deleting.ts'
import { appToast } from '../../shell/toast.ts'
import { qwCmbCloudOn } from '../../sync/combo_queue.ts'
import { savedChanged } from './groups.ts'
import { GROUP_TEXTS } from './words.ts'

/**
 * Changes the stored lists of matches and comparisons, one list for each kind. Renaming, tagging
 * and deleting all pass through `change`, which announces the new state once it has really been
 * stored. Renaming and tagging go through `replace`, which raises the revision of what it alters.
 * Questions to the user come first, and the list is edited as it stands after the answer, not as
 * it was when the dialog opened.
 */
function change(kind: ComboKind, next: (list: ComboRecord[]) => ComboRecord[] | null): Outcome {
  const outcome = cmbChange(kind, next)
  if (outcome === 'stored') savedChanged()
  return outcome
}

/** Replaces stored ones by what `next` makes of each; null leaves one as it is. Those that are gone meanwhile stay gone. */
function replace(kind: ComboKind, ids: readonly string[], next: (combo: ComboRecord) => ComboRecord | null): Outcome {
  return change(kind, list => {
    const after = list.map(combo => {
      // False for a record not asked for and null for one left alone both keep the same object. A
      // changed one is a new object with a higher `rev`: 3 becomes 4, a missing one becomes 1.
      const now = ids.includes(combo.id) && next(combo)
      return now ? { ...now, rev: (combo.rev ?? 0) + 1 } : combo
    })
    // Comparing by identity shows whether anything was replaced. If not, null reports that there
    // is nothing to store, as when the record was deleted while the name was being typed.
    return after.some((combo, i) => combo !== list[i]) ? after : null
  })
}

export async function cmbRecRename(kind: ComboKind, id: string): Promise<void> {
  const combo = cmbGet(kind).find(one => one.id === id)
  if (!combo) return
  const { rename, hint } = GROUP_TEXTS[kind]
  const ok = await askName(combo.name ?? '', { type: 'neutral', title: qnT(...rename), hint: qnT(...hint) })
  // The field is read after the dialog was confirmed. Cancelling gives an empty name, which stops
  // below just like a blank or unchanged one.
  const name = ok ? ppNameTidy(byId<HTMLInputElement>('ad-input')?.value) : ''
  if (!name || name === combo.name) return
  // Built on `now`, the record as stored at this moment, so that changes made while the dialog was
  // open survive. `combo` from above may be older.
  const renamed = replace(kind, [id], now => ({ ...now, name, named: 1, updatedAt: Date.now() }))
  if (renamed === 'stored') appToast(qnT('已改名', 'Renamed'))
}

/** Tags are no change of what is saved: its time stays. */
export const cmbMark = (kind: ComboKind, ids: readonly string[], next: (now: Marks) => Marks): number | null =>
  markAll<ComboRecord>(next, each => replace(kind, ids, each))

/**
 * Chooses the wording of the warning; the deleting itself is the same either way.
 */
const inCloud = () => guard('cloud', qwCmbCloudOn, false)

/** Deletes those with these ids for good; the charts of their people stay. */
const remove = (kind: ComboKind, ids: readonly string[]) =>
  change(kind, list => list.filter(({ id }) => !ids.includes(id))) === 'stored'

export async function cmbRecDel(kind: ComboKind, id: string): Promise<void> {
  const combo = cmbGet(kind).find(one => one.id === id)
  if (!combo) return
  // Renamed to `title` because the function `remove` is called further down and would be hidden by
  // a local of that name.
  const { remove: title, only, onlyCloud } = GROUP_TEXTS[kind]
  const note = qnT(...(inCloud() ? onlyCloud : only))
  const message = html`<p>${qnRaw(combo.name)}</p><p class="note">${note}</p>`
  const sure = await sureToDelete({ type: 'warn', icon: 'warn', title: qnT(...title), message })
  if (sure && remove(kind, [id])) appToast(qnT('已删除', 'Deleted'))
}

/**
 * True once the list without them has been stored; false when the user declines or storing fails.
 */
export async function cmbDelMany(kind: ComboKind, combos: readonly ComboRecord[]): Promise<boolean> {
  const n = combos.length
  const title = qnT(...GROUP_TEXTS[kind].removeMany(n))
  const message = inCloud()
    ? qnT(
        '删除后无法恢复（不进「最近删除」，云端备份一起删除）；各人的排盘记录不受影响。',
        'This can’t be undone (it skips Recently deleted; the cloud copy is deleted too); each person’s chart record stays.',
      )
    : qnT(
        '删除后无法恢复（不进「最近删除」）；各人的排盘记录不受影响。',
        'This can’t be undone; each person’s chart record stays.',
      )
  const ids = combos.map(({ id }) => id)
  // `&&` keeps the list untouched until the user has agreed.
  const gone = (await sureToDelete({ title, message })) && remove(kind, ids)
  if (gone) appToast(qnT(`已删除 ${n} 条`, `Deleted ${n}`))
  return gone
}
