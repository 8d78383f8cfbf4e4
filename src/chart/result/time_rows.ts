/** What the head of the result says about the time on which a chart was cast. */
import { html, type Markup } from '../../base/html.ts'
import { type AnyChart, type PlaceSummary, ppTstIsGz, ppTstPinOf, qwTstOn } from '../../engine/adapter.ts'
import { qnT } from '../../i18n/lang.ts'
import { skippedText } from '../form/date_rules.ts'
import { ppFamousView, ppLastInput } from '../state.ts'
import { ppCorrLab, ppUtcLab } from '../time_labels.ts'
import { ppHuTstTx } from '../unknown_hour.ts'
import { slots } from './slots.ts'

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
export function ppClkRowHtml(place: PlaceSummary, time: string, hu: boolean): Markup {
  return rowHtml(qnT('钟表时间：', 'Clock time: '), hu ? time : ppClkStr(place, time), ppClkInfo(place, hu))
}

const rowHtml = (label: string, time: string, more: string) =>
  html`<p class="pp-tst"><span class="pp-line">${label}<b>${time}</b></span> <span class="pp-line sub">${more}</span></p>`

/** A clock time as its row shows it: without its date when that stands in the row above. */
export function ppClkStr({ cday }: Pick<PlaceSummary, 'cday'>, time: string): string {
  const [, date, minute] = /^(\d{4}-\d\d-\d\d) (\d\d:\d\d)/.exec(time) ?? []
  if (!date || !minute) return time
  return cday && cday !== date ? `${date} ${minute}` : minute
}

export function ppClkInfo({ dst }: Pick<PlaceSummary, 'dst'>, hu: boolean): string {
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

/** How the time of a chart was read when the clocks at its birthplace skipped it. */
export function skippedHtml({ tzid, clock }: AnyChart): Markup {
  const text = skippedText(tzid, clock)
  return text ? html`<p>${text}</p>` : html``
}

/** What a chart without its hour leaves out. `jie`: the month's pillar changed on the day of birth. */
export function ppHuNoteHtml(jie: boolean, clock: boolean): Markup {
  const note = qnT(
    '※ 时辰未知：只排年、月、日三柱，日柱按出生地当天的日历日期取（真太阳时 23:00 换日不适用）；时柱及其十神、藏干、纳音、星运、空亡、命宫、身宫与时柱神煞不出，五行只计六字；大运、胎元不受影响（起运日期按正午估算）。',
    '※ Hour unknown: only the year, month and day pillars are cast. The day pillar follows the birthplace calendar date (the 23:00 true-solar day change does not apply); the hour pillar and what derives from it (ten gods, hidden stems, nayin, life stage, void, life and body palaces, hour-based stars) are omitted and the element count uses six characters. Luck cycles and the conception palace are unaffected (the luck-cycle start date is estimated at noon).',
  )
  const term = qnT(
    '※ 交节当日，月柱按正午取，请确认出生在交节前后。',
    '※ Born on a solar-term day: the month pillar is taken at noon; confirm whether birth was before or after the term.',
  )
  return html`<p class="link">${ppHuTstTx(note, clock)}</p>${jie && html`<p class="link">${term}</p>`}`
}

// ---- The chart's own time basis ----

/** Whether the chart on screen can be put on the other time basis. */
export function ppTstSwShow(core: AnyChart): boolean {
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
