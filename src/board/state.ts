/** What is on the board. It lives as long as the page. */
import { qwLiuNianYear } from '../shell/this_year.ts'
import type { BoardPerson } from './person.ts'

export const DB_MAX = 5
/** The letters of the places. */
export const DB_KEYS: readonly string[] = ['A', 'B', 'C', 'D', 'E']
/** The first and last year that can be looked at. */
export const [DB_Y0, DB_Y1] = [1900, 2100]

interface Board {
  people: BoardPerson[]
  /** The year that everybody is looked at in. */
  cursor: number
  /** 0 for pillars and luck, 1 for the years side by side. */
  page: 0 | 1
  /** The first of those years; null to begin around the cursor. */
  w0: number | null
  /** The luck pillar that was tapped: whose, and its first year. */
  rng: { from: number; who: number } | null
  /** Whether the people are being put in another order. */
  edit: boolean
  /** The saved board that this one was last written to or read from. */
  recId: string
  /** These people were gathered one by one from lists, into the saved board `trayRec`. */
  tray: boolean
  trayRec: string
  /** Whether it is settled who is on it. Otherwise the board saved last is shown when it is opened. */
  loaded: boolean
}

const empty = (): Board => ({
  ...{ people: [], cursor: dbNowY(), page: 0, w0: null, rng: null, edit: false },
  ...{ recId: '', tray: false, trayRec: '', loaded: true },
})

export const DB: Board = { ...empty(), loaded: false }

/** Begins a board with nothing of the former one. */
export function newBoard(board: Partial<Board> = {}): void {
  Object.assign(DB, empty(), board)
}

/** The year whose pillar is in force now. */
export function dbNowY(): number {
  return qwLiuNianYear().year
}

/** A year that can be looked at; the present one for what is none. */
export function dbClampY(year: unknown): number {
  const n = Math.round(Number(year))
  return n ? Math.min(DB_Y1, Math.max(DB_Y0, n)) : dbNowY()
}

/** Moves the cursor. A luck pillar stays chosen while the cursor is within its years. */
export function setYear(year: number): void {
  DB.cursor = dbClampY(year)
  if (DB.rng && (DB.cursor < DB.rng.from || DB.cursor > DB.rng.from + 9)) DB.rng = null
}
