/** What the floating button does: it opens the chart form, or a small menu that the site has put together. */
import { actions, tapAction } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { guard } from '../../base/guard.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { runTap } from '../../base/run_tap.ts'
import { QC } from '../../cloud/client.ts'
import { qwTerm } from '../../i18n/brand.ts'
import { APP_LANG } from '../../i18n/lang.ts'
import { icon } from '../../shell/icons.ts'
import { menuKeys } from '../../shell/menu_keys.ts'
import { QW_APP } from '../../shell/mode.ts'
import { overlay, qwOverlayClose } from '../../shell/overlays.ts'
import { modules, qwTrack } from '../../shell/ports.ts'
import { qwOnShowAdd } from '../../shell/screens.ts'
import { qwTab } from '../../shell/travel.ts'
import { fabButton } from './fab_place.ts'
import { type FabConfig, fabConfig, menuPlace } from './fab_rules.ts'
import { assistant } from './ports.ts'

interface Entry {
  label(): string
  icon(): Markup
  /** Whether it is offered now; always when missing. */
  offered?(): boolean
  go(): unknown
}

type Texts = readonly [zh: string, tw: string, en: string]

/** The text in the page's language. */
function qwFabT([zh, tw, en]: Texts): string {
  return APP_LANG === 'en' ? en : APP_LANG === 'tw' ? tw : zh
}

function opens(name: string, texts: Texts, picture: Markup): Entry {
  return {
    label: () => qwFabT(texts),
    icon: () => picture,
    offered: () => !modules.qwModOff(name),
    go: () => modules.qwModGo(name),
  }
}

/** What the menu can hold, by the keys of the site's configuration. */
const ENTRIES = new Map<string, Entry>([
  ['paipan', { label: () => qwTerm('tPaipan'), icon: () => icon('paipan'), go: () => modules.qwModGo('paipan') }],
  [
    'ai',
    {
      label: () => assistant.name(),
      icon: () => assistant.avatar(),
      offered: () => assistant.qwFabAiOn(),
      go: () => assistant.open(),
    },
  ],
  ['records', opens('records', ['记录', '記錄', 'Records'], icon('records'))],
  ['almanac', opens('huangli', ['黄历', '黃曆', 'Almanac'], icon('calendar'))],
  ['learn', opens('knowledge', ['五行启蒙', '五行啟蒙', 'Basics'], icon('sprout'))],
  ['daily', opens('daily', ['日签', '日籤', 'Daily'], icon('sign'))],
  [
    'me',
    {
      label: () => qwFabT(['我的', '我的', 'Me']),
      icon: () => icon('user'),
      offered: () => !!byId('screen-me'),
      // a web page has no tabs, and a way back from there
      go: () => (QW_APP ? qwTab('me') : modules.openMe()),
    },
  ],
  [
    'share',
    {
      label: () => qwFabT(['邀请', '邀請', 'Invite']),
      icon: () => icon('share'),
      offered: () => !!tapAction('qwRefPoster'),
      go: () => runTap('qwRefPoster'),
    },
  ],
])

const ROWS = 6

function qwFabCfg(): FabConfig {
  return fabConfig(QC.siteCfg()?.fab)
}

/** The entries that the menu shows, in the site's order. */
function qwFabPanelRows(): { k: string; entry: Entry }[] {
  const rows: { k: string; entry: Entry }[] = []
  for (const { k, on } of qwFabCfg().items) {
    const entry = on && ENTRIES.get(k)
    if (!entry || rows.length === ROWS) continue
    if (guard(`offered: ${k}`, () => entry.offered?.() ?? true, false)) rows.push({ k, entry })
  }
  return rows
}

/** Whether the button's menu leads to the assistant; the site says what it has. */
export const menuHasAssistant = () => qwFabPanelRows().some(({ k }) => k === 'ai')

/** Whether the button opens the menu (panel) or the chart form, with the assistant above it (stack). */
export function qwFabStyle(): 'panel' | 'stack' {
  return qwFabCfg().style === 'panel' && qwFabPanelRows().length > 0 ? 'panel' : 'stack'
}

/** Gives the button the face of what it does. */
export function qwFabStyleApply(button = fabButton()): void {
  const main = button?.querySelector<HTMLElement>('[data-fab="pp"]')
  if (!main) return
  const panel = qwFabStyle() === 'panel'
  document.documentElement.classList.toggle('qw-fab-panel', panel)
  const label = panel ? qwFabT(['快捷', '快捷', 'Menu']) : qwTerm('tPaipan')
  if (main.dataset.face !== label) {
    main.dataset.face = label
    main.setAttribute('aria-label', label)
    setHtml(main, html`${icon(panel ? 'menu' : 'paipan')}<span>${label}</span>`)
  }
  if (panel) {
    main.setAttribute('aria-haspopup', 'menu')
    main.setAttribute('aria-expanded', String(qwFabPanelIsOpen()))
  } else {
    main.removeAttribute('aria-haspopup')
    main.removeAttribute('aria-expanded')
    qwFabPanelClose(true)
  }
}

