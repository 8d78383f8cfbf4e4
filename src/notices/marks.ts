/** The signs of notices outside their screen: bells, dots and counts. */
import './marks.css'
import { all, byId } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { qwL3 } from '../i18n/lang.ts'
import { icon } from '../shell/icons.ts'
import { QW_APP } from '../shell/mode.ts'
import { qwNtcUnread } from './inbox_data.ts'
import { qwNtcOn } from './on.ts'

/**
 * Zero gives empty markup, which clears the slot; 99 is shown as it is and 100 becomes '99+'.
 */
function qwNtcPill(count: number): Markup {
  return html`${count > 0 && html`<i class="count num">${count > 99 ? '99+' : count}</i>`}`
}

/** Where a count stands; `qwNtcPaint` keeps it up to date. */
export const countSlot = (): Markup => html`<span class="ntc-n-slot">${qwNtcPill(qwNtcUnread())}</span>`

/**
 * Comes without label, dot or visibility; `qwNtcPaint` sets these once the bell is in the page.
 */
function bell(id: string): HTMLElement {
  const button = document.createElement('button')
  button.id = id
  button.className = 'tap ntc-bell'
  button.dataset.tap = 'qwInboxOpen'
  setHtml(button, icon('bell'))
  return button
}

/**
 * Each screen has its own id, so replacing one bell leaves the other alone. The home screen's is
 * made in `qwNtcPaint`.
 */
const BELLS = new Map([
  ['screen-knowledge', 'ntc-bell-learn'],
  ['screen-me', 'ntc-bell-me'],
])

/** Puts a bell into a top bar. */
export function qwNtcBellPut(screen: string, slot: HTMLElement): void {
  const id = BELLS.get(screen)
  if (!id) return
  // A bar may be filled again; the earlier bell goes first so that the id stays unique.
  byId(id)?.remove()
  slot.append(bell(id))
  qwNtcPaint()
}

/**
 * Can be run at any time and repeatedly: it brings what is in the page to the current state.
 */
export function qwNtcPaint(): void {
  const on = qwNtcOn()
  // Zero while notices are off, so the dots and counts vanish after signing out.
  const unread = qwNtcUnread()
  // Made at most once. Without its anchor nothing is inserted, and the next painting tries again.
  if (on && QW_APP && !byId('ntc-bell')) byId('home-acct')?.before(bell('ntc-bell'))
  for (const button of all('.ntc-bell')) {
    button.hidden = !on
    dot(button, unread > 0)
    button.setAttribute(
      'aria-label',
      unread ? qwL3(`消息，${unread} 条未读`, `Messages, ${unread} unread`) : qwL3('消息', 'Messages'),
    )
  }
  const me = document.querySelector<HTMLElement>('.tabbar [data-tab="me"]')
  if (me) dot(me, unread > 0)
  for (const slot of all('.ntc-n-slot')) setHtml(slot, qwNtcPill(unread))
}

function dot(on: HTMLElement, shown: boolean): void {
  const there = on.querySelector('.ntc-dot')
  // Added only when absent, so repeated painting does not stack dots.
  if (shown && !there) on.insertAdjacentHTML('beforeend', '<i class="dot ntc-dot" aria-hidden="true"></i>')
  else if (!shown) there?.remove()
}
