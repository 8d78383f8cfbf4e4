/** What documents on paper are built of. Their style sheets (`styles/`) know these classes. */
import { html, type Markup, raw } from '../base/html.ts'
import { ymd } from '../calendar/date_text.ts'
import { localDay } from '../calendar/dates.ts'
import { type Wx, wxOf } from '../engine/elements.ts'
import { qwBrand } from '../i18n/brand.ts'
import { qnEn, qnT } from '../i18n/lang.ts'
import QWDOC_COVER_CSS from './styles/cover.css?raw'
import QWDOC_CSS from './styles/document.css?raw'
import QWDOC_HEPAN_CSS from './styles/match.css?raw'

export { QWDOC_COVER_CSS, QWDOC_CSS }

/** The elements on paper: of strips, bars and large characters, and the deeper ones of text. */
export const QWDOC_WX: Readonly<Record<Wx, string>> = {
  木: '#2E8B57',
  火: '#C0392B',
  土: '#8B6B3D',
  金: '#B6862E',
  水: '#2D6E9E',
}
export const QWDOC_WXT: Readonly<Record<Wx, string>> = {
  木: '#24704A',
  火: '#A93226',
  土: '#7A5C33',
  金: '#8F6A1F',
  水: '#245C86',
}
const INK = '#2B2A28'

type Content = Markup | string

/** The colour of a stem or branch on paper; ink for any other character. */
export function qwdC(char: string, deep = false): string {
  const wx = wxOf(char)
  return wx ? (deep ? QWDOC_WXT : QWDOC_WX)[wx] : INK
}

/** A text with each character in the colour of its element. */
export function qwdGz(text: string, deep = false): Markup {
  return html`${Array.from(text, char => html`<span style="color:${qwdC(char, deep)}">${char}</span>`)}`
}

/** What a tag says of two characters: they hold together, they clash, or neither; `au` for what may be both. */
export type TagKind = 'he' | 'cl' | 'nu' | 'au'

export const qwdTag = (content: Content, kind: TagKind = 'nu'): Markup =>
  html`<span class="qwd-tag ${kind}">${content}</span>`

export const qwdH2 = (number: string, title: Content, small: Content = ''): Markup =>
  html`<h2 class="qwd-h2"><span class="n">${number}</span>${title}${small && html`<small>${small}</small>`}</h2>`

export const qwdUl = (items: readonly Content[]): Markup =>
  items.length
    ? html`<ul class="qwd-ul">${items.map(item => html`<li><span class="mk"></span>${item}</li>`)}</ul>`
    : html``

/**
 * A table. In the classes `rh` makes the first cell of each row its head, `k` keeps the table on one page, `h` tells that it
 * has a head. An empty width leaves its column to the rest.
 */
export function qwdTb(
  heads: readonly Content[] | null,
  rows: readonly (readonly Content[])[],
  classes = '',
  widths: readonly string[] | null = null,
): Markup {
  const rowHeads = classes.split(' ').includes('rh')
  const cell = (content: Content, i: number) =>
    rowHeads && i === 0 ? html`<th scope="row">${content}</th>` : html`<td>${content}</td>`
  return html`<table class="qwd-tb ${classes}">${
    widths && html`<colgroup>${widths.map(width => html`<col${width && html` style="width:${width}"`}>`)}</colgroup>`
  }${
    heads && html`<thead><tr>${heads.map(head => html`<th scope="col">${head}</th>`)}</tr></thead>`
  }<tbody>${rows.map(cells => html`<tr>${cells.map(cell)}</tr>`)}</tbody></table>`
}

/** Today as YYYY-MM-DD. */
export const qwdDate = (): string => ymd(localDay())

export interface DocumentBrand {
  name: string
  /** The line of the maker, and the maker alone. */
  maker: string
  who: string
}

export function qwdBrand(): DocumentBrand {
  const { name, maker } = qwBrand()
  if (qnEn()) return { name, maker, who: maker.replace(/^by\s+/i, '') }
  const line = maker.replace(/\s*·\s*(?=出品$)/, '')
  return { name, maker: line, who: line.replace(/出品$/, '') }
}

