/** The card that explains a term, and the links that open it. */
import './term_card.css'
import { actions } from '../base/actions.ts'
import { all, byId, focusBack } from '../base/dom.ts'
import { html, type Markup, raw, setHtml } from '../base/html.ts'
import { loadOnce } from '../base/load_once.ts'
import { oneStopEach } from '../base/walk.ts'
import { qnEn } from '../i18n/lang.ts'
import { icon } from '../shell/icons.ts'
import { overlay } from '../shell/overlays.ts'
import { bringOn, withPart } from '../shell/part.ts'
import { TERMS } from './keys.ts'

const glossary = loadOnce(() => import('./glossary.ts'))
bringOn('screen-paipan-result', glossary)

/** Where the keyboard was before the card. */
let before: Element | null = null

/** Shows three texts; line breaks are kept. An open card takes the new ones. */
export function showKBRaw(category: string | Markup, title: string | Markup, text: string | Markup): void {
  const veil = byId('kb-modal') ?? makeVeil()
  if (!veil.classList.contains('show')) before = document.activeElement
  setHtml(
    veil,
    html`<div class="kb-card" role="dialog" aria-modal="true" aria-labelledby="kb-title" tabindex="-1"><span class="kb-bar"></span>
<span class="tag" id="kb-cat">${category}</span><h3>${icon('book')}<span id="kb-title">${title}</span></h3>
<p id="kb-desc">${text}</p>
<div class="ad-btns"><button class="btn primary">知道了</button></div><p class="note">轻触空白处 · 或下滑关闭</p></div>`,
  )
  veil.classList.add('show')
  veil.querySelector<HTMLElement>('.kb-card')?.focus({ preventScroll: true })
}

/** Explains a term; one that the glossary does not have is passed over. */
function showKB(term: string): Promise<void> {
  return withPart(glossary, ({ KB }) => {
    const entry = KB.get(term)
    if (!entry) return
    const { name, c, d } = entry.en
    const chinese = html`<span lang="zh-Hans">${term}</span>`
    if (!qnEn()) showKBRaw(entry.c, entry.is ? `${term} · ${entry.is}` : term, entry.d)
    // a line ends on the dot
    else if (entry.is) showKBRaw(c, html`${chinese} ${name.replace(/ ·/g, '\u00a0·')}`, d)
    else showKBRaw(c, name ? html`${name} · ${chinese}` : chinese, d)
  })
}

/** What a symbolic star of a chart means, by its Chinese name, in the page's language; '' when that cannot be had. */
export async function starMeaning(star: string): Promise<string> {
  try {
    const entry = (await glossary()).SS_KB.get(star)
    return (qnEn() ? entry?.e : entry?.d) ?? ''
  } catch {
    return ''
  }
}

/** The term that explains a relation, by a word in its label; the first one counts. */
export const RELKW = [
  '三合',
  '半合',
  '六合',
  '合化',
  '自刑',
  '相刑',
  '相冲',
  '相害',
  '相破',
  '暗合',
  '盖头',
  '截脚',
  '会',
]

const relationTerm = (label: string) => {
  const word = RELKW.find(known => label.includes(known))
  return word === '会' ? '三会' : word
}

/** What opens the entry on a relation such as 子丑六合化土; undefined when there is none. */
export function relationCard(label: string): (() => void) | undefined {
  const term = relationTerm(label)
  return term ? () => void showKB(term) : undefined
}

/** Explains a relation such as 子丑六合化土. */
export function showRelKB(label: string): void {
  relationCard(label)?.()
}

/**
 * Where the tables of a chart name terms: cells and row labels, characters that share a cell, ten gods of hidden stems and of
 * cards, facts.
 */
const PLACES = 'td, th[scope="row"], .big td > span, .hid small, .strip button > span, .facts dt'

/**
 * Makes the terms of a freshly drawn table explain themselves, the table staying one stop of the tab key. To be called
 * before the page is translated.
 */
export function linkifyKB(within: Element | null): void {
  if (!within) return
  for (const cell of all(PLACES, within)) {
    const term = cell.textContent!.trim()
    // what stands in a button has its own card already, as a single star of a pillar has
    if (!TERMS.has(term) || cell.querySelector('.kb, button') || cell.closest('.kb')) continue
    // as it stands there: a character has the colour of its element
    const shown = raw(cell.innerHTML)
    const link = html`<span class="kb" data-tap="showKB" data-term="${term}">${shown}</span>`
    // a button holds no other; the tap finds the inner one all the same
    const outside = !cell.closest('button')
    setHtml(cell, outside ? html`<button class="kb" data-tap="showKB" data-term="${term}">${shown}</button>` : link)
  }
  oneStopEach(within)
}

function closeKB(): void {
  const veil = byId('kb-modal')
  if (!veil?.classList.contains('show')) return
  veil.classList.remove('show')
  focusBack(before)
  before = null
}

/** Any tap closes the card, and so does a swipe down that is long enough. */
function makeVeil(): HTMLElement {
  const veil = document.createElement('div')
  veil.id = 'kb-modal'
  veil.className = 'veil pop'
  veil.addEventListener('click', closeKB)
  let from = 0
  veil.addEventListener('touchstart', event => (from = event.touches[0]?.clientY ?? 0), { passive: true })
  veil.addEventListener('touchend', event => (event.changedTouches[0]?.clientY ?? 0) - from > 45 && closeKB())
  document.body.append(veil)
  return veil
}

overlay({ id: 'kb-modal', close: closeKB })
actions('tap', { showKB: el => showKB(el.dataset.term ?? '') })
