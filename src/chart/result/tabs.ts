/** The two tabs of the result, changed by a tap, a swipe or a sideways turn of the wheel. */
import { actions } from '../../base/actions.ts'
import { all, byId } from '../../base/dom.ts'
import { dragWay } from '../../base/drag.ts'
import { html, type Markup } from '../../base/html.ts'
import { local } from '../../base/storage.ts'
import { qnT } from '../../i18n/lang.ts'
import { showDetail } from './detail.ts'

export type ResultTab = 'base' | 'detail'

const KEY = 'qw_pp_tab'

/** The tab that the user chose last; the next chart opens on it. */
export let ppTabCur: ResultTab = local.read(KEY) === 'detail' ? 'detail' : 'base'

const LABELS: readonly (readonly [ResultTab, string, string])[] = [
  ['base', '基础信息', 'Basics'],
  ['detail', '详细排盘', 'Luck pillars'],
]

export function ppTabsHtml(): Markup {
  return html`<div class="tabs" role="tablist">${LABELS.map(
    ([tab, zh, en]) =>
      html`<button class="${tab === ppTabCur && 'on'}" role="tab" aria-selected="${String(tab === ppTabCur)}" aria-controls="pp-${tab}" data-v="${tab}" data-tap="ppTabGo">${qnT(zh, en)}</button>`,
  )}</div>`
}

function ppTabGo(tab: ResultTab): void {
  const panes = byId('pp-panes')
  if (!panes) return
  if (panes.dataset.tab === tab) return
  ppTabCur = tab
  local.write(KEY, tab)
  panes.dataset.tab = tab
  // from now on a pane that appears slides in; the first one simply stands there
  panes.classList.add('moving')
  for (const button of tabButtons()) {
    button.classList.toggle('on', button.dataset.v === tab)
    button.setAttribute('aria-selected', String(button.dataset.v === tab))
  }
  if (tab === 'detail') showDetail()
  backToTabs()
}

const tabButtons = () => all('#pp-result [role=tab]')

/** Leads back to the head of a long page, just below the bar that stays at the top. */
function backToTabs(): void {
  const bar = document.querySelector('#pp-result .tabs')
  const top = document.querySelector('#screen-paipan-result .topbar')?.getBoundingClientRect().bottom ?? 0
  const at = bar?.getBoundingClientRect().top ?? 0
  if (at < top) window.scrollTo(0, Math.max(0, window.pageYOffset + at - top - 8))
}

// ---- Swipes ----

/** What moves sideways itself, or takes a pointer for something else. */
function ownMoves(target: Element): boolean {
  const table = target.closest('.leaf')
  return !!target.closest('.strip, input, select, textarea') || (!!table && table.scrollWidth > table.clientWidth + 8)
}

/** The system's own gestures begin at the edges of the screen. */
const EDGE = 24
const FAR_ENOUGH = 60

let from: { x: number; y: number } | null = null
let sideways = false

function begin(target: EventTarget | null, x: number, y: number): void {
  sideways = false
  const inside = target instanceof Element && target.closest('#pp-panes') && !ownMoves(target)
  from = inside && x > EDGE && x < window.innerWidth - EDGE ? { x, y } : null
}

/** Follows the pointer; true while the pane moves with it. */
function follow(x: number, y: number): boolean {
  if (!from) return false
  const [dx, dy] = [x - from.x, y - from.y]
  if (!sideways) {
    const way = dragWay(dx, dy, 1.5)
    if (way === 'page') from = null
    if (way !== 'sideways') return false
    sideways = true
  }
  const pane = shownPane()
  if (pane) {
    pane.style.transition = 'none'
    pane.style.transform = `translateX(${Math.max(-60, Math.min(60, dx * 0.35))}px)`
  }
  return true
}

/** Lets go at `x`; whether it was a swipe. */
function end(x?: number): boolean {
  const dx = from && x !== undefined ? x - from.x : 0
  from = null
  if (!sideways) return false
  sideways = false
  const pane = shownPane()
  if (pane) {
    pane.style.transition = 'transform .18s ease'
    pane.style.transform = ''
    setTimeout(() => {
      pane.style.transition = ''
    }, 200)
  }
  const tab = dx < 0 ? 'detail' : 'base'
  if (Math.abs(dx) >= FAR_ENOUGH && tab !== ppTabCur) ppTabGo(tab)
  return true
}

const shownPane = () => byId(`pp-${ppTabCur}`)

/** When a swipe with the mouse ended: the click that follows it is none. */
let swiped = Number.NEGATIVE_INFINITY
let turned = 0
let turnedAt = 0
let changedAt = 0

function turn(event: WheelEvent): void {
  if (Math.abs(event.deltaX) <= Math.abs(event.deltaY)) return
  if (!(event.target instanceof Element) || !event.target.closest('#pp-panes') || ownMoves(event.target)) return
  const now = performance.now()
  turned = now - turnedAt > 400 ? event.deltaX : turned + event.deltaX
  turnedAt = now
  if (Math.abs(turned) < 70) return
  const tab = turned > 0 ? 'detail' : 'base'
  turned = 0
  if (tab === ppTabCur || now - changedAt <= 700) return
  changedAt = now
  ppTabGo(tab)
}

/** Listens for swipes over the panes. Called once: the result's element stays when its content is drawn anew. */
export function ppTabSwipeBind(): void {
  const result = byId('pp-result')
  if (!result) return
  const passive = { passive: true }
  result.addEventListener(
    'touchstart',
    ({ target, touches }) => {
      if (touches.length === 1) begin(target, touches[0]!.clientX, touches[0]!.clientY)
      else end()
    },
    passive,
  )
  result.addEventListener('touchmove', ({ touches }) => follow(touches[0]!.clientX, touches[0]!.clientY), passive)
  result.addEventListener('touchend', ({ changedTouches }) => end(changedTouches[0]?.clientX), passive)
  result.addEventListener('touchcancel', () => end(), passive)
  result.addEventListener('wheel', turn, passive)

  result.addEventListener('mousedown', ({ target, button, clientX, clientY }) => {
    if (button === 0) begin(target, clientX, clientY)
  })
  window.addEventListener('mousemove', event => {
    if (follow(event.clientX, event.clientY)) event.preventDefault()
  })
  window.addEventListener('mouseup', ({ clientX }) => {
    if (end(clientX)) swiped = performance.now()
  })
  result.addEventListener(
    'click',
    event => {
      if (performance.now() - swiped >= 350) return
      event.preventDefault()
      event.stopPropagation()
    },
    true,
  )
}

actions('tap', { ppTabGo: ({ dataset }) => ppTabGo(dataset.v === 'detail' ? 'detail' : 'base') })
