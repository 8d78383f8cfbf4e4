/** The first sections of a guide: pillars, elements, relations, personality, palaces and kin. */
import { html, type Markup } from '../../base/html.ts'
import { hm, hms } from '../../calendar/date_text.ts'
import { type Flow, flowsOf } from '../../chart/result/diagram/diagram_rules.ts'
import { ppQiSum } from '../../chart/result/header_texts.ts'
import { ppSsName } from '../../chart/stars_card.ts'
import { QWDOC_WX, qwdC, qwdGz, qwdTag, qwdTb, qwdUl, type TagKind } from '../../documents/kit.ts'
import { QN_WX, type Wx, wxOf } from '../../engine/elements.ts'
import { HP_GRP_EN } from '../../engine/god_names.ts'
import { wxGroup } from '../../engine/match/lookups.ts'
import { ELEMENTS } from '../../engine/profiles.ts'
import { relationInEnglish, relationsOf } from '../../engine/relations.ts'
import type { ShenShaStar } from '../../engine/stars.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { RELKW } from '../../terms/term_card.ts'
import type { Book } from './book.ts'
import { attributesOf, kinOf, nayinOf, palaceOf, pillarName, qwdKb, qwdSsN, qwdStage, qwdWxN } from './words.ts'

/**
 * Writes the opening sections of a guide from one Book, each function returning the markup of a
 * single section. The pillar count n decides how far the chart is read: with an unknown hour it is
 * 3, and the hour is dashed in the first table and cut from the arrays elsewhere. Each section
 * calls heading once, which also takes the next section number, so calling it a second time or for
 * discarded markup would upset the numbering. Chinese terms stay the lookup keys throughout and
 * are turned into the page language only where they are printed.
 */
type Cell = Markup | string
/**
 * Colours by the tone of a star. The table cells and the legend under the table both go through
 * toned, so they cannot drift apart.
 */
const TONES: Readonly<Record<string, string>> = { 吉: '#24704A', 凶: '#A93226', 中: '#8F6A1F' }
const toned = (tone: string, text: string): Markup => html`<span style="color:${TONES[tone]}">${text}</span>`

// ---- The four pillars ----

export function pillarsSection({ data, state, n, heading }: Book): Markup {
  const { gans, zhis, ex } = data
  // Builds one table line with four cells whatever n is, so the columns stay aligned. The callback
  // runs only for i < n; with n = 3 the hour cell is a dash and cell(3) is not called, which is
  // what lets the callbacks below use non-null assertions. Column 2, the day pillar, gets its own
  // class.
  const row = (label: string, cell: (i: number) => Cell, cls = '') =>
    html`<tr${cls && html` class="${cls}"`}><th scope="row">${label}</th>${[0, 1, 2, 3].map(
      i => html`<td${i === 2 && html` class="dz"`}>${i < n ? cell(i) : '—'}</td>`,
    )}</tr>`
  const big = (char: string) => html`<span class="g">${qwdGz(char)}</span>`
  // Hidden stems and their gods are two parallel lists, paired by position, so both must keep the
  // same order and length for each pillar.
  const hidden = (i: number) =>
    html`${ex.hide[i]!.map(
      (stem, at) =>
        html`<span class="hidden-stem"><b style="color:${qwdC(stem, true)}">${stem}</b>${qwdSsN(ex.hideStar[i]![at]!)}</span>`,
    )}`
  const stars = (list: readonly ShenShaStar[]) =>
    list.length ? html`<span class="ss">${list.map(star => toned(star.tone, ppSsName(star)))}</span>` : '—'
  // so that the note below stays on the page; an unknown hour has taken some lines above
  const full = ex.ssArr.slice(0, n).some(({ length }) => length > (n < 4 ? 4 : qnT(8, 6)))
  // The parts of the birth date shown under the four headings, in pillar order: year, month, day,
  // hour. Month and day are passed to hms as if they were hour and minute, to be formatted like
  // the parts of a clock time; the seconds are cut off again. Without a birth date this is false
  // and the headings carry no date part.
  const part = state.type === 'solar' && [
    String(state.solar.y),
    ...hms({ h: state.solar.m, mi: state.solar.d, s: 0 }).split(':').slice(0, 2),
    n < 4 ? '—' : hm(state.solar),
  ]
  const heads = [0, 1, 2, 3].map(
    i =>
      html`<th scope="col"${i === 2 && html` class="dz"`}>${pillarName(i)}${i >= n && qnT('（未知）', ' (unknown)')}<small>${palaceOf('gong', i)}${part && ` · ${part[i]}`}</small></th>`,
  )
  return html`${heading(qnT('四柱总表', 'The four pillars'), qnT('日柱为本人', 'the day pillar is you'))}<div class="qwd-leaf"><table class="qwd-pil${full && ' full'}"><thead><tr><th class="c"></th>${heads}</tr></thead><tbody>${[
    row(qnT('主星', 'Main star'), i => qwdSsN(ex.mainStar[i]!)),
    row(qnT('天干', 'Stem'), i => big(gans[i]!), 'big'),
    row(qnT('地支', 'Branch'), i => big(zhis[i]!), 'big'),
    row(qnT('藏干', 'Hidden'), hidden),
    row(qnT('星运', 'Stage'), i => qwdStage(ex.xingYun[i]!)),
    row(qnT('自坐', 'Self-seat'), i => qwdStage(ex.ziZuo[i]!)),
    row(qnT('空亡', 'Void'), i => ex.kong[i]!),
    row(qnT('纳音', 'Nayin'), i => nayinOf(data.gz4[i]!)),
    row(qnT('神煞', 'Stars'), i => stars(ex.ssArr[i] ?? [])),
  ]}</tbody></table></div><p class="qwd-note">${qnT(
    '主星：各柱天干对日主的十神（日柱为本人）。藏干后为该藏干的十神。神煞颜色：',
    'Main star: each stem’s Ten God relative to the day master. After each hidden stem: its Ten God. Star colours: ',
  )}${toned('吉', qnT('吉', 'auspicious'))} · ${toned('中', qnT('中', 'neutral'))} · ${toned('凶', qnT('凶', 'inauspicious'))}${qnT('（传统分类，仅供参考）', ' (traditional labels)')}</p>`
}

