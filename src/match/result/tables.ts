/** Tables of the result: facts, elements, pillars and nayin side by side, and all relations between two people. */
import { html, type Markup } from '../../base/html.ts'
import { nayin } from '../../calendar/ganzhi.ts'
import { coloured } from '../../chart/pillar_markup.ts'
import { QN_WX, WX_VAR, type Wx } from '../../engine/elements.ts'
import { everyTwo, flow, ganRel, posTable, zhi3, zhiRel } from '../../engine/match/lookups.ts'
import type {
  HePanPair,
  HePanPerson,
  HePanRelation,
  HePanRelTag,
  HePanResult,
  HePanTrio,
} from '../../engine/match/types.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { qnRaw } from '../../i18n/raw.ts'
import { badge, chip, hpPosTxt } from '../../people/words.ts'
import {
  animal,
  catChip,
  hpGrp,
  hpLabel,
  hpStrength,
  NONE,
  same,
  tagChip,
  threeChip,
  withElement,
  wxWord,
} from '../words.ts'

type People = readonly HePanPerson[]
type Cell = Markup | string

/** The first cell of each row is its head; the row `now` is marked. */
export function hpTable(heads: readonly Cell[], rows: readonly (readonly Cell[])[], cls: string, now = -1): Markup {
  // An empty head, such as the corner above the row heads, becomes a plain `td`, so that no column
  // is announced with an empty header.
  const head = heads.map(cell => (cell ? html`<th scope="col">${cell}</th>` : html`<td></td>`))
  // With the default `now` of -1 no index matches, so no row is marked.
  const body = rows.map(
    ([first, ...cells], i) =>
      html`<tr${i === now && html` class="now" aria-current="date"`}><th scope="row">${first}</th>${cells.map(cell => html`<td>${cell}</td>`)}</tr>`,
  )
  return html`<div class="hp-tw" tabindex="0"><table class="hp-t wx ${cls}"><thead><tr>${head}</tr></thead><tbody>${body}</tbody></table></div>`
}

/**
 * Without an `id` the attribute is left out altogether. `hpCrossTable` passes one, so that its
 * heading can be found on the page.
 */
export const heading = (zh: string, en: string, id = ''): Markup =>
  html`<h2 class="cap"${id && html` id="${id}"`}>${qnT(zh, en)}</h2>`

export const headOf = ({ key, name }: HePanPerson): Markup => html`${badge(key)}<span>${qnRaw(name)}</span>`

/**
 * A function and not a constant, so that the word is looked up in the language at the time of
 * drawing.
 */
const relation = () => qnT('关系', 'Relation')

/**
 * Two people by their keys and the tags between them; `rel` is empty when they have none.
 */
interface Met {
  a: string
  b: string
  rel: readonly HePanRelTag[]
}

/** What every two people are to each other in something. */
function pairsOf<T>(
  people: People,
  of: (person: HePanPerson) => T,
  rel: (a: T, b: T) => readonly HePanRelTag[],
): Met[] {
  // The values go to `rel` in the same order as the keys go into `a` and `b`, so a tag with a
  // direction stays with the right person.
  return everyTwo(people).map(([a, b]) => ({ a: a.key, b: b.key, rel: rel(of(a), of(b)) }))
}

/** Relations as words in their tones: those of three branches first. */
function hpRelCell(pairs: readonly Met[], trio: readonly HePanRelTag[], people: People): Markup {
  const keys = people.map(({ key }) => key).join('·')
  const chips = [
    ...trio.map(tag => threeChip(tag, keys)),
    ...pairs.flatMap(({ a, b, rel }) => rel.map(tag => tagChip(tag, a, b))),
  ]
  // A list without chips would leave the cell blank, so `NONE` stands in when neither the three
  // nor a pair has a tag.
  return chips.length ? html`${chips}` : NONE
}

/**
 * With two people `c` is undefined and the result is an empty list, so callers need not count the
 * people first. One empty branch among three has the same effect.
 */
const ofThree = ([a, b, c]: readonly string[]) => (a && b && c ? zhi3(a, b, c) : [])

