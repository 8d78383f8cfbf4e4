/**
 * The app's one dialog. `appDialog` describes it and settles with the value of the button pressed.
 * What the message held (a field, a list) stays in the page after that, until the next dialog replaces it.
 */
import { actions } from '../base/actions.ts'
import { byId, focusBack } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { pause } from '../base/pause.ts'
import { underWay } from '../base/under_way.ts'
import { type IconName, icon, qwEyeSvg } from './icons.ts'
import { overlay } from './overlays.ts'
import { redraw } from './ports.ts'
import { staysForText } from './written.ts'

export type DialogType = 'info' | 'ok' | 'warn' | 'danger' | 'neutral'

export interface DialogButton {
  /** Markup where a person's name is part of it. */
  label: string | Markup
  value?: unknown
  primary?: boolean
  danger?: boolean
  /** What there is to do before the dialog closes. It stays open when that answers false. */
  act?: () => boolean | Promise<boolean>
}

export interface DialogOptions {
  /** Derived from title and buttons when missing. */
  type?: DialogType
  /** The picture in the head, `false` for none; the type's own when missing. */
  icon?: string | false
  title?: string | Markup
  /** A plain text is escaped. */
  message?: Markup | string
  /** One button "知道了" with the value true when missing. Where the way out stands is not theirs to say. */
  buttons?: readonly DialogButton[]
  /** The result of a tap beside the dialog, Escape and going back; false when missing. */
  cancelValue?: unknown
  /** The result when another dialog replaces this one; the cancel value when missing. */
  takeoverValue?: unknown
  wide?: boolean
  /** Buttons one above the other. */
  stack?: boolean
  compact?: boolean
  /** It comes from below and leans on the window's edge. */
  dock?: boolean
  /** As high as the window allows: what is long scrolls between title and buttons. */
  tall?: boolean
  /** One more button, in the card's corner. */
  corner?: { icon: Markup; label: string; value: unknown }
}

interface Open {
  settle(value: unknown): void
  options: DialogOptions
  buttons: readonly DialogButton[]
}

const QW_AD_TYPES: readonly DialogType[] = ['info', 'ok', 'warn', 'danger', 'neutral']

let open: Open | null = null
/** How many dialogs there have been: the second tap of a double tap must not answer the next one. */
let shown = 0
/** What had the focus before the dialog. */
let before: Element | null = null
/** Where the last press on the dialog began. */
let pressed: EventTarget | null = null

/** Shows a dialog; one that is open already is settled with its take-over value, else its cancel value. */
export function appDialog(options: DialogOptions): Promise<unknown> {
  if (open) open.settle(given(open.options.takeoverValue, cancelValue(open.options)))
  else before = document.activeElement
  const buttons = options.buttons ?? [{ label: '知道了', value: true, primary: true }]
  return new Promise(settle => {
    open = { settle, options, buttons }
    paint(options, buttons)
  })
}

/** Hides the dialog and settles its result. */
export function appDialogClose(value?: unknown): void {
  const closing = open
  open = null
  byId('app-dialog')?.classList.remove('show')
  if (closing) {
    focusBack(before)
    before = null
    closing.settle(value)
  }
  setTimeout(() => redraw.qwJqHomeKick())
}

/**
 * Closes the dialog that is open now, whenever that is called, and never one that has come in its place. To be taken before a
 * wait: a late answer must not answer another question.
 */
export function dialogCloser(): typeof appDialogClose {
  const mine = open
  return value => {
    if (mine && open === mine) appDialogClose(value)
  }
}

/** Closes the dialog as its way out does. */
export function appDialogCancel(): void {
  appDialogClose(open ? cancelValue(open.options) : false)
}

/** A tap beside it, Escape, a step back. */
function leaveDialog(): void {
  if (!staysForText(byId('ad-msg'))) appDialogCancel()
}

/** Settles once no dialog is shown. */
export async function appDialogIdle(): Promise<void> {
  while (byId('app-dialog')?.classList.contains('show')) await pause(400)
}

function cancelValue(options: DialogOptions): unknown {
  return given(options.cancelValue, false)
}

function given(value: unknown, otherwise: unknown): unknown {
  return value === undefined ? otherwise : value
}

const OK = /已收到|已保存|已注销|已领取|已删除|已生成|成功/
const DANGER = /删除|注销|清空/
const WARN = /未保存|没保存|还没记下|已满|到期|需要登录|同名|较旧|失败|需要更新|请先/

