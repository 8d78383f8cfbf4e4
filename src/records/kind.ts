/** What the screen lists with all its tools: saved charts (`charts.ts`), and what other houses save (`other_lists.ts`). */
import type { Kept } from '../archive/record.ts'
import type { Markup } from '../base/html.ts'
import type { IconName } from '../shell/icons.ts'

type Words = readonly [zh: string, en: string]

/** Whatever is saved can carry tags. */
export interface Saved extends Kept {
  rel?: string
  rels?: string[]
  fav?: boolean
}

export interface Marks {
  tags: readonly string[]
  fav: boolean
}

/** A test of records. Written as a method, so that a kind of charts can stand where any kind is asked for. */
export type Test<T> = { passes(record: T): boolean }['passes']

export interface SortOption<T = Saved> {
  key: string
  icon: IconName
  label: Words
  /** English for the button, where there is little room. */
  short: string
  about: Words
  /** What the records are sorted by, from the smallest. */
  by(record: T): number | string
}

export interface RecordGroup<T = Saved> {
  /** A to Z, or # for all other signs; of a group by tags its tag, '' for records without any. */
  key: string
  label: string
  /** Whether it says how many records it has. */
  counted?: boolean
  records: T[]
}

/** What a list can be narrowed to, besides a search; each in the order in which it was chosen. */
export interface Filters {
  /** All of these must hold. */
  show: readonly string[]
  /** One of these numbers of people is enough. */
  n: readonly string[]
  /** One of these tags is enough; `UNTAGGED` for none. */
  rel: readonly string[]
}
export type FilterGroup = keyof Filters
export const UNTAGGED = '-'

/** Filters to choose from, below a title. */
export interface FilterSet {
  title: Words
  group: FilterGroup
  values: readonly string[]
}

export interface Kind<T extends Saved = Saved> {
  /** What the user's choices are kept by; '' for charts. */
  key: string
  /** All of them, as they are stored now. */
  all(): readonly Readonly<T>[]
  /** So many of them, in English. */
  total(n: number): string
  orders: readonly SortOption<T>[]
  sorted(records: readonly T[], order: SortOption<T>): T[]
  /** The groups of those that were found, or null for a plain list. */
  groups(found: readonly T[], order: SortOption<T>): RecordGroup<T>[] | null
  filters(records: readonly T[], chosen: Filters): FilterSet[]
  /** The test whether a record passes the filters and belongs to the search. */
  finder(filters: Filters, query: string): Test<T>
  /** A record as an item of the list, and how high it is before anybody has seen it, in px. */
  row(record: T): Markup
  height(record: T): number
  /** The same where records are being chosen: what stands beside the box. */
  choice(record: T): Markup
  choiceHeight: number
  /** The records in a dialog about them. */
  thumb(records: readonly T[]): Markup
  /** Stands where none are saved; charts have more to say. */
  none?(): Markup
  /** Stands below the list. */
  foot?(): Markup
  /** Why these are on this device only while charts are kept in the cloud, at length and in a hint; null where they are not. */
  onlyHere?(): readonly [why: Words, hint: Words] | null
  /** Whether they can be starred. */
  stars?: boolean
  /** Gives those with these ids other tags and stars in one write: how many it were, or null when they could not be stored. */
  mark(ids: readonly string[], change: (now: Marks) => Marks): number | null
  /** Deletes them once the user has agreed; true when they are gone. */
  remove(records: readonly T[]): Promise<boolean>
  /** Lets them leave the device. */
  send(records: readonly T[]): unknown
  /** What the button at the end of the tools opens, what it is called, and the word on it where there is room. */
  ways(): unknown
  waysLabel: Words
  waysWord: Words
}
