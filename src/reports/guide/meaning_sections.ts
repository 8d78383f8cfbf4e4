/** Ten gods, stars, palaces and climate in a guide. */
import { html, type Markup } from '../../base/html.ts'
import { ppSsBasis, ppSsName } from '../../chart/stars_card.ts'
import { qwdGz, qwdTag, qwdTb, type TagKind } from '../../documents/kit.ts'
import { tiaoHou } from '../../engine/climate.ts'
import { shiShen, wxOf } from '../../engine/elements.ts'
import { QWShenSha, type ShenShaStar } from '../../engine/stars.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { KB, SS_KB } from '../../terms/glossary.ts'
import { SHISHEN } from '../../terms/ten_gods.ts'
import type { Book } from './book.ts'
import { nayinOf, pillarName, QWD_POS, qwdKb, qwdSsN, qwdWxN, termName } from './words.ts'

/**
 * Explains what actually occurs in the chart: the Ten Gods with their places, the stars with their
 * lookup basis, and the climate stems together with the three palaces. Each section first collects
 * its findings from the chart data and then joins them with glossary texts, so gods and stars that
 * are absent take no space. Only the first n pillars are searched for gods and stars. starsSection
 * can return '' and climateSection has a shorter form for a chart without a date, so the layout
 * depends on the input.
 */
export function godsSection({ data, n, heading }: Book): Markup {
  const { dayGan, gans, zhis, ex } = data
  const comma = qnT('、', ', ')
  // flatMap lets a god that is not in the chart vanish by returning an empty list, while the
  // others return one row wrapped in a list. The rows keep the order of SHISHEN.
  const rows = SHISHEN.flatMap(({ n: god, one, g, bad, q }) => {
    const shown: string[] = []
    const hidden: string[] = []
    for (let i = 0; i < n; i++) {
      const [zh, en] = QWD_POS[i]!
      // The day stem is the self and is skipped here; compared with itself it would put 比肩 in
      // every chart. The stems hidden in the day branch do count.
      if (i !== 2 && shiShen(dayGan, gans[i]!) === god) shown.push(qnT(`${zh}干`, `${en} stem`))
      ex.hide[i]!.forEach((stem, at) => {
        if (ex.hideStar[i]![at] === god) hidden.push(qnT(`${zh}支${zhis[i]}藏${stem}`, `${en} ${zhis[i]} (${stem})`))
      })
    }
    if (!shown.length && !hidden.length) return []
    const places = html`${shown.length > 0 && `${qnT('透 ', 'shown ')}${shown.join(comma)}`}${shown.length > 0 && hidden.length > 0 && html`<br>`}${hidden.length > 0 && `${qnT('藏 ', 'hidden ')}${hidden.join(comma)}`}`
    const more = html`<br><span class="qwd-sub">${q && html`${qnT('六亲：', 'Kin: ')}${q}<br>`}＋ ${g}${bad && `　－ ${bad}`}</span>`
    return [[qwdSsN(god), places, html`${one}${more}`]]
  })
  const heads = [
    qnT('十神', 'Ten God'),
    qnT('在盘', 'Where'),
    qnT('释义 · 六亲（＋ 正面 / － 失衡时）', 'Meaning · kin (+ at its best / − when unbalanced)'),
  ]
  return html`${heading(qnT('十神在盘', 'Ten Gods in this chart'), qnT('透 = 天干可见；藏 = 地支藏干', 'shown = on a stem; hidden = inside a branch'))}${qwdTb(heads, rows, 'rh h', [qnT('84px', '124px'), '150px'])}`
}

/**
 * The position in this list is the sort rank of a tone. A tone not listed would give -1, which
 * starsSection raises to 0, so it sorts with 吉.
 */
const ORDER = ['吉', '中', '凶']
const KIND: Readonly<Record<string, TagKind>> = { 吉: 'he', 中: 'au', 凶: 'cl' }

/**
 * One entry for each star id, however often the star turns up. The sets keep a pillar from being
 * named twice when a star is found there on two bases.
 */
interface Found {
  star: ShenShaStar
  at: Set<string>
  bases: Set<string>
}

