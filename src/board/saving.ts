/**
 * Every board of two or more people saves itself, a second after its last change. A set of people has one saved board; another
 * set never takes its place, but for a board that grows while people are gathered.
 */
import { cmbChange, cmbGet } from '../archive/combos.ts'
import type { ComboRecord } from '../archive/ports.ts'
import { ownerNow } from '../cloud/keys.ts'
import { type BoardPerson, boardPersonInOrder, personNow } from './person.ts'
import { DB, dbClampY, newBoard } from './state.ts'

/** What tells somebody from others: their record with its pillars. */
const keyOf = ({ rid, gz }: { rid: string; gz: readonly string[] }) => `${rid}:${gz.join('')}`

/** The same for the same people, in whatever order. */
export const dbSig = (people: readonly BoardPerson[]): string => people.map(keyOf).sort().join('|')

/** The same for the same charts, also once their pillars were corrected. */
const chartsOf = ({ people }: Pick<ComboRecord, 'people'>): string =>
  boardPeople({ people })
    .map(({ rid, gz }) => rid || gz.join(''))
    .sort()
    .join('|')

const boardPeople = ({ people }: Pick<ComboRecord, 'people'>): BoardPerson[] => people.map(boardPersonInOrder)

const nameOf = (people: readonly BoardPerson[]) => people.map(({ name }) => name).join(' · ')
const newId = (now: number) => `d${now.toString(36)}${Math.floor(Math.random() * 1296).toString(36)}`

/** For whom the present board was filled. */
let owner = ownerNow()
let timer = 0

/** A board that somebody else has filled is not shown, and not saved. True when there was one. */
export function dbNsSync(): boolean {
  const now = ownerNow()
  if (owner === now) return false
  owner = now
  forgetChanges()
  newBoard({ loaded: false })
  return true
}

export function dbSaveSoon(): void {
  clearTimeout(timer)
  timer = window.setTimeout(dbSaveNow, 1000)
}

function forgetChanges(): void {
  clearTimeout(timer)
  timer = 0
}

/** Saves what has changed in the last second: the board is replaced, or the page goes away. */
export function dbSettle(): void {
  if (timer) dbSaveNow()
}

/** Saves the board; `grown`: somebody has joined from a list. A full storage says so itself. */
export function dbSaveNow(grown = false): void {
  forgetChanges()
  if (DB.people.length < 2 || owner !== ownerNow()) return
  const people = DB.people.map(person => ({ ...person }))
  const { cursor, page } = DB
  const sig = dbSig(people)
  const now = Date.now()
  let id = ''
  let isNew = false
  const outcome = cmbChange('db', list => {
    const known =
      list.find(board => board.sig === sig) ??
      list.find(board => board.id === DB.recId && chartsOf(board) === chartsOf({ people })) ??
      (grown ? list.find(isGrown(people)) : undefined)
    let board: ComboRecord
    if (!known) {
      const times = { createdAt: now, updatedAt: now, rev: 1, v: 1 }
      board = { id: newId(now), name: nameOf(people), named: 0, sig, people, cursor, page, ...times }
    } else if (JSON.stringify(boardPeople(known)) === JSON.stringify(boardPeople({ people }))) {
      // where it is looked at is no change of the board
      board = { ...known, cursor, page }
    } else {
      const name = known.named ? known.name : nameOf(people)
      board = { ...known, name, sig, people, cursor, page, updatedAt: now, rev: (known.rev ?? 0) + 1 }
    }
    id = board.id
    isNew = !known
    return [board, ...list.filter(other => other !== known)]
  })
  if (outcome !== 'stored') return
  DB.recId = id
  if (DB.tray && isNew) DB.trayRec = id
}

/** The saved board of those gathered so far, unless it has a name of its own by now. */
function isGrown(people: readonly BoardPerson[]): (board: ComboRecord) => boolean {
  const keys = people.map(keyOf)
  return board =>
    !!DB.trayRec &&
    board.id === DB.trayRec &&
    !board.named &&
    boardPeople(board).every(one => keys.includes(keyOf(one)))
}

/** Puts a saved board on the screen's. */
export function dbLoad(saved: ComboRecord): void {
  dbSettle()
  newBoard({ people: boardPeople(saved).slice(0, 5), recId: saved.id, cursor: dbClampY(saved.cursor) })
}

/** Saved charts may have changed: their people are on the board as they are now. True when it is another board then. */
export function dbFollowCharts(): boolean {
  const people = DB.people.map(personNow)
  if (people.every((person, i) => person === DB.people[i])) return false
  DB.people = people
  dbSaveSoon()
  return true
}

export const savedBoards = (): ComboRecord[] => cmbGet('db')

/**
 * Saved boards have changed elsewhere. One that is gone takes the board on the screen with it, unless the sync has joined it
 * with another one of the same people. True when the board was emptied.
 */
export function dbFollowSaved(): boolean {
  const saved = cmbGet('db')
  const isThere = (id: string) => !id || saved.some(board => board.id === id)
  const joined = saved.find(({ sig }) => sig === dbSig(DB.people))
  if (!isThere(DB.trayRec)) DB.trayRec = (DB.trayRec === DB.recId && joined?.id) || ''
  if (isThere(DB.recId)) return false
  if (joined) {
    DB.recId = joined.id
    return false
  }
  forgetChanges()
  newBoard({ loaded: false })
  return true
}
