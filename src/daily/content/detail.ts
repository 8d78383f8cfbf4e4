/** The reading screen as markup. Old lines are put into their place later: how they stand depends on the room. */
import { html, type Markup } from '../../base/html.ts'
import type { ContentItem } from '../../cloud/wire.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { CHINESE } from '../../learn/words.ts'
import { icon } from '../../shell/icons.ts'
import { qwJqBgHtml } from '../../shell/season/season.ts'
import { authorEn, srcEnOf } from './english.ts'
import type { Favourite } from './favourites.ts'
import { termHtml } from './home_cards.ts'
import { bare, CAT_EN, type ContentEntry, ERA_EN, named, TAG_EN } from './items.ts'
import { TITLES } from './state.ts'

/**
 * Handed in by the caller; the functions below don't read the favourites themselves.
 */
interface Saved {
  /** Whether the item is saved, and what else is. */
  saved: boolean
  favourites: readonly Favourite[]
  /** Whether the list is unfolded. */
  open: boolean
}

/**
 * Leaves out what is missing or empty, so no separator stands alone: '', '唐' and undefined give
 * '唐'.
 */
const joined = (parts: readonly (string | undefined)[]) => parts.filter(Boolean).join(' · ')

/**
 * Needs an entry whose item is there: `item` may be null by its type, and reading `tags` from null
 * would throw.
 */
export function detailHtml({ k, pos, n, item }: ContentEntry, saved: Saved): Markup {
  const { tags } = item!
  // `pos` counts from 0, so 4 of 20 reads 5 / 20. With `n` at 0 the length is unknown and there is
  // no counter.
  const counter = n > 0 && qnT(` · 第 ${pos + 1} / ${n} 条`, ` · ${pos + 1} / ${n}`)
  return html`${qwJqBgHtml()}<p class="ct-kind num"><span>${TITLES[k]}</span>${counter}</p>
${k === 'word' ? term(item!) : reading(item!)}
${tags.length > 0 && html`<h2 class="cap">${qnT('相关话题', 'Topics')}</h2><div class="ct-tags">${tags.map(tag => html`<span class="chip">${qnT(tag, named(TAG_EN, tag))}</span>`)}</div>`}
${buttons(saved)}${savedList(saved)}`
}

/**
 * Without a text the heading goes too.
 */
const section = (title: string, text: string | undefined) =>
  text && html`<h2 class="cap">${title}</h2><p class="prose">${text}</p>`

function reading(item: ContentItem): Markup {
  const { text, text_en, gloss, gloss_en, source = '', chapter, era, author } = item
  const title = source && html`《${bare(source)}》 `
  const chinese = html`<p class="ct-src" ${CHINESE}>${title}${joined([chapter, era, author])}</p>`
  if (!qnEn()) return html`<div id="ct-line"></div>${chinese}${section('白话解读', gloss)}`
  // Gives '' as long as the English names are not loaded; a page drawn before that only lacks
  // them.
  const english = srcEnOf(item)
  const writer = authorEn(author)
  // the source line of a poem has its poet already
  const about = joined([english, era && ERA_EN.get(era), english.includes(writer) ? '' : writer])
  // `#ct-line` is left empty here, and is not on the page at all when an English text leads;
  // whoever fills it must allow for that.
  return html`${text_en ? html`<p class="ct-lead">${text_en}</p><p class="ct-zh" ${CHINESE}>${text}</p>` : html`<div id="ct-line" ${CHINESE}></div>`}
${about && html`<p class="ct-src">${about}</p>`}${chinese}${section('Reading', gloss_en)}`
}

function term(item: ContentItem): Markup {
  const { term, pinyin, category, brief, brief_en, detail, detail_en, source } = item
  // With an English name as the heading, the Chinese term moves down beside its pinyin; without
  // one the heading is Chinese already and the term is not repeated.
  const called = qnEn()
    ? html`<p class="ct-src" ${CHINESE}>${joined([item.term_en && term, pinyin])}</p>`
    : pinyin && html`<p class="ct-src">${pinyin}</p>`
  const english = qnEn() && srcEnOf(item)
  return html`<p class="ct-big">${termHtml(item)}</p>${called}
${category && html`<p class="ct-src">${qnT(category, named(CAT_EN, category))}</p>`}
${section(qnT('释义', 'In brief'), qnT(brief, brief_en))}${section(qnT('详解', 'In depth'), qnT(detail, detail_en))}
${source && html`<p class="note">${qnT('出处：', 'Source: ')}${english && `${english} `}<span ${CHINESE}>《${bare(source)}》</span></p>`}`
}

function buttons({ saved }: Saved): Markup {
  return html`<div class="ct-acts"><button data-tap="ctGo" data-step="-1">${icon('back')}${qnT('上一条', 'Previous')}</button>
<button data-tap="ctFav" aria-pressed="${String(saved)}"${saved && html` class="on"`}>${icon('heart')}${saved ? qnT('已收藏', 'Saved') : qnT('收藏', 'Save')}</button>
<button data-tap="ctShare">${icon('share')}${qnT('分享', 'Share')}</button>
<button data-tap="ctGo" data-step="1">${icon('go')}${qnT('下一条', 'Next')}</button></div>`
}

/** So many stand in the list; the others come up as those are let go. */
const LISTED = 100

function savedList({ favourites, open }: Saved): Markup {
  // A reading has its `text` and a term its `term`, so one expression serves both kinds.
  const name = ({ s }: Favourite) => s && qnT(s.text ?? s.term, s.text_en || s.term_en || s.text || s.term)
  // The cut keeps the front of the list, so `data-i` is also the place in the whole of
  // `favourites`. The button above counts them all: with 120 saved it says 120 while 100 are
  // listed.
  const rows = favourites
    .slice(0, LISTED)
    .map(
      (entry, i) =>
        html`<button data-tap="ctOpenFav" data-i="${i}" ${!qnEn() || entry.s?.text_en || entry.s?.term_en ? null : CHINESE}>${name(entry)}</button>`,
    )
  return html`<button class="ct-favt" data-tap="ctFavList" aria-expanded="${String(open)}">${qnT('我的收藏', 'My saved')} · ${favourites.length} <i aria-hidden="true">${open ? '▴' : '▾'}</i></button>
${open && html`<div class="ct-fav">${rows.length ? rows : html`<p class="note">${qnT('还没有收藏', 'Nothing saved yet')}</p>`}</div>`}`
}
