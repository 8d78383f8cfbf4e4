/** What the floating button asks of the assistant. Without one nothing of it is there. */
import { html, type Markup } from '../../base/html.ts'
import { port } from '../../base/port.ts'
import type { MeRow } from '../me/me_row.ts'

export const assistant = port({
  /** Whether it may appear there and the user wants it to. */
  qwFabAiOn: (): boolean => false,
  name: (): string => '',
  avatar: (): Markup => html``,
  /** Opens it from the button and takes its notice as seen. */
  open: (): void => {},
  /** Paints its part of the button, and marks the page with `qw-fab-ai` while that shows. */
  qwFabAiSync: (_button: HTMLElement, _on: boolean): void => {},
  /** The row of Me that puts it on the button; its id is `me-fabai`. */
  qwFabAiMeRow: (): MeRow | null => null,
})
