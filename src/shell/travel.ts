/** Moving by the browser's history and by the tab bar: both close an open overlay first. */
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { guard } from '../base/guard.ts'
import {
  entry,
  navStack,
  pushEntry,
  returned,
  returns,
  type Step,
  sameStep,
  setNavStack,
  stayOn,
  stepHere,
  stepsBack,
  withoutHistory,
} from './back_stack.ts'
import { qwDocPushed } from './doc_viewer.ts'
import { qwFormDirty } from './form_baseline.ts'
import { QW_APP } from './mode.ts'
import { notAvailable } from './off_toast.ts'
import { qwOverlayClose, qwOverlayOpen } from './overlays.ts'
import { modules, moves, qwTrack } from './ports.ts'
import { activeScreen, goBack, heldBack, nothingOn, show, wayBack } from './screens.ts'
import { asTabSwitch, isTab, QW_TABS, qwTabCur, qwTabLast, qwTabOf, setTabCur, TAB_IDS } from './tabs.ts'
import { qwToTop } from './to_top.ts'

/**
 * Gives what opens over the page's first entry an entry of its own: otherwise a step back would leave the page instead of
 * closing it.
 */
export function watchFirstEntry(): void {
  const watched = { subtree: true, attributes: true, attributeFilter: ['class'] }
  new MutationObserver(() => {
    if (history.state?.first && !returns && qwOverlayOpen()) pushEntry(stepHere(activeScreen()))
  }).observe(document.body, watched)
}

/** Browsers keep so many entries, and drop the oldest. */
const KEPT = 50

const numberOn = (step: Step) => step.entry ?? 0

/**
 * The entry from which a jump over such entries is under way: it takes a quick second step back along, and no other may start.
 */
let jumpsFrom: number | undefined

/**
 * A step in the browser's history: closes an overlay, or leads back as the app's own way does. Where that has ended, and
 * forward, it shows the screen that the entry names.
 */
export function onHistoryStep(event: PopStateEvent): void {
  if (returned(event.state)) return
  const from = activeScreen()
  const jumped = jumpsFrom !== undefined
  const left = jumpsFrom ?? entry
  jumpsFrom = undefined
  const back = stepsBack(event.state)
  const asked: unknown = event.state?.qw
  const to = typeof asked === 'string' && byId(asked) ? asked : 'screen-cover'
  const step: Step = { id: to, of: to === asked ? event.state.of : undefined }
  const same = sameStep(step, stepHere(from))
  const atFirst = same && event.state?.first === true
  const viewerEntry = qwDocPushed
  if (qwOverlayClose()) {
    // the step may have used up an entry that was there for this; else it took a screen's
    const viewerSpent = viewerEntry && !qwDocPushed
    const spent = atFirst ? !qwOverlayOpen() : viewerSpent
    if (!spent || back > 1) stayOn(viewerSpent ? left - 1 : left)
    return
  }
  if (back && navStack.length && numberOn(navStack[0]!) <= entry) {
    const steps = Math.max(1, navStack.filter(other => numberOn(other) >= entry).length)
    const [goal] = wayBack(steps).slice(-1)
    const spare = goal ? entry - numberOn(goal) : 0
    // entries that the app's own way has left out since would lead there again from its end
    if (spare > 0 && history.length < KEPT) {
      jumpsFrom = left
      if (!jumped) history.go(-spare)
    } else if (!goBack(steps)) stayOn(left)
    return
  }
  if (same) {
    // a screen that was left in another way than by the browser has two entries, and so has what lay over the first one
    if (back === 1) history.back()
    else if (back) setNavStack([])
    return
  }
  // a form that was cast or cleared is done with
  const isDone = back > 0 && to === 'screen-paipan' && !qwFormDirty()
  if (isDone || nothingOn(step)) {
    history.go(back ? -1 : 1)
    return
  }
  const way = entry - left || -1
  if (heldBack(() => history.go(way), step)) {
    stayOn(left)
    return
  }
  if (QW_APP) {
    const tab = TAB_IDS.find(id => qwTabLast.get(id) === to)
    if (tab) setTabCur(tab)
  }
  withoutHistory(() => {
    setNavStack(back ? [] : [...navStack, { ...stepHere(from), top: window.pageYOffset, entry: left }])
    show(to, true, step)
  })
}

/** Opens a tab as a tap on the tab bar does. */
export function qwTab(name: string): void {
  if (!isTab(name)) return
  const { root, module } = QW_TABS[name]
  if (module && guard('tab off', () => modules.qwModOff(module))) {
    notAvailable()
    return
  }
  // a module that asks for a sign-in first keeps the user here, so nothing is lost yet
  const asksFirst = module && guard('tab lock', () => modules.qwModNeedLogin(module))
  if (!asksFirst && guard('leave guard', () => moves.ppLeaveGuard(() => qwTab(name)))) return
  const closed = qwOverlayClose()
  guard('count', () => qwTrack.feature(`tab_${name}`))
  if (name === qwTabCur && activeScreen() === root) {
    if (!closed) qwToTop()
    return
  }
  const stack = navStack.slice()
  while (stack.length && qwTabOf(stack[stack.length - 1]!.id) === name) stack.pop()
  const before = qwTabCur
  asTabSwitch(() => {
    setNavStack(stack)
    setTabCur(name)
    if (name === 'home') show(root, true)
    else if (module) guard(`open ${name}`, () => modules.qwModGo(module))
    else guard(`open ${name}`, modules.openMe)
    if (activeScreen() !== root) setTabCur(before)
  })
}

actions('tap', {
  tab: el => qwTab(el.dataset.tab ?? ''),
  tabHome: () => qwTab('home'),
})
