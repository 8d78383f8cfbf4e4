/** Carries new names of charts into the comparisons and matches that they take part in. */
import { ppNameTidy } from '../base/text.ts'
import { cmbChange } from './combos.ts'
import { type ComboKind, type ComboRecord, combos } from './ports.ts'
import type { ChartRecord } from './record.ts'

const KINDS: readonly ComboKind[] = ['db', 'hp']

/** Given the charts before and after a write; answers how many stored comparisons and matches were changed. */
export function qwCmbRenameSync(before: readonly ChartRecord[], after: readonly ChartRecord[]): number {
  const names = newNames(before, after)
  if (names.size === 0) return 0
  let changed = 0
  for (const kind of KINDS) {
    let here = 0
    const outcome = cmbChange(kind, list => {
      here = list.filter(combo => renamePeople(combo, names)).length
      return here ? list : null
    })
    if (outcome === 'stored') changed += here
  }
  combos.renameOpen()
  if (changed) combos.redraw()
  return changed
}

function newNames(before: readonly ChartRecord[], after: readonly ChartRecord[]): Map<string, string> {
  const old = new Map(before.map(record => [record.id, ppNameTidy(record.name)]))
  const names = new Map<string, string>()
  for (const { id, name } of after) {
    const tidy = ppNameTidy(name)
    if (tidy && old.has(id) && old.get(id) !== tidy) names.set(id, tidy)
  }
  return names
}

function renamePeople(combo: ComboRecord, names: ReadonlyMap<string, string>): boolean {
  let changed = false
  for (const person of combo.people) {
    const name = person.rid === undefined ? undefined : names.get(person.rid)
    if (name === undefined || name === person.name) continue
    person.name = name
    changed = true
  }
  if (!changed) return false
  if (!combo.named) combo.name = combo.people.map(person => person.name).join(' · ')
  combo.rev = (combo.rev ?? 0) + 1
  return true
}
