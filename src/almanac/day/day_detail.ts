/** What the almanac says of the selected day. */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { two } from '../../base/text.ts'
import { oneStopEach } from '../../base/walk.ts'
import { type AlmanacDay, almanacDay, cnYear, isoWeek, type Luck } from '../../calendar/almanac/day.ts'
import { type Day, localDay, sameDay, weekdayName } from '../../calendar/dates.ts'
import { dayName, monthName } from '../../calendar/lunar.ts'
import { type SolarTermEntry, termEn } from '../../calendar/terms.ts'
import { ppPrefillDate } from '../../chart/form/prefill.ts'
import { ppGZPaintHtml } from '../../chart/pillar_markup.ts'
import { wxColor } from '../../engine/elements.ts'
import { qwDeviceSouth } from '../../engine/hemisphere.ts'
import { dayEn, lunarEn } from '../../i18n/en_dates.ts'
import { EN_WD, EN_ZOD } from '../../i18n/en_names.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { appToast } from '../../shell/toast.ts'
import { TERMS } from '../../terms/keys.ts'
import { hlHolName, hlHolOn } from '../holidays/holidays.ts'
import { HL_JI, selectedDay } from '../month/month.ts'

/** A term that explains itself, where the glossary knows it. */
function kb(term: string, shown: string | Markup = term): Markup {
  // `term` is the key in the glossary and `shown` what stands on the page; they may differ, as
  // where 宜 opens the entry 宜忌. An unknown term becomes plain markup without a button.
  if (!TERMS.has(term)) return html`${shown}`
  return html`<button class="kb" data-tap="showKB" data-term="${term}">${shown}</button>`
}

/** The day that is shown, and which of its long lists are shown in full: they stay so when the hour changes. */
let drawn: Day | null = null
const full = new Set<string>()

/** Draws the detail of a day. */
export function renderHuangLi(day: Day): void {
  // Has to compare before `drawn` is overwritten. Another day starts with its lists short again.
  if (!drawn || !sameDay(day, drawn)) full.clear()
  drawn = day
  const facts = almanacDay(day.y, day.m, day.d)
  const body = byId('hl-body')!
  setHtml(
    body,
    html`${head(day, facts)}${activities(facts)}${boxes(facts)}${hours(day, facts)}${gods(facts)}
    <p class="note foot">${qnT(`黄帝纪元 ${cnYear(day.y + 2697)} 年`, `Huangdi era, year ${day.y + 2697}`)}</p>
    <button class="btn wide" data-tap="hlGoPaiPan">用这一天排盘</button>
    <p class="note">黄历源自传统择吉民俗（与排盘同一历法引擎，离线计算），各家通书在吉凶神名目上略有流派差异。内容为文化学习参考，不构成行动建议。</p>`,
  )
  oneStopEach(body)
}

/**
 * Here `day` is the calendar date; the day pillar, which has the same name in the facts, goes by
 * `pillar`.
 */
function head(day: Day, { lunar, year, month, day: pillar, yearAnimal, terms }: AlmanacDay): Markup {
  const weekday = weekdayName(day)
  const week = isoWeek(day.y, day.m, day.d)
  const [y, m, d] = [year, month, pillar].map(ppGZPaintHtml)
  const line = qnEn()
    ? html`Year ${y} · Month ${m} · Day ${d} · ${EN_ZOD[yearAnimal]} · ${EN_WD[weekday]} · week ${week}`
    : html`${y}年 ${m}月 ${d}日 · 属${yearAnimal} · 周${weekday} · 第${week}周`
  const span = ({ name, m, d }: SolarTermEntry) =>
    qnT(`${name}（${two(m)}-${two(d)}）`, `${termEn(name)} (${dayEn({ m, d })})`)
  const holidays = hlHolOn(day.y, day.m, day.d)
  // the same moment can have another date here; by the clock of now, for China's own was another one in some years
  const elsewhere = new Date().getTimezoneOffset() !== -480
  return html`<h2 class="hl-date">${qnT(
    `${monthName(lunar.month, lunar.leap)}月${dayName(lunar.day)}`,
    `Lunar ${lunarEn(lunar)}`,
  )}</h2>
    <p class="hl-line wx num">${line}${sameDay(day, localDay()) && html`\u3000<span class="link">今天</span>`}</p>
    <p class="hl-line soft num">${qnT('节气：', 'Solar terms: ')}${terms.map(span).join(qnT('～ ', ' – '))}${elsewhere && qnT('，中国日期', ', dates in China')}</p>
    ${
      holidays.length > 0 &&
      html`<p class="pills">${holidays.map(
        ({ off, zh, en, rg }) => html`<span class="pill${!off && ' work'}">${qnT(zh, en)} · ${hlHolName(rg)}</span>`,
      )}</p>`
    }`
}

