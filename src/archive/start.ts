/** Plugs in what the archive does for others. */
import { lists } from '../cloud/ports.ts'
import { mendLists } from './damage.ts'
import { adoptLists, giveBack, guestRecords, releaseLists, removeCopies } from './move_lists.ts'
import { watchOtherTabs } from './other_tabs.ts'

/** Called once, before anybody signs in. */
export function startArchive(): void {
  lists.provide({ adopt: adoptLists, ofGuest: guestRecords, giveBack, release: releaseLists, removeCopies })
  mendLists()
  watchOtherTabs()
}
