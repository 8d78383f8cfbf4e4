/** The facts at the head of the result, as texts and markup. */
import { ppNoName } from '../../archive/names.ts'
import { qwRelLabel } from '../../archive/rel_tags.ts'
import { recLunarOf } from '../../archive/summary.ts'
import { html, type Markup } from '../../base/html.ts'
import { hm, ppCorrLab, ppUtcLab, ymd } from '../../calendar/date_text.ts'
import { type DateFace, starSign } from '../../calendar/dates.ts'
import { lunarOf, zodiac } from '../../calendar/lunar.ts'
import { type AnyChart, type PlaceSummary, ppTstIsGz, ppTstPinOf, qwTstOn } from '../../engine/birth_chart.ts'
import type { Gender, NotedPlace } from '../../engine/chart_input.ts'
import type { LuckInfo } from '../../engine/core_types.ts'
import { QN_WX_EN, WX_VAR, type Wx, wxColor } from '../../engine/elements.ts'
import type { LegacyLuck } from '../../engine/legacy_chart.ts'
import { ORDER } from '../../engine/profiles.ts'
import { lunarEn, timeEn } from '../../i18n/en_dates.ts'
import { EN_MONTHS, EN_XZ, EN_ZOD } from '../../i18n/en_names.ts'
import { qnEn, qnT, qwL3 } from '../../i18n/lang.ts'
import { ppPlaceEn } from '../../i18n/place_names.ts'
import { icon } from '../../shell/icons.ts'
import { skippedText } from '../form/date_rules.ts'
import { dayMaster } from '../form/preview_texts.ts'
import { ppFamousView, ppLastInput } from '../state.ts'
import { ppHuLab, ppHuTstTx } from '../unknown_hour.ts'
import type { ElementCounts } from './shown_data.ts'
import { slots } from './slots.ts'

// ---- Who ----

/** The width of a name in Chinese characters; a Latin letter takes half of one. */
function ppNameUnits(name: string): number {
  return Array.from(name).reduce((sum, char) => sum + (char >= '\u2e80' ? 1 : 0.5), 0)
}

/** The size in which a name is set: large, medium or small. */
export function ppNameTier(name: string): 'l' | 'm' | 's' {
  const units = ppNameUnits(name)
  if (units <= 5) return 'l'
  return units <= 8 ? 'm' : 's'
}

/** What the name's button is called. */
export function renameLabel(name: string): string {
  return qwL3('修改名字：', 'Rename: ') + name
}

export interface Titled {
  name: string
  gender: Gender
  dayPillar: string
  /** The relation tag. */
  rel?: string
  /** A famous person's chart, which nobody changes. */
  famous: boolean
}

/** Name, gender, day master and relation of a chart. */
export function ppHeadTitleHtml({ name, gender, dayPillar, rel, famous }: Titled): Markup {
  const shown = name || ppNoName()
  const text = html`<span id="pp-name-t" class="qw-raw">${shown}</span>`
  const master = dayMaster(dayPillar)
  const tag = rel && html`<span class="tag ${rel === '本人' && 'self'}">${qwRelLabel(rel)}</span>`
  return html`<div class="hd-title">
<h2 data-t="${ppNameTier(shown)}">${
    famous
      ? html`<button class="pp-name" data-tap="ppNameTap">${text}</button>`
      : html`<button class="pp-name" data-tap="ppNameTap" aria-label="${renameLabel(shown)}">${text}${icon('pen')}</button>`
  }</h2>
<p class="wx">${sealHtml(gender, famous)}${master && html`<span class="dm" style="background:${wxColor(master.stem)}">${master.name}</span>`}${tag}</p>
</div>`
}

function sealHtml(gender: Gender, famous: boolean): Markup {
  const [seal, word, label] = gender
    ? [qnT('乾', 'M'), '男', qnT('乾男', 'Male')]
    : [qnT('坤', 'F'), '女', qnT('坤女', 'Female')]
  const text = html`${seal}${!qnEn() && html`<small>${word}</small>`}`
  return famous
    ? html`<span class="sex sexseal" role="img" aria-label="${label}">${text}</span>`
    : html`<button class="sex sexseal" data-tap="ppFlipGender" aria-label="${label}${qnT('，点按更改', ', tap to change')}">${text}</button>`
}

// ---- When and where ----

const minute = (face: Readonly<DateFace>) => `${ymd(face)} ${hm(face)}`

/** The row of the clock's time and the birthplace. */
export function solarRowHtml(clock: Readonly<DateFace>, hu: boolean, place: Markup): Markup {
  const time = hu ? `${ymd(clock)} · ${ppHuLab()}` : minute(clock)
  return html`<p class="pp-line">阳历：<b>${time}</b>　·　<span id="pp-born">${place}</span></p>`
}

