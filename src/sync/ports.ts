/** What the sync asks of floors above it, and of itself before it is loaded. */
import { port } from '../base/port.ts'

export const account = port({
  /** Opens the sheet in which the signed-in user binds a phone number. */
  qwBindOpen: (_mode: 'self'): unknown => undefined,
  /** Whether codes can be sent by SMS. */
  qwSmsOn: (): boolean => false,
})

/** Case notes that were changed on two devices. */
export const notes = port({
  /** Both as one, or null. `isBefore` tells the notes from which both have gone on; null stands for none. */
  qnJoin: (_mine: unknown, _theirs: unknown, _isBefore: (notes: unknown) => boolean): unknown => null,
})

/** What is loaded with the first run. */
export const runs = port({ qcCmbSync: (): unknown => undefined })
