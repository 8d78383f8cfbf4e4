/** The limits of notes, and the first one that is broken. */
import { qnT } from '../i18n/lang.ts'
import { qnF, qwNotePrefs } from './fields.ts'
import { type CaseNotes, TEXT_FIELDS } from './record.ts'
import { type Group, qnFName } from './words.ts'

/** Lengths in characters, the size of the whole in bytes. */
export const QN_LIM = { text: 200, ev: 500, evN: 200, sum: 2000, traits: 12, pat: 3, bytes: 61_440 } as const

/** Why notes are not saved. */
export interface NoteViolation {
  /** The key of the control that is to blame; it marks none for "events", an event's key, "all" and the empty text. */
  k: string
  msg: string
  /** The chart was deleted. */
  gone?: boolean
}

/** The number of characters of a text; one beyond the basic plane counts once. */
export function qnLen(value: unknown): number {
  return value == null ? 0 : Array.from(String(value)).length
}

const isOver = (text: string, limit: number) => text.length > limit && qnLen(text) > limit

const utf8 = new TextEncoder()

/** The size of a value as it is stored and sent. */
export function qnBytes(value: unknown): number {
  return utf8.encode(JSON.stringify(value)).length
}

/** The first broken limit of notes in normal form; null when they can be saved. */
export function qnCheck(notes: CaseNotes): NoteViolation | null {
  const { ren, events, jian } = notes
  const { text, ev, evN, sum, traits, pat, bytes } = QN_LIM
  for (const id of TEXT_FIELDS) if (isOver(ren[id], text)) return tooLong(`ren.${id}`, 'ren', id)
  for (const id of Object.keys(ren.x)) {
    if (isOver(String(ren.x[id]), text)) return tooLong(`ren.x.${id}`, 'ren', id)
  }
  if (ren.traits.length > traits) {
    return { k: 'ren.traits', msg: qnT(`性情标签最多 ${traits} 个`, `Up to ${traits} temperament tags`) }
  }
  if (ren.traits.some(tag => isOver(tag, text))) return tooLong('ren.traits', 'ren', 'traits')
  if (jian.patterns.length > pat) {
    return { k: 'jian.patterns', msg: qnT(`格局最多 ${pat} 个`, `Up to ${pat} structures`) }
  }
  if (jian.patterns.some(pattern => isOver(pattern, text))) return tooLong('jian.patterns', 'jian', 'patterns')
  if (isOver(jian.summary, sum)) return tooLong('jian.summary', 'jian', 'summary', sum)
  if (events.length > evN) return { k: 'events', msg: qnT(`大事最多记 ${evN} 件`, `Up to ${evN} events`) }
  const long = events.find(event => isOver(event.text, ev))
  if (long) {
    return { k: `ev.${long.id}`, msg: qnT(`有一件事的内容超过 ${ev} 字`, `An event is over ${ev} characters`) }
  }
  if (qnBytes(notes) <= bytes) return null
  return { k: 'all', msg: qnT('这条笔记超过 60 KB，请精简后再写', 'These notes exceed 60 KB; please trim them') }
}

function tooLong(k: string, group: Group, id: string, limit: number = QN_LIM.text): NoteViolation {
  const item = qnF(qwNotePrefs(), group, id)
  const label = item ? qnFName(item) : id
  return { k, msg: qnT(`「${label}」超过 ${limit} 字`, `"${label}" is over ${limit} characters`) }
}
