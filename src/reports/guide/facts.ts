/** Who a guide is about: birth, place, calendar, and what has to be known about how the chart was cast. */
import { recLunarOf } from '../../archive/summary.ts'
import { guard } from '../../base/guard.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { hm, hms, ppCorrLab, ppUtcLab, ymd } from '../../calendar/date_text.ts'
import { type DateFace, starSign } from '../../calendar/dates.ts'
import { lunarOf, zodiac } from '../../calendar/lunar.ts'
import { termEn } from '../../calendar/terms.ts'
import {
  bornHtml,
  ppClkNoteTx,
  ppEstHtml,
  ppHuNoteHtml,
  ppNoPlaceTx,
  ppQiyunRowHtml,
  ppTstRowHtml,
} from '../../chart/result/header_texts.ts'
import type { ResultRenderState, ShownChartData } from '../../chart/result/shown_data.ts'
import { slots } from '../../chart/result/slots.ts'
import { ppLastInput } from '../../chart/state.ts'
import { ppHuJieDay, ppHuLab } from '../../chart/unknown_hour.ts'
import { QWDOC_WXT, qwdTag } from '../../documents/kit.ts'
import { qwdFit } from '../../documents/measure.ts'
import { wxOf } from '../../engine/elements.ts'
import { ppRecNoPlace } from '../../engine/record_input.ts'
import { lunarEn } from '../../i18n/en_dates.ts'
import { EN_XZ, EN_ZOD } from '../../i18n/en_names.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { ppPlaceEn } from '../../i18n/place_names.ts'
import { qnRaw } from '../../i18n/raw.ts'
import { qwdWxN } from './words.ts'

/**
 * Builds the block that says whose chart it is: the name with its tags, a list of labelled facts,
 * and notes on how the chart was cast. A chart with a birth date goes through datedFacts and
 * notesOn, while one entered as pillars shows just the pillars and one fixed note. Several texts
 * are read out of the markup of the result page and stripped of their labels, so that the guide
 * words them the same way. Facts and notes that come out empty are filtered at the end, so the
 * helpers may return '' for something that does not apply. The basis of the chart also depends on
 * the shared ppLastInput, which must belong to the same chart as the state passed in.
 */
type Dated = Extract<ResultRenderState, { type: 'solar' }>
/**
 * The optional 'raw' makes factHtml hand the whole text to qnRaw instead of splitting it into
 * parts; the birthplace uses it.
 */
type Fact = readonly [label: string, text: string, raw?: 'raw']

/**
 * Parses the markup in a template element, whose content stays inert: scripts do not run and
 * images do not load. Without a selector the whole content is one text, otherwise there is one per
 * match. Runs of white space shrink to a single space, and empty texts are dropped.
 */
const textIn = (markup: Markup, selector = ''): string[] => {
  const page = document.createElement('template')
  setHtml(page, markup)
  const parts = selector ? Array.from(page.content.querySelectorAll(selector)) : [page.content]
  return parts.map(part => part.textContent!.replace(/\s+/g, ' ').trim()).filter(Boolean)
}
/**
 * Empty texts are already filtered out, so markup without text leaves no first item and gives ''.
 */
const textOf = (markup: Markup): string => textIn(markup)[0] ?? ''
const without = (text: string, label: RegExp): string => text.replace(label, '').trim()

const minute = (face: Readonly<DateFace>) => `${ymd(face)} ${hm(face)}`

/** When luck begins, in a few words; '' for a chart without luck pillars. */
export const luckStart = ({ ex, daYun }: ShownChartData): string =>
  without(textOf(ppQiyunRowHtml(ex.yunR, daYun.length)), /^(起运|Luck pillars start)[：:]/)

export function factsHtml(data: ShownChartData, state: ResultRenderState, name: string): Markup {
  const { dayGan, gender } = data
  const wx = wxOf(dayGan)!
  // Kept as a const so that TypeScript narrows state in the conditional expressions below; this
  // works only as long as the parameter state is not reassigned.
  const dated = state.type === 'solar'
  const facts: Fact[] = dated ? datedFacts(data, state) : [[qnT('四柱', 'Pillars'), data.gz4.join(' ')]]
  const notes = dated ? notesOn(data, state) : [GZ_NOTE()]
  return html`<div class="qwd-2c qwd-keep"><div style="flex:none;width:212px"><p class="qwd-who qw-raw" style="font-size:${nameSize(name)}px">${name}</p><p style="margin-top:4px">${qwdTag(
    gender ? qnT('乾造 · 男', 'Male') : qnT('坤造 · 女', 'Female'),
  )}</p><p>${qwdTag(
    html`${qnT('日主 ', 'Day master ')}<b class="qwd-serif" style="color:${QWDOC_WXT[wx]}">${dayGan}</b>${qnT('', ' ')}${qwdWxN(wx)}`,
  )}</p></div><div class="qwd-kv">${facts.map(factHtml)}</div></div>
${notes.length > 0 && html`<p class="qwd-note">${notes.map((note, i) => html`${i > 0 && html`<br>`}${note}`)}</p>`}`
}

