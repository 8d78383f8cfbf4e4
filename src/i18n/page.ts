/**
 * Puts the page into its language and under the configured brand: once as it stands, then whatever is added or
 * changed, before it is painted. Text of a person (`qw-raw`) stays as it is.
 */
import { all, markPressed } from '../base/dom.ts'
import { guard } from '../base/guard.ts'
import { type BrandMap, type BrandRecord, QW_BN_MAP, qwBnDef, qwBnMap, qwBnSub, qwBrand, setBrandMap } from './brand.ts'
import { APP_LANG } from './lang.ts'
import { isChinese } from './s2t.ts'
import { i18nText, translated } from './text.ts'

const CODE = 'script, style, noscript, template'
/** Texts that stay: of a person, also as they typed them into a field, what is Chinese on an English page, and code. */
const KEPT = `.qw-raw, textarea, ${CODE}${APP_LANG === 'en' ? ', body [lang="zh-Hans"]' : ''}`
const LABELS = ['aria-label', 'title', 'placeholder']
const LABELLED = LABELS.map(name => `[${name}]`).join()

type Change = (text: string) => string

/** Translates and brands a node and everything inside it. */
export function i18nWalk(node: Node | null | undefined): void {
  if (node && (APP_LANG !== 'zh' || QW_BN_MAP.length)) walk(node, i18nText, translated)
}

/** Starts the page's language: called once, when the markup is there. */
export function i18nBoot(): void {
  for (const button of all('[data-lg]')) {
    markPressed(button, button.getAttribute('data-lg') === APP_LANG)
  }
  if (APP_LANG === 'zh') return
  document.documentElement.lang = APP_LANG === 'tw' ? 'zh-Hant' : 'en'
  i18nWalk(document.body)
  observe()
}

/** The texts of the language have come after the page was drawn. */
export function i18nLate(): void {
  i18nWalk(document.body)
  titlePage()
}

/** The brand last put on the page, with its texts as a key. */
let applied: { key: string; brand: BrandRecord } | undefined

/** Puts the configured brand on the page, in place of the built-in one and of the one before. */
export function qwBrandApply(): void {
  const brand = qwBrand()
  setBrandMap(qwBnMap(brand, qwBnDef()))
  titlePage()
  const key = JSON.stringify([brand.N, brand.S, brand.M])
  if (key === applied?.key) return
  const before = applied ? qwBnMap(brand, applied.brand) : []
  applied = { key, brand }
  const map: BrandMap = [...new Map([...before, ...QW_BN_MAP])]
  if (map.length) guard('brand on the page', () => walk(document.body, text => qwBnSub(translated(text), map)))
  document.documentElement.classList.add('qw-bn-ok')
  if (QW_BN_MAP.length) observe()
}

/** The screen that the page's title names; none for home. */
let titled = ''

/** Names the page after what it shows. */
export function titlePage(screen = titled): void {
  titled = screen
  const { name, slogan } = qwBrand()
  const named = i18nText(screen)
  document.title = !screen ? `${name} · ${slogan}` : named.includes(name) ? named : `${named} · ${name}`
}

let observer: MutationObserver | undefined

function observe(): void {
  if (observer) return
  observer = new MutationObserver(records => {
    for (const record of records) {
      if (record.type === 'characterData') i18nWalk(record.target)
      else record.addedNodes.forEach(i18nWalk)
    }
    // what the walk itself has written is finished
    observer?.takeRecords()
  })
  observer.observe(document.body, { childList: true, characterData: true, subtree: true })
}

/** Rewrites texts and labels. `rawLabel` does it for the labels of a person's texts, if those change at all. */
function walk(node: Node, change: Change, rawLabel?: Change): void {
  if (node instanceof Text) rewrite(node, change)
  if (!(node instanceof Element) || node.closest(CODE)) return
  const walker = document.createTreeWalker(node, NodeFilter.SHOW_TEXT)
  const texts: Text[] = []
  while (walker.nextNode()) texts.push(walker.currentNode as Text)
  for (const text of texts) rewrite(text, change)
  if (node.matches(LABELLED)) relabel(node, change, rawLabel)
  for (const el of all(LABELLED, node)) relabel(el, change, rawLabel)
}

function rewrite(node: Text, change: Change): void {
  const text = node.data
  const done = change(text)
  const parted = / /.test(done) && done.includes('\u00ad')
  if (node.parentElement?.closest(KEPT)) return
  if (done === text && !parted) {
    if (APP_LANG === 'en') tellChinese(node.parentElement)
    return
  }
  if (parted)
    node.replaceWith(
      ...done
        .split(/([^ ]*\u00ad[^ ]*)/)
        .filter(Boolean)
        .map(wordBox),
    )
  else {
    node.data = done
    if (APP_LANG === 'en') tellChinese(node.parentElement)
  }
}

/** What stays Chinese on an English page, such as pillars and terms, says so: screen readers and fonts go by it. */
function tellChinese(el: Element | null): void {
  if (!el || el.firstElementChild) return
  const text = el.textContent ?? ''
  if (isChinese(text) && !/[a-z]/i.test(text)) el.setAttribute('lang', 'zh')
  else if (el.getAttribute('lang') === 'zh') el.removeAttribute('lang')
}

/** A word that may be parted, in a box of its own: so it is parted only where it is too wide alone. */
function wordBox(word: string): Node | string {
  if (!word.includes('\u00ad')) return word
  const box = document.createElement('span')
  box.className = 'word'
  box.textContent = word
  return box
}

function relabel(el: Element, change: Change, rawLabel?: Change): void {
  const raw = el.closest('.qw-raw')
  const how = raw ? rawLabel : change
  if (!how) return
  const theirs = (raw ? el : el.querySelector('.qw-raw'))?.textContent?.trim()
  for (const name of LABELS) {
    const text = el.getAttribute(name)
    // a label may repeat the person's text, whole or in part
    if (!text || theirs?.includes(text)) continue
    const done = theirs ? text.split(theirs).map(how).join(theirs) : how(text)
    if (done !== text) el.setAttribute(name, done)
  }
}