/** Stands in the place of an empty list. */
const NONE = html`<span class="soft">无</span>`

/** A longer list first shows only what people ask for. */
const LONG = 24

function activities({ yi, ji, pengzu }: AlmanacDay): Markup {
  const row = (label: string, cls: string, names: readonly string[]) => {
    // Exactly 24 names are still shown in full; 25 are shortened, unless the list has been opened
    // for this day.
    const short = names.length > LONG && !full.has(label)
    // Names outside HL_JI are only marked, not left out. The whole list is in the page, so hlAll
    // can show it by taking off the class `short`, without drawing again.
    const item = (name: string) => html`<span${short && !HL_JI.includes(name) && html` class="more"`}>${name}</span>`
    return html`<div class="does${short && ' short'}"><div class="${cls}">${kb('宜忌', label)}</div><p>${
      names.length ? names.map(item) : NONE
    }${short && html`<button class="link" data-tap="hlAll" data-list="${label}">${qnT(`共 ${names.length} 项`, `All ${names.length}`)}</button>`}</p></div>`
  }
  return html`<div class="card pad">${row('宜', 'yi', yi)}${row('忌', 'ji', ji)}</div>${
    (ji.includes('求医') || pengzu[1].includes('服药')) && html`<p class="note">生病照常就医吃药，不必看日子。</p>`
  }${qwDeviceSouth() && html`<p class="note">黄历宜忌按通书体系，以北半球月建为准。</p>`}`
}

const luckClass = (luck: Luck) => (luck === '吉' ? 'yi' : 'ji')

function boxes({ nayin, dayAnimal, clash, god, officer }: AlmanacDay): Markup {
  // `title` is the heading and `term` the glossary entry behind it: 五行 leads to 纳音, and 建除 to
  // 建除十二神.
  const box = (title: string, term: string, value: Markup, note: Markup) =>
    html`<div><h2>${kb(term, title)}</h2><b>${value}</b>${note}</div>`
  const against = qnEn() ? `${EN_ZOD[dayAnimal]} / ${EN_ZOD[clash.animal]}` : `${dayAnimal}日冲${clash.animal}`
  return html`<div class="card boxes" data-walk="1">${box(qnT('五行', 'Element'), '纳音', kb(nayin), html`<small>日柱纳音</small>`)}${box(
    '冲煞',
    '冲煞',
    html`${against}`,
    html`<small>${clash.pillar} · ${qnT(`煞${clash.side}`, `sha in the ${sideEn(clash.side)}`)}</small>`,
  )}${box('值神', '值神', kb(god.name), html`<small class="${luckClass(god.luck)}">${qnT(`${god.road} · ${god.luck}`, `${god.road === '黄道' ? 'Bright' : 'Dark'} path`)}</small>`)}${box(
    '建除',
    '建除十二神',
    kb(`${officer}日`),
    html`<small>十二神轮值</small>`,
  )}</div>`
}

/** When a double hour begins: 子 at 23. */
const hourFrom = (i: number) => (2 * i + 23) % 24

function hours(day: Day, facts: AlmanacDay): Markup {
  // Adding an hour before halving puts 23:00 and the hour after midnight into the same cell: 23
  // gives 0, 0 gives 0, 1 gives 1 and 13 gives 7. On another day, -1 matches no cell. The clock is
  // read while drawing, so the mark moves only when the day is drawn again.
  const present = sameDay(day, localDay()) ? Math.floor(((new Date().getHours() + 1) % 24) / 2) : -1
  // The index carries the time: facts.hours has to begin with 子, for hourFrom and `present` both
  // count from there. Pillar and luck go into data attributes, from which hlHour makes its
  // message.
  const cell = ({ pillar, luck }: AlmanacDay['hours'][number], i: number) => {
    const char = (text: string) => html`<i style="color:${wxColor(text)}">${text}</i>`
    return html`<button${i === present && html` class="now"`} data-tap="hlHour" data-i="${i}" data-gz="${pillar}" data-luck="${luck}">${Array.from(pillar, char)}<em class="${luckClass(luck)}">${luck}</em><small>${i === present ? '此刻' : html`${hourFrom(i)}${qnT(html`<span>时</span>`, html``)}`}</small></button>`
  }
  return html`<h2 class="cap">时 辰 宜 忌</h2>
    <div class="card hours wx" data-walk="1">${facts.hours.map(cell)}</div>
    <p class="note">数字为起始时间，每格两小时；轻点任一格查看完整区间</p>`
}