/** The kind of a dialog: as given, else by its buttons and by words of its Chinese title. */
export function qwAdType({ type, title: shown = '', message = '', buttons = [] }: DialogOptions): DialogType {
  if (type && QW_AD_TYPES.includes(type)) return type
  const title = String(shown)
  if (buttons.some(button => button.danger)) return 'danger'
  if (OK.test(title)) return 'ok'
  if (DANGER.test(title)) return 'danger'
  if (WARN.test(title)) return 'warn'
  return buttons.length >= 3 || /opt-list|ad-input/.test(String(message)) ? 'neutral' : 'info'
}

const PICTURES: readonly IconName[] = [
  'info',
  'ok',
  'warn',
  'danger',
  'trash',
  'gift',
  'bell',
  'book',
  'kefu',
  'spark',
  'cal',
]

/** The picture of a kind, or null when there is none. */
export function qwAdIco(kind: string): Markup | null {
  if (kind === 'eye' || kind === 'neutral') return qwEyeSvg()
  const name = PICTURES.find(known => known === kind)
  return name ? icon(name) : null
}

/**
 * What is alike has one place in all dialogs: in a row the way out stands first and the filled button last, in a stack the
 * other way round. Where something can be lost, what keeps it has the place of the way out, so that nobody deletes by habit.
 */
function inOrder(options: DialogOptions, buttons: readonly DialogButton[]): readonly DialogButton[] {
  const risky = qwAdType({ ...options, buttons }) === 'danger' || buttons.some(button => button.danger)
  const isWayOut = ({ value }: DialogButton) => given(value, false) === cancelValue(options)
  const keeps = risky && !buttons.some(isWayOut) ? ({ primary }: DialogButton) => primary : isWayOut
  const place = (button: DialogButton) =>
    keeps(button) && (risky || !button.primary) ? 'out' : button.primary ? 'on' : 'between'
  const places = options.stack ? ['on', 'between', 'out'] : ['out', 'between', 'on']
  return places.flatMap(wanted => buttons.filter(button => place(button) === wanted))
}

function paint(options: DialogOptions, buttons: readonly DialogButton[]): void {
  const card = document.querySelector<HTMLElement>('#app-dialog .ad-card')
  const corner = byId('ad-corner')
  if (!card || !corner) return
  const title = options.title ?? ''
  const type = qwAdType(options)
  card.dataset.adType = type
  for (const flag of ['wide', 'stack', 'compact', 'tall'] as const) card.classList.toggle(flag, !!options[flag])
  card.classList.toggle('cornered', !!options.corner)

  const picture = title && options.icon !== false ? qwAdIco(options.icon ?? type) : null
  setHtml(byId('ad-title'), html`${picture}<span>${title}</span>`)
  byId('ad-title')?.classList.toggle('ad-none', !title)
  setHtml(byId('ad-msg'), html`${options.message}`)
  byId('ad-msg')?.classList.toggle('ad-none', !options.message)

  corner.hidden = !options.corner
  setHtml(corner, html`${options.corner?.icon}`)
  corner.title = options.corner?.label ?? ''
  corner.setAttribute('aria-label', options.corner?.label ?? '')

  setHtml(
    byId('ad-btns'),
    html`${inOrder(options, buttons).map(
      button =>
        html`<button class="btn ad-btn${button.primary && ' primary'}${button.danger && ' danger'}" data-tap="adPick" data-i="${buttons.indexOf(button)}">${button.label}</button>`,
    )}`,
  )
  const veil = byId('app-dialog')!
  veil.classList.toggle('dock', !!options.dock)
  veil.classList.add('show')
  veil.dataset.face = String(++shown)
  pressed = null
  veil.onpointerdown = event => {
    pressed = event.target
  }
  card.scrollTop = 0
  card.focus({ preventScroll: true })
}

async function pick(el: HTMLElement, button?: DialogButton): Promise<void> {
  if (button?.act) {
    const asked = open
    if (el.hasAttribute('aria-busy') || !(await underWay(el, button.act())) || open !== asked) return
  }
  appDialogClose(button?.value)
}

actions('tap', {
  adPick: el => pick(el, open?.buttons[Number(el.dataset.i)]),
  adCorner: () => appDialogClose(open?.options.corner?.value),
  /** The veil around the card. Taps inside the card arrive here too, and so does text marked beyond the card's edge. */
  adVeil: (el, event) => {
    if (event.target === el && (pressed ?? el) === el) leaveDialog()
  },
})

overlay({ id: 'app-dialog', close: leaveDialog })
