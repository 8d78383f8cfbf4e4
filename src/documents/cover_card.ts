/** The card on a cover: a person with the four pillars, or a row for each person of a match. */
import { html, type Markup } from '../base/html.ts'
import { ppNameTidy } from '../base/text.ts'
import { isStem, type Stem } from '../calendar/ganzhi.ts'
import type { Gender } from '../engine/chart_input.ts'
import { GAN_WX, GAN_YY, QN_WX_EN, wxOf } from '../engine/elements.ts'
import { qnEn, qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { QWDOC_WXT, qwdC } from './kit.ts'
import { qwdFit, qwdMeasure } from './measure.ts'

export interface CoverPerson {
  name: string
  gender: Gender
  /** Stem and branch from year to hour; "—" where a pillar is not known. */
  cols: readonly (readonly [string, string])[]
  /** The day stem; empty when the day is not known. */
  dg: Stem | ''
}

export interface CoverInput {
  name: string
  gender: Gender
  /** Pillars from the year on. */
  gz: readonly string[]
  hu: boolean
  /** The solar term of birth, counted from 立春. */
  term?: number | undefined
}

const NONE = '—'

export function qwdCoverP({ name, gender, gz, hu }: CoverInput): CoverPerson {
  const cols = [0, 1, 2, 3].map((i): readonly [string, string] => {
    const [stem = '', branch = '', more] = Array.from(gz[i] ?? '')
    const counts = wxOf(stem) && wxOf(branch) && more === undefined && !(i === 3 && hu)
    return counts ? [stem, branch] : [NONE, NONE]
  })
  const day = cols[2]![0]
  return { name: ppNameTidy(name), gender, cols, dg: isStem(day) ? day : '' }
}

const qwdCoverCh = (char: string): Markup =>
  html`<span style="color:${char === NONE ? '#6B6557' : qwdC(char)}">${char}</span>`

export const sexLabel = ({ gender }: CoverPerson): string => (gender ? qnT('乾造', 'Male') : qnT('坤造', 'Female'))

const elementOf = (stem: Stem): string => qnT(GAN_WX[stem], QN_WX_EN[GAN_WX[stem]])
const deep = (stem: Stem): string => `color:${QWDOC_WXT[GAN_WX[stem]]}`

// ---- One person ----

const CARD = 322
const PILLARS: readonly (readonly [string, string])[] = [
  ['年柱', 'Year'],
  ['月柱', 'Month'],
  ['日柱', 'Day'],
  ['时柱', 'Hour'],
]

export function cardHtml(person: CoverPerson, title: string): Markup {
  const label = sexLabel(person)
  const taken = qwdMeasure(label, 12.5, 400, true) + 1.25 * label.length + 12
  const { t, px } = qwdFit(person.name, CARD - taken, 30, 15)
  const columns = person.cols.map(
    ([stem, branch], i) =>
      html`<div${i === 2 && html` class="qwc-dz"`}><span class="qwc-l${i === 2 && ' qwc-ld'}">${qnT(...PILLARS[i]!)}</span><span class="qwc-c">${qwdCoverCh(stem)}</span><span class="qwc-c">${qwdCoverCh(branch)}</span></div>`,
  )
  return html`<div class="qwc-card${qnEn() && ' qwc-en'}">${qnEn() && html`<div class="qwc-ct">${title}</div>`}<div class="qwc-nm" style="font-size:${px}px">${qnRaw(t)}<small>${label}</small></div><div class="qwc-r2"></div><div class="qwc-pz">${columns}</div><div class="qwc-r1"></div>${masterLine(person)}</div>`
}

function masterLine({ dg }: CoverPerson): Markup | '' {
  if (!dg) return ''
  const yang = GAN_YY[dg] === 1
  return html`<div class="qwc-dm">${
    qnEn()
      ? html`Day master <b style="${deep(dg)}">${dg}</b> ${yang ? 'Yang' : 'Yin'} ${elementOf(dg)}`
      : html`日主 <b style="${deep(dg)}">${dg}${elementOf(dg)}</b> · ${yang ? '阳干' : '阴干'}`
  }</div>`
}

// ---- A match ----

const WIDE = 402
const TIMES = ' × '

export function matchCardHtml(people: readonly CoverPerson[], title: string): Markup {
  const rows = rowsHtml(people)
  return html`<div class="qwc-hcard${qnEn() && ' qwc-en'}">${qnEn() && html`<div class="qwc-ht">${title}</div>`}${namesLine(people)}<div class="qwc-r2"></div>${rows}<div class="qwc-r1"></div></div>`
}

/** All names on one line, as large as they can be; what is still too wide is taken from the widest. */
function namesLine(people: readonly CoverPerson[]): Markup {
  const between = (px: number) => (people.length - 1) * qwdMeasure(TIMES, px)
  const widths = (px: number) => people.map(({ name }) => qwdMeasure(name, px, 600))
  const fits = (px: number) => widths(px).reduce((sum, width) => sum + width, between(px)) <= WIDE
  let px = 24
  while (px > 17 && !fits(px)) px--
  let names = people.map(({ name }) => name)
  if (!fits(px)) {
    const wide = widths(px)
    const shares: number[] = []
    let left = WIDE - between(px)
    const narrowFirst = wide.map((_, i) => i).sort((a, b) => wide[a]! - wide[b]!)
    narrowFirst.forEach((i, served) => {
      shares[i] = Math.min(wide[i]!, left / (people.length - served))
      left -= shares[i]
    })
    names = names.map((name, i) => (wide[i]! > shares[i]! ? qwdFit(name, shares[i]!, px, px).t : name))
  }
  return html`<div class="qwc-nm" style="font-size:${px}px">${names.map(
    (name, i) => html`${i > 0 && html`<span class="qwc-hx">${TIMES}</span>`}${qnRaw(name)}`,
  )}</div>`
}

/** How much the day master's block takes. */
function masterWidth({ dg }: CoverPerson): number {
  if (!dg) return 0
  const stem = qwdMeasure(dg, 14, 600)
  return qnEn()
    ? Math.max(qwdMeasure('Day master', 9.5, 400, true), stem + qwdMeasure(` ${elementOf(dg)}`, 12, 400, true))
    : qwdMeasure('日主 ', 12, 400, true) + qwdMeasure(dg + elementOf(dg), 14, 600)
}

function rowsHtml(people: readonly CoverPerson[]): Markup {
  const pillars = qnEn() ? 146 : 162
  const master = 2 + Math.max(...people.map(masterWidth))
  const room = Math.floor(WIDE - 28 - 8 - 24 - pillars - 6 - master)
  const names = people.map(({ name }) => qwdFit(name, room, 17, 13))
  const column = Math.min(room, Math.ceil(Math.max(...names.map(({ t, px }) => qwdMeasure(t, px, 600)))) + 2)
  const small = qnEn() && html` style="width:146px;font-size:16px"`
  return html`${people.map(({ gender, cols, dg }, i) => {
    const { t, px } = names[i]!
    const pairs = cols.map(
      ([stem, branch], at) => html`<i${at === 3 && html` class="qwc-e"`}>${qwdCoverCh(stem)}${qwdCoverCh(branch)}</i>`,
    )
    const day =
      dg &&
      (qnEn()
        ? html`<small>Day master</small><b style="${deep(dg)}">${dg}</b> ${elementOf(dg)}`
        : html`日主 <b style="${deep(dg)}">${dg}${elementOf(dg)}</b>`)
    return html`<div class="qwc-ppl${i === people.length - 1 && ' qwc-z'}"><span class="qwc-k">${'ABC'.charAt(i)}</span><span class="qwc-n qw-raw" style="font-size:${px}px;width:${column}px">${t}</span><span class="qwc-x">${gender ? qnT('乾', 'M') : qnT('坤', 'F')}</span><span class="qwc-g"${small}>${pairs}</span><span class="qwc-d">${day}</span></div>`
  })}`
}
