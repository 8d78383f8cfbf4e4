/** The conversation on the screen. `QW_AI` is shared by the files of the chat; nobody else writes to it. */
import type { ShownChartData } from '../chart/result/shown_data.ts'
import type { AiChatHandle } from '../cloud/ai/chat.ts'
import type { AiChartSummary, AiLimits } from '../cloud/wire.ts'
import type { AiMessage } from './stored.ts'

/** A message with what lives only on the screen. */
export interface ShownMessage extends AiMessage {
  /** The answer is still awaited or written. */
  pending?: boolean
  /** What the service calls the answer, in place of "AI-generated". */
  label?: string
  err?: string
  errD?: Record<string, unknown>
  /** A failed answer that may be asked for again. */
  retry?: boolean
  /** The user could not ask then; once they can, this may be asked again too. */
  barred?: boolean
  /** An answer that came in one piece is typed out: so many characters of it are shown. */
  typed?: number
  /** What it was asked for in place of, an exchange with an answer: that comes back if there is nothing new. */
  former?: { at: number; said: ShownMessage[] }
  /** Samples and the greeting are never sent and never stored. */
  demo?: boolean
  greet?: boolean
}

/** How the chat is opened. */
export interface Opening {
  /** From where: home, fab, me, chart, widget or shortcut. */
  entry: string
  /** The chart that it is about. */
  chart?: ShownChartData | null
}

export type DockMode = 'chat' | 'load' | 'guest' | 'phone' | 'verify' | 'suspended' | 'off'

const EMPTY = {
  msgs: [] as ShownMessage[],
  /** Its id on this device, '' until it is stored; its id in the cloud, '' when it has none. */
  lid: '',
  tid: '',
  chart: null as AiChartSummary | null,
  /** The chart goes along with questions. */
  chartOn: false,
  /** Something has changed since it was stored or loaded. */
  dirty: false,
  /** It is stored on this device, as long as nobody deletes it. */
  stored: false,
  /** Answers that this page has shown in it: those that are missing now were taken out here, others came from another tab. */
  seen: new Set<string>(),
}

export const QW_AI = {
  ...EMPTY,
  /** Where the chat was opened from. */
  entry: 'home',
  /** The turn that runs. */
  ctl: null as AiChatHandle | null,
  /** Those of the last reservation. */
  limits: null as AiLimits | null,
  dock: 'load' as DockMode,
  /** Nothing has been said for so long that the user is told. */
  slow: false,
  slowT: 0,
  /** Whose conversation it is. */
  uid: '',
  /** Settles once what is being deleted is gone. What is asked meanwhile waits for that, or it would go, too. */
  deleting: Promise.resolve() as Promise<unknown>,
}

/** Begins a conversation without anything in it. An answer to the former one is stopped, and heard no more. */
export function qwAiReset(): void {
  QW_AI.ctl?.abort()
  clearTimeout(QW_AI.slowT)
  Object.assign(QW_AI, EMPTY, { msgs: [], seen: new Set(), ctl: null })
}
