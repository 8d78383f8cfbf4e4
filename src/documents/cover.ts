/** The cover of a document: a thread-bound book with its title slip, and on the cloth who it was made for. */
import { html, type Markup, raw } from '../base/html.ts'
import { qwBrand } from '../i18n/brand.ts'
import { QW_BRAND_DEF } from '../i18n/brand_texts.ts'
import { inScript, qnEn, qnT } from '../i18n/lang.ts'
import { drawingSvg, MOTIFS } from '../shell/season/drawing.ts'
import { QW_JQ_MOTIF } from '../shell/season/motifs.data.ts'
import { type CoverInput, type CoverPerson, cardHtml, matchCardHtml, qwdCoverP, sexLabel } from './cover_card.ts'
import { qwdCoverEra } from './cover_era.ts'
import type { DocumentKind } from './file_names.ts'
import { qwdBrand, qwdDate, qwdVt } from './kit.ts'

export type { CoverInput }

interface Binding {
  title: string
  en: string
  /** The colour of the corners. */
  corner: string
}
const BINDINGS: Readonly<Record<DocumentKind, Binding>> = {
  manual: { title: '五行说明书', en: 'Five Elements Guide', corner: '#8B6B3D' },
  hepan: { title: '合盘深度报告', en: 'Comparison Report', corner: '#A6392C' },
  baojie: { title: '时间局深度解读', en: 'Chart Deep Reading', corner: '#2B2A28' },
}

const STITCHES = [156, 380, 604, 828]
const NOBODY: CoverInput = { name: '', gender: 0, gz: [], hu: false }

/** A page of paper, 680 × 984 px. English covers are finished as they are. */
export function qwdCover(kind: DocumentKind, given: readonly CoverInput[]): Markup {
  const binding = BINDINGS[kind]
  const people = (given.length ? given : [NOBODY]).slice(0, 3).map(qwdCoverP)
  const match = kind === 'hepan' && people.length > 1
  const card = match ? matchCardHtml(people, binding.en) : cardHtml(people[0]!, binding.en)
  return html`<div class="qwc qwc-a${qnEn() && ' qw-raw'}">${drawing(given[0]?.term)}<div class="qwc-spine"></div>${STITCHES.map(
    y => html`<div class="qwc-stitch" style="top:${y}px"></div><div class="qwc-hole" style="top:${y - 3}px"></div>`,
  )}${[0, 948].map(y => html`<div class="qwc-corner" style="top:${y}px;background:${binding.corner}"></div>`)}
<div class="qwc-qian"><div class="qwc-qin"></div>${slip(binding.title, people, match)}</div>${qwdCoverSlogan()}${qwdCoverSeal()}${card}
${foot()}</div>`
}

/** The drawing of the solar term of birth, as if pressed into the cloth. */
function drawing(term: number | undefined): Markup | '' {
  const motif = QW_JQ_MOTIF[MOTIFS[term ?? -1] ?? '']
  return motif ? html`<div class="qwc-jq">${raw(drawingSvg(motif))}</div>` : ''
}

// ---- The title slip ----

/** Names that can stand upright beside a title. */
const QWDC_HAN = /^[\u3400-\u9fff]{1,6}$/

/** The inner height of the slip, and the gap below the title. */
const [SLIP, GAP] = [544, 24]

function slip(title: string, people: readonly CoverPerson[], match: boolean): Markup {
  const size = [52, 50][Math.max(5, title.length) - 5] ?? 44
  const heading = qwdVt(inScript(title), 'qwc-qt', `font-size:${size}px`)
  const [bottom, line] = match ? [26, 1.2] : [28, 1.22]
  const names = (match ? people : people.slice(0, 1)).map(({ name }) => name)
  const longest = Math.max(...names.map(({ length }) => length))
  const most = match ? 15 : longest === 6 ? 16 : 19
  const room = SLIP - bottom - (34 + title.length * size * 1.17) - GAP
  const px = Math.min(most, Math.floor(room / (longest * line)))
  if (qnEn() || px < 13 || !names.every(name => QWDC_HAN.test(name))) return heading
  const columns = names.map(name => qwdVt(name, `${match ? 'qwc-qm' : 'qwc-qn'} qw-raw`, `font-size:${px}px`))
  return html`${heading}<div class="qwc-qs" style="bottom:${bottom}px">${columns}${!match && qwdVt(sexLabel(people[0]!), 'qwc-qz')}</div>`
}

// ---- Slogan and seal ----

function qwdCoverSlogan(): Markup {
  const { slogan } = qwBrand()
  if (qnEn()) {
    const text = slogan.trim()
    const own = text && text.length <= 44 && !/[\u3400-\u9fff]/.test(text)
    return html`<div class="qwc-tge">${(own ? text : 'Know your heart through Wu Xing').toUpperCase()}</div>`
  }
  const halves = (text: string) => text.split(/[，,、\s]+/).filter(Boolean)
  const own = halves(slogan)
  const pieces =
    own.length === 2 && own.every(half => QWDC_HAN.test(half)) ? own : halves(inScript(QW_BRAND_DEF.slogan[0]))
  const [first, second] = pieces.map((piece, i) =>
    qwdVt(piece, 'qwc-tg', i ? 'left:180px;top:356px' : 'left:204px;top:300px'),
  )
  return html`${first}${second}`
}

function qwdCoverSeal(): Markup {
  const [columns, px] = sealText(qwdBrand().name)
  return html`<div class="qwc-seal qw-raw">${columns.map(column => lines(column, px))}</div>`
}

const lines = (parts: readonly string[], px: number): Markup =>
  html`<div class="qwc-vt" style="font-size:${px}px">${parts.map(part => html`<span>${part}</span>`)}</div>`

/** The columns of a seal from right to left, and their size. */
export function sealText(name: string): [columns: string[][], px: number] {
  if (qnEn()) return [[['QING', 'WU', 'DAO']], 10.5]
  const found = Array.from(name.replace(/\s/g, '')).slice(0, 8)
  const chars = found.length ? found : ['青', '梧', '道']
  if (chars.some(char => char < '\u2e80')) {
    const words = name.trim().toUpperCase().split(/\s+/).slice(0, 4)
    const longest = Math.max(...words.map(({ length }) => length))
    return [[words], Math.max(7, Math.min(10.5, Math.floor(50 / longest / 0.62)))]
  }
  if (chars.length <= 3) return [[chars], Math.min(22, Math.floor(52 / (chars.length * 1.12)))]
  const half = Math.ceil(chars.length / 2)
  return [[chars.slice(0, half), chars.slice(half)], Math.min(19, Math.floor(50 / (half * 1.12)))]
}

function foot(): Markup {
  const { name, maker } = qwdBrand()
  const era = qwdCoverEra()
  return html`<div class="qwc-foot"><b>${name}</b>${qnT(' · ', ' ')}${maker}<br>${qnT('生成于 ', 'Generated ')}${qwdDate()}${era && html`<br>${era}`}</div>`
}