/** The elements that somebody has most of, or least: all of equals. */
function hpTops({ wx }: HePanPerson, weakest = false): Wx[] {
  // Counts of 3, 3, 1, 1, 0 give the first two elements as strongest and the last as weakest. The
  // result keeps the order of `QN_WX`, on which `alike` in `hpKeyTable` relies.
  const counts = QN_WX.map(e => wx[e])
  const top = weakest ? Math.min(...counts) : Math.max(...counts)
  return QN_WX.filter(e => wx[e] === top)
}

export function hpKeyTable(people: People): Markup {
  const big = (char: string) => html`<b class="c">${coloured(char)}</b>`
  const tops = (weakest: boolean) => (person: HePanPerson) =>
    html`${hpTops(person, weakest).map((e, i) => html`${i > 0 && ' '}<span class="el"><b>${wxWord(e)}</b>${group(person, e)}</span>`)}`
  // Lists are compared as joined text, so they must hold the same elements in the same order. Two
  // people who both lack only 火 give "火" twice and count as the same. When the first person's list
  // is empty the answer is `NONE`, even if nobody lacks anything.
  const alike = (elements: (person: HePanPerson) => readonly Wx[]) => {
    const [first = '', ...others] = people.map(person => elements(person).join(''))
    return first && others.every(other => other === first) ? same() : NONE
  }
  // One accessor serves the pairs and the three, so both kinds of chips speak of the same branch.
  const branch = (of: (person: HePanPerson) => string) =>
    hpRelCell(pairsOf(people, of, zhiRel), ofThree(people.map(of)), people)
  // Each row has a head, a function that makes one person's cell, and a relation cell that is
  // finished already. Strength is not compared, hence its fixed `NONE`.
  const rows: [head: string, cell: (person: HePanPerson) => Cell, relation: Markup][] = [
    [qnT('生肖', 'Zodiac'), ({ sx }) => animal(sx), branch(({ yz }) => yz)],
    [
      qnT('日元', 'Day master'),
      ({ dg }) => html`<b class="c">${withElement(dg)}</b>`,
      hpRelCell(
        pairsOf(people, ({ dg }) => dg, ganRel),
        [],
        people,
      ),
    ],
    [
      qnT('夫妻宫', 'Spouse palace'),
      ({ dz }) => html`${big(dz)}${!qnEn() && html`<small>（日支）</small>`}`,
      branch(({ dz }) => dz),
    ],
    [qnT('旺衰', 'Strength'), hpStrength, NONE],
    [
      qnT('五行缺失', 'Missing'),
      ({ lack }) =>
        lack.length
          ? html`${lack.map((e, i) => html`${i > 0 && ' '}${qnT('缺', 'no ')}${wxWord(e)}`)}`
          : qnT('不缺', 'none'),
      alike(({ lack }) => lack),
    ],
    [qnT('最旺五行', 'Strongest'), tops(false), alike(person => hpTops(person))],
    [qnT('最弱五行', 'Weakest'), tops(true), alike(person => hpTops(person, true))],
  ]
  // The cell function runs once for each person, so a row has a head, one cell per person and the
  // relation, in step with the column heads.
  return html`${heading('重 要 参 数', 'KEY FACTS')}${hpTable(
    ['', ...people.map(headOf), relation()],
    rows.map(([head, cell, rel]) => [head, ...people.map(cell), rel]),
    't-rel',
  )}`
}

const group = (person: HePanPerson, e: Wx) =>
  html`<small>${qnT(`（${hpGrp(person, e)}）`, ` (${hpGrp(person, e)})`)}</small>`

/** The share of an element among somebody's characters, in hundredths. */
function shareOf({ wx }: HePanPerson, e: Wx): number {
  // The `|| 1` avoids a division by zero: with no characters counted each share is 0 and not NaN.
  // Shares are rounded one by one and need not add up to 100: counts of 3, 2, 1, 1, 1 give 38, 25,
  // 13, 13, 13, which is 102.
  const all = QN_WX.reduce((sum, other) => sum + wx[other], 0)
  return Math.round((wx[e] / (all || 1)) * 100)
}

