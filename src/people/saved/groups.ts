/** Saved matches and comparisons: which kinds there are, and who shows them. */
import type { ComboKind } from '../../archive/ports.ts'
import { redrawRecords } from '../../archive/redraw.ts'
import type { OtherList } from '../../records/other_lists.ts'

export interface Group extends Pick<OtherList, 'label' | 'icon'> {
  kind: ComboKind
  /** Switched off, it is not offered. */
  module: string
  /** Opens a saved one by its id. */
  open(id: string): unknown
  /** Begins anew with the people of a saved one. */
  redo?(id: string): unknown
  /** Saved charts have new names: the people of the open one take them. */
  renameOpen(): unknown
  /** Saved ones were changed or deleted. */
  changed?(): unknown
}

export const groups: Group[] = []

export const groupOf = (kind: string): Group => groups.find(group => group.kind === kind)!

/** Saved ones have changed: everybody who shows them follows. */
export function savedChanged(): void {
  for (const group of groups) group.changed?.()
  redrawRecords()
}