/** A tap on the button: on the assistant's part, or on the main one. */
export function qwFabGo(part: string): void {
  const toAssistant = part === 'ai'
  if (!toAssistant && qwFabStyle() === 'panel') {
    qwFabPanelToggle()
    return
  }
  qwOverlayClose()
  guard('count', () => qwTrack.feature(toAssistant ? 'fab_ai' : 'fab_paipan'))
  if (toAssistant) assistant.open()
  else modules.qwModGo('paipan')
}

const panel = () => byId('qw-fab-panel')
let closing = 0

function qwFabPanelIsOpen(): boolean {
  return panel()?.classList.contains('in') === true
}

function qwFabPanelToggle(): void {
  if (qwFabPanelIsOpen()) qwFabPanelClose()
  else qwFabPanelOpen()
}

function qwFabPanelOpen(): void {
  const [menu, button] = [panel(), fabButton()]
  const rows = qwFabPanelRows()
  if (!menu || !button || qwFabStyle() !== 'panel') return
  clearTimeout(closing)
  setHtml(
    menu,
    html`${rows.map(({ k, entry }) => html`<button class="row" role="menuitem" tabindex="-1" data-tap="fabEntry" data-entry="${k}">${entry.icon()}<span>${entry.label()}</span></button>`)}`,
  )
  const { left: x, top: y, width: w, height: h } = button.getBoundingClientRect()
  const place = menuPlace({ x, y, w, h }, { w: window.innerWidth, h: window.innerHeight })
  for (const side of ['left', 'right', 'top', 'bottom'] as const) {
    menu.style[side] = place[side] === undefined ? '' : `${place[side]}px`
  }
  menu.style.transformOrigin = `${place.left === undefined ? 'right' : 'left'} ${place.top === undefined ? 'bottom' : 'top'}`
  menu.classList.add('show')
  // the browser takes in the closed state, from which it then grows
  void menu.offsetWidth
  menu.classList.add('in')
  showOpen(true)
  menu.querySelector<HTMLElement>('button')?.focus({ preventScroll: true })
  guard('count', () => qwTrack.feature('fab_panel_open'))
}

/** Closes the menu; `now` without its fading. */
export function qwFabPanelClose(now = false): void {
  const menu = panel()
  if (!menu?.classList.contains('show')) return
  const focused = menu.contains(document.activeElement)
  menu.classList.remove('in')
  showOpen(false)
  clearTimeout(closing)
  const hide = () => menu.classList.remove('show')
  if (now) hide()
  else closing = window.setTimeout(hide, 180)
  if (focused) fabButton()?.querySelector<HTMLElement>('[data-fab="pp"]')?.focus({ preventScroll: true })
}

function showOpen(open: boolean): void {
  fabButton()?.classList.toggle('open', open)
  fabButton()?.querySelector('[aria-haspopup]')?.setAttribute('aria-expanded', String(open))
}

/** Starts the menu's listeners. Called once. */
export function qwFabPanelInit(): void {
  const menu = panel()
  menu?.addEventListener('keydown', event => menuKeys(menu, event, () => qwFabPanelClose(true)))
  // a press beside the menu closes it and does nothing else
  let spent = false
  const press = (event: Event) => {
    const at = event.target as Node
    // on the button itself it toggles the menu, or drags the button away from it
    if (!qwFabPanelIsOpen() || panel()?.contains(at) || fabButton()?.contains(at)) return
    qwFabPanelClose()
    spent = true
  }
  // the mouse that a browser plays after a finger begins no new press
  for (const kind of ['pointerdown', 'touchstart']) window.addEventListener(kind, () => void (spent = false), true)
  for (const kind of ['touchstart', 'mousedown']) document.addEventListener(kind, press, true)
  const click = (event: MouseEvent) => {
    if (!spent || !event.detail) return
    spent = false
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  window.addEventListener('click', click, true)
  window.addEventListener('resize', () => qwFabPanelClose(true))
  qwOnShowAdd(() => qwFabPanelClose(true))
}

overlay({ id: 'qw-fab-panel', close: () => qwFabPanelClose() })
actions('tap', {
  fabEntry: el => {
    const key = el.dataset.entry ?? ''
    qwFabPanelClose(true)
    const entry = ENTRIES.get(key)
    if (!entry) return
    guard('count', () => qwTrack.feature(`fab_panel_${key}`))
    qwOverlayClose()
    setTimeout(() => guard(`menu: ${key}`, () => entry.go()))
  },
})