/** So that the longest word of a name has room in its column. */
const nameSize = (name: string) => Math.min(...name.split(/[\s-]+/).map(word => qwdFit(word, 200, 30, 15).px))

/**
 * A function and not a constant, so that qnT picks the language when the guide is made and not
 * when the module loads.
 */
const GZ_NOTE = () =>
  qnT(
    '※ 干支直接输入：没有具体出生时间，所以不含真太阳时、农历、起运与大运流年。',
    '※ Entered by pillars: there is no birth time, so true solar time, lunar date, luck start and luck/annual pillars are not included.',
  )

function factHtml([label, text, raw]: Fact): Markup {
  // Decides on the full text, separators included. Four pillars of two characters joined by spaces
  // make 11, within the limit of 13 for Chinese and 22 for English, so they stay in a narrow cell.
  const wide = text.length > qnT(13, 22)
  // a line breaks between the parts, and not within one
  const parts = text.split(' · ').map((part, i) => html`${i > 0 && ' · '}<span>${part}</span>`)
  return html`<div${wide && html` class="w"`}><span class="k">${label}</span><span class="v">${raw ? qnRaw(text) : parts}</span></div>`
}

function datedFacts(data: ShownChartData, { bjSolar, place, solar, core }: Dated): Fact[] {
  const { hu, ex } = data
  // Lunar date, animal and star sign follow the civil clock where the chart has one; the date row
  // itself prints bjSolar.
  const clock = ex.civ ?? bjSolar
  // Entries may be null, undefined or have an empty text, for instance when no place is known; the
  // filter at the end removes them, so the order here is the order on the page.
  const facts: (Fact | null | undefined)[] = [
    [qnT('阳历', 'Date'), hu ? `${ymd(bjSolar)} · ${ppHuLab()}` : minute(bjSolar)],
    place && [qnT('出生地', 'Birthplace'), placeText(place), 'raw'],
    place && guard('time row', () => timeFact(place, solar, hu)),
    guard('lunar', (): Fact | null => {
      const lunar = recLunarOf(clock)
      return lunar && [qnT('农历', 'Lunar'), qnT(lunar.zh, lunarEn({ month: lunar.m, day: lunar.d, leap: lunar.leap }))]
    }),
    guard('signs', (): Fact => {
      // The animal follows the year of the lunar date, not the year pillar. For a birth between 立春
      // and the lunar new year the two can differ.
      const animal = zodiac(lunarOf(clock.y, clock.m, clock.d).year)
      // The ending is cut off because the English names are keyed without it; the Chinese text
      // puts it back.
      const sign = starSign(clock.m, clock.d).replace('座', '')
      return [
        qnT('生肖 · 星座', 'Zodiac'),
        qnT(`${animal}年 · ${sign}座`, `${EN_ZOD[animal] ?? animal} · ${EN_XZ[sign] ?? sign}`),
      ]
    }),
    [qnT('起运', 'Luck starts'), luckStart(data)],
    core.legacy || core.south ? null : [qnT('节令', 'Solar term'), termText(core)],
  ]
  // Tests the text and not just the entry, which also removes luck start and solar term when they
  // are ''.
  return facts.filter((fact): fact is Fact => !!fact?.[1])
}

type Place = NonNullable<Dated['place']>

/**
 * The province goes in front only if it differs from the name, so a city that is its own province
 * is not printed twice.
 */
function placeText({ prov, name, city, dist }: Place): string {
  if (qnEn() && city) return slots.ppFamPlaceEn() || ppPlaceEn(prov, city, dist)
  return `${prov && prov !== name ? `${prov} · ` : ''}${name}`
}

/**
 * Chinese pages and charts cast by clock time reuse the row of the result page. An English true
 * solar time gets a shorter line, put together here from the parts of the place.
 */
