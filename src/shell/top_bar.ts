/** The bar at the top of a screen: title and back button in app mode, a trail of crumbs on the web. */
import { all, byId } from '../base/dom.ts'
import { guard } from '../base/guard.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { qwTerm } from '../i18n/brand.ts'
import { icon, qwEyeSvg } from './icons.ts'
import { QW_APP } from './mode.ts'
import { modules, redraw } from './ports.ts'
import { qwTabOf, qwTabRoot } from './tabs.ts'

/** A label and the screen that it leads to; the current screen leads nowhere. */
export type Crumb = readonly [label: string, screen: string]

const HOME: Crumb = ['首页', 'screen-cover']
const CAST: Crumb = ['排盘', 'screen-paipan']
const RESULT: Crumb = ['时间局', 'screen-paipan-result']
const LEARN: Crumb = ['五行启蒙', 'screen-knowledge']
const MATCH: Crumb = ['时间局合盘', 'screen-hepan']

/** The trail of each screen; the last label is the title of the app bar. */
export const CRUMBS = new Map<string, readonly Crumb[]>([
  ['screen-result', [HOME, ['青梧道 · 测评结果', '']]],
  ['screen-poster', [HOME, ['测评结果', 'screen-result'], ['分享海报', '']]],
  ['screen-paipan', [HOME, ['排盘', '']]],
  ['screen-paipan-result', [HOME, CAST, ['时间局', '']]],
  ['screen-report', [HOME, CAST, RESULT, ['深度解读', '']]],
  ['screen-seals', [HOME, ['甲子印谱', '']]],
  ['screen-hepan', [HOME, ['时间局合盘', '']]],
  ['screen-hepan-result', [HOME, MATCH, ['合盘结果', '']]],
  ['screen-hepan-recs', [HOME, MATCH, ['合盘记录', '']]],
  ['screen-hepan-report', [HOME, MATCH, ['合盘报告', '']]],
  ['screen-duibi', [HOME, ['对比盘', '']]],
  ['screen-duibi-recs', [HOME, ['对比盘', 'screen-duibi'], ['对比记录', '']]],
  ['screen-gzdates', [HOME, CAST, ['反推时间', '']]],
  ['screen-tushi', [HOME, CAST, RESULT, ['干支分析', '']]],
  ['screen-notes', [HOME, CAST, RESULT, ['案主笔记', '']]],
  ['screen-records', [HOME, ['排盘记录', '']]],
  ['screen-account', [HOME, ['排盘记录', 'screen-records'], ['账号', '']]],
  ['screen-me', [HOME, ['我的', '']]],
  ['screen-inbox', [HOME, QW_APP ? ['我的', 'screen-me'] : ['账号', 'screen-account'], ['消息', '']]],
  ['screen-myreports', [HOME, ['我的', 'screen-me'], ['我的报告', '']]],
  ['screen-huangli', [HOME, ['黄历', '']]],
  ['screen-library', [HOME, ['经典文献库', '']]],
  ['screen-knowledge', [HOME, ['五行启蒙', '']]],
  ['screen-yijing', [HOME, LEARN, ['易经 · 六十四卦', '']]],
  ['screen-heluo', [HOME, LEARN, ['河图洛书', '']]],
  ['screen-ganzhi', [HOME, LEARN, ['干支关系 · 刑冲合害', '']]],
  ['screen-bazijichu', [HOME, LEARN, ['八字根基', '']]],
  ['screen-wxbooks', [HOME, LEARN, ['必读书目', '']]],
])

const FAMOUS: readonly Crumb[] = [HOME, ['名人库', 'screen-records'], ['时间局', '']]

/** What a screen is called; '' for home. */
export function screenName(id: string): string {
  const trail = CRUMBS.get(id)
  return trail ? branded(trail[trail.length - 1]!)[0] : (byId(id)?.getAttribute('aria-label') ?? '')
}

/** Redraws the top bar of a screen. What other parts have put into it keeps its place. */
export function renderCrumbs(id: string): void {
  const bar = byId(id)?.querySelector<HTMLElement>('.topbar')
  const famous = id === 'screen-paipan-result' && guard('famous view', modules.ppFamousView)
  const trail = (famous ? FAMOUS : CRUMBS.get(id))?.map(branded)
  if (!bar || !trail) return
  const guests = ['.hl-wx', '#rec-acct, #pp-acct', '.tb-keep'].map(kind => all(kind, bar))
  if (QW_APP) {
    setHtml(bar, appBar(id, trail[trail.length - 1]![0]))
    const slot = bar.querySelector<HTMLElement>('.end')!
    slot.append(...guests.flat())
    guard('bell', () => redraw.qwNtcBellPut(id, slot))
  } else {
    setHtml(bar, trailBar(trail))
    const kept = guests.pop()!
    bar.append(...guests.flat())
    if (kept.length) bar.insertAdjacentHTML('beforeend', '<span class="fill"></span>')
    bar.append(...kept)
  }
}

/** A brand may have its own word for casting a chart. */
function branded([label, screen]: Crumb): Crumb {
  return [label === '排盘' ? guard('term', () => qwTerm('tPaipan')) || label : label, screen]
}

/** The title leads to the top under a finger; by key, Home does. */
function appBar(id: string, title: string): Markup {
  const root = id === qwTabRoot(qwTabOf(id))
  return html`${
    root
      ? html`<button class="tap tb-logo" data-tap="tabHome" aria-label="青梧道">${qwEyeSvg()}</button>`
      : html`<button class="tap" data-tap="goBack" aria-label="返回">${icon('back')}</button>`
  }<h1><button data-tap="toTop" title="回到顶部" tabindex="-1">${title}</button></h1><div class="end"></div>`
}

function trailBar(trail: readonly Crumb[]): Markup {
  const crumbs = trail.map(([label, screen], i) => {
    const text = screen
      ? html`<button data-tap="showScreen" data-screen="${screen}">${label}</button>`
      : html`<span aria-current="page">${label}</span>`
    return html`${i > 0 && html`<i>›</i>`}${text}`
  })
  return html`<button class="tb-logo" data-tap="showScreen" data-screen="screen-cover" aria-label="青梧道">${qwEyeSvg(13)}</button>${crumbs}`
}