export function hpWxTable(people: People): Markup {
  const rows = QN_WX.map(e => [
    html`<b class="c">${wxWord(e)}</b>`,
    ...people.map(person => html`<span class="num">${shareOf(person, e)}%</span>${group(person, e)}`),
  ])
  // The bars repeat the shares of the table as a picture and are therefore hidden from screen
  // readers. A share of 0 is still drawn 1% wide, so that the bar can be seen, while its number
  // says 0%.
  const bars = QN_WX.map(
    e =>
      html`<div><b>${wxWord(e)}</b><p>${people.map(person => {
        const share = shareOf(person, e)
        return html`<span class="k${person.key}"><em>${person.key}</em><i style="width:${Math.max(share, 1)}%;background:${WX_VAR[e]}"></i><span class="num">${share}%</span></span>`
      })}</p></div>`,
  )
  return html`${heading('五 行 对 比', 'FIVE ELEMENTS')}${hpTable(['', ...people.map(headOf)], rows, '')}<div class="hp-bars wx" aria-hidden="true">${bars}</div>
<p class="note">${qnT(
    '按四柱八字（干支各算一个）计；括号内为相对各自日主的十神类别。',
    'Counted over the eight stems and branches; brackets show the Ten Gods group relative to each day master.',
  )}</p>`
}

/**
 * Indexed by the position of a pillar, the same numbering as in `gz`: 0 is the year, 2 the day.
 * The order must not change.
 */
const PILLARS = [
  ['年', 'Year'],
  ['月', 'Month'],
  ['日', 'Day'],
  ['时', 'Hour'],
] as const

export function hpPosTableHtml(people: People): Markup {
  // `posTable` delivers the tags of pairs and of three with each row, so they go straight to
  // `hpRelCell`. A row with `pos` 2 and `kind` "g" is headed 日干, or "Day stem"; any other kind is
  // headed as a branch.
  const rows = posTable(people).map(({ pos, kind, vals, pairs, trio }) => {
    const [zh, en] = PILLARS[pos]!
    const head = kind === 'g' ? qnT(`${zh}干`, `${en} stem`) : qnT(`${zh}支`, `${en} branch`)
    const cells = vals.map(char => (char ? html`<b class="c big">${coloured(char)}</b>` : '—'))
    return [head, ...cells, hpRelCell(pairs, trio, people)]
  })
  return html`${heading('四 柱 参 数', 'PILLAR BY PILLAR')}${hpTable(['', ...people.map(headOf), relation()], rows, 't-rel')}`
}

/** How the elements of two nayin go together; nothing while one is unknown. */
function nayinRel(a: string, b: string): HePanRelTag[] {
  if (!a || !b) return []
  // The last character of a nayin name is its element: 海中金 ends in 金. A `bi` tag is replaced by a
  // new `same` tag, which carries over nothing else from the old one.
  return flow(a.slice(-1) as Wx, b.slice(-1) as Wx).map(tag => (tag.t === 'bi' ? { t: 'same' } : tag))
}

export function hpNayinTable(people: People): Markup {
  const row = (head: string, pos: number) => {
    // A pillar that is not there is looked up as an empty text. An empty name shows as a dash, and
    // `nayinRel` gives no tags for it.
    const name = ({ gz }: HePanPerson) => nayin(gz[pos] ?? '')
    return [head, ...people.map(person => name(person) || '—'), hpRelCell(pairsOf(people, name, nayinRel), [], people)]
  }
  return html`${heading('纳 音 参 数', 'NAYIN')}${hpTable(
    ['', ...people.map(headOf), relation()],
    [row(qnT('年纳音', 'Year'), 0), row(qnT('日纳音', 'Day'), 2)],
    't-rel',
  )}`
}

/** Relations on day pillars first: they weigh most. */
function weightOf(rel: HePanRelation): number {
  // A relation without `ps` has no pairs of pillars to weigh. Otherwise one pair decides: [[0, 0],
  // [2, 2]] weighs 2, [[2, 0]] weighs 1 and [[0, 1]] weighs 0.
  if (!('ps' in rel)) return 0
  if (rel.ps.some(([i, j]) => i === 2 && j === 2)) return 2
  return rel.ps.some(([i, j]) => i === 2 || j === 2) ? 1 : 0
}

