/** What the archive asks of the floors above it, and of the cloud. Unplugged, every call answers harmlessly. */
import type { Markup } from '../base/html.ts'
import { port } from '../base/port.ts'
import type { ChartRecord, Kept } from './record.ts'

/** The server's row of a chart. */
export interface CloudChartRow {
  cid: string
  /** The record as it was last sent; null when it was deleted for good. */
  data?: unknown
  /** Time of the last change in ms. */
  cupd?: number
  rev?: number
  /** The row was not deleted when its restoring was asked for. */
  wasLive?: boolean
}

/** The cloud's charts. While `syncOn` answers false, only `keeps`, `hasAll` and `forget` are called. */
export const cloud = port({
  syncOn: (): boolean => false,
  /** One full sync of all charts. */
  qcSync: (): Promise<void> => Promise.resolve(),
  /** Sends one chart. */
  qcPushOne: (_record: ChartRecord): Promise<void> => Promise.resolve(),
  listDeleted: (): Promise<CloudChartRow[]> => Promise.resolve([]),
  /** Takes a row's deletion back; null when there is no such row. */
  restore: (_id: string): Promise<CloudChartRow | null> => Promise.resolve(null),
  /** Whether the service has anything of a chart, deleted or not. */
  keeps: (_id: string): boolean => false,
  /** Whether the service has all that this device keeps for the user. */
  hasAll: (): boolean => false,
  /** Has the service let go of what was deleted for good here. Rejects when that must wait. */
  forget: (): Promise<void> => Promise.resolve(),
  /** Whether the service holds this very version of a chart. */
  holds: (_record: ChartRecord): boolean => false,
  /** Remembers the server's version of a chart as known here. */
  noteSeen: (_versions: Record<string, { rev: number; cupd: number }>): void => {},
})

/** Who takes part in a write of the chart store. */
export const writes = port({
  /** May restore or add marks on records before they are written: the whole list, or those of it that have changed. */
  qwChartFixKeep: (_records: ChartRecord[]): void => {},
  /**
   * Logs what a write changed. Each list is worked out only when it is asked for, which may be later: with thousands of
   * charts that takes longer than the write.
   */
  diff: (_before: () => readonly ChartRecord[], _after: () => readonly ChartRecord[]): void => {},
  /** Says where the next write comes from, for the log; `sub` is the kind of source. Without it there is none after all. */
  ctx: (_about?: { act: string; src: string; sub: string }): void => {},
  /** Logs what was done with charts that it did not change. */
  actMany: (_act: string, _ids: readonly string[], _more: { sub: string; src?: string }): void => {},
})

/** Whether the cloud has a record as it is here. */
export type SyncState = 'off' | 'synced' | 'syncing' | 'pending'

export type ComboKind = 'db' | 'hp'

/** A saved comparison board (`db`) or match (`hp`), as far as the archive knows it; their screens know more. */
export interface ComboRecord extends Kept {
  name?: string
  /** The user gave it this name. */
  named?: unknown
  /** The charts that take part, as they were when it was saved; `rid` is the id of the chart's record. */
  people: { rid?: string; name?: string; [field: string]: unknown }[]
  /** The same for the same people. */
  sig?: string
  rel?: string
  rels?: string[]
  createdAt?: number
  [field: string]: unknown
}

/** Who takes part in a write of saved comparisons and matches, and what shows them. */
export const combos = port({
  /** Before a list is written: may mark its records. What it answers runs once they are stored. */
  qwCmbOnSet: (_kind: ComboKind, _key: string, _list: ComboRecord[]): (() => unknown) | null => null,
  /** Saved charts have new names: the people of the open board and match take them. */
  renameOpen: (): void => {},
  /** Saved combos have changed: redraws what shows them. */
  redraw: (): void => {},
})

/** The chart on screen. */
export const shownChart = port({
  /** The record that it belongs to while it is being edited, else null. */
  editing: (): string | null => null,
  /** Records have changed: editing ends when its record is gone. */
  ppEditCheck: (): void => {},
  /** Shows a new name wherever the present one stands. */
  ppApplyName: (_name: string): void => {},
})

export const views = port({
  /** Whether the actions beside a chart's row are uncovered: it must not move then. */
  rowOpen: (): boolean => false,
  /** Redraws the number of records on the Me page. */
  qwMeCountSync: (): void => {},
  /** Whether a record holds case notes. */
  qnHasNotes: (_record: ChartRecord): boolean => false,
  /** A chart's notes in one line, in Chinese on any page when `chinese` is true. */
  qwNoteBrief: (_record: ChartRecord, _chinese: boolean): string => '',
  /** The line of a chart's notes in a list; empty without notes. */
  qnRecLine: (_record: ChartRecord): Markup | '' => '',
  /** How many reports were exported of a chart, and whether it has changed since the last; null for none. */
  reportMark: (_record: ChartRecord): { count: number; changed: boolean } | null => null,
})
