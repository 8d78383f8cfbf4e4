/** Home's two cards: a line and a term of today. */
import { html, type Markup } from '../../base/html.ts'
import { pause } from '../../base/pause.ts'
import { whenStill } from '../../base/press.ts'
import type { ContentItem, ContentKind } from '../../cloud/wire.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { CHINESE, gzColorStr } from '../../learn/words.ts'
import { icon } from '../../shell/icons.ts'
import { redraw } from '../../shell/ports.ts'
import { activeScreen } from '../../shell/screens.ts'
import { qwJqBgHtml } from '../../shell/season/season.ts'
import { srcEnOf } from './english.ts'
import { CAT_EN, named, sourceLine } from './items.ts'
import { TITLES } from './state.ts'
import { loadSeeds, refresh, today } from './today.ts'

/** For so long the app's own tables wait for the service: they are large, and would show another text for a moment. */
const HEAD_START = 700

/** English pages show what is told in English. */
function shown(k: ContentKind): ContentItem | null {
  const { item } = today(k)
  return item && (!qnEn() || item[k === 'word' ? 'term_en' : 'text_en']) ? item : null
}

/** The cards of these kinds in their order. What is newer or still missing is brought, and home drawn again. */
export function homeHtml(order: readonly string[]): Markup | null {
  const kinds = order.filter((id): id is ContentKind => id === 'read' || id === 'word')
  const cards = kinds.flatMap(k => {
    const item = shown(k)
    return item ? [html`<h2 class="cap">${TITLES[k]}</h2>${card(k, item)}`] : []
  })
  setTimeout(() => void bring(kinds))
  return cards.length ? html`<div id="qw-ct-stream">${cards}</div>` : null
}

async function bring(kinds: readonly ContentKind[]): Promise<void> {
  const lacking = () => !qnEn() && kinds.some(k => !today(k).item)
  const asked = Promise.all(kinds.map(k => refresh(k)))
  if (lacking()) {
    await Promise.race([asked, pause(HEAD_START)])
    if (lacking()) await loadSeeds().catch(() => {})
    if (!lacking()) redrawHome()
  }
  if ((await asked).some(Boolean)) redrawHome()
}

export function redrawHome(): void {
  whenStill('content cards', () => activeScreen() === 'screen-cover' && redraw.renderHome())
}

const card = (k: ContentKind, item: ContentItem) =>
  html`<button class="card ct-card" data-ct="${k}" data-tap="qwModGo" data-mod="${k}">${qwJqBgHtml()}${icon(k === 'read' ? 'book' : 'sprout')}<span class="ct-in">${k === 'read' ? reading(item) : term(item)}</span></button>`

function reading(item: ContentItem): Markup {
  const english = srcEnOf(item)
  const source = qnEn() && english ? html`<span>${english}</span>` : html`<span ${CHINESE}>${sourceLine(item)}</span>`
  return html`<span class="ct-line">${qnT(item.text, item.text_en || item.text)}</span><span class="ct-from">${source}<span class="link">${qnT('读原文 ›', 'Read more ›')}</span></span>`
}

function term(item: ContentItem): Markup {
  const { category, brief, brief_en, detail, detail_en } = item
  return html`<span class="ct-term"><b>${termHtml(item)}</b><small>${qnT(category, named(CAT_EN, category))}</small></span><span class="ct-brief">${qnT(brief || detail, brief_en || detail_en)}</span>`
}

/** The name of a term; stems and branches wear the colours of their elements. */
export function termHtml({ term = '', term_en }: ContentItem): Markup {
  if (qnEn() && term_en) return html`${term_en}`
  const coloured = !qnEn() && /^[甲乙丙丁戊己庚辛壬癸子丑寅卯辰巳午未申酉戌亥]{1,2}$/.test(term)
  return coloured ? html`<span class="wx">${gzColorStr(term)}</span>` : html`<span ${CHINESE}>${term}</span>`
}
