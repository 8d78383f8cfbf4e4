/** Plugs the notes in. Their screen and sheets are loaded when they are opened. */
import { views } from '../archive/ports.ts'
import { actions } from '../base/actions.ts'
import { loadOnce } from '../base/load_once.ts'
import { onOtherTab } from '../base/other_tabs.ts'
import { ppShownId } from '../chart/state.ts'
import { FIELDS } from '../cloud/note_fields.ts'
import { bringOn, withPart } from '../shell/part.ts'
import { perUser, redraw } from '../shell/ports.ts'
import { show } from '../shell/screens.ts'
import { notes } from '../sync/ports.ts'
import { qnHasNotes, qnRecLine, qwNoteBrief } from './brief.ts'
import { qwNoteCardRender } from './card.ts'
import { drafts } from './drafts.ts'
import { qnPrefsRedraw, qnPrefsSync } from './fields_sync.ts'
import { qnJoin } from './join.ts'

const load = loadOnce(() => import('./open.ts'))

const openNotes = (add = false) => withPart(load, notes => notes.qwNoteOpen(ppShownId ?? '', add))
const openFields = () => withPart(load, notes => notes.qwNoteFieldsSheet())

/** Whether there are notes that could not be saved. To be asked before anybody writes, for the page's own are no left-overs. */
export const hasDrafts = () => drafts().length > 0

/** Offers notes that the last page could not save. */
export function offerDrafts(): void {
  if (hasDrafts()) void load().then(notes => notes.offerLeft())
}

/** Called once. */
export function startNotes(): void {
  views.provide({ qnHasNotes, qwNoteBrief, qnRecLine })
  notes.provide({ qnJoin })
  perUser.provide({ qnPrefsSync })
  onOtherTab('note fields', FIELDS, qnPrefsRedraw)
  redraw.provide({
    qwNoteCardRender,
    /** The browser's way back leads to notes that only an earlier page has opened. */
    qwNoteEnter() {
      if (ppShownId === null) show('screen-paipan-result', true)
      else void openNotes()
    },
  })
  for (const screen of ['screen-records', 'screen-paipan-result']) bringOn(screen, load)
  actions('tap', {
    ppHeadNote: () => openNotes(),
    qwNoteOpen: el => openNotes(el.dataset.add === '1'),
    qwNoteFieldsOpen: openFields,
    qwNoteCfgMe: openFields,
  })
}
