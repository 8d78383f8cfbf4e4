/** The quote viewer: one line at a time, with its meaning and source. Buttons, arrow keys and swipes turn the pages. */
import { ppStoreWarn } from '../../archive/store_warning.ts'
import { actions } from '../../base/actions.ts'
import { byId, markPressed } from '../../base/dom.ts'
import { html, setHtml } from '../../base/html.ts'
import { loadOnce } from '../../base/load_once.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { icon } from '../../shell/icons.ts'
import { offToast } from '../../shell/off_toast.ts'
import { overlay } from '../../shell/overlays.ts'
import { withPart } from '../../shell/part.ts'
import { appToast } from '../../shell/toast.ts'
import { CHINESE } from '../words.ts'
import { CLASSIC_QUOTES, englishTitle } from './books.ts'
import { qFavs, qFavsSave } from './favourites.ts'
import { drawOldLine } from './old_lines.ts'

/** The title of the book that is open or was last, and the place of the line in it. */
let qvBook: string | null = null
let qvIdx = 0

let whenClosed = () => {}

const loadCard = loadOnce(() => import('./card.ts'))

const quotes = () => CLASSIC_QUOTES.get(qvBook ?? '') ?? []

/** The line on display. */
const shownQuote = () => quotes()[qvIdx]

/** Opens a book at its first line; `then` is called when the viewer is closed. */
export function qvOpen(title: string, then = () => {}): void {
  if (offToast('library')) return
  if (!CLASSIC_QUOTES.get(title)?.length) return
  qvBook = title
  qvIdx = 0
  whenClosed = then
  const veil = byId('qv-mask') ?? makeVeil()
  veil.classList.add('show')
  qvRender()
  card()?.focus({ preventScroll: true })
}

const card = () => document.querySelector<HTMLElement>('.qv-card')

/** Draws the line on display, if a book was opened. */
export function qvRender(): void {
  const quote = shownQuote()
  if (!quote || !qvBook) return
  const { q, v, p, en } = quote
  const put = (id: string, text: string) => {
    byId(id)!.textContent = text
  }
  const english = qnEn()
  put('qv-book', qvBook)
  drawOldLine(byId('qv-q')!, q)
  put('qv-v', english ? en.v : v)
  put('qv-p', english ? `— ${englishTitle(qvBook)} · ${en.p}` : `—— ${qvBook.replace(/[《》]/g, '')} · ${p}`)
  put('qv-cnt', `${qvIdx + 1} / ${quotes().length}`)
  byId<HTMLButtonElement>('qv-prev')!.disabled = qvIdx <= 0
  byId<HTMLButtonElement>('qv-next')!.disabled = qvIdx >= quotes().length - 1
  const kept = !!qFavs()[qvBook]?.includes(q)
  put('qv-fav', kept ? qnT('★ 已收藏', '★ Saved') : qnT('☆ 收藏', '☆ Save'))
  markPressed(byId('qv-fav')!, kept)
  // a button that is switched off takes no keys
  if (document.activeElement?.matches(':disabled')) card()?.focus({ preventScroll: true })
}

/** Turns to the next line (1) or the one before (-1). */
export function qvNav(step: number): void {
  if (!quotes()[qvIdx + step]) return
  qvIdx += step
  qvRender()
}

/** Keeps the line on display, or lets it go. The button shows what is stored. */
export function qvFavToggle(): void {
  const q = shownQuote()?.q
  if (!q || !qvBook) return
  const favourites = qFavs()
  const before = favourites[qvBook] ?? []
  const kept = before.includes(q)
  favourites[qvBook] = kept ? before.filter(text => text !== q) : [...before, q]
  if (!qFavsSave(favourites)) ppStoreWarn()
  else if (kept) appToast(qnT('已取消收藏', 'Removed'))
  else appToast(qnT('已收藏，金句将亮在书卡上', 'Saved to the book card'))
  qvRender()
}

function qvClose(): void {
  const veil = byId('qv-mask')
  if (!veil?.classList.contains('show')) return
  veil.classList.remove('show')
  whenClosed()
}

function makeVeil(): HTMLElement {
  const veil = document.createElement('div')
  veil.id = 'qv-mask'
  veil.className = 'veil pop'
  setHtml(
    veil,
    html`<div class="qv-card" role="dialog" aria-modal="true" aria-labelledby="qv-book" tabindex="-1">
<div class="qv-top"><span id="qv-book" ${CHINESE}></span><button class="tap" data-tap="qvClose" aria-label="关闭">${icon('x')}</button></div>
<div class="qv-text" aria-live="polite"><div id="qv-q" ${CHINESE}></div><p class="prose" id="qv-v"></p><p class="note" id="qv-p"></p></div>
<div class="qv-row"><button id="qv-prev" data-tap="qvNav" data-step="-1">‹ 上一条</button><button id="qv-fav" data-tap="qvFavToggle"></button><button id="qv-next" data-tap="qvNav" data-step="1">下一条 ›</button></div>
<button class="btn wide" data-tap="qvCard">制成书卡 · 分享</button><p class="num" id="qv-cnt"></p></div>`,
  )
  veil.addEventListener('click', event => event.target === veil && qvClose())
  document.body.append(veil)
  turnByKeys(veil)
  turnBySwipes(veil)
  return veil
}

function turnByKeys(veil: HTMLElement): void {
  veil.addEventListener('keydown', event => {
    if (event.altKey || event.ctrlKey || event.metaKey) return
    const step = { ArrowLeft: -1, ArrowRight: 1 }[event.key]
    if (step) qvNav(step)
  })
}

/** A finger that moves sideways, and more so than up or down. */
function turnBySwipes(veil: HTMLElement): void {
  let from: Touch | undefined
  veil.addEventListener('touchstart', ({ touches }) => (from = touches.length === 1 ? touches[0] : undefined), {
    passive: true,
  })
  veil.addEventListener('touchend', ({ changedTouches: [to] }) => {
    if (!from || !to) return
    const x = to.clientX - from.clientX
    if (Math.abs(x) > 45 && Math.abs(x) > 1.5 * Math.abs(to.clientY - from.clientY)) qvNav(x < 0 ? 1 : -1)
    from = undefined
  })
}

overlay({ id: 'qv-mask', close: qvClose })
actions('tap', {
  qvClose,
  qvFavToggle,
  qvNav: el => qvNav(Number(el.dataset.step)),
  qvCard: () => withPart(loadCard, ({ qvCard }) => qvCard(qvBook!, shownQuote()!)),
})
