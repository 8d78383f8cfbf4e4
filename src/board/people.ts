/** Who is on the board: choosing, casting, replacing, removing, another order. */
import type { ChartRecord } from '../archive/record.ts'
import { redrawRecords } from '../archive/redraw.ts'
import { seeRecord } from '../archive/store.ts'
import { all, byId, focusNext } from '../base/dom.ts'
import { html } from '../base/html.ts'
import { local } from '../base/storage.ts'
import { qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { castFor } from '../people/cast.ts'
import { openPicker } from '../people/picker.ts'
import { noteHere } from '../shell/back_stack.ts'
import { offToast } from '../shell/off_toast.ts'
import { modules, moves, qwTrack } from '../shell/ports.ts'
import { show } from '../shell/screens.ts'
import { appToast } from '../shell/toast.ts'
import { dbActive, dbRender, SCREEN } from './draw.ts'
import { focusMove } from './order.ts'
import { type BoardPerson, dbSame, dbSnapFromRec, dbSnapFromShown } from './person.ts'
import { dbLoad, dbNsSync, dbSaveNow, dbSaveSoon, dbSettle, savedBoards } from './saving.ts'
import { DB, DB_KEYS, DB_MAX, newBoard } from './state.ts'

/** Whether the board was switched off; the user is told so. */
export const dbOffToast = () => offToast('duibi')

const dbMaxTx = () => qnT(`对比盘最多 ${DB_MAX} 位`, `Up to ${DB_MAX} people`)
const alreadyThere = () => qnT('这位已经在对比盘里了', 'Already on the board')

/** Opens the board as it is, from its first page. */
export function dbShow(): void {
  DB.page = 0
  if (dbActive()) dbRender()
  else show(SCREEN)
  window.scrollTo(0, 0)
  dbTipOnce()
}

/** Makes sure that the board is the user's own, and not empty where they have one. */
export function dbEnsure(): void {
  dbNsSync()
  const [latest] = savedBoards()
  if (!DB.people.length && !DB.loaded && latest) dbLoad(latest)
  DB.loaded = true
}

let tipped = false
/** Told once on this device. */
function dbTipOnce(): void {
  if (tipped || DB.people.length < 2 || !dbActive()) return
  tipped = true
  if (local.read('qw_db_tip') !== null) return
  local.write('qw_db_tip', '1')
  const text = [
    '左滑看流年；底部拨年份，所有人一起跳',
    'Swipe left for years; move the year below and everyone jumps together',
  ] as const
  appToast(qnT<string>(...text), 3200)
}

/** The people have changed. */
function dbAfterChange(): void {
  DB.rng = null
  dbRender()
  // the way forward leads to the people who are there now
  if (dbActive()) noteHere(SCREEN)
  dbSaveSoon()
}

/** Puts people on the board, the first of them in the place of the one at `i`. */
function dbAddSnaps(people: readonly (BoardPerson | null)[], i = -1): void {
  if (dbOffToast()) return
  let at = i
  let twice = false
  for (const person of people) {
    if (!person) continue
    if (DB.people.some((other, n) => n !== at && dbSame(other, person))) twice = true
    else if (DB.people[at]) {
      DB.people[at] = person
      at = -1
    } else if (DB.people.length < DB_MAX) DB.people.push(person)
  }
  DB.edit = false
  dbChangedAt(DB.people[i] ? i : DB.people.length - 1)
  if (people.includes(null)) {
    appToast(qnT('有记录排不出四柱，已跳过', 'Some records have no valid pillars and were skipped'))
  } else if (twice) appToast(qnT('同一人不能选两次', 'The same person cannot be added twice'))
  else dbTipOnce()
}

const dbAddRecs = (records: readonly Readonly<ChartRecord>[], i?: number) => dbAddSnaps(records.map(dbSnapFromRec), i)

/** Lets saved charts be chosen, one of them for the person at `i`. */
export function dbPick(i = -1): void {
  if (dbOffToast()) return
  const now = DB.people[i]
  const free = DB_MAX - DB.people.length
  if (!now && !free) {
    appToast(dbMaxTx())
    return
  }
  openPicker({
    title: now
      ? html`${qnT('换掉', 'Replace')} ${DB_KEYS[i]} ${qnRaw(now.name)}`
      : qnT(`选人（还可选 ${free} 位）`, `Choose people (${free} more)`),
    taken: new Set(DB.people.flatMap(({ rid }, at) => (rid && at !== i ? [rid] : []))),
    ...(!now && { max: free, maxMsg: dbMaxTx() }),
    onPick: records => dbAddRecs(records, i),
    onNew: () => dbNew(i),
  })
}

/** Opens the chart form for a new chart: it comes to the place of the person at `i`, or to the next free one. */
function dbNew(i: number): void {
  if (dbOffToast()) return
  const key = DB_KEYS[DB.people[i] ? i : Math.min(DB.people.length, DB_MAX - 1)]!
  castFor({
    module: 'duibi',
    told: qnT(`排完会自动带回对比盘「${key}」位`, `When done, it comes back as ${key}`),
    person: dbSnapFromShown,
    take(person) {
      dbAddSnaps([person], i)
      show(SCREEN, true)
    },
  })
}

export function dbRemove(i: number): void {
  if (dbOffToast()) return
  DB.people.splice(i, 1)
  if (DB.people.length < 2) DB.edit = false
  dbChangedAt(i)
}

/** The people have changed; whoever works by key goes on with who stands at `i` now. */
function dbChangedAt(i: number): void {
  const page = byId('db-p1')
  const focused = page?.contains(document.activeElement)
  dbAfterChange()
  if (!page || !focused || page.contains(document.activeElement)) return
  const next = all('[data-tap="dbRemove"], .nmb, [data-tap="dbPick"]', page)
  focusNext(next[Math.min(i, next.length - 1)])
}

export function dbMove(from: number, to: number): void {
  if (dbOffToast()) return
  const [person] = DB.people.splice(from, 1)
  if (!person) return
  DB.people.splice(Math.max(0, to), 0, person)
  dbAfterChange()
}

/** The same by key. */
export function dbMoveBy(i: number, by: number): void {
  dbMove(i, i + by)
  focusMove(i + by, by)
}

/** Begins an empty board. The former one is among the saved ones. */
export function dbClear(): void {
  if (dbOffToast()) return
  dbSettle()
  newBoard()
  dbRender()
}

export function dbEditOn(): void {
  if (dbOffToast() || DB.people.length < 2) return
  DB.edit = true
  dbRender()
  window.scrollTo(0, 0)
}

export function dbEditOff(): void {
  DB.edit = false
  dbRender()
}

/** The chart on the result joins the board. */
export function dbAddShown(): void {
  if (!modules.qwGateOK('duibi') || moves.ppLeaveGuard(dbAddShown)) return
  const person = dbSnapFromShown()
  if (!person) {
    appToast(qnT('这张盘排不出四柱，换一张试试', 'This chart has no valid pillars. Try another.'))
    return
  }
  dbEnsure()
  if (DB.people.some(other => dbSame(other, person))) appToast(alreadyThere())
  else if (DB.people.length >= DB_MAX) {
    appToast(qnT(`对比盘最多 ${DB_MAX} 位，先移除一位`, `Up to ${DB_MAX} people; remove one first`), 2600)
  } else {
    DB.people.push(person)
    Object.assign(DB, { rng: null, edit: false })
    dbSaveSoon()
    const key = DB_KEYS[DB.people.length - 1]
    appToast(qnT(`已放进对比盘 ${key} 位`, `Added as ${key}`), 2000)
  }
  dbShow()
}

/** A board of the charts that are selected on the records screen. */
export function dbFromRecSel(records: readonly Readonly<ChartRecord>[]): void {
  if (records.length < 2 || records.length > DB_MAX) {
    appToast(records.length < 2 ? qnT('再选一位才能对比', 'Add one more person to compare') : dbMaxTx())
    return
  }
  if (!modules.qwGateOK('duibi')) return
  dbNsSync()
  dbSettle()
  newBoard()
  dbAddRecs(records)
  qwTrack.feature('duibi_from_rec')
  dbShow()
}

/** Gathers people one by one from the lists of saved charts. Answers whether there is something to show for it. */
export function dbAddRec(id: string): boolean {
  if (!modules.qwGateOK('duibi')) return false
  const person = dbSnapFromRec(seeRecord(id))
  if (!person) {
    appToast(qnT('这条记录排不出四柱，换一条试试', 'This record has no valid pillars. Try another.'))
    return false
  }
  dbNsSync()
  if (!DB.tray) {
    dbSettle()
    newBoard({ tray: true })
  }
  if (DB.people.some(other => dbSame(other, person))) appToast(alreadyThere())
  else if (DB.people.length >= DB_MAX) {
    const full = [
      `对比盘已满 ${DB_MAX} 位：点下方「对比」去看，或在对比盘里移除一位`,
      `The board is full (${DB_MAX}). Tap Compare below, or remove someone on the board.`,
    ] as const
    appToast(qnT<string>(...full), 3200)
  } else {
    DB.people.push(person)
    qwTrack.feature('duibi_swipe_add')
    const n = DB.people.length
    const name = qnRaw(person.name)
    appToast(
      n === 1
        ? qnT(html`已加入对比：${name}（再加一位就能对比）`, html`Added ${name} (add one more to compare)`)
        : qnT(`已加入对比 · 共 ${n} 位`, `Added · ${n} on the board`),
      2200,
    )
    dbSaveNow(true)
    redrawRecords()
  }
  return true
}
