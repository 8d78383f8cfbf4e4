/** Plugs the notes in. Their screen and sheets are loaded when they are opened. */
import { views } from '../archive/ports.ts'
import { qnHasNotes, qnRecLine, qwNoteBrief } from './brief.ts'

/** Called once. */
export function startNotes(): void {
  views.provide({ qnHasNotes, qwNoteBrief, qnRecLine })
}
