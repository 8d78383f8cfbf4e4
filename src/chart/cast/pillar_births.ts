/** The births that the entered pillars can belong to: listed on the form, and on a screen of their own. */
import './pillar_births.css'
import { actions } from '../../base/actions.ts'
import { all, byId, glides, markPressed } from '../../base/dom.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { ppGZMonthKey } from '../../engine/cycle.ts'
import { type GZCandidate, gzReverse, gzReverseDays, ppGZCandKey } from '../../engine/reverse.ts'
import { qnT } from '../../i18n/lang.ts'
import { screenBefore } from '../../shell/back_stack.ts'
import { qwTrack } from '../../shell/ports.ts'
import { activeScreen, goBack, show } from '../../shell/screens.ts'
import { pillarMode } from '../form/fields.ts'
import { ppGZGet, ppGZSouth } from '../form/pillars.ts'
import { lunarText, ppGZDefIdx, solarText } from './pillar_births_rules.ts'

/** The births found last, and which of them is chosen; -1 for none. */
export let ppGZResults: readonly GZCandidate[] = []
export let ppGZSel = -1
/** The birth that the user has tapped: unlike one that was chosen by itself it stays chosen in another year. */
let tapped: GZCandidate | undefined

/** The year in which to look for the births, so that the one that was tapped comes first. */
export const ppGZYear = () => tapped?.y ?? ppGZGet().yr

/** The pillars are somebody else's from now on. */
export function ppGZUntap(): void {
  tapped = undefined
}

/** The pillars as they were when the user began to choose others; null while nobody does. */
let before: string | null = null

/** The user opens the wheels over the pillars. */
export function ppGZUserPick(): void {
  before = ppGZGet().p.join()
}

/** Looks up the births of the entered pillars and lists them; the one that was tapped stays chosen while it is among them. */
export function ppReverseLookup(): void {
  if (!pillarMode()) return
  const { p, yr } = ppGZGet()
  const [year = '', month = '', day = '', hour = ''] = p
  const northern = [year, ppGZMonthKey(month, ppGZSouth), day, hour]
  const search = hour ? gzReverse : gzReverseDays
  ppGZResults = ppGZFull3(p) ? search(northern, yr) : []
  const key = ppGZCandKey(tapped)
  tapped = ppGZResults.find(birth => ppGZCandKey(birth) === key)
  renderGZDates(p, key)
  const picked = before !== null && before !== p.join()
  before = null
  if (picked && ppGZResults.length)
    byId('gz-start')?.scrollIntoView({ behavior: glides() ? 'smooth' : 'auto', block: 'nearest' })
}

/** Whether all four pillars are there, and whether those of year, month and day are. */
const ppGZFull = (pillars: readonly string[]) => ppGZFull3(pillars) && pillars[3]?.length === 2
const ppGZFull3 = (pillars: readonly string[]) => [0, 1, 2].every(i => pillars[i]?.length === 2)

/** Draws both lists and chooses the birth of this key, or the likeliest. */
function renderGZDates(pillars: readonly string[], key: string): void {
  const count = ppGZResults.length
  const total = qnT(`共 ${count} 个`, `${count} match${count > 1 ? 'es' : ''}`)
  const entered = html`<b lang="zh-Hans">${pillars.filter(Boolean).join('  ')}</b>`
  setHtml(byId('gzd-bz'), html`${entered}${count > 0 && `  ·  ${total}`}`)

  const list = count ? listHtml(ppGZResults) : ppGZFull3(pillars) ? NO_MATCH : null
  const only = html`<button class="btn low wide" data-tap="ppPillarOnly">只看四柱</button>`
  setHtml(byId('gz-result'), html`${list ?? hintHtml()}${count > 0 && START}${ppGZFull(pillars) && only}`)
  const then = qnT(
    '点选后回到排盘页，再点「开始排盘」。',
    'After picking, you go back to the form — then tap New Chart.',
  )
  setHtml(byId('gzd-list'), html`${list}${count > 0 && html`<p class="note">${then}</p>`}`)
  ppGZChooseQuiet(ppGZDefIdx(ppGZResults, key))
}

const NO_MATCH = html`<p class="note">该范围内无匹配的公历日期（此组合可能不存在）。</p>`

const START = html`<p class="note num" id="gz-picked"></p>
<div class="cta"><button class="btn primary wide" id="gz-start" data-tap="ppGZStart"><i lang="zh-Hans" aria-hidden="true">盘</i><span>开始排盘</span></button></div>`

function hintHtml(): Markup {
  const text = qnT(
    '选齐年、月、日柱后，弹出对应的出生时间供选择（时柱可不填）。',
    'Pick the year, month and day pillars and the matching birth times pop up (the hour pillar is optional).',
  )
  return html`<p class="note">${text}</p>`
}

function listHtml(births: readonly GZCandidate[]): Markup {
  const count = births.length
  const row = (birth: GZCandidate, i: number) =>
    html`<button class="gz-time num" data-tap="ppGZChoose" data-i="${i}"><span><i>阳历　</i><b>${solarText(birth)}</b><small class="tag self">所选时间</small></span><span><i>阴历　</i><b>${lunarText(birth)}</b></span></button>`
  const head = qnT(`共 ${count} 个出生时间，点选一个：`, `${count} birth time${count > 1 ? 's' : ''} — tap one:`)
  return html`<p class="note">${head}</p>${births.map(row)}`
}

/** Chooses a birth and leads back to the form, where it can be cast. */
function ppGZChoose(i: number): void {
  tapped = ppGZResults[i]
  ppGZChooseQuiet(i)
  if (activeScreen() === 'screen-gzdates') {
    ppGZBack()
    byId('gz-start')?.scrollIntoView({ block: 'center' })
  }
  qwTrack.feature('gz_pick')
}

function ppGZChooseQuiet(i: number): void {
  ppGZSel = i
  for (const row of all('.gz-time')) {
    markPressed(row, row.dataset.i === String(i))
  }
  setHtml(byId('gz-picked'), ppGZPickText(i))
}

function ppGZPickText(i: number): Markup {
  const birth = ppGZResults[i]
  return birth ? html`${qnT('已选出生时间：', 'Birth time: ')}<b>${solarText(birth)}</b>` : html``
}

export function ppGZOpenDates(): void {
  show('screen-gzdates')
}

function ppGZBack(): void {
  if (screenBefore() === 'screen-paipan') goBack()
  else show('screen-paipan')
}

actions('tap', { ppGZChoose: ({ dataset }) => ppGZChoose(Number(dataset.i)), ppGZBack })
