/** The luck levels of the chart on screen: a choice fills the rows below it and the tables above. */
import './levels.css'
import { actions } from '../../../base/actions.ts'
import { all, byId } from '../../../base/dom.ts'
import { guard } from '../../../base/guard.ts'
import { html, type Markup, setHtml } from '../../../base/html.ts'
import { local } from '../../../base/storage.ts'
import { qnT } from '../../../i18n/lang.ts'
import { qwOnShowAdd } from '../../../shell/screens.ts'
import { linkifyKB } from '../../../terms/term_card.ts'
import { ppData, type ShownChartData } from '../shown_data.ts'
import { detailTableHtml, liveTableHtml, ppLvRow } from './level_cards.ts'
import { type Chosen, chooseCard, chooseLuck, LEVELS, type Level, presentOf } from './level_rules.ts'
import { markCard, moveStrips, ppCenterCur } from './strips.ts'

const PLACES: Readonly<Record<Level, string>> = {
  ln: 'pp-liunian',
  ly: 'pp-liuyue',
  lr: 'pp-liuri',
  ls: 'pp-liushi',
  lf: 'pp-liufen',
}

let chosen: Chosen | null = null

/** Opens a luck pillar of a chart that has just been drawn, or with `x` the years before the first one. */
export function ppLiuNian(luck: number | 'x'): void {
  const next = ppData && chooseLuck(ppData, luck, presentOf())
  if (next) draw(ppData!, next, byId(`du-${luck}`), LEVELS)
  centreRows()
}

/** Draws what a choice changes: the mark in its own row, the tables, the rows below. */
function draw(data: ShownChartData, next: Chosen, card: HTMLElement | null, below: readonly Level[]): void {
  chosen = next
  if (card) markCard(card)
  // the large table tells of luck and year alone
  if (below.includes('ly')) fill('pp-dt', detailTableHtml(data, next))
  fill('pp-yunpan', livePanelHtml(data, next))
  for (const level of below) fill(PLACES[level], ppLvRow(level, data, next))
}

function fill(id: string, content: Markup): void {
  const place = byId(id)
  if (!place) return
  setHtml(place, content)
  guard('terms', () => linkifyKB(place))
}

/** The rows were drawn while they had no size, so their chosen cards may be out of sight. */
let unseen = false

/** Brings the chosen card of every row into sight, now or when the screen is shown. */
export function centreRows(): void {
  unseen = !byId('pp-detail')?.offsetParent
  if (!unseen) ppCenterCur(all('#pp-detail .strip'))
}

/** A card was tapped. It stays where it is on the screen, though the tables above it may grow. */
function tapped(card: HTMLElement, next: Chosen | null, below: readonly Level[]): void {
  if (!next) return
  const before = card.getBoundingClientRect().top
  draw(ppData!, next, card, below)
  ppCenterCur(below.flatMap(level => all(`#${PLACES[level]} .strip`)))
  ppCenterCur([card.parentElement!], true)
  // once the new texts are in the page's language
  void Promise.resolve().then(() => window.scrollBy(0, card.getBoundingClientRect().top - before))
}

// ---- The live chart ----

const KEY = 'qw_yp_on'
let liveOpen = local.read(KEY) === '1'

function livePanelHtml(data: ShownChartData, at: Chosen): Markup {
  return html`<h3 class="cap">${qnT('运限·动态盘', 'Live chart')}<button class="switch ${liveOpen && 'on'}" role="switch" aria-checked="${String(liveOpen)}" aria-label="${qnT('展开 / 收起动态盘', 'Show / hide live chart')}" data-tap="ppYpToggle"></button></h3>
<div class="leaf" id="pp-live" ${!liveOpen && 'hidden'}>${liveTableHtml(data, at)}</div>`
}

function ppYpToggle(button: HTMLElement): void {
  liveOpen = !liveOpen
  local.write(KEY, liveOpen ? '1' : '0')
  button.classList.toggle('on', liveOpen)
  button.setAttribute('aria-checked', String(liveOpen))
  byId('pp-live')!.hidden = !liveOpen
}

/** Called once, when the page's markup is there. */
export function startLevels(): void {
  const result = byId('pp-result')
  if (result) moveStrips(result)
  qwOnShowAdd(id => {
    if (unseen && id === 'screen-paipan-result') centreRows()
  })
}

/** The action of a row's cards. */
const choice = (level: Level) => (card: HTMLElement) => {
  const next = ppData && chosen && chooseCard(chosen, level, Number(card.dataset.i), ppData, presentOf())
  tapped(card, next, LEVELS.slice(LEVELS.indexOf(level) + 1))
}

actions('tap', {
  ppLiuNian: card => {
    const luck = card.dataset.i === 'x' ? 'x' : Number(card.dataset.i)
    tapped(card, ppData && chooseLuck(ppData, luck, presentOf()), LEVELS)
  },
  ppLiuYue: choice('ln'),
  ppLiuRi: choice('ly'),
  ppLiuShi: choice('lr'),
  ppPickShi: choice('ls'),
  ppPickFen: choice('lf'),
  ppYpToggle,
})
