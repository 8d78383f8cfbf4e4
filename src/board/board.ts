/** All of the board, loaded when it is opened. */
import './board.css'
import './years.css'
import './year_bar.css'
import './larger.css'
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { asRecord, isRecord } from '../base/storage.ts'
import { onVisible } from '../base/visible.ts'
import { ownerNow } from '../cloud/keys.ts'
import { forgetCast } from '../people/cast.ts'
import { closeSheets } from '../people/sheet.ts'
import type { Shown } from '../shell/back_stack.ts'
import { overlay } from '../shell/overlays.ts'
import { qwTrack } from '../shell/ports.ts'
import { onDrag } from './drag.ts'
import { dbActive, dbRender } from './draw.ts'
import { dragRow } from './order.ts'
import { dbGoPage, startPager } from './pager.ts'
import { dbEditOff, dbEnsure, dbMove, dbMoveBy, dbOffToast, dbPick, dbRemove, dbShow } from './people.ts'
import { type BoardPerson, boardPersonInOrder } from './person.ts'
import { dbFollowCharts, dbFollowSaved, dbLoad, dbNsSync, dbSettle, dbSig, savedBoards } from './saving.ts'
import { DB, newBoard } from './state.ts'
import { dbTrayGone, dbTrayPill } from './tray.ts'
import { startYearBar, stopRepeat } from './year.ts'

export { dbAddRec, dbFromRecSel } from './people.ts'
export { dbMoreMenu, dbShownMenu } from './sheets.ts'
export { dbTrayPill } from './tray.ts'

export function openDuiBi(): void {
  dbEnsure()
  qwTrack.feature('duibi_open')
  dbShow()
}

/** Opens a saved board. */
export function dbRecOpen(id: string): void {
  dbNsSync()
  const saved = savedBoards().find(board => board.id === id)
  if (!saved) return
  dbLoad(saved)
  dbShow()
}

/** The board is shown, also on the way back. */
export function boardShown(): void {
  if (dbNsSync()) dbTrayGone()
  dbFollowCharts()
  dbRender()
}

/** Other screens are shown. */
export function boardLeft(): void {
  stopRepeat()
  DB.edit = false
  dbSettle()
  dbTrayPill()
}

/** Somebody else uses the app now. */
export function forgetBoard(): void {
  forgetCast()
  if (!dbNsSync()) return
  closeSheets()
  dbTrayGone()
  dbRender()
}

/** Saved boards have changed elsewhere. */
export function savedChanged(): void {
  if (!dbFollowSaved()) return
  dbTrayGone()
  dbRender()
}

/** Saved charts have new names. */
export function renameOpen(): void {
  if (!dbFollowCharts()) return
  dbRender()
  dbTrayPill()
}

/** Who is on the board, for the way back. */
export function boardNow(): Shown | undefined {
  if (!DB.people.length) return undefined
  return { key: dbSig(DB.people), data: { people: DB.people, by: ownerNow() } }
}

/** Puts people on the board who were there before. */
export function showAgain({ key, data }: Shown): void {
  const { people } = asRecord(data)
  if (boardNow()?.key === key || !Array.isArray(people)) return
  const saved = savedBoards().find(({ sig }) => sig === key)
  if (saved) dbLoad(saved)
  else {
    dbSettle()
    newBoard({ people: people.filter(isRecord).map((person): BoardPerson => boardPersonInOrder(person)) })
  }
}

// Escape and the phone's back button end the putting in order, and stay on the board
const orderOpen = () => (DB.edit && dbActive() ? byId('db-el') : null)
overlay({ id: 'db-el', find: orderOpen, close: dbEditOff, last: true })

startPager()
startYearBar()
onDrag(byId('db-p1')!, (at, target) => {
  const grip = target.closest('.grip')
  return grip && !dbOffToast() ? dragRow(at, grip, dbMove) : null
})
window.addEventListener('pagehide', dbSettle)
document.addEventListener('visibilitychange', () => document.hidden && dbSettle())
// another year may have begun
onVisible('board', () => dbActive() && dbRender())
let width = window.innerWidth
window.addEventListener('resize', () => {
  // keyboards and address bars change the height alone
  if (width === window.innerWidth) return
  width = window.innerWidth
  if (dbActive()) dbRender()
})

actions('tap', {
  dbPick: () => dbPick(),
  dbRemove: ({ dataset }) => dbRemove(Number(dataset.i)),
  dbMoveBy: ({ dataset }) => dbMoveBy(Number(dataset.i), Number(dataset.by)),
  dbEditOff,
  dbGoPage: ({ dataset }) => dbGoPage(dataset.page === '1' ? 1 : 0),
})

/** Whether the board is in sight. */
export { dbActive }
