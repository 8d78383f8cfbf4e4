/** A famous person's chart on the result: read-only, by the clock as it is handed down or by true solar time. */
import { actions } from '../base/actions.ts'
import { html, type Markup } from '../base/html.ts'
import { showResult } from '../chart/cast/cast.ts'
import { ppLoadRecord } from '../chart/cast/load_record.ts'
import { FORM_YEARS } from '../chart/form/date_rules.ts'
import { ppReplaceGuard } from '../chart/keep/leave_guard.ts'
import { ppBadChartMsg } from '../chart/keep/texts.ts'
import { chartCalls } from '../chart/ports.ts'
import { showOnResult } from '../chart/result/result.ts'
import { slots } from '../chart/result/slots.ts'
import { shownFamous } from '../chart/state.ts'
import {
  type AnyChart,
  chartSettings,
  type PlaceSummary,
  ppCoreOf,
  type TrueSolarResult,
} from '../engine/birth_chart.ts'
import type { ChartInput } from '../engine/chart_input.ts'
import { UNKNOWN_REGION } from '../engine/places.ts'
import { inputOf } from '../engine/record_input.ts'
import { inScript, qnEn, qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { redraw } from '../shell/ports.ts'
import { activeScreen } from '../shell/screens.ts'
import { appToast } from '../shell/toast.ts'
import {
  _famousP,
  famousPlOf,
  famousRec,
  famousSouth,
  famousTstDiff,
  famousTstOn,
  nameOf,
  setFamousTst,
} from './library.ts'
import type { FamousEntry } from './people.ts'

/** The person whose chart is on the result; null for any other chart. */
const shown = () => (shownFamous ? _famousP(shownFamous) : null)

/** Opens somebody's chart. */
function famousLoad(id: string): void {
  const person = _famousP(id)
  // The guard gets this whole call as a callback; when it returns true, nothing is opened now.
  if (!person || ppReplaceGuard(() => famousLoad(id))) return
  // Birth years that the form can hold load as a record; others go straight to the result and
  // leave the form alone.
  if (person.y >= FORM_YEARS.from && person.y <= FORM_YEARS.to) ppLoadRecord(id)
  else famousShowDirect(id)
  // Read again after loading: the notice about the hour belongs only to a chart that really came
  // up, not to one that failed.
  if (shownFamous === id) tellHour(person)
}

function tellHour(person: FamousEntry): void {
  const name = nameOf(person)
  // Just these two words have a notice. '实', or another word such as '存疑' from the service, gives
  // undefined and stays silent, which the cast has to admit.
  const told = {
    缺: [
      `「${name}」时辰不详，时柱按正午暂定、仅供参考`,
      `Birth hour of "${name}" is unknown — the hour pillar is provisionally set to noon, for reference only`,
    ],
    传: [
      `「${name}」时辰系民间流传、未经证实`,
      `Birth hour of "${name}" comes from popular accounts and is unverified`,
    ],
  }[person.timeConf as '缺' | '传'] as [string, string] | undefined
  if (told) appToast(qnT(...told), qnEn() ? 3200 : undefined)
}

/** Shows somebody's chart and leaves the form alone. False when there is none. */
function famousShowDirect(id: string): boolean {
  const record = famousRec(id)
  if (!record) return false
  // `_famous` is taken out here, so that only the rest of the input is passed on for casting.
  const { _famous, ...input } = inputOf(record)
  // Without a place the region is marked unknown and `south` stays as the only word on the
  // hemisphere. With a place it is dropped, since the token has its own mark for it: the fourth
  // part, 1 for south.
  if (!input.place) input.prov = UNKNOWN_REGION
  else delete input.south
  // A chart that cannot be cast ends here with a message, before the result screen is opened.
  if (!showOnResult(input, { shownFamous: id })) {
    appToast(ppBadChartMsg(record))
    return false
  }
  showResult()
  return true
}

/** The chart as it is handed down: the clock of the birthplace, read as it stands. */
function famousClockFor(input: ChartInput): TrueSolarResult | null {
  const person = shown()
  // Null means that this way of casting does not apply: another chart, true solar time switched
  // on, or no birthplace.
  if (!person || famousTstOn() || !input.place) return null
  const { y, m, d, h, mi } = input
  // Date and place must still be the person's own. Hour and minute are not compared, so another
  // hour of that day is also cast by the clock.
  const same = y === person.y && m === person.m && d === person.d && input.place === famousPlOf(person).pl
  // The place is left out of the cast on purpose: that keeps its longitude from correcting the
  // time. The hemisphere would be lost with it and is therefore passed separately.
  const core = same ? ppCoreOf({ cal: 'solar', y, m, d, h, mi, ...(famousSouth(person) && { south: true }) }) : null
  if (!core) return null
  // The two kinds of core hold the time under different names.
  const clock = core.legacy ? core.solar : core.clock
  // Both times are the same clock and both corrections zero, so whoever reads either one gets the
  // uncorrected time.
  return { bj: clock, solar: clock, corr: 0, corrSec: 0, core, place: handedDown(input.place, core) }
}

function handedDown(token: string, core: AnyChart): PlaceSummary {
  // The token is joined by '|' with the name of the place first; nothing else of it is shown here.
  const name = token.split('|')[0]!
  return {
    name,
    city: name,
    dist: '',
    prov: '',
    lng: null,
    tz: null,
    off: 480,
    corr: 0,
    dst: false,
    dstMin: 0,
    south: core.south,
    cross: false,
    tzid: '',
    legacy: !!core.legacy,
    mode: '',
    clk: false,
    cday: '',
    famClock: true,
  }
}

// ---- What stands below the time ----

const SOLAR_TEXT = ['真太阳时', 'True solar time'] as const

/** The switch between the two ways of casting. */
export function famousTstSwHtml(): Markup {
  const on = famousTstOn()
  const hint = on
    ? qnT('按出生地经度校正', 'corrected for birthplace longitude')
    : qnT('关 = 流传盘（钟表直排）', 'off = circulated chart')
  // The button carries no value. A tap reverses whatever setting is in force at that moment, so
  // this markup must be drawn anew after each change.
  return html`<div class="fm-tst-sw"><span>${qnT(...SOLAR_TEXT)}<small class="note">${hint}</small></span><button class="switch${on && ' on'}" role="switch" aria-checked="${String(on)}" aria-label="${qnT('名人盘按真太阳时', 'True solar time for notable charts')}" data-tap="famousTstSet"></button></div>`
}

/** The switch, and what a reader should know of this chart. */
function ppFamNoteHtml(core: AnyChart): Markup {
  const person = shown()
  // Charts of other people get empty markup, without even the switch.
  if (!person) return html``
  return html`${famousTstSwHtml()}${notesOn(person, core).map(note => html`<p class="pp-fam-note note">${note}</p>`)}`
}

const NO_PLACE = [
  '该名人条目缺出生地：按东八区钟表时间排，可能有偏差',
  'Birthplace missing for this entry: charted on UTC+8 clock time, which may be off',
] as const
const BAD_PLACE = [
  '出生地格式无效，按东八区钟表时间排，可能有偏差',
  'Birthplace format invalid for this entry: charted on UTC+8 clock time, which may be off',
] as const
const TOO_EARLY = [
  '1583 年前出生，超出真太阳时内核范围（1583–2200 年），按钟表时间直排',
  'Born before 1583, outside the true-solar-time engine’s range (1583–2200); charted on clock time',
] as const

/**
 * Gives at most one warning about range or place, then the pillars that the other way of casting
 * changes, then the person's own note. The order of the warnings matters, as the first that fits
 * hides the rest.
 */
function notesOn(person: FamousEntry, core: AnyChart): (Markup | string)[] {
  const { pl, badPl, miss } = famousPlOf(person)
  const tst = famousTstOn()
  const notes: (Markup | string)[] = []
  if (tst && core.legacy && pl) notes.push(qnT(...TOO_EARLY))
  else if (badPl || (tst && pl && !core.hasLng)) notes.push(qnT(...BAD_PLACE))
  else if (miss) notes.push(qnT(...NO_PLACE))
  // Compares with the opposite of the present setting, so the note names the pillars that the
  // reader does not see. Without a place, or with a legacy core, there is nothing to compare.
  const other = pl && !core.legacy ? famousTstDiff(person, !tst) : null
  if (other) {
    const [lead, english] = tst
      ? ['按真太阳时；流传盘为 ', 'By true solar time; the circulated chart has ']
      : ['按真太阳时为 ', 'By true solar time it has ']
    // Only pillars that differ are kept. With the switch off, an hour of 甲子 and no other day gives
    // "按真太阳时为 甲子时"; were the day 乙丑 as well, "、乙丑日" would follow.
    const pillars = [
      [other.hour, '时', 'hour'],
      [other.day, '日', 'day'],
    ].filter(([pillar]) => pillar)
    notes.push(
      qnEn()
        ? html`${english}${pillars.map(([pillar, , word], i) => html`${i > 0 && ', '}<span lang="zh-Hans">${pillar}</span> ${word}`)}`
        : lead + pillars.map(([pillar, word]) => `${pillar}${word}`).join('、'),
    )
  }
  if (person.tstNote) notes.push(qnRaw(inScript(person.tstNote)))
  return notes
}

function famousClkRowHtml(_place: PlaceSummary, time: string): Markup {
  const how = qnT(
    '（出生地钟表时间直排 · 不做真太阳时校正）',
    '（birthplace clock time · no true-solar-time correction）',
  )
  return html`<p class="pp-tst"><span class="pp-line">${qnT('流传盘：', 'Circulated chart: ')}<b>${time}</b></span> <span class="pp-line sub">${how}</span></p>`
}

/** Casts the library the other way, also the chart on the result. */
function famousTstSet(on: boolean): void {
  // Must come first: the list and the chart below ask for the setting while they are drawn.
  setFamousTst(on)
  redraw.renderRecords()
  if (activeScreen() === 'screen-paipan-result' && shown()) {
    // Taken before the chart is replaced and put back afterwards, so the reader stays at the
    // switch just tapped.
    const top = window.scrollY
    famousShowDirect(shownFamous)
    window.scrollTo(0, top)
  }
  // a full storage keeps the way it was
  appToast(
    famousTstOn()
      ? qnT('名人盘按出生地真太阳时', 'Notable charts now use true solar time at the birthplace')
      : qnT(
          '名人盘按流传盘（出生地钟表时间直排）',
          'Notable charts now use the circulated chart (birthplace clock time)',
        ),
  )
}

actions('tap', {
  famousLoad: ({ dataset }) => famousLoad(dataset.id ?? ''),
  famousTstSet: () => famousTstSet(!famousTstOn()),
})
slots.provide({ ppFamNoteHtml, famousClkRowHtml, ppFamPlaceEn: () => shown()?.place_en ?? '' })
chartCalls.provide({ famousRec: id => famousRec(id) })
// The engine asks back through these while it casts. They answer for the person on the result and
// give null for any other chart.
chartSettings.provide({
  famousTstOn,
  famousClockFor,
  famousBirth() {
    const person = shown()
    if (!person) return null
    const { y: year, m: month, d: day, hour, minute } = person
    // The same form of the place that `famousClockFor` compares with, not the raw field of the
    // entry.
    return { year, month, day, hour, minute, place: famousPlOf(person).pl }
  },
})