/** Where a chart was cast for. */
export function bornHtml(place: PlaceSummary | null, np: NotedPlace | undefined): Markup {
  const noted = !place && ppNpLab(np)
  if (noted) return html`${noted}${qnT('（备注）· 按东八区钟表时间', ' (note) · UTC+8 clock time')}`
  if (!place) return html`未知地 · 按东八区钟表时间（UTC+8）`
  const { prov, name, city, dist } = place
  const english = qnEn() && city && (slots.ppFamPlaceEn() || ppPlaceEn(prov, city, dist))
  const region = prov && prov !== name && `${prov} · `
  return html`${english || `${region || ''}${name}`}${ppEstHtml(place)}`
}

/** A birthplace that is kept as a remark; the empty text when there is none. */
export function ppNpLab(np: NotedPlace | undefined): string {
  if (!np?.place) return ''
  const [city, dist] = [np.place, np.dist].map(token => String(token ?? '').split('|')[0]!) as [string, string]
  const region = String(np.prov ?? '').includes('未知') ? '' : String(np.prov ?? '')
  if (qnEn()) return ppPlaceEn(region, city, dist)
  return `${region && region !== city ? `${region} · ` : ''}${city}${dist && `·${dist}`}`
}

/** Says that a city only stands for the device's time zone. */
export function ppEstHtml({ est, prov, city }: Pick<PlaceSummary, 'est' | 'prov' | 'city'>): Markup {
  if (!est) return html``
  const english = (city && ppPlaceEn(prov, city)) || est
  return html` <small>${qnT(`（按${est}估算 · 手机时区）`, `(estimated as ${english} from your phone’s time zone)`)}</small>`
}

/** The lunar date with its animal and the star sign. */
export function lunarHtml(clock: Readonly<DateFace>): Markup {
  const { animal, sign } = signsOf(clock)
  const lunar = recLunarOf(clock)
  const date = lunar && qnT(lunar.zh, lunarEn({ month: lunar.m, day: lunar.d, leap: lunar.leap }))
  // a dot stays with the word before it when the line breaks
  return html`农历：<b>${date || '—'}</b>${qnT(`\u00a0· ${animal}年\u00a0· ${sign}座`, `\u00a0· ${animal}\u00a0· ${sign}`)}`
}

/** Animal and star sign, such as 兔 / 摩羯座. */
export function signsText(clock: Readonly<DateFace>): string {
  const { animal, sign } = signsOf(clock)
  return `${animal} / ${sign}${qnT('座', '')}`
}

function signsOf({ y, m, d }: Readonly<DateFace>): { animal: string; sign: string } {
  const animal = zodiac(lunarOf(y, m, d).year)
  const sign = starSign(m, d).replace('座', '')
  return { animal: qnT(animal, EN_ZOD[animal] ?? animal), sign: qnT(sign, EN_XZ[sign] ?? sign) }
}

/** When the luck pillars begin; nothing for a chart without any. */
export function ppQiyunRowHtml(luck: LuckInfo | LegacyLuck | null, pillars: number): Markup {
  if (!luck || !pillars) return html``
  const { startYear: y, startMonth: m, startDay: d, startSolar: start } = luck
  return qnEn()
    ? html`<p class="pp-line">Luck pillars start: <b>${y}y ${m}m ${d}d</b> after birth${start && ` (about ${EN_MONTHS[start.m - 1]} ${start.y})`}</p>`
    : html`<p class="pp-line">起运：出生后 <b>${y} 年 ${m} 个月 ${d} 天</b>起运${start && `（约 ${start.y} 年 ${start.m} 月）`}</p>`
}

// ---- The elements ----

/** Which elements are many and which are missing, such as 木火偏旺 · 缺水. */
export function ppQiSum(counts: ElementCounts): string {
  const strong = ORDER.filter(wx => counts[wx] >= 3).sort((a, b) => counts[b] - counts[a])
  const none = ORDER.filter(wx => counts[wx] === 0)
  const parts = [
    strong.length && qnT(`${strong.join('')}偏旺`, `${listEn(strong)} strong`),
    none.length && qnT(`缺${none.join('')}`, `no ${listEn(none)}`),
  ].filter(Boolean)
  return parts.join(' · ') || qnT('五行较均衡', 'Fairly balanced')
}

function listEn(elements: readonly Wx[]): string {
  const names = elements.map(wx => QN_WX_EN[wx])
  const last = names.pop()!
  return names.length ? `${names.join(', ')} & ${last}` : last
}

type Texts = readonly [zh: string, en: string]