// ---- Elements ----

export function elementsSection({ data, n, heading }: Book): Markup {
  const { dayGan, ex } = data
  const day = wxOf(dayGan)!
  // The fallback to 1 avoids a division by zero should all counts be 0; the bars then have width 0
  // instead of NaN.
  const total = QN_WX.reduce((sum, wx) => sum + ex.cnt[wx], 0) || 1
  const cells = QN_WX.map(wx => {
    const count = ex.cnt[wx]
    const group = wxGroup(day, wx)
    // Three outcomes: 0 is marked missing, 3 or more strong, and 1 or 2 get no label because the
    // expression is then false. The limit of 3 is the same for six characters as for eight.
    const state =
      count === 0
        ? html` · <span class="qwd-red">${qnT('缺', 'missing')}</span>`
        : count >= 3 && qnT(' · 偏旺', ' · strong')
    // Share of the counted characters: 3 of 8 is 37.5 and gives 38%, 2 of 6 gives 33%. Each bar is
    // rounded by itself, so the five need not add up to exactly 100.
    const width = Math.round((count / total) * 100)
    return html`<div><b style="color:${QWDOC_WX[wx]}">${qwdWxN(wx)}</b><span class="n">${count}</span><div class="bar"><i style="width:${width}%;background:${QWDOC_WX[wx]}"></i></div><div class="st">${qnT(group, HP_GRP_EN[group])}${state}</div></div>`
  })
  const title = heading(
    qnT('五行气象', 'Element balance'),
    n < 4 ? qnT('按六个字计', 'six characters') : qnT('按八个字计', 'eight characters'),
  )
  return html`<div class="qwd-keep">${title}<div class="qwd-wx">${cells}</div>
<p class="qwd-p">${qnT('总评：', 'Summary: ')}${ppQiSum(ex.cnt)}${qnT('。日主 ', '. Day master ')}${dayGan}${qnT('', ' ')}${qwdWxN(day)}${qnT(
    '；每格下方小字是这一行相对日主的十神类别。',
    '; the small label under each element is its Ten Gods group relative to the day master.',
  )}</p>
<p class="qwd-note">${qnT(
    '统计口径：四柱干支各计一个（时辰未知只计年、月、日六个字），只看本气，不含藏干、不分旺衰。',
    'Method: each stem and branch of the pillars counts once (six characters when the birth hour is unknown); main element only, hidden stems and seasonal strength are not weighted.',
  )}</p></div>`
}

// ---- Relations ----

