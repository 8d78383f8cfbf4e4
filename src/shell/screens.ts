/** One page of screens, of which exactly one is active: moving between them and back. */
import { actions } from '../base/actions.ts'
import { all, byId } from '../base/dom.ts'
import { guard } from '../base/guard.ts'
import { qnT } from '../i18n/lang.ts'
import { arrive } from './arrival.ts'
import { entry, navStack, qwHistSync, type Step, setNavStack, showingOf, stepHere } from './back_stack.ts'
import { qwFormDirty } from './form_baseline.ts'
import { QW_APP } from './mode.ts'
import { notAvailable } from './off_toast.ts'
import { moves, qwTrack, redraw, unsaved } from './ports.ts'
import { qwTabCur, qwTabOf, qwTabRoot, qwTabSwitch, qwTabSync } from './tabs.ts'
import { appToast } from './toast.ts'
import { renderCrumbs } from './top_bar.ts'

/** The id of the screen that is shown. */
export function activeScreen(): string {
  return document.querySelector('.screen.active')?.id ?? 'screen-cover'
}

/**
 * Makes a screen active. With `noPush` the way back does not lead to the present one. `back` is the step that leads back to
 * it, which knows what it showed and where. A screen that the page does not have is passed over.
 */
export function show(id: string, noPush = false, back?: Step): void {
  if (!byId(id)) return
  const tabSwitch = qwTabSwitch
  const move: Move = { id, noPush, back, retry: () => show(id, noPush, back) }
  for (const [name, step] of CHANGE) {
    if (guard(`show: ${name}`, () => step(move)) === STOP) break
  }
  for (const [name, step] of AFTERWARDS) guard(`show: ${name}`, () => step(id, noPush && !tabSwitch))
}

/** Whether a step back leads to where nothing is to be seen any more: it is passed over. */
export function nothingOn({ id, of }: Step): boolean {
  const showing = of && showingOf(id)
  return guard('nothing there', () => (showing ? !showing.there(of) : moves.nothingOn(id)), false)
}

/** The way that is left after so many steps back, with the step to be shown as its last. */
export function wayBack(steps: number): Step[] {
  const way = navStack.slice(0, navStack.length - steps + 1)
  while (way.length && nothingOn(way[way.length - 1]!)) way.pop()
  return way
}

/** One screen back, or several. Answers false when the user is asked something first. */
export function goBack(steps = 1): boolean {
  const way = wayBack(steps)
  const step = way.pop()
  if (heldBack(() => goBack(steps), step ?? { id: '-' })) return false
  setNavStack(way)
  show(step?.id ?? (QW_APP ? qwTabRoot(qwTabCur) : 'screen-cover'), true, step)
  return true
}

/** Whether a step back would lose something. Then the user is asked, and `retry` is called once that is settled. */
export function heldBack(retry: () => void, { id, of }: Step): boolean {
  if (guard('leave guard', () => moves.ppLeaveGuard(retry, id), false)) return true
  return !!of && guard('shown before', () => showingOf(id)?.holds?.(of, retry), false) === true
}

const hooks: ((id: string) => void)[] = []

/** Calls `hook` with the new screen's id after every change of screen. */
export function qwOnShowAdd(hook: (id: string) => void): void {
  if (typeof hook === 'function') hooks.push(hook)
}

/** What is under way: a step may turn it to another screen. */
interface Move {
  id: string
  noPush: boolean
  back: Step | undefined
  retry(): void
}

/** Whether somebody is filling in the chart form: the way back leads there again, also from another tab. */
const atBegunForm = () => activeScreen() === 'screen-paipan' && qwFormDirty()

/** A step's answer when somebody else has taken the change over. */
const STOP = Symbol('stop')

