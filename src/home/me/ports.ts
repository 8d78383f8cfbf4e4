/** What the Me page and the floating button show of parts of the app that come and go. Unplugged, nothing of it is there. */
import { html, type Markup } from '../../base/html.ts'
import { port } from '../../base/port.ts'
import type { MeRow } from './me_row.ts'

type Row = MeRow | null

export const others = port({
  /** The member ID with its copy button. */
  qwMeMidHtml: (): Markup | null => null,
  qwWidgetStatusLoad: (): unknown => undefined,
  /** What is known of the widgets on the phone's home screen. */
  widgetStatus: (): string => '',
  /** Whether birthdays and festivals are announced; null while nobody does that. */
  qwFestAlarmOn: (): boolean | null => null,
  /** The row that opens the notices, with their number. */
  qwNtcMeRow: (): Row => null,
  qwSupportMeRow: (): Row => null,
  qwAiMeRow: (): Row => null,
  /** The row that puts the assistant on the floating button; its id is `me-fabai`. */
  qwFabAiMeRow: (): Row => null,
})

/** The assistant on the floating button. */
export const assistant = port({
  /** Whether it may appear there and the user wants it to. */
  qwFabAiOn: (): boolean => false,
  name: (): string => '',
  avatar: (): Markup => html``,
  /** Opens it from the button and takes its notice as seen. */
  open: (): void => {},
  /** Paints its part of the button, and marks the page with `qw-fab-ai` while that shows. */
  qwFabAiSync: (_button: HTMLElement, _on: boolean): void => {},
})