const QI_HELP: Texts = [
  '按八字本气统计：四柱共八个字（四个天干、四个地支），每个字只看它本身属哪一行，合计 8 个。不含藏干、不分旺衰，只作直观参考；喜忌要看整盘。',
  'Each of the eight characters (4 stems + 4 branches) is counted once by its own element, 8 in total. Hidden stems and seasonal strength are not weighed, so treat it as a quick reference; what helps you depends on the whole chart.',
]
const QI_HELP_HU: Texts = [
  '时辰未知：只统计年、月、日三柱共六个字（三个天干、三个地支），每个字只看它本身属哪一行。不含藏干、不分旺衰，只作直观参考；补上时辰后会按八字重算。',
  'Hour unknown: only the six characters of the year, month and day pillars (3 stems + 3 branches) are counted, each by its own element. Hidden stems and seasonal strength are not weighed; add the birth hour to recount all eight.',
]

/** How often each element occurs. */
export function ppQiHtml(counts: ElementCounts, hu: boolean): Markup {
  const six =
    hu &&
    html`<span class="tag" title="${qnT('时辰未知 · 只计六字', 'Hour unknown: 6 of 8 characters counted')}">${qnT('时辰未知 · 只计六字', '6 of 8')}</span>`
  const help = qnT('什么是八字本气统计', 'How is this counted?')
  return html`<div class="pp-qi wx" role="group" aria-label="${qnT('五行统计（八字本气）', 'Five-element count')}">
<p class="pp-qi-head"><span class="pp-qi-sum pp-line">${qnT('五行：', 'Elements ')}<b>${ppQiSum(counts)}</b></span>${six}<button class="pp-info" data-tap="ppQiHelp" aria-expanded="false" aria-controls="pp-qi-help" aria-label="${help}">${icon('info')}</button></p>
<div class="qi" aria-hidden="true">${ORDER.filter(wx => counts[wx]).map(
    wx => html`<i style="flex-grow:${counts[wx]};background:${WX_VAR[wx]}"></i>`,
  )}</div>
<p class="qis">${ORDER.map(wx => {
    const name = qnT(wx, QN_WX_EN[wx])
    return counts[wx] ? html`<span>${name} <b>${counts[wx]}</b></span>` : html`<s>${name} ${qnT('缺', '0')}</s>`
  })}</p>
<p class="note" id="pp-qi-help" hidden>${qnT(...(hu ? QI_HELP_HU : QI_HELP))}</p>
</div>`
}

// ---- The time that a chart was cast on ----

/** The row of the face that day and hour were read on; nothing without a place. `time` is its text. */
export function ppTstRowHtml(place: PlaceSummary | null, time: string, hu: boolean): Markup {
  if (!place) return html``
  if (place.famClock) return slots.famousClkRowHtml(place, time)
  if (place.clk) return ppClkRowHtml(place, time, hu)
  const offset = (place.mode === 'lmt' ? '地方平时' : ppUtcLab(place.off)) + (place.dst ? '（夏令时）' : '')
  const correction = hu ? '' : ` · 校正${ppCorrLab(place.corrSec ?? Math.round((place.corr ?? 0) * 60), false)}`
  return rowHtml('真太阳时：', time, `（${longitude(place)} · ${offset}${correction}）`)
}

function longitude({ lng, legacy, city }: PlaceSummary): string {
  if (lng !== null) return `${lng < 0 ? '西经' : '东经'}${Math.abs(lng)}°`
  return legacy && city ? qnT('超出内核年份范围', 'outside engine range') : '无经度（未知地）'
}

/** The same for a chart on clock time. */
function ppClkRowHtml(place: PlaceSummary, time: string, hu: boolean): Markup {
  return rowHtml(qnT('钟表时间：', 'Clock time: '), hu ? time : ppClkStr(place, time), ppClkInfo(place, hu))
}

const rowHtml = (label: string, time: string, more: string) =>
  html`<p class="pp-tst"><span class="pp-line">${label}<b>${time}</b></span> <span class="pp-line sub">${more}</span></p>`

/** A clock time as its row shows it: without its date when that stands in the row above. */
export function ppClkStr({ cday }: Pick<PlaceSummary, 'cday'>, time: string): string {
  const [, date, minute] = /^(\d{4}-\d\d-\d\d) (\d\d:\d\d)/.exec(time) ?? []
  if (!date || !minute) return time
  if (cday && cday !== date) return `${date} ${minute}`
  const [h, mi] = minute.split(':').map(Number) as [number, number]
  return qnT(minute, timeEn({ h, mi }))
}

function ppClkInfo({ dst }: Pick<PlaceSummary, 'dst'>, hu: boolean): string {
  return dst && !hu
    ? qnT('（已扣夏令时 · 未做真太阳时校正）', '(DST removed · no true solar time correction)')
    : qnT('（未做真太阳时校正）', '(no true solar time correction)')
}

