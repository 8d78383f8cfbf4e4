/** The chart form: building it, the choice of calendar, and starting anew. */
import { ppEditBannerSync } from '../keep/edit_mode.ts'
import './form.css'
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { setHtml } from '../../base/html.ts'
import { two } from '../../base/text.ts'
import { QC } from '../../cloud/client.ts'
import { pickers } from '../../engine/cycle.ts'
import { DEVICE_REGION, DISTRICTS, ppCityOptions, REGIONS } from '../../engine/places.ts'
import { hourEn } from '../../i18n/en_dates.ts'
import { qnT } from '../../i18n/lang.ts'
import { qwFormClean } from '../../shell/form_baseline.ts'
import { redraw } from '../../shell/ports.ts'
import { activeScreen, qwOnShowAdd } from '../../shell/screens.ts'
import { setSeg } from '../../shell/segments.ts'
import { ppGZUntap } from '../cast/pillar_births.ts'
import { chartCalls } from '../ports.ts'
import { ppEditModeOn, setFormChart } from '../state.ts'
import { changed } from '../wheel/wheel.ts'
import { dateFault, fill, numbers, ppFillMD, ppHuSet, ppHuSheetSync, ppLeapSync, ppSyncDateTxt } from './date_field.ts'
import { FORM_YEARS, type FormCalendar, ppCalConvert } from './date_rules.ts'
import {
  pillarMode,
  ppFormHasPlace,
  ppFormHemiSet,
  ppFormIn,
  ppPlaceLoaded,
  select,
  setLoadBase,
  tick,
} from './fields.ts'
import { ppFormMarksReset, qwRelRender } from './marks.ts'
import { ppBindGZ, ppGZGet, ppGZHemiApply, ppGZHemiSet, ppGZPreFor, ppGZPrefill, ppGZUpdate } from './pillars.ts'
import {
  fillRegions,
  loadPlaces,
  ppFillDist,
  ppPlaceDefault,
  ppPlaceDock,
  ppPlacePre,
  ppPlacePreOn,
  ppPlaceToUnknown,
  ppSyncPlaceTxt,
  setPlacePre,
} from './place_field.ts'
import { ppWsGzKick, ppWsGzSync } from './preview.ts'
import { renderPaipanRecent } from './recent.ts'
import { ppNameReqShow, ppPlaceReqShow } from './required.ts'
import { ppAutoDST } from './summer_time.ts'

let ppBuilt = false

/** Fills the form's selects, once. */
export function buildPPSelects(): void {
  // asked for again when the device was offline before
  if (!DISTRICTS.size) void loadPlaces().catch(() => {})
  if (ppBuilt || !byId('screen-paipan')) return
  ppBuilt = true
  const year = (n: number) => qnT(`${n}年`, String(n))
  const hour = (n: number) => qnT(`${two(n)}时`, hourEn(n))
  const minute = (n: number) => qnT(`${two(n)}分`, two(n))
  fill('pp-y', numbers(FORM_YEARS.from, FORM_YEARS.to, year))
  ppFillMD(false)
  fill('pp-h', numbers(0, 23, hour))
  fill('pp-mi', numbers(0, 59, minute))
  fillRegions()
  qwRelRender()
  ppBindGZ()
  ppFormDefaultNow()
  ppPlaceToUnknown()
}

/** Gives a form that is shown before anybody has filled it a new chart to begin with. */
function beginForm(screen: string): void {
  if (screen !== 'screen-paipan' || ppBuilt) return
  buildPPSelects()
  ppNewChartReset()
}

/** Sets date and time to the device's now. */
function ppFormDefaultNow(): void {
  const now = new Date()
  const values = [now.getFullYear(), now.getMonth() + 1, now.getDate(), now.getHours(), now.getMinutes()]
  DATE.forEach((id, i) => {
    const list = select(id)
    if (list) list.value = String(values[i])
  })
  ppSyncDateTxt()
}

const DATE = ['pp-y', 'pp-m', 'pp-d', 'pp-h', 'pp-mi']

// ---- The calendar ----

/** The calendar in which the form's numbers are meant. Entering pillars does not change it. */
let ppDateCal: FormCalendar = 'solar'