function pairRows({ a, b, combos, zhi, gan }: HePanPair): Cell[][] {
  const pair = html`<b>${a}·${b}</b>`
  // Spreading makes a new array, so sorting leaves the match itself as it was. Relations of equal
  // weight keep their order: combos, then branches, then stems.
  const relations = [...combos, ...zhi, ...gan].sort((one, other) => weightOf(other) - weightOf(one))
  // Two people without relations still get a row, with four cells like the others.
  if (!relations.length) return [[pair, NONE, qnT('没有直接的合冲刑害', 'No direct relations'), '']]
  // The pair is named on its first row only, and the rows below belong to it. Relations between
  // both day pillars get the class `core`.
  return relations.map((rel, i) => [
    i ? '' : pair,
    catChip(rel.cat),
    html`<span class="${weightOf(rel) === 2 && 'core'}">${hpLabel(rel)}</span>`,
    where(rel),
  ])
}

function where(rel: HePanRelation): Markup {
  // Without `ps` the branches themselves are listed under each key: 子 and 辰 of A with 申 of B read
  // "A子辰 + B申".
  if (!('ps' in rel))
    return html`<span class="at">${rel.a.k}${rel.a.zs.join('')} + ${rel.b.k}${rel.b.zs.join('')}</span>`
  // In each pair `i` is a pillar of `a` and `j` one of `b`: [2, 0] means the day of `a` and the
  // year of `b`. Swapping them would name the wrong pillars.
  const { a, b, ps } = rel
  return html`${ps.map(([i, j], n) => html`${n > 0 && ' '}<span class="at">${a.k}${hpPosTxt(i)}·${b.k}${hpPosTxt(j)}</span>`)}`
}

/**
 * `pairRows` returns at least one row for a pair, so each pair appears in the table.
 */
export function hpCrossTable({ pairs }: HePanResult): Markup {
  return html`${heading('跨 盘 干 支 关 系', 'ACROSS THE CHARTS', 'hp-cross')}${hpTable(
    [qnT('双方', 'Pair'), qnT('类别', 'Type'), relation(), qnT('柱位', 'Pillars')],
    pairs.flatMap(pairRows),
    't-cross',
  )}`
}

export function hpTrioTable(trio: HePanTrio): Markup {
  // The type is borrowed from the combos, but the groups in `xing` are written out with it too.
  const by = (parts: HePanTrio['combos'][0]['by']) =>
    html`${parts.map(({ k, zh }, i) => html`${i > 0 && ' '}${k}${coloured(zh)}`)}`
  const at = ({ k, ch }: { k: string; ch: string }) => html`${k}${coloured(ch)}`
  const { combos, xing, zhenghe, jiechong, tongguan, wx } = trio
  // Each row has three cells, to fit the heads below. The last row is added whatever the lists
  // hold, so three people without any pattern still get a table. In the buffer and bridge rows
  // `third` is the person who comes between the other two.
  const rows: Cell[][] = [
    ...combos.map(group => [catChip(group.cat), hpLabel(group), by(group.by)]),
    ...xing.map(group => [catChip(group.cat), hpLabel(group), by(group.by)]),
    ...zhenghe.map(({ target, by: [a, b] }) => [
      chip('cl', qnT('争合', 'Contested')),
      html`${at(a)}${qnT('、', ', ')}${at(b)} → ${at(target)}`,
      qnT('两干同合一干', 'two stems combine one'),
    ]),
    ...jiechong.map(({ chong, by: third, hold }) => [
      chip('he', qnT('解冲', 'Buffer')),
      html`${coloured(qnT(chong, chong.replace('相冲', ' clash')))} ← ${at(third)}`,
      html`${third.k}${qnT(' 合住 ', ' holds ')}${at(hold)}`,
    ]),
    ...tongguan.map(({ hi, lo, by: third, e, eh, el }) => [
      chip('he', qnT('通关', 'Bridge')),
      html`${hi}${wxWord(eh)} ↔ ${lo}${wxWord(el)}`,
      html`${third} ${wxWord(e)}`,
    ]),
    [
      chip('nu', qnT('三人合计', 'Combined')),
      html`${qnT('最旺 ', 'Strongest ')}${wxWord(wx.dom)}`,
      wx.lack.length
        ? html`${qnT('缺 ', 'Missing ')}${wx.lack.map((e, i) => html`${i > 0 && ' '}${wxWord(e)}`)}`
        : qnT('五行俱全', 'All five present'),
    ],
  ]
  const heads = [qnT('格局', 'Pattern'), qnT('构成', 'Made of'), qnT('说明', 'Note')]
  return html`${heading('三 人 格 局', 'THE THREE TOGETHER')}${hpTable(heads, rows, 't-three')}`
}