const RELATIONS_EN: Readonly<Record<string, string>> = {
  三合: 'Trine',
  半合: 'Half combination',
  六合: 'Six Harmonies',
  合化: 'Stem combination',
  自刑: 'Self-punishment',
  相刑: 'Punishment',
  相冲: 'Clash',
  相害: 'Harm',
  相破: 'Break',
  暗合: 'Hidden combination',
  盖头: 'Covered head',
  截脚: 'Cut foot',
  三会: 'Directional frame',
}

/**
 * Chooses the tag colour from the Chinese text, so it must get the untranslated one. 盖头 and 截脚 are
 * tested first, since they contain neither 合 nor 会 and would otherwise end up with the clashes.
 * 子丑六合化土 contains 合 and becomes 'he'; whatever matches nothing, such as 相刑 or 相害, becomes 'cl'.
 */
function relationKind(text: string): TagKind {
  if (/盖头|截脚/.test(text)) return 'nu'
  return /[合会]/.test(text) ? 'he' : 'cl'
}

export function relationsSection({ data, n, heading }: Book): Markup {
  // Stems and branches are cut to n before the search, so an unknown hour takes part in no
  // relation.
  const { zhi, gan, zhu } = relationsOf(data.gans.slice(0, n), data.zhis.slice(0, n))
  const tags = (texts: readonly string[]) =>
    texts.length
      ? html`${texts.map(text => qwdTag(qnT(text, relationInEnglish(text)), relationKind(text)))}`
      : html`<span class="qwd-sub">${qnT('无', 'none')}</span>`
  // The kinds are worked out from all three lists together. A text counts for one word only, the
  // first in RELKW that it contains, so the order of RELKW decides between overlapping words.
  // Filtering RELKW and not the texts lists a kind once, however many texts share it.
  const all = [...zhi, ...gan, ...zhu]
  // 会 stands for 三会, and a chip such as 子丑六合化土 for 六合 alone
  const kinds = RELKW.filter(word => all.some(text => RELKW.find(known => text.includes(known)) === word)).map(word =>
    word === '会' ? '三会' : word,
  )
  const rows = [
    [qnT('地支', 'Branches'), tags(zhi)],
    [qnT('天干', 'Stems'), tags(gan)],
    [qnT('整柱', 'Whole pillar'), tags(zhu)],
  ]
  // Kinds without a glossary text are dropped, and with none left the whole list of explanations
  // is omitted. A kind that has no entry in RELATIONS_EN keeps its Chinese name in English.
  const explained = kinds.filter(qwdKb)
  const title = heading(qnT('干支关系', 'Stem and branch relations'), qnT('盘内各柱之间', 'within the chart'))
  return html`${title}${qwdTb(null, rows, 'rh k', [qnT('72px', '108px'), ''])}${
    explained.length > 0 &&
    html`<div class="qwd-dl">${explained.map(kind => html`<div><b>${qnT(kind, RELATIONS_EN[kind] ?? kind)}</b>${qwdKb(kind)}</div>`)}</div>`
  }`
}

// ---- Personality ----

/** The texts on the elements are Chinese; the page puts them into its language. */
export function personalitySection({ data, heading }: Book): Markup {
  const { dom, weak } = data.ex
  const [most, least] = [ELEMENTS[dom], ELEMENTS[weak]]
  const name = (wx: Wx) => html`<span style="color:${QWDOC_WX[wx]}">${qwdWxN(wx)}</span>`
  // Taken apart by position, so attributesOf has to return the values in this order. They describe
  // the strongest element, although their table is printed in the second column, beneath the
  // advice for the weakest.
  const [season, direction, hue, organ, emotion] = attributesOf(dom)
  const rows = [
    [qnT('季 · 方', 'Season · direction'), `${season} · ${direction}`],
    [qnT('色 · 脏', 'Colour · organ'), `${hue} · ${organ}`],
    [qnT('志', 'Emotion'), emotion!],
  ]
  const title = heading(
    qnT('五行人格', 'Element personality'),
    qnT('以最旺与最弱的一行来看', 'from the strongest and weakest elements'),
  )
  return html`<div class="qwd-keep">${title}<div class="qwd-2c"><div><h3 class="qwd-h3">${name(dom)}　${qnT(`偏旺 · ${most.role}（${most.virtue}）`, `Strongest · ${most.roleEn}`)}</h3><p class="qwd-p">${most.portrait}</p><p class="qwd-note">${qnT('天赋', 'Gifts')}</p>${qwdUl(most.pros)}<p class="qwd-note">${qnT('需留意', 'Watch for')}</p>${qwdUl(most.works)}</div>
<div><h3 class="qwd-h3">${name(weak)}　${qnT(`偏弱 · ${least.role}`, `Weakest · ${least.roleEn}`)}</h3><p class="qwd-p"><span>${qnT('可滋养：', 'To nourish it: ')}</span><span>${least.nourish}</span></p><h3 class="qwd-h3" style="margin-top:22px!important">${qnT(`「${dom}」的五行属性`, `${qwdWxN(dom)} attributes`)}</h3>${qwdTb(null, rows, 'rh k', [qnT('92px', '150px'), ''])}</div></div></div>`
}

