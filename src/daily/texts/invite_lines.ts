/**
 * The line on an invitation. It stands under the sender's name and must be true of anybody who sends it.
 *
 * `invitations.txt`: module | Chinese | English. 32 lines, 11 to 19 characters, 42 to 54 in English; exactly one names the
 * app. A line that speaks of a module begins with its name and is not used while that is switched off: `quiz` (2), `daily`
 * (3, 13), `huangli` (7, 16, 25, 31: the solar terms) and `knowledge` (19), counted from 0. These places stay.
 */
import invitations from './invitations.txt?raw'
import { rows } from './rows.ts'

export interface InviteLine {
  zh: string
  en: string
  /** The module that it speaks of, or the empty text. */
  module: string
}

export const QW_INVITE_LINES: readonly InviteLine[] = rows(invitations).map(([module = '', zh = '', en = '']) => ({
  module,
  zh,
  en,
}))
