/** What saving asks of the screen of the notes, which is loaded when they are opened. */
import { port } from '../base/port.ts'

export const noteView = port({
  /** Draws the open notes anew; what has the focus keeps it. */
  draw: (): void => {},
  /** Draws one row of the person or of the user's view anew, by its field's id. */
  redrawRow: (_id: string): void => {},
  /** Writes whether they are saved. */
  qnStatus: (): void => {},
  /** Marks the control whose limit is broken. */
  qnMarkBad: (): void => {},
})
