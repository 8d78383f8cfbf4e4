/** The home screen: the day, the modules as tiles, what there is to read. */
import { byId } from '../base/dom.ts'
import { guard, runSteps } from '../base/guard.ts'
import { html, type Markup } from '../base/html.ts'
import { QC } from '../cloud/client.ts'
import { qnEn } from '../i18n/lang.ts'
import { icon } from '../shell/icons.ts'
import { QW_APP } from '../shell/mode.ts'
import { patch } from '../shell/patch.ts'
import { qwTabLocks } from '../shell/tabs.ts'
import { qwGridCfg, qwGridHtml, qwGridIcon } from './grid/grid.ts'
import { qwGridWatch } from './grid/grid_fit.ts'
import type { LayoutEntry } from './modules/layout_rules.ts'
import { moduleTitle, QW_MODULES, qwLayoutMods, qwModVisible, qwTierFill } from './modules/modules.ts'
import { parts } from './ports.ts'
import { qwTodayCfg, todayCard } from './today/today_card.ts'

type Entries = readonly LayoutEntry[]

/** Draws home anew. What is right already is left as it is, so a drawing that changes nothing is not seen. */
export function renderHome(): void {
  const box = byId('home-mods')
  if (!box) return
  guard('seasonal look', parts.qwJqHomeDrawn)
  const entries = qwLayoutMods().filter(qwModVisible)
  const app = QW_APP && guard('app home', () => renderHomeApp(entries))
  patch(box, app || webHome(entries))
  document.documentElement.classList.remove('qw-tiles-wait')
  runSteps([
    ['fit tiles', () => qwGridWatch(box)],
    ['live chart', parts.renderHomeLive],
    ['account', parts.renderHomeAcct],
    ['tabs', qwTabLocks],
    ['preview', qwPreviewTag],
  ])
}

/** Home in the app: the card of the day, the tiles, the daily sign, the reading stream. */
export function renderHomeApp(entries: Entries): Markup {
  const { daily, stream } = qwTodayCfg()
  const cards = entries.map(({ id }) => id).filter(id => QW_MODULES.get(id)?.kind === 'card')
  const blessing = daily && !qnEn() && guard('blessing', parts.qwTodayBless)
  return html`${todayCard(true)}${grid(entries)}${
    blessing &&
    html`<h2 class="cap">今日一签</h2><button class="card row home-bless" data-tap="qwModGo" data-mod="daily">${guard('seal', parts.qwJqSealHtml) ?? icon('sign', 'hi')}<span>「${blessing}」</span>${icon('go', 'go')}</button>`
  }${stream && cards.length > 0 && guard('reading', () => parts.stream(cards))}`
}

/** The grid; a layout that cannot be drawn gives way to the standard settings. */
function grid(entries: Entries): Markup | null {
  return (
    guard('tiles', () => qwGridHtml(entries)) ??
    guard('tiles', () => qwGridHtml(entries, qnEn(), qwGridCfg(null)), null)
  )
}

/** Home on a web page: the live chart, then the modules as buttons or, where the layout says so, as the app's tiles. */
function webHome(entries: Entries): Markup {
  const of = (kind: string) =>
    entries.filter(({ id }) => QW_MODULES.get(id)?.kind === kind && !QW_MODULES.get(id)?.extra)
  const button = (entry: LayoutEntry, look: string, picture: Markup) =>
    html`<button class="card tile${look && ` ${look}`}" data-tap="qwModGo" data-mod="${entry.id}">${picture}<span><b>${moduleTitle(entry)}</b></span></button>`
  const main = of('main').map(entry => {
    const note = qwTierFill(entry.sub || QW_MODULES.get(entry.id)?.sub)
    const picture = html`<i class="stamp">${qwGridIcon(entry.id)}</i>`
    return html`${note && html`<p class="note home-note">${note}</p>`}<div class="tiles of1">${button(entry, 'hero', picture)}</div>`
  })
  const sub = of('sub').map(entry => button(entry, '', qwGridIcon(entry.id)))
  const links = of('link').map(entry => button(entry, 'plain', icon('spark')))
  const tiles = guard('tiles', () => qwGridCfg().web && qwGridHtml(entries))
  return html`${of('live').length > 0 && todayCard(false)}${
    tiles || html`${main}${sub.length > 0 && html`<div class="tiles of2">${sub}</div>`}`
  }${links.length > 0 && html`<div class="tiles of1">${links}</div>`}`
}

/** Says that the layout on screen is a draft. */
function qwPreviewTag(): void {
  if (!QC._layoutPreview || byId('home-draft')) return
  document.body.insertAdjacentHTML('beforeend', '<div class="toast" id="home-draft">布局草稿预览 · 未发布</div>')
}