/** A change of screen, in its order. A step that fails does not hold up the others. */
const CHANGE: readonly (readonly [string, (move: Move) => unknown])[] = [
  ['save notes', saveNotes],
  [
    'leave guard',
    ({ id, retry }) => moves.ppLeaveGuard(retry, guard('blocked', () => moves.qwScreenBlocked(id)) ? '' : id) && STOP,
  ],
  ['take chart', ({ id }) => moves.takeChart(id) && STOP],
  [
    'tab switch',
    move => {
      if (qwTabSwitch) move.noPush = !atBegunForm()
    },
  ],
  ['turn away', turnAway],
  ['restore what it showed', ({ id, back }) => back?.id === id && back.of && showingOf(id)?.again(back.of)],
  ['restore shown chart', ({ id }) => moves.ppShownRestore(id)],
  [
    'back stack',
    ({ id, noPush }) => {
      const from = document.querySelector('.screen.active')?.id
      if (noPush || !from || from === id) return
      setNavStack([...navStack, { ...stepHere(from), top: window.pageYOffset, entry }])
    },
  ],
  ['history', ({ id, noPush }) => qwHistSync(id, noPush)],
  ['switch', switchTo],
  ['top bar', ({ id }) => renderCrumbs(id)],
  ['redraw', ({ id }) => redrawFor(id)],
  ['hooks', ({ id }) => hooks.forEach(hook => void guard('on show', () => hook(id)))],
  ['place', backToPlace],
  ['tabs', ({ id }) => qwTabSync(id)],
  ['arrival', ({ id, back }) => arrive(id, back?.id === id)],
]

/** Runs after every request for a screen, also one that was held back or turned away. */
const AFTERWARDS: readonly (readonly [string, (id: string, back: boolean) => unknown])[] = [
  ['sign-in hold', id => moves.authHold(id)],
  ['splash', (id, back) => moves.splashReturn(id, back)],
  ['count', id => qwTrack.page(id)],
]

function saveNotes({ id }: Move): void {
  const saved = guard('save notes', () => !unsaved.qwNoteDirty() || unsaved.qwNoteFlush(), false)
  if (id === 'screen-notes') return
  if (!saved) {
    const why = guard('why', unsaved.qwNoteError, '')
    appToast(
      qnT(
        `笔记有未保存的改动（${why}），回到笔记页可继续修改`,
        `Notes have unsaved changes (${why}); reopen the notes to fix them`,
      ),
      3200,
    )
  }
  unsaved.qwNoteSheetClose()
}

/** A screen that may not be shown gives way to the root of its tab, or to home. */
function turnAway(move: Move): void {
  const { id } = move
  if (!moves.qwScreenBlocked(id)) return
  const root = qwTabRoot(qwTabOf(id))
  move.id = root !== id && byId(root) && !moves.qwScreenBlocked(root) ? root : 'screen-cover'
  move.noPush = true
  guard('wipe', moves.qwWipeGated)
  const off = guard('off', () => moves.qwScreenOffMod(id))
  if (off) notAvailable()
  else appToast(qnT('请先登录', 'Please sign in first'))
}

function switchTo({ id }: Move): void {
  for (const screen of all('.screen.active')) {
    screen.classList.remove('active')
    screen.removeAttribute('role')
  }
  const screen = byId(id)
  screen?.classList.add('active')
  screen?.setAttribute('role', 'main')
  window.scrollTo(0, 0)
}

/** The way back leads to the place where the user was; any other way to the top. */
function backToPlace({ id, back }: Move): void {
  if (back?.id === id && back.top) window.scrollTo(0, back.top)
}

function redrawFor(id: string): void {
  const works: Record<string, readonly (() => void)[]> = {
    'screen-cover': [redraw.renderHome],
    'screen-me': [redraw.renderMe],
    'screen-records': [redraw.renderRecords, redraw.qcAcctBar, () => redraw.qcSyncIfStale(5000)],
    'screen-paipan': [redraw.renderPaipanRecent, redraw.qwPpAcct],
    'screen-paipan-result': [redraw.qwRqHeadBadge, redraw.qwNoteCardRender, redraw.ppRefitHead],
    'screen-notes': [redraw.qwNoteEnter, redraw.qnNavSync],
  }
  document.documentElement.classList.toggle('qw-on-pp', id === 'screen-paipan')
  if (id !== 'screen-huangli') guard('almanac tick', redraw.jqStopTick)
  if (id !== 'screen-records') guard('selection', redraw.recExitSel)
  for (const work of works[id] ?? []) guard(`draw ${id}`, work)
}

actions('tap', {
  goBack: () => goBack(),
  showScreen: el => show(el.dataset.screen ?? 'screen-cover'),
})