/** Upright text, a character a line: `writing-mode` would set it a little aside in the PDF. */
export const qwdVt = (text: string, classes = '', style = ''): Markup =>
  html`<div class="qwc-vt${classes && ` ${classes}`}"${style && html` style="${style}"`}>${characters(text)}</div>`

export const characters = (text: string): Markup[] => Array.from(text, char => html`<span>${char}</span>`)

/** Who made a document, and when. */
export function madeLine(): string {
  const { name, maker } = qwdBrand()
  return `${name} · ${maker}${qnT(' · 生成于 ', ' · generated ')}${qwdDate()}`
}

/** The head of a document's first page. */
export function qwdMast(title: Content, subtitle: Content, newPage = false): Markup {
  const [seal, size] = qnT([['青', '梧', '道'], ''], [['QING', 'WU', 'DAO'], 'font-size:11px'])
  return html`<header class="qwd-mast${newPage && ' qwd-newpage'}"><div class="qwd-strip">${Object.values(QWDOC_WX).map(
    colour => html`<i style="background:${colour}"></i>`,
  )}</div><div class="qwd-mrow"><div class="qwd-seal qw-raw"${size && html` style="${size}"`}>${seal.map(
    part => html`<span>${part}</span>`,
  )}</div><div><div class="qwd-title">${title}</div><div class="qwd-msub">${subtitle}</div></div></div><div class="qwd-mrule"></div></header>`
}

/** What stands at the end: who made it, and unless it is `short` what it is not. */
export function qwdColophon(short = false): Markup {
  const { who, name } = qwdBrand()
  const notes = short
    ? []
    : [
        qnT(
          '本文档依传统历法与命理通行规则整理，仅供五行文化学习与自我认知参考，不构成任何决策依据。',
          'Compiled from traditional calendar rules and common BaZi conventions, for Five Elements cultural learning and self-reflection only; it is not a basis for any decision.',
        ),
        qnT(
          '平台所有产品拒绝向未成年人提供服务，仅供娱乐和参考。',
          'Our products are not offered to minors; for entertainment and reference only.',
        ),
      ]
  return html`<div class="qwd-colo">${printersMark()}<p><b>${who} · ${name}</b>${notes.map(note => html`<br>${note}`)}</p></div>`
}

const HAN = /^[\u3400-\u9fff]{2,6}$/

/** The mark of the house, as old prints have it at their end; nothing for a name that cannot stand upright. */
function printersMark(): Markup {
  const { N, M } = qwBrand()
  const [name, who] = [N[0], M[0].replace(/\s*·?\s*出品$/, '')]
  if (!HAN.test(name) || !HAN.test(who)) return html``
  return html`<div class="qwd-paiji" lang="zh-Hans" aria-hidden="true">${[who, `${name}印`].map(
    text => html`<i>${characters(text)}</i>`,
  )}</div>`
}

/** A document with all its styles, which touch nothing outside it. */
export function qwdWrap(kind: 'manual' | 'hepan' | 'bjcover', content: Markup): Markup {
  const covered = content.toString().includes('class="qwc qwc-a')
  const styles = [QWDOC_CSS, kind === 'hepan' && QWDOC_HEPAN_CSS, covered && QWDOC_COVER_CSS].filter(Boolean).join('')
  return html`<article class="qwdoc qwdoc--${kind}">${content}</article><style>${raw(styles)}</style>`
}

const NUMBERS = ['', ...'一二三四五六七八九']

/** A number up to 99 in Chinese. */
export function qwdCnNum(value: unknown): string {
  const n = Math.floor(Number(value)) || 0
  if (n <= 0) return '零'
  const tens = Math.floor(n / 10)
  return `${tens > 1 ? NUMBERS[tens] : ''}${tens ? '十' : ''}${NUMBERS[n % 10]}`
}