/** How the pillars of a chart follow the time; nothing where that goes without saying. */
export function ppTstNoteHtml(place: PlaceSummary | null): Markup {
  if (!place || place.famClock) return html``
  if (place.clk) return html`<p>${ppClkNoteTx()}</p>`
  if (place.off === 480 && !place.dst && !place.cross) return html``
  return html`<p>统一按出生地真太阳时排盘：日柱、时柱取出生地真太阳时；年柱、月柱按节气交接的实际时刻判断（换算到出生地时间）。</p>`
}

export function ppClkNoteTx(): string {
  return qnT(
    '按出生地钟表时间排盘（未做真太阳时校正）：日柱、时柱取出生地钟表时间（夏令时按标准时）；年柱、月柱按节气交接的实际时刻判断（换算到出生地时间）。',
    'Charted by local clock time (no true solar time correction): day and hour pillars use the birthplace clock time (standard time during DST); year and month pillars follow the actual moment of the solar-term change (converted to birthplace time).',
  )
}

/** On which clock a chart without a birthplace was cast. */
export function ppNoPlaceTx(place: PlaceSummary | null): string {
  const zone = place && place.off !== 480 ? ppUtcLab(place.off) : ''
  return qnT(
    `缺出生地：现在按${zone ? ` ${zone} ` : '东八区'}钟表时间排，可能有偏差`,
    `Birthplace missing: charted on ${zone || 'UTC+8'} clock time for now, which may be off`,
  )
}

/** How the time of a chart was read when the clocks at its birthplace skipped it. */
export function skippedHtml({ tzid, clock }: AnyChart): Markup {
  const text = skippedText(tzid, clock)
  return text ? html`<p>${text}</p>` : html``
}

/** What a chart without its hour leaves out. `jie`: the month's pillar changed on the day of birth. */
export function ppHuNoteHtml(jie: boolean, clock: boolean): Markup {
  const note = qnT(
    '※ 时辰未知：只排年、月、日三柱，日柱按出生地当天的日历日期取（真太阳时 23:00 换日不适用）；时柱及其十神、藏干、纳音、星运、空亡、命宫、身宫与时柱神煞不出，五行只计六字；大运、胎元不受影响（起运日期按正午估算）。',
    '※ Hour unknown: only the year, month and day pillars are cast. The day pillar follows the birthplace calendar date (the 23:00 true-solar day change does not apply); the hour pillar and what derives from it (ten gods, hidden stems, nayin, life stage, void, life and body palaces, hour-based stars) are omitted and the element count uses six characters. Luck pillars and the conception palace are unaffected (the luck-cycle start date is estimated at noon).',
  )
  const term = qnT(
    '※ 交节当日，月柱按正午取，请确认出生在交节前后。',
    '※ Born on a solar-term day: the month pillar is taken at noon; confirm whether birth was before or after the term.',
  )
  return html`<p class="link">${ppHuTstTx(note, clock)}</p>${jie && html`<p class="link">${term}</p>`}`
}

// ---- The chart's own time basis ----

/** Whether the chart on screen can be put on the other time basis. */
function ppTstSwShow(core: AnyChart): boolean {
  return core.hasLng && !core.legacy && !ppFamousView && !!ppLastInput && !ppLastInput.hu
}

/** The switch between true solar time and clock time for this chart alone. One found from its pillars keeps its own. */
export function ppTstSwHtml(core: AnyChart): Markup {
  if (!ppTstSwShow(core)) return html``
  const on = core.tstMode !== 'clock'
  const fixed = ppTstIsGz(ppLastInput)
  const label = qnT('本盘采用真太阳时', 'True solar time for this chart')
  // the action stands around the switch: a tap on a fixed one tells why
  return html`<span class="pp-sw${fixed && ' fixed'}" data-tap="ppTstChartToggle"><small aria-hidden="true">${qnT('真太阳时', 'Solar time')}</small><button class="switch${on && ' on'}" role="switch" aria-checked="${String(on)}" aria-disabled="${String(fixed)}" aria-label="${label}"></button></span>`
}

/** Says that this chart does not follow the setting for all charts. */
export function ppTstPinNoteHtml(core: AnyChart): Markup {
  if (!core.hasLng || core.legacy || ppFamousView || !ppTstPinOf(ppLastInput)) return html``
  const general = qwTstOn() ? 'solar' : 'clock'
  if (core.tstMode === general) return html``
  const basis = (mode: 'solar' | 'clock') =>
    mode === 'clock' ? qnT('按钟表时间', 'clock time') : qnT('按真太阳时', 'true solar time')
  const why = ppTstIsGz(ppLastInput)
    ? qnT('本盘固定为四柱反推时的口径：', 'Fixed to the setting used when found from the four pillars: ')
    : qnT('本盘单独设置：', 'Set for this chart: ')
  return html`<p>${why}${basis(core.tstMode)}${qnT('（全站默认：', ' (default: ')}${basis(general)}${qnT('）', ')')}</p>`
}
