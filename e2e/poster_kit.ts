/** The kit for pictures as a page of its own, for tests of what every picture shares. */
import { listen } from '../src/base/actions.ts'
import { listenForKeys } from '../src/shell/overlays.ts'

export * from '../src/shell/poster/armed.ts'
export * from '../src/shell/poster/drawing.ts'
export * from '../src/shell/poster/preview.ts'
export * from '../src/shell/poster/qr.ts'

listen()
listenForKeys()
