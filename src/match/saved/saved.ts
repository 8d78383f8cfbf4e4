/** Matches are kept by themselves: the same people in the same order once. */
import { cmbChange, cmbGet } from '../../archive/combos.ts'
import { askName } from '../../archive/name_dialog.ts'
import type { ComboRecord } from '../../archive/ports.ts'
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { guard } from '../../base/guard.ts'
import { html } from '../../base/html.ts'
import { ppNameTidy } from '../../base/text.ts'
import { qnT } from '../../i18n/lang.ts'
import { qnRaw } from '../../i18n/raw.ts'
import { type PersonSnapshot, personInOrder } from '../../people/snapshot.ts'
import { appDialog } from '../../shell/dialog.ts'
import { redraw } from '../../shell/ports.ts'
import { appToast } from '../../shell/toast.ts'
import { qwCmbCloudOn } from '../../sync/combo_queue.ts'
import type { Matched } from '../state.ts'

/** What tells one match from another: the charts with their pillars, in their order. */
export const hpSig = (people: readonly PersonSnapshot[]): string =>
  people.map(({ rid, gz }) => `${rid}:${gz.join('')}`).join('|')

export const hpRecName = (people: readonly PersonSnapshot[]): string => people.map(({ name }) => name).join(' · ')

export const savedPeople = ({ people }: ComboRecord): PersonSnapshot[] => people.map(personInOrder)

const newId = (now: number) => `h${now.toString(36)}${Math.floor(Math.random() * 1296).toString(36)}`

/** Keeps a match as the latest one. A full storage says so itself. */
export function hpRecSave({ snaps }: Matched): void {
  const sig = hpSig(snaps)
  const now = Date.now()
  const people = snaps.map(person => ({ ...person }))
  cmbChange('hp', list => {
    const known = list.find(match => match.sig === sig)
    const match: ComboRecord = known
      ? {
          ...known,
          people,
          name: known.named ? known.name : hpRecName(snaps),
          updatedAt: now,
          rev: (known.rev ?? 0) + 1,
        }
      : {
          ...{ id: newId(now), name: hpRecName(snaps), sig, people, scene: 'general' },
          ...{ createdAt: now, updatedAt: now, rev: 1, v: 1 },
        }
    return [match, ...list.filter(other => other !== known)]
  })
}

export const findMatch = (id: string): ComboRecord | undefined => cmbGet('hp').find(match => match.id === id)

/** Changes or removes a stored match; true once that is stored. One that is gone meanwhile stays gone. */
function change(id: string, next: (match: ComboRecord) => ComboRecord | null): boolean {
  const outcome = cmbChange('hp', list => {
    if (!list.some(match => match.id === id)) return null
    return list.flatMap(match => (match.id === id ? (next(match) ?? []) : match))
  })
  if (outcome === 'stored') redraw.renderRecords()
  return outcome === 'stored'
}

async function hpRecRename(id: string): Promise<void> {
  const match = findMatch(id)
  if (!match) return
  const ok = await askName(match.name ?? '', {
    type: 'neutral',
    title: qnT('合盘记录改名', 'Rename comparison'),
    hint: qnT('给这次合盘起个名字', 'Name this comparison'),
  })
  const name = ok ? ppNameTidy(byId<HTMLInputElement>('ad-input')?.value) : ''
  if (!name || name === match.name) return
  const renamed = change(id, now => ({ ...now, name, named: 1, updatedAt: Date.now(), rev: (now.rev ?? 0) + 1 }))
  if (renamed) appToast(qnT('已改名', 'Renamed'))
}

async function hpRecDel(id: string): Promise<void> {
  const match = findMatch(id)
  if (!match) return
  const cloud = guard('cloud', qwCmbCloudOn, false)
  const sure = await appDialog({
    type: 'warn',
    title: qnT('删除这条合盘记录？', 'Delete this comparison?'),
    message: html`<p>${qnRaw(match.name)}</p><p class="note">${
      cloud
        ? qnT(
            '只删合盘记录（云端备份同时标记删除），各人的排盘记录不受影响。',
            'Only the comparison is deleted (the cloud copy is marked deleted too); each person’s chart record stays.',
          )
        : qnT(
            '只删合盘记录，各人的排盘记录不受影响。',
            'Only the comparison is deleted; each person’s chart record stays.',
          )
    }</p>`,
    buttons: [
      { label: qnT('删除', 'Delete'), value: true, danger: true },
      { label: qnT('取消', 'Cancel'), value: false },
    ],
  })
  if (sure && change(id, () => null)) appToast(qnT('已删除', 'Deleted'))
}

actions('tap', {
  hpRecRename: el => hpRecRename(el.dataset.id ?? ''),
  hpRecDel: el => hpRecDel(el.dataset.id ?? ''),
})
