/** What the sync asks of the account, which stands above it. */
import { port } from '../base/port.ts'

export const account = port({
  /** Opens the sheet in which the signed-in user binds a phone number. */
  qwBindOpen: (_mode: 'self'): unknown => undefined,
})