function timeFact(place: Place, solar: Readonly<DateFace>, hu: boolean): Fact {
  const label = place.famClock
    ? qnT('流传盘', 'Clock time')
    : place.clk
      ? qnT('钟表时间', 'Clock time')
      : qnT('真太阳时', 'True solar')
  const exact = `${ymd(solar)} ${hms(solar)}`
  // famClock is tested before clk, as for the label. A circulated chart shows no seconds, the
  // others do, and an unknown hour replaces the time altogether.
  const time = hu ? ppHuLab() : place.famClock ? minute(solar) : exact
  if (!qnEn() || place.famClock || place.clk) {
    // The row begins with its own label in either language, while the label is printed separately
    // here. If the wording of that row changes, the pattern below has to follow, or the label
    // appears twice.
    const row = textOf(ppTstRowHtml(place, time, hu))
    return [label, without(row, /^(真太阳时|流传盘|钟表时间|True solar time|Circulated chart|Clock time)\s*[：:]/)]
  }
  const { lng, mode, off, dst, corrSec, corr } = place
  // The sign of the longitude becomes a letter: -73.9 gives W 73.9°. The null test must come
  // first, since null would pass as E 0°. The correction is in seconds; without corrSec it is
  // derived from corr in minutes, so -14.5 becomes -870. An unknown hour has no correction to
  // show.
  const more = [
    lng === null ? 'no longitude' : `${lng < 0 ? 'W' : 'E'} ${Math.abs(lng)}°`,
    (mode === 'lmt' ? 'local mean time' : ppUtcLab(off)) + (dst ? ', daylight saving' : ''),
    ...(hu ? [] : [`correction ${ppCorrLab(corrSec ?? Math.round((corr ?? 0) * 60), true)}`]),
  ]
  return [label, `${hu ? 'hour unknown' : exact} (${more.join(' · ')})`]
}

/**
 * Returns '' when either neighbouring term has no name, and the row then disappears.
 */
function termText({ jiePrev, jieNext }: Exclude<Dated['core'], { legacy: true }>): string {
  if (!('name' in jiePrev) || !('name' in jieNext)) return ''
  // Whole days only: 200,000 seconds are 2 days, and anything under 86,400 gives 0, which is
  // worded as less than a day.
  const days = Math.floor(jiePrev.secSince / 86_400)
  const [last, next] = [jiePrev, jieNext].map(({ name }) => qnT(name, termEn(name)))
  if (!qnEn()) return `生于${last}后 ${days ? `${days} 天` : '不足 1 天'} · 下一节${next}`
  return `${days ? `${days} day${days === 1 ? '' : 's'}` : 'less than a day'} after ${last} · next: ${next}`
}

/** By which time the chart was cast, as the result says it; '' where its own notes do. */
function basisOf({ place, core }: Dated): string {
  // The order matters: an input without a place is answered first, whether or not place is set,
  // and the later lines rely on place being present.
  if (ppRecNoPlace(ppLastInput)) return ppNoPlaceTx(place)
  if (!place) return textOf(bornHtml(place, ppLastInput?.np))
  if (place.clk) return ppClkNoteTx()
  if (place.famClock || core.legacy) return ''
  return qnT(
    '统一按出生地真太阳时排盘：日柱、时柱取出生地真太阳时；年柱、月柱按节气交接的实际时刻判断（换算到出生地时间）。',
    'All charts use the true solar time of the birthplace: day and hour pillars follow true solar time; year and month pillars follow the exact moment of the solar terms (converted to birthplace time).',
  )
}

function notesOn({ hu }: ShownChartData, state: Dated): string[] {
  const { bjSolar, place, core } = state
  // Collected in reading order. The unknown-hour note may add several paragraphs, and the estimate
  // loses its outer brackets because it stands on a line of its own. The '' that basisOf can
  // return is removed at the end.
  const notes = [
    basisOf(state),
    ...(hu ? textIn(ppHuNoteHtml(ppHuJieDay(bjSolar), core.tstMode === 'clock'), 'p') : []),
    ...(place?.est ? [textOf(ppEstHtml(place)).replace(/^[（(]|[）)]$/g, '')] : []),
    ...(guard('famous notes', () => textIn(slots.ppFamNoteHtml(core), '.pp-fam-note')) ?? []),
  ]
  return notes.filter(Boolean)
}
