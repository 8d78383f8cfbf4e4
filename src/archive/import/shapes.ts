/** What an import is handed, and what it makes of a row. */
import type { Birth } from './birth.ts'
import type { Day } from './dates.ts'
import type { Field } from './fields.ts'
import type { Fold } from './texts.ts'
import type { Trained } from './trained.ts'

/** The texts of a row by what they are. */
export type FieldSet = Partial<Record<Field, string>> & {
  /** 爷爷, 闺蜜的老公: what somebody without a name is called by. */
  who?: string
  /** Between these names the user has to choose; an empty one is none. */
  names?: string[]
  /** The year of birth was reckoned from an age, is that of an animal sign, or the last in which a baby may be born. */
  about?: 'age' | 'sign' | 'baby' | 'today'
  /** Perhaps nobody was born on that day. */
  maybe?: true
  /** Their likely sex, which is asked. */
  sex?: 0 | 1
  /** Cells that may hold tags, each with its header. */
  tagged?: [header: string, cell: string][]
  /** What may be another birth, and was not used. */
  unused?: string
  /** Date and time, where they are read already. */
  birth?: Birth
}

export interface FoundPlace {
  prov: string
  place: string
  dist: string
}

/** What the app knows and an import needs. Whatever is missing or fails counts as no answer. */
export interface ImportDeps {
  /** The time of the import in ms. */
  now?: number
  relList?(): readonly { v: string; en: string }[]
  t2s?: Fold
  lunarOk?(y: number, m: number, d: number, leap: boolean): boolean
  findPlace?(text: string): FoundPlace | null | undefined
  /** The four pillars of a dated record. */
  pillarsAt?(record: ImportedRecord): readonly string[] | null | undefined
  /** Whether the solar date of a record lies in a lunar leap month. */
  leapAt?(record: ImportedRecord): boolean | null | undefined
  /** The trained reader of free texts. */
  trained?: Trained
  /** The solar day of a lunar one. */
  solarDay?(day: Day): { y: number; m: number; d: number } | undefined
}

export interface ImportedRecord {
  name: string
  gender: 0 | 1
  cal: 'solar' | 'lunar' | 'ganzhi'
  y?: number
  m?: number
  d?: number
  h?: number
  mi?: number
  leap?: boolean
  prov?: string
  place?: string
  dist?: string
  dst?: boolean
  hu?: true
  gan?: string[]
  zhi?: string[]
  fav?: boolean
  rel?: string
  rels?: string[]
  notes?: { v: 1; at: number; ren: object; events: unknown[]; jian: { summary: string } }
}