export function starsSection({ data, n, heading }: Book): Markup | '' {
  const found = new Map<string, Found>()
  // The first star met with an id supplies the name and tone; later ones only add their pillar and
  // basis.
  data.ex.ssArr.slice(0, n).forEach((stars, i) => {
    for (const star of stars) {
      const known = found.get(star.id) ?? { star, at: new Set(), bases: new Set() }
      found.set(star.id, known)
      known.at.add(pillarName(i))
      known.bases.add(ppSsBasis(star.basis))
    }
  })
  // Must come before heading is called, or a chart without stars would use up a section number.
  if (!found.size) return ''
  const rank = ({ star }: Found) => Math.max(0, ORDER.indexOf(star.tone))
  // The sort is stable, so stars of the same tone stay in the order in which they were found, from
  // the year pillar onwards.
  const entries = Array.from(found.values())
    .sort((a, b) => rank(a) - rank(b))
    .map(({ star, at, bases }) => {
      const name = ppSsName(star)
      const where = `${Array.from(at).join(qnT('、', ', '))}${qnT(' · 查法：', ' · lookup: ')}${Array.from(bases).join(qnT('；', '; '))}`
      return html`<div><b>${name}</b>${qwdTag(qnT(star.tone, QWShenSha.TONE_EN[star.tone]), KIND[star.tone])}<span class="s">${where}</span>${meaningOf(star, name)}</div>`
    })
  const title = heading(
    qnT('神煞释义', 'The stars explained'),
    qnT('按 吉 · 中 · 凶 排列', 'auspicious · neutral · inauspicious'),
  )
  // The heading shares a block with the first two entries, so that it does not stand alone; the
  // remaining ones follow in a second block, which is omitted when there are none.
  return html`<div class="qwd-keep">${title}<div class="qwd-dl">${entries.slice(0, 2)}</div></div>${entries.length > 2 && html`<div class="qwd-dl">${entries.slice(2)}</div>`}<p class="qwd-note">${qnT(
    '神煞是传统里的辅助标记，分量远轻于干支本身；查法与排盘结果页同一套神煞表（含你在设置里选的流派）。',
    'Stars are secondary traditional markers, far lighter than the stems and branches themselves; looked up with the same tables (and your chosen school) as the chart page.',
  )}</p>`
}

/** The text on a star; a label in front that only repeats its name goes. */
function meaningOf({ name }: Pick<ShenShaStar, 'name'>, shown: string): string {
  // In Chinese the star glossary goes before the general one. English looks only in the star
  // glossary; both give '' for an unknown name.
  if (!qnEn()) return (SS_KB.get(name) ?? KB.get(name))?.d ?? ''
  const text = SS_KB.get(name)?.e ?? ''
  // A label is up to 30 characters without a colon, followed by a colon and a space. With no match
  // it stays '', and the text is returned whole.
  const [, label = '', rest = ''] = /^([^:]{1,30}): (.+)$/s.exec(text) ?? []
  // An ending such as " star" is ignored in the comparison. If the text were "Peach Blossom star:
  // charm" and the shown name "Peach Blossom", both would start with "peach blossom" and the
  // result would be "Charm".
  const start = label.replace(/ (day|days|star)$/i, '').toLowerCase()
  // names of stars may carry marks where they can be parted
  const repeats =
    start &&
    shown
      .replace(/\u00ad/g, '')
      .toLowerCase()
      .startsWith(start)
  return repeats ? rest.charAt(0).toUpperCase() + rest.slice(1) : text
}

export function climateSection({ data, state, heading }: Book): Markup {
  const { dayGan, zhis, ex } = data
  // Looked up by the day stem and the month branch, which is index 1. The result is split into
  // single characters below, each printed large; an empty one gives a dash.
  const stems = tiaoHou(dayGan, zhis[1]!)
  const title = qnT('调候用神 · 《穷通宝鉴》', 'Climate stems (Qiongtong Baojian)')
  const climate = html`<div><h3 class="qwd-h3" style="margin-top:10px!important">${title}</h3><p class="qwd-p">${qnT('日主 ', 'Day master ')}${dayGan}${qnT('', ' ')}${qwdWxN(wxOf(dayGan)!)}${qnT('，生于 ', ', born in a ')}${zhis[1]}${qnT(' 月：', ' month: ')}${
    stems ? Array.from(stems, stem => html`<span class="qwd-big">${qwdGz(stem)}</span>`) : '—'
  }</p><p class="qwd-note">${qwdKb('调候用神')}</p></div>`
  // A chart entered as pillars gets the climate part alone, under a shorter heading, and the
  // palaces are not read.
  if (state.type !== 'solar') {
    return html`<div class="qwd-keep">${heading(qnT('调候用神', 'Climate stems'))}${climate}</div>`
  }
  const places = [
    ['胎元', ex.taiYuan],
    ['命宫', ex.mingGong],
    ['身宫', ex.shenGong],
  ] as const
  const rows = places.map(([term, value]) => {
    // Only a value of two characters whose first has an element is treated as a pillar and given
    // its nayin. Anything else is printed as plain text under a dash.
    const known = value.length === 2 && wxOf(value.charAt(0))
    return [
      termName(term),
      known
        ? html`<span class="qwd-gz">${qwdGz(value)}</span><br><span class="qwd-sub">${nayinOf(value)}</span>`
        : html`—<br><b>${value}</b>`,
      qwdKb(term),
    ]
  })
  return html`<div class="qwd-keep">${heading(qnT('宫元与调候', 'Palaces and climate stems'))}<div class="qwd-2c"><div style="flex:1.35">${qwdTb(null, rows, 'rh', [qnT('62px', '126px'), qnT('66px', '96px')])}</div>${climate}</div></div>`
}
