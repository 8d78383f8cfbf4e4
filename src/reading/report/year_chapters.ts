/** The chapters about time: the present year, ten years one by one, the luck pillars. */
import { html, type Markup } from '../../base/html.ts'
import { mod, pillarAt } from '../../calendar/ganzhi.ts'
import { shiShen } from '../../engine/elements.ts'
import { branchTie, type LuckReading, type YearReading } from '../years.ts'
import { chars, dimLine, dot, listed, sec, type Told } from './parts.ts'

const ENDINGS: readonly (readonly [YearReading['zhiRels'][number]['type'], string])[] = [
  ['冲', '相冲——是"动"的一年:位置、节奏、心绪都容易被推着走,主动求变比被动应付更顺。'],
  ['合', '相合——有牵近、有助缘,适合把人和事拉拢成事。'],
  ['害', '相害——亲近处易有些别扭与消耗,留意人事的远近与分寸。'],
]

/** What the year's branch does with those of the chart. */
function yearTies({ zhiRels, zhi, zhiWx }: YearReading): Markup {
  if (!zhiRels.length) return html`今年流年与你命局大体相安,是个把节奏交回自己手里的年份。`
  return html`${ENDINGS.map(([type, ending]) => {
    const met = zhiRels.filter(rel => rel.type === type).map(rel => `${rel.label}支${rel.zhi}`)
    return met.length > 0 && html`今年${zhi}${type === '冲' && dot(zhiWx)}与你${listed(met)}${ending}`
  })}`
}

/** The present luck pillar; none before the first one. */
function currentOf({ read }: Told): LuckReading | undefined {
  const { current } = read.dayun
  return current && !('pre' in current) ? current : undefined
}

/** 捌 */
export function secYears(told: Told): Markup {
  const { words, read } = told
  const { liunian, meta, dayun } = read
  const row = words.lnTheme(liunian.ss)
  const current = currentOf(told)
  const luck = current
    ? html`<p class="bj-p">你当前正行${chars(current.gz)}大运(${current.ss},约${current.startAge}岁起)——这十年的大环境,是今年的底色。</p>`
    : dayun.current && html`<p class="bj-p">你尚未正式起运,早年以本命与家庭荫护为主。</p>`
  return sec(
    '捌',
    `${meta.year} ${liunian.gz} · 流年 + 近十年`,
    '结合当下,看今年与往后十年逐年的风',
    html`<div class="bj-ln-head"><span class="bj-ln-gz serif wx">${chars(liunian.gz)}</span><div><p class="bj-ln-ss">流年十神 · ${liunian.ss}</p><p class="bj-ln-theme serif">${row?.theme || `${liunian.ss}之年`}</p></div></div>
<p class="bj-p">${yearTies(liunian)}</p>
${dimLine('今年可把握', undefined, row?.focus || '把今年的力气投在你擅长、且能积累的事上。')}${dimLine(
  '身体提醒',
  undefined,
  row?.body || `顺着${liunian.gz}年的节奏调养作息,别让自己长期透支。`,
)}
${luck}
${tenYears(told, current)}`,
  )
}

function tenYears({ words, read: { day, meta } }: Told, current: LuckReading | undefined): Markup {
  const { year: now, birthYear } = meta
  // the schedule ends after 24 pillars: those born long ago have outlived it
  const since = current?.startYear
  const inLuck = since !== undefined && now < since + 10
  const first = inLuck ? since : now
  const heading = inLuck && `（${current!.gz}大运 ${first}–${first + 9}）`
  const rows = Array.from({ length: 10 }, (_, i) => {
    const year = first + i
    const pillar = pillarAt(mod(year - 4, 60))
    const god = shiShen(day.gan, pillar.charAt(0))
    const tie = branchTie(day.zhi, pillar.charAt(1))
    const age = birthYear !== null && year >= birthYear && html`<small>${year - birthYear}岁</small>`
    const present = year === now
    return html`<div class="bj-ly${present && ' on'}" role="listitem"${present && html` aria-current="date"`}><span class="bj-ly-y">${year}${age}</span><span class="bj-ly-gz serif wx">${chars(pillar)}</span><span class="bj-ly-ss">${god}${tie && html`<i class="bj-ly-mk">${tie}</i>`}</span><span class="bj-ly-th">${words.lnTheme(god)?.theme || `${god}之年`}${present && '　·今年'}</span></div>`
  })
  return html`<h3 class="bj-subt serif">近十年流年 · 逐年的风${heading}</h3>
<p class="bj-note">流年是每一年的"天气"，配着大运一起看。下面逐年列出当年的十神与主题，<b>冲 / 合 / 害</b>标的是这年与你<b>日柱</b>的牵动——可作那一年用力、处事方向的参考。</p>
<div class="bj-ly-tab" role="list">${rows}</div>`
}

const LUCK_SHOWN = 8

/** 玖 */
export function secLuck(told: Told): Markup {
  const { words, read } = told
  if (!read.dayun.list.length) return html``
  const current = currentOf(told)
  const shown = read.dayun.list.slice(0, LUCK_SHOWN)
  const cells = shown.map(luck => {
    const on = luck === current
    return html`<div class="bj-dy${on && ' on'}" role="listitem"${on && html` aria-current="true"`}><span class="bj-dy-age">${luck.startAge}岁</span>${chars(luck.gz)}<span class="bj-dy-ss">${luck.ss}</span><span class="bj-dy-yr">${luck.startYear}</span></div>`
  })
  return sec(
    '玖',
    '大运 · 长程的风向',
    '十年一段,借势而行',
    html`<p class="bj-p">${words.luckText || '大运是十年一段的大环境气候,顺逆随你的阴阳而定。它不论吉凶,只问:这十年的风往哪吹,你如何借势扬长。'}</p><div class="bj-dy-row wx" role="list">${cells}</div>${current && shown.includes(current) && html`<p class="bj-note">高亮处为你当前所行大运。</p>`}`,
  )
}
