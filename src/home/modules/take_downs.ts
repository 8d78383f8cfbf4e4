/** What happens on the page when the service takes a module down: its buttons go, and whoever is in it is led out. */
import { all } from '../../base/dom.ts'
import { guard, runSteps } from '../../base/guard.ts'
import { port } from '../../base/port.ts'
import { QC } from '../../cloud/client.ts'
import { qwNtcOn } from '../../notices/on.ts'
import { navStack, setNavStack } from '../../shell/back_stack.ts'
import { notAvailable } from '../../shell/off_toast.ts'
import { qwOverlayClose } from '../../shell/overlays.ts'
import { modules, redraw } from '../../shell/ports.ts'
import { activeScreen, show } from '../../shell/screens.ts'
import { asTabSwitch, qwTabLocks, qwTabOf, qwTabRoot } from '../../shell/tabs.ts'
import { QW_MODULES, qwModNeedLogin, qwModOff } from './modules.ts'

const tableOf = (screens: Record<string, string>) =>
  new Map(
    Object.entries(screens).flatMap(([module, names]) =>
      names.split(' ').map((name): [string, string] => [`screen-${name}`, module]),
    ),
  )

/** Screens by their module, which may ask for a sign-in too. */
const QW_GATED_SCREENS = tableOf({
  knowledge: 'knowledge yijing heluo ganzhi bazijichu wxbooks',
  library: 'library',
  records: 'records',
  baojie: 'report',
  ai: 'ai',
  duibi: 'duibi duibi-recs',
  hepan: 'hepan hepan-result hepan-recs hepan-report',
})

/** Screens by their module, open to guests. */
const QW_OFF_SCREENS = tableOf({ huangli: 'huangli', quiz: 'quiz result poster', daily: 'seals' })

/** Screens of the chart that is shown, which may be a famous person's. */
const CHART = ['screen-paipan-result', 'screen-tushi', 'screen-report']

/** The module that is taken down and blocks a screen, or the empty text. */
export function qwScreenOffMod(id: string): string {
  const module = QW_GATED_SCREENS.get(id) ?? QW_OFF_SCREENS.get(id)
  if (module && qwModOff(module)) return module
  const kind = id === 'screen-cread' && takenDown.kindOnScreen()
  if (kind && qwModOff(kind)) return kind
  if (id === 'screen-report' && takenDown.keptReading()) return ''
  return CHART.includes(id) && modules.ppFamousView() && qwModOff('famous') ? 'famous' : ''
}

/** Reports belong to an account. */
const REPORTS = ['screen-report', 'screen-myreports']

/** Whether a screen may not be shown: its module is taken down, or it waits for a sign-in. */
export function qwScreenBlocked(id: string): boolean {
  const module = QW_GATED_SCREENS.get(id)
  if (qwScreenOffMod(id)) return true
  if (id === 'screen-inbox') return !qwNtcOn()
  if (REPORTS.includes(id)) return QC.base !== '' && !QC.loggedIn()
  return module !== undefined && module !== 'ai' && qwModNeedLogin(module)
}

/** What follows in other parts of the app. */
export const takenDown = port({
  /** Whether the report on show was opened from a list, and has nothing to do with the chart on the result. */
  keptReading: (): boolean => false,
  /** The module whose text is on the reading screen, or the empty text. */
  kindOnScreen: (): string => '',
  /** Closes what belongs to modules that are taken down: posters, pop-ups, sheets. */
  closeParts: (): unknown => undefined,
  /** The modules that are taken down are others than before: menus, shortcuts and lists name them. */
  changed: (): unknown => undefined,
})

/** Applies the present state to the page. Buttons of a module elsewhere carry its id as `data-of-module`. */
export function qwModApplyOff(): void {
  runSteps([
    ['tabs', qwTabLocks],
    ['buttons', hideButtons],
    ['parts', takenDown.closeParts],
    ['screens', leaveBlocked],
    ['lists', redrawLists],
  ])
}

function hideButtons(): void {
  for (const button of all('[data-of-module]')) button.hidden = qwModOff(button.dataset.ofModule!)
}

function leaveBlocked(): void {
  setNavStack(navStack.filter(({ id }) => !qwScreenOffMod(id)))
  const from = activeScreen()
  if (!qwScreenOffMod(from)) return
  for (let i = 0; i < 10 && qwOverlayClose(); i++);
  const root = qwTabRoot(qwTabOf(from))
  asTabSwitch(() => show(root === from || qwScreenBlocked(root) ? 'screen-cover' : root, true))
  notAvailable()
}

/** The modules that were taken down at the last call; undefined before the first. */
let signature: string | undefined

function redrawLists(): void {
  const now = Array.from(QW_MODULES.keys()).filter(qwModOff).join()
  const changed = signature !== undefined && signature !== now
  signature = now
  if (!changed) return
  const screen = activeScreen()
  if (screen === 'screen-me') redraw.renderMe()
  if (screen === 'screen-records') redraw.renderRecords()
  if (screen === 'screen-paipan') redraw.renderPaipanRecent()
  guard('menus', takenDown.changed)
}
