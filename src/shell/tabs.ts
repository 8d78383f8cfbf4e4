/** The five tabs: which screens belong to them, which one is current, and how the tab bar looks. */
import { all, markCurrent } from '../base/dom.ts'
import { guard } from '../base/guard.ts'
import { QW_APP } from './mode.ts'
import { modules } from './ports.ts'

export type Tab = 'home' | 'learn' | 'almanac' | 'records' | 'me'

/** Root screen of each tab, and the module behind those that can be locked or switched off. */
export const QW_TABS: Readonly<Record<Tab, { root: string; module?: string }>> = {
  home: { root: 'screen-cover' },
  learn: { root: 'screen-knowledge', module: 'knowledge' },
  almanac: { root: 'screen-huangli', module: 'huangli' },
  records: { root: 'screen-records', module: 'records' },
  me: { root: 'screen-me' },
}

export const TAB_IDS = Object.keys(QW_TABS) as Tab[]

/** The tab of each screen; a screen that is not listed belongs to home. */
const QW_TAB_OF = new Map<string, Tab>([
  ['screen-knowledge', 'learn'],
  ['screen-wxbooks', 'learn'],
  ['screen-yijing', 'learn'],
  ['screen-heluo', 'learn'],
  ['screen-ganzhi', 'learn'],
  ['screen-bazijichu', 'learn'],
  ['screen-huangli', 'almanac'],
  ['screen-records', 'records'],
  ['screen-account', 'me'],
  ['screen-me', 'me'],
  ['screen-inbox', 'me'],
  ['screen-myreports', 'me'],
])

/** Screens that are reached from several tabs and stay in the one they were opened from. */
const QW_TAB_AMBIG = new Map<string, readonly Tab[]>([
  ['screen-paipan-result', ['home', 'records']],
  ['screen-report', ['home', 'records']],
  ['screen-tushi', ['home', 'records']],
  ['screen-notes', ['home', 'records']],
  ['screen-account', ['me', 'records', 'home']],
  ['screen-inbox', ['me', 'home', 'learn']],
])

export let qwTabCur: Tab = 'home'
/** The last screen shown under each tab. */
export const qwTabLast = new Map<Tab, string>()
/** While a tab switch or a replay runs, screens are shown without a step on the back stack. */
export let qwTabSwitch = false

export function setTabCur(tab: Tab): void {
  qwTabCur = tab
  paintBar()
}

/** Runs a change of screen as one of tabs. */
export function asTabSwitch<T>(run: () => T): T {
  const before = qwTabSwitch
  qwTabSwitch = true
  try {
    return run()
  } finally {
    qwTabSwitch = before
  }
}

export function isTab(name: string | undefined): name is Tab {
  return TAB_IDS.some(tab => tab === name)
}

/** The root screen of a tab; home for a name that is no tab. */
export function qwTabRoot(tab: string): string {
  return QW_TABS[isTab(tab) ? tab : 'home'].root
}

/** The tab that a screen belongs to now. */
export function qwTabOf(id: string): Tab {
  if (QW_TAB_AMBIG.get(id)?.includes(qwTabCur)) return qwTabCur
  if (id === 'screen-paipan-result' && guard('famous view', modules.ppFamousView)) return 'records'
  return QW_TAB_OF.get(id) ?? 'home'
}

/** Follows a change of screen. */
export function qwTabSync(id: string): void {
  const tab = qwTabOf(id)
  for (const other of TAB_IDS) {
    if (other !== tab && qwTabLast.get(other) === id) qwTabLast.set(other, QW_TABS[other].root)
  }
  qwTabLast.set(tab, id)
  setTabCur(tab)
}

/** Refreshes the lock badges of the tab buttons, and hides those whose module is switched off. */
export function qwTabLocks(): void {
  if (!QW_APP) return
  for (const button of all('.tabbar [data-tab]')) {
    const { module } = QW_TABS[button.dataset.tab as Tab]
    if (!module) continue
    button.classList.toggle(
      'locked',
      guard('tab lock', () => modules.qwModNeedLogin(module), false),
    )
    button.hidden = guard('tab off', () => modules.qwModOff(module), false)
  }
}

function paintBar(): void {
  if (!QW_APP) return
  for (const button of all('.tabbar [data-tab]')) {
    const on = button.dataset.tab === qwTabCur
    button.classList.toggle('on', on)
    markCurrent(button, on, 'page')
  }
  qwTabLocks()
}