function gods({ good, bad, fetus, pengzu, mansion, joy, fortune, wealth }: AlmanacDay): Markup {
  // `term` is needed only where the heading is not itself the key in the glossary, as 今日胎神 with
  // 胎神.
  const row = (title: string, text: string | Markup | Markup[], term = title) =>
    html`<div><h3>${kb(term, title)}</h3><p>${text}</p></div>`
  // each is a text of its own, for as such it is translated; the glossary's 孤辰 is a star of charts, not this god
  const god = (name: string) => html`<span>${name === '孤辰' ? name : kb(name)}</span>`
  const list = (names: readonly string[]) =>
    names.length ? names.map((name, i) => html`${i > 0 && '\u3000'}${god(name)}`) : NONE
  // sideEn turns each character into its letter and then reverses them, for Chinese names west
  // before south: 西南 gives W and S, hence SW.
  const side = (zh: string, en: string, where: string) => qnT(`${zh} ${where}`, `${en} ${sideEn(where)}`)
  return html`<h2 class="cap">今 日 神 煞 详 览</h2>
    <div class="card gods" data-walk="1">${row('吉神宜趋', list(good))}${row('凶神宜忌', list(bad))}${row(
      '今日胎神',
      qnT(fetus, fetusEn(fetus)),
      '胎神',
    )}${row('彭祖百忌', html`<span>${pengzu[0]}</span>${qnT('；', '; ')}<span>${pengzu[1]}</span>`)}${row(
      '二十八星宿',
      html`${kb(`${mansion.name.charAt(0)}宿`, `${mansion.name}宿`)} · <span>${mansion.luck}</span>`,
    )}${row(
      '吉神方位',
      [side('喜神', 'Joy', joy), side('福神', 'Fortune', fortune), side('财神', 'Wealth', wealth)].join('\u3000'),
    )}</div>`
}

/**
 * Has to agree with the pattern in fetusEn: a place that is only here is not found, and one that
 * is only in the pattern leaves a gap in the English list.
 */
const PLACES: Readonly<Record<string, string>> = {
  ...{ 大门: 'front gate', 门: 'door', 房: 'bedroom', 床: 'bed', 厨: 'kitchen', 灶: 'stove', 炉: 'hearth' },
  ...{ 仓库: 'storeroom', 碓: 'mortar', 磨: 'mill', 厕: 'privy', 鸡栖: 'hen roost', 栖: 'hen roost' },
}

/** 仓库炉 外西南 is storeroom, hearth; outside, SW. */
function fetusEn(text: string): string {
  // Runs in Chinese too, since both arguments of qnT are worked out before the call. The defaults
  // keep a text without a second part from failing.
  const [things = '', where = ''] = text.split(' ')
  // The places of two characters stand as wholes in the pattern; otherwise 大门 would be found as 门
  // and become "door". Where nothing matches, the list is empty.
  const places = things.match(/大门|仓库|鸡栖|[门房床厨灶炉碓磨厕栖]/g) ?? []
  // Strips what is not a direction: 外正南 leaves 南, hence S, and 房内北 leaves 北. Characters other than
  // the four directions vanish in sideEn.
  const side = sideEn(where.replace(/^房内|^外|正/g, ''))
  // Only a leading 外 means outside; everything else counts as indoors. "厨灶炉 外正南" becomes "kitchen,
  // stove, hearth; outside, S". Without a direction the last comma goes too.
  return `${places.map(place => PLACES[place]).join(', ')}; ${where.startsWith('外') ? 'outside' : 'indoors'}${side && `, ${side}`}`
}

/** 西南 is SW. */
const sideEn = (side: string) =>
  Array.from(side, char => 'ENWS'.charAt('东北西南'.indexOf(char)))
    .reverse()
    .join('')

actions('tap', {
  // Takes the day from the calendar's selection, not from `drawn`.
  hlGoPaiPan: () => ppPrefillDate(selectedDay()),
  /** Shows a long list in full. */
  hlAll(el) {
    // Both steps are needed: the set keeps the list open when the same day is drawn again, and
    // removing the class opens it now.
    full.add(el.dataset.list!)
    el.closest('.does')?.classList.remove('short')
  },
  hlHour({ dataset }) {
    const from = hourFrom(Number(dataset.i))
    // The end wraps at midnight: cell 0 begins at 23 and reads 23–01, while cell 7 reads 13–15.
    const range = `${two(from)}–${two((from + 2) % 24)}`
    const { gz = '', luck = '' } = dataset
    appToast(qnT(`${gz}时 ${range}点 · ${luck}`, `${gz} hour ${range} · ${luck === '吉' ? 'good' : 'bad'}`))
  },
})