// ---- Palaces, kin and flow ----

const VERB_EN: Readonly<Record<Flow['verb'], string>> = { 生: 'feeds', 克: 'controls', 助: 'helps' }
/**
 * The colours must agree with the legend written out at the end of palacesSection. Both verb
 * tables are typed over Flow['verb'], so a new verb does not compile until each has an entry for
 * it.
 */
const FLOW_KIND: Readonly<Record<Flow['verb'], TagKind>> = { 生: 'he', 克: 'cl', 助: 'nu' }

export function palacesSection({ data, n, heading }: Book): Markup {
  const { gans, zhis, gender, ex, gz4 } = data
  const [stems, branches] = [gans.slice(0, n), zhis.slice(0, n)]
  const sub = (text: string) => html`<br><span class="qwd-sub">${text}</span>`
  // Rows come from the shortened stems, so an unknown hour has no row here, unlike the dashed
  // column in pillarsSection.
  const rows = stems.map((_, i) => {
    // The stem is read by its main star, the branch by the god of its first hidden stem alone. The
    // subtitle promises the main stem, so the main one has to come first in hideStar. Gender goes
    // into kinOf for both, and a truthy value means male, as the subtitle shows.
    const [above, below] = [ex.mainStar[i]!, ex.hideStar[i]![0]!]
    return [
      pillarName(i),
      html`<span class="qwd-gz">${qwdGz(gz4[i]!)}</span>`,
      html`${palaceOf('gong', i)}${sub(`${palaceOf('shi', i)} · ${palaceOf('ren', i)}`)}`,
      html`${qwdSsN(above)}${sub(kinOf(above, gender))}`,
      html`${qwdSsN(below)}${sub(kinOf(below, gender))}`,
    ]
  })
  const heads = [
    qnT('柱', 'Pillar'),
    qnT('干支', 'Stem-branch'),
    qnT('宫位 · 时段 · 人际', 'Palace · period · people'),
    qnT('天干十神 · 六亲', 'Stem: Ten God · kin'),
    qnT('地支十神 · 六亲', 'Branch: Ten God · kin'),
  ]
  const subtitle = qnEn()
    ? `Ten Gods to kin, branches by main stem, ${gender ? 'male' : 'female'} chart`
    : `依「十神配六亲」，地支按本气，本盘按${gender ? '男命' : '女命'}`
  // Gets the shortened lists too, so no flow to or from an unknown hour is reported.
  const flows = flowsOf(stems, branches)
  // Chinese joins the three parts without spaces, as in 甲生丙; English translates only the verb and
  // leaves both ends as they are, as in 甲 feeds 丙.
  const tags = (list: readonly Flow[]) =>
    html`${list.map(({ from, verb, to }) => qwdTag(qnT(from + verb + to, `${from} ${VERB_EN[verb]} ${to}`), FLOW_KIND[verb]))}`
  const flowRows = [
    [qnT('天干相邻', 'Adjacent stems'), tags(flows.stems)],
    [qnT('地支相邻', 'Adjacent branches'), tags(flows.branches)],
    [qnT('同柱干支', 'Within each pillar'), tags(flows.pillars)],
  ]
  return html`${heading(qnT('宫位 · 六亲 · 气的流通', 'Palaces, kin and flow'), subtitle)}${qwdTb(heads, rows, 'rh k h', ['64px', qnT('76px', '96px')])}<div class="qwd-keep"><h3 class="qwd-h3">${qnT('气的流通（相邻生克）', 'Flow between neighbours')}</h3>${qwdTb(null, flowRows, 'rh k', [qnT('92px', '150px'), ''])}<p class="qwd-note">${qnT(
    '绿 = 相生 · 红 = 相克 · 灰 = 同类相助。气顺（生、助）则通，受克则滞——传统看法，仅供参考。',
    'Green = feeds · red = controls · grey = helps (same element). Flow (feeding, helping) runs smoothly; control holds it back — a traditional view, for reference.',
  )}</p></div>`
}
