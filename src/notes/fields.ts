/**
 * Which fields the notes of every chart show, in which order and under which names: built in (`QN_DEF`), with what the user
 * has changed. Kept on the device for each user, and with their account (`fields_sync.ts`).
 */
import { asRecord, asText, local } from '../base/storage.ts'
import { qwNsKey } from '../cloud/keys.ts'
import { plainObject } from '../cloud/user.ts'
import { qnArr } from './record.ts'
import { type FieldType, type Group, QN_DEF } from './words.ts'

/** A person field, an event category or a row of the user's view. */
export interface NoteFieldItem {
  readonly id: string
  readonly label: string
  /** The label is the user's own text. */
  readonly own: boolean
  readonly hidden: boolean
  /** Made by the user. */
  readonly custom: boolean
  readonly type?: FieldType
  readonly options?: readonly string[]
  /** The name of a theme colour, or one of the user's own categories in hexadecimal digits. */
  readonly color?: string
}

export type NotePrefs = Readonly<Record<Group, readonly NoteFieldItem[]>> & { readonly at: number }

const GROUPS: readonly Group[] = ['ren', 'cats', 'jian']
const CUSTOM_TYPES = ['text', 'choice', 'scale'] as const
const CUSTOM_ID = /^[\w-]{1,40}$/

export const prefsKey = () => qwNsKey('qw_note_prefs')

/** The settings as they are stored on the device; null when there are none. */
export function qnPrefsRaw(): Record<string, unknown> | null {
  return plainObject(local.readJson(prefsKey()))
}

/** The settings in force. */
export function qwNotePrefs(stored = qnPrefsRaw() ?? {}): NotePrefs {
  const at = Number(stored.at)
  const [ren, cats, jian] = GROUPS.map(group => itemsOf(group, stored[group])) as [
    NoteFieldItem[],
    ...NoteFieldItem[][],
  ]
  return { at: Number.isFinite(at) ? at : 0, ren, cats: cats!, jian: jian! }
}

function itemsOf(group: Group, stored: unknown): NoteFieldItem[] {
  const items = new Map<string, NoteFieldItem>()
  for (const entry of (Array.isArray(stored) ? stored : []).map(asRecord)) {
    const id = asText(entry.id)
    const item = id && !items.has(id) && (builtIn(group, id, entry) ?? custom(group, id, entry))
    if (item) items.set(id, item)
  }
  // one that came with a later version stands at the end
  for (const { id } of QN_DEF[group]) if (!items.has(id)) items.set(id, builtIn(group, id, {})!)
  return [...items.values()]
}

export function qnFDef(group: Group, id: string) {
  return QN_DEF[group].find(known => known.id === id)
}

function builtIn(group: Group, id: string, { label, hidden }: Record<string, unknown>): NoteFieldItem | null {
  const given = qnFDef(group, id)
  if (!given) return null
  const name = asText(label).trim() || given.label
  return { ...given, label: name, own: name !== given.label, hidden: !!hidden, custom: false }
}

function custom(group: Group, id: string, entry: Record<string, unknown>): NoteFieldItem | null {
  const label = asText(entry.label).trim()
  if (group === 'jian' || !entry.custom || !CUSTOM_ID.test(id) || !label) return null
  const item = { id, label, own: true, hidden: !!entry.hidden, custom: true }
  if (group === 'cats') return { ...item, color: asText(entry.color) }
  const type = CUSTOM_TYPES.find(known => known === entry.type) ?? 'text'
  return { ...item, type, options: qnArr(entry.options) }
}

export function qnF(prefs: NotePrefs, group: Group, id: string): NoteFieldItem | undefined {
  return prefs[group].find(item => item.id === id)
}

/** Whether a field is shown in the notes, and so in what is made of them. */
export function isShown(prefs: NotePrefs, group: Group, id: string): boolean {
  return qnF(prefs, group, id)?.hidden === false
}

/** The category of an event, hidden or not; "other" for one that is gone. */
export function qnCatOf(prefs: NotePrefs, id: string): NoteFieldItem {
  return qnF(prefs, 'cats', id) ?? qnF(prefs, 'cats', 'other')!
}

/** A stored colour as styles take it. */
export function qnColor(color = ''): string {
  if (/^#[\da-f]{3,8}$/i.test(color)) return color
  return `var(${/^--[a-z-]+$/.test(color) ? color : '--ink-soft'})`
}
