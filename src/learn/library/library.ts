/** The list of the classics, each with the lines that the user has kept of it. */
import '../pages.css'
import './library.css'
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { onOtherTab } from '../../base/other_tabs.ts'
import { qnEn } from '../../i18n/lang.ts'
import { icon } from '../../shell/icons.ts'
import { activeScreen } from '../../shell/screens.ts'
import { CHINESE } from '../words.ts'
import { CLASSIC_QUOTES, CLASSICS, type ClassicBook, MINGLI_CLASSICS } from './books.ts'
import { FAVOURITES, qFavs } from './favourites.ts'
import { lying } from './old_lines.ts'
import { qvOpen, qvRender } from './viewer.ts'

/**
 * Replaces the whole list, so elements found in it earlier, and the focus on them, are gone
 * afterwards.
 */
export function renderLibList(): void {
  setHtml(
    byId('lib-list'),
    html`<h2 class="cap">五 行 根 基</h2>${CLASSICS.map(libCard)}<h2 class="cap">命 理 典 籍</h2>${MINGLI_CLASSICS.map(libCard)}`,
  )
}

export function libCard({ title, meta, quote, note, en }: ClassicBook): Markup {
  const quotes = CLASSIC_QUOTES.get(title) ?? []
  // A book without favourites gives `undefined`, which makes an empty set. The lines are then
  // filtered from the book's own list, so they keep its order, and a stored text that is no longer
  // in the book is left out.
  const kept = new Set(qFavs()[title])
  const english = qnEn()
  return html`<article class="tome"><h3 ${CHINESE}>${title}</h3><div>${english && html`<b>${en.title}</b>`}
<p class="note">${english ? en.meta : meta}</p>
<blockquote ${CHINESE}>${lying(quote)}</blockquote>${english && html`<p class="prose sense">${en.quote}</p>`}
<p class="prose">${english ? en.note : note}</p>${quotes
    .filter(({ q }) => kept.has(q))
    .map(
      ({ q, p, en }) =>
        html`<p class="kept"><span ${CHINESE}>${lying(q)}</span><small>${english ? `★ Saved · ${en.p}` : `★ 我的收藏 · ${p}`}</small></p>`,
    )}${
    quotes.length > 0 &&
    html`<button class="onward" data-tap="qvOpen" data-book="${title}">${
      english ? `Read ${quotes.length} selected lines` : `品读名句（${quotes.length} 条）`
    }${icon('go')}</button>`
  }</div></article>`
}

// The callback carries the title, so that `closed` can find the button of the same book again.
actions('tap', { qvOpen: el => qvOpen(el.dataset.book ?? '', () => closed(el.dataset.book ?? '')) })
// The list is drawn again only while its screen is active; the viewer is told in either case.
onOtherTab('saved lines', FAVOURITES, () => {
  if (activeScreen() === 'screen-library') renderLibList()
  qvRender()
})

/** New favourites appear on the cards at once; the keyboard goes on where it was. */
function closed(title: string): void {
  // Drawing comes first because it replaces the button that opened the viewer; only the new one
  // can take the focus. `preventScroll` keeps the page from jumping, and a title without a button
  // is passed over.
  renderLibList()
  document.querySelector<HTMLElement>(`#lib-list [data-book="${title}"]`)?.focus({ preventScroll: true })
}
