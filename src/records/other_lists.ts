/**
 * What the screen can show besides saved charts: a tab of its own (famous people), or another kind of saved record (matches,
 * comparisons). Whoever has such a list adds it here; while there is none, neither tabs nor kinds are drawn.
 */
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { qnT } from '../i18n/lang.ts'
import { type IconName, icon } from '../shell/icons.ts'
import { redraw } from '../shell/ports.ts'
import { CHARTS } from './charts.ts'
import type { Kind } from './kind.ts'
import { recCalls } from './ports.ts'

export interface OtherList {
  key: string
  place: 'tab' | 'kind'
  label: readonly [zh: string, en: string]
  icon: IconName
  /** False while its module is switched off. */
  offered(): boolean
  /** How many records a kind has. */
  count?(): number
  /** What can be typed into the search field, where it differs from charts. */
  search?: readonly [zh: string, en: string]
  /** Its records, for a list that has all the tools that charts have; undefined while they are being loaded. */
  kind?(): Kind | undefined
  /** Another list takes its place. */
  left?(): void
  /** Draws the list, for the present search (`search_field.ts`), while there is no `kind`. */
  draw(list: HTMLElement): void
}

const lists: OtherList[] = []
let shown = ''

export function addOtherList(list: OtherList): void {
  lists.push(list)
}

const offered = (place: OtherList['place']) => lists.filter(list => list.place === place && list.offered())

/** The list that is shown in place of the charts; undefined for the charts, also when it was switched off meanwhile. */
export function otherList(): OtherList | undefined {
  return lists.find(list => list.key === shown && list.offered())
}

/** What the tools of the screen work on; charts also where the list on show has no use for them. */
export function recKind(): Kind {
  return otherList()?.kind?.() ?? CHARTS
}

/** Shows a list by its key; '' for the saved charts. */
export function showOtherList(key: string): void {
  redraw.recExitSel()
  if (key !== shown) lists.find(list => list.key === shown)?.left?.()
  shown = key
  recCalls.renderAnew()
}

/** A list that was switched off while it was shown gives way to the charts, none of which is being chosen. */
export function leaveOffList(): void {
  if (!shown || otherList()) return
  shown = ''
  redraw.recExitSel()
}

/** Draws the tabs and kinds that there are. */
export function recKindBar(): void {
  const [tabs, kinds] = [offered('tab'), offered('kind')]
  const now = otherList()
  const button = (key: string, on: boolean, content: Markup | string) =>
    html`<button class="${on && 'on'}" data-tap="recShowList" data-key="${key}" aria-pressed="${String(on)}">${content}</button>`
  const tabBar = byId('rec-tabs')!
  tabBar.hidden = !tabs.length
  setHtml(
    tabBar,
    html`${tabs.length > 0 && button('', now?.place !== 'tab', qnT('我的记录', 'My records'))}${tabs.map(tab => button(tab.key, tab === now, qnT(...tab.label)))}`,
  )
  const kindBar = byId('rec-kind')!
  kindBar.hidden = !kinds.length || now?.place === 'tab'
  const kind = (key: string, on: boolean, picture: IconName, label: string, count: number) =>
    button(key, on, html`${icon(picture)}${label}<small class="num qw-raw">${count}</small>`)
  setHtml(
    kindBar,
    html`${!kindBar.hidden && kind('', !now, 'paipan', qnT('排盘', 'Charts'), CHARTS.all().length)}${
      !kindBar.hidden &&
      kinds.map(list => kind(list.key, list === now, list.icon, qnT(...list.label), list.count?.() ?? 0))
    }`,
  )
}

actions('tap', { recShowList: ({ dataset }) => showOtherList(dataset.key ?? '') })
