/** The notes of a chart as they are stored: their normal form, and when they hold nothing. */
import { asRecord, asText } from '../base/storage.ts'
import { QN_WX } from '../engine/elements.ts'

export interface NoteEvent {
  id: string
  /** YYYY, YYYY-MM or YYYY-MM-DD. */
  date: string
  /** A category's id. */
  cat: string
  text: string
  /** It has confirmed the user's reading. */
  hit: boolean
}

/** What is known of the person. */
export interface NotePerson {
  job: string
  edu: string
  /** 1 to 5; 0 when it is not set. */
  wealth: number
  marriage: string
  health: string
  family: string
  traits: string[]
  /** The values of the user's own fields by their ids; levels are numbers. */
  x: Record<string, string | number>
}

/** What the user thinks of the chart. */
export interface NoteView {
  /** 1 to 5; 0 when it is not set. */
  strength: number
  patterns: string[]
  /** Favourable elements, the best first. */
  xi: string[]
  /** Unfavourable ones, the worst first; none of `xi`. */
  ji: string[]
  summary: string
}

/** The order of the fields counts: notes are compared as text (`qnKey`). */
export interface CaseNotes {
  v: 1
  /** Time of the last edit in ms. */
  at: number
  ren: NotePerson
  events: NoteEvent[]
  jian: NoteView
}

export const TEXT_FIELDS = ['job', 'edu', 'marriage', 'health', 'family'] as const

/** The texts of a list that are not blank. */
export function qnArr(value: unknown): string[] {
  if (!Array.isArray(value)) return []
  return value.filter(item => typeof item === 'string' && item.trim()).map(item => item.trim())
}

function qnLv(value: unknown): number {
  const level = Math.round(Number(value))
  return level >= 0 && level <= 5 ? level : 0
}

function qnWxArr(value: unknown, without: readonly string[] = []): string[] {
  const elements = qnArr(value).filter(item => (QN_WX as readonly string[]).includes(item) && !without.includes(item))
  return [...new Set(elements)]
}

/** Whether a value is a date that an event can have: a year, perhaps with month and day. */
export function qnDateOK(value: unknown): boolean {
  const [, y, m, d] = /^(\d{4})(?:-(\d\d)(?:-(\d\d))?)?$/.exec(asText(value)) ?? []
  const [year, month, day] = [Number(y), Number(m ?? 1), Number(d ?? 1)]
  if (!(year >= 1800 && year <= 2200 && month >= 1 && month <= 12 && day >= 1)) return false
  return day <= new Date(Date.UTC(year, month, 0)).getUTCDate()
}

/** Any value as notes in normal form: what cannot be read is left out. */
export function qnNorm(value: unknown): CaseNotes {
  const { at, ren, events, jian } = asRecord(value)
  const [person, view] = [asRecord(ren), asRecord(jian)]
  const texts = asRecord(person.x)
  const x: NotePerson['x'] = {}
  for (const id of Object.keys(texts)) {
    const own = texts[id]
    if (typeof own === 'string' || typeof own === 'number') x[id] = own
  }
  const xi = qnWxArr(view.xi)
  return {
    v: 1,
    at: Number.isFinite(Number(at)) ? Number(at) : 0,
    ren: {
      job: asText(person.job),
      edu: asText(person.edu),
      wealth: qnLv(person.wealth),
      marriage: asText(person.marriage),
      health: asText(person.health),
      family: asText(person.family),
      traits: qnArr(person.traits),
      x,
    },
    events: eventsOf(events),
    jian: {
      strength: qnLv(view.strength),
      patterns: qnArr(view.patterns),
      xi,
      ji: qnWxArr(view.ji, xi),
      summary: asText(view.summary),
    },
  }
}

function eventsOf(value: unknown): NoteEvent[] {
  const events = (Array.isArray(value) ? value : []).map(asRecord).filter(({ date }) => qnDateOK(date))
  const ids = new Set<string>()
  return events.map(({ id, date, cat, text, hit }, i) => {
    let own = asText(id) || `e0${i}`
    // a foreign file may bring two events with one id: one would be lost in a merge
    while (ids.has(own)) own += '_'
    ids.add(own)
    return { id: own, date: asText(date), cat: asText(cat) || 'other', text: asText(text), hit: !!hit }
  })
}

/** Whether notes in normal form hold nothing worth storing. */
export function qnEmpty({ ren, events, jian }: CaseNotes): boolean {
  return !(
    TEXT_FIELDS.some(key => ren[key]) ||
    ren.wealth ||
    ren.traits.length ||
    Object.keys(ren.x).some(id => ren.x[id]) ||
    events.length ||
    jian.strength ||
    jian.patterns.length ||
    jian.xi.length ||
    jian.ji.length ||
    jian.summary
  )
}

/** Notes with the same key hold the same, whenever they were edited. */
export function qnKey(notes: unknown): string {
  return JSON.stringify({ ...qnNorm(notes), at: 0 })
}
