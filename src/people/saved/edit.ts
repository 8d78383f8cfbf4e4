/** Renaming, tagging and deleting a saved match or comparison. */
import { cmbChange, cmbGet } from '../../archive/combos.ts'
import { askName } from '../../archive/name_dialog.ts'
import type { ComboKind, ComboRecord } from '../../archive/ports.ts'
import { recRels, withRels } from '../../archive/rel_tags.ts'
import { byId } from '../../base/dom.ts'
import { guard } from '../../base/guard.ts'
import { html } from '../../base/html.ts'
import { ppNameTidy } from '../../base/text.ts'
import { qnT } from '../../i18n/lang.ts'
import { qnRaw } from '../../i18n/raw.ts'
import { askTags, sayTags } from '../../records/tag_dialogs.ts'
import { appDialog } from '../../shell/dialog.ts'
import { appToast } from '../../shell/toast.ts'
import { qwCmbCloudOn } from '../../sync/combo_queue.ts'
import { savedChanged } from './groups.ts'
import { GROUP_TEXTS, titleOf } from './words.ts'

const find = (kind: ComboKind, id: string) => cmbGet(kind).find(combo => combo.id === id)

/** Changes or removes a stored one; true once that is stored. One that is gone meanwhile stays gone. */
function change(kind: ComboKind, id: string, next: (combo: ComboRecord) => ComboRecord | null): boolean {
  const outcome = cmbChange(kind, list => {
    if (!list.some(combo => combo.id === id)) return null
    return list.flatMap(combo => (combo.id === id ? (next(combo) ?? []) : combo))
  })
  if (outcome === 'stored') savedChanged()
  return outcome === 'stored'
}

export async function cmbRecRename(kind: ComboKind, id: string): Promise<void> {
  const combo = find(kind, id)
  if (!combo) return
  const { rename, hint } = GROUP_TEXTS[kind]
  const ok = await askName(combo.name ?? '', { type: 'neutral', title: qnT(...rename), hint: qnT(...hint) })
  const name = ok ? ppNameTidy(byId<HTMLInputElement>('ad-input')?.value) : ''
  if (!name || name === combo.name) return
  const renamed = change(kind, id, now => ({
    ...now,
    ...{ name, named: 1, updatedAt: Date.now(), rev: (now.rev ?? 0) + 1 },
  }))
  if (renamed) appToast(qnT('已改名', 'Renamed'))
}

export async function cmbRecTag(kind: ComboKind, id: string): Promise<void> {
  const combo = find(kind, id)
  if (!combo) return
  const people = combo.people.map(({ name }) => String(name ?? '')).join(' · ')
  const head = html`<p class="cmb-of"><b>${titleOf(combo, kind)}</b><small>${qnRaw(people)}</small></p>`
  const next = await askTags(head, recRels(combo))
  if (!next) return
  let tags: string[] = []
  const tagged = change(kind, id, now => {
    tags = next(recRels(now))
    return { ...withRels(now, tags), rev: (now.rev ?? 0) + 1 }
  })
  if (tagged) sayTags(tags)
}

export async function cmbRecDel(kind: ComboKind, id: string): Promise<void> {
  const combo = find(kind, id)
  if (!combo) return
  const { remove, only, onlyCloud } = GROUP_TEXTS[kind]
  const note = guard('cloud', qwCmbCloudOn, false) ? onlyCloud : only
  const sure = await appDialog({
    type: 'warn',
    title: qnT(...remove),
    message: html`<p>${qnRaw(combo.name)}</p><p class="note">${qnT(...note)}</p>`,
    buttons: [
      { label: qnT('删除', 'Delete'), value: true, danger: true },
      { label: qnT('取消', 'Cancel'), value: false },
    ],
  })
  if (sure && change(kind, id, () => null)) appToast(qnT('已删除', 'Deleted'))
}