/** Turns the form to a calendar, or to entering pillars. The date stays the same day wherever the other calendar has it. */
export function ppCalSet(cal: FormCalendar | 'ganzhi'): void {
  const date = cal === 'ganzhi' || cal === ppDateCal ? null : ppCalConvert(ppDateCal, ppFormIn())
  if (cal !== 'ganzhi') ppDateCal = cal
  setSeg('cal', cal)
  byId('screen-paipan')?.classList.toggle('pp-gzm', cal === 'ganzhi')
  toggle('pp-leap-wrap', cal === 'lunar')
  toggle('pp-gz-field', cal === 'ganzhi')
  ppFillMD(cal === 'lunar')
  if (date) for (const key of ['y', 'm', 'd'] as const) select(`pp-${key}`)!.value = String(date[key])
  ppLeapSync()
  if (date) tick('pp-leap', date.leap)
  ppSyncDateTxt()
  ppPlaceDock(cal === 'ganzhi')
  if (cal === 'ganzhi') {
    ppGZHemiApply(true)
    ppGZPrefill()
    ppGZUpdate()
  } else {
    ppAutoDST()
  }
  if (ppEditModeOn()) ppEditBannerSync()
}

function toggle(id: string, on: boolean): void {
  const el = byId(id)
  if (el) el.hidden = !on
}

// ---- A new chart ----

/** Empties the form for a new chart. A birthplace that was chosen by hand stays; otherwise it begins with the one used last. */
export function ppNewChartReset(): void {
  const stays = placeStays()
  ppFormClear()
  setFormChart({ ppFormRecId: null })
  if (stays) {
    const { place, dist } = ppFormIn()
    setPlacePre({ src: 'last', val: place, dist })
    ppSyncPlaceTxt()
  } else {
    ppPlaceToUnknown()
    ppPlaceDefault()
  }
  ppAutoDST(true)
  qwFormClean()
}

/** Takes back all that the form holds, except for the birthplace: whatever fills it next begins with this (`setAside`). */
export function ppFormClear(same = false): void {
  chartCalls.setAside(same)
  const name = byId<HTMLInputElement>('pp-name')
  if (name) name.value = ''
  setSeg('gender', '1')
  ppFormMarksReset()
  ppHuSet(false, true)
  ppGZPreFor('')
  ppGZUntap()
  ppGZHemiSet(false, true)
  ppFormHemiSet(false, false)
  setLoadBase(null)
  ppCalSet('solar')
  ppFormDefaultNow()
  ppPlaceReqShow(false)
  ppNameReqShow(false)
}

/** Whether the birthplace was chosen by hand on the form, from the place table, and is not just where the device is. */
function placeStays(): boolean {
  const byItself = ppPlaceLoaded() || (ppPlacePreOn() && ppPlacePre?.src !== 'last')
  const options = ['pp-prov', 'pp-place'].map(id => select(id)?.selectedOptions[0])
  const region = options[0]?.value ?? ''
  return (
    ppFormHasPlace() &&
    !byItself &&
    region !== DEVICE_REGION &&
    REGIONS.has(region) &&
    options.every(option => !option?.hasAttribute('data-tmp'))
  )
}

// ---- What is changed by hand or by the wheels ----

actions('change', {
  ppDateChanged: () => {
    ppLeapSync()
    ppAutoDST()
    ppSyncDateTxt()
    ppWsGzKick()
  },
  ppRegionChanged: region => {
    const cities = select('pp-place')
    setHtml(cities, ppCityOptions((region as HTMLSelectElement).value))
    if (cities) changed(cities)
  },
  ppCityChanged: () => {
    ppFillDist()
    ppAutoDST()
    dateFault()
    ppSyncPlaceTxt()
  },
  ppDistrictChanged: ppSyncPlaceTxt,
})

actions('tap', {
  ppCal: ({ dataset }) => ppCalSet(dataset.v as FormCalendar | 'ganzhi'),
  ppGender: ({ dataset }) => setSeg('gender', dataset.v),
  ppHemi: ({ dataset }) => ppFormHemiSet(dataset.v === 's'),
  ppStartPaiPan: () => chartCalls.ppStartPaiPan(),
})

/** Enter in the name field casts the chart. */
function ppNameKey13(event: KeyboardEvent): void {
  if (event.key !== 'Enter' || event.isComposing || event.keyCode === 229) return
  event.preventDefault()
  byId('pp-name')?.blur()
  if (pillarMode()) chartCalls.ppGZStart()
  else chartCalls.ppStartPaiPan()
}

/** Plugs the form in. Called once. */
export function startForm(): void {
  pickers.provide({ order: column => QC.siteCfg()?.picker?.[column] })
  chartCalls.provide({
    ppWsGzSync,
    ppHuSheetSync,
    ppGZGet,
  })
  redraw.provide({ renderPaipanRecent })
  byId('pp-name')?.addEventListener('keydown', ppNameKey13)
  qwOnShowAdd(beginForm)
  beginForm(activeScreen())
}
