/** Opens a saved chart: on the result as the record has it, or on the form to be edited. */
import type { ChartRecord } from '../../archive/record.ts'
import { seeRecord } from '../../archive/store.ts'
import { enteredPillars } from '../../archive/summary.ts'
import { byId } from '../../base/dom.ts'
import { html, setHtml } from '../../base/html.ts'
import { ppTstIsGz } from '../../engine/birth_chart.ts'
import type { ChartInput } from '../../engine/chart_input.ts'
import { ppCityOptions } from '../../engine/places.ts'
import { inputOf, ppRecNoHour, ppRecNoPlace } from '../../engine/record_input.ts'
import { qnT } from '../../i18n/lang.ts'
import { qwFormClean, qwFormDirty } from '../../shell/form_baseline.ts'
import { show } from '../../shell/screens.ts'
import { setSeg } from '../../shell/segments.ts'
import { appToast } from '../../shell/toast.ts'
import { ppHuSet, ppLeapSync, ppSyncDateTxt } from '../form/date_field.ts'
import { FORM_YEARS } from '../form/date_rules.ts'
import { ppFormHemiSet, ppFormIn, select, setLoadBase, tick } from '../form/fields.ts'
import { buildPPSelects, ppCalSet, ppFormClear } from '../form/form.ts'
import { ppFormMarksSet, qwRelRender } from '../form/marks.ts'
import { ppGZHemiSet, ppGZPreFor, ppGZSet, ppGZUpdate } from '../form/pillars.ts'
import { addPlace, chooseDistrict, dropAdded, ppFillDist, ppSyncPlaceTxt, setPlacePre } from '../form/place_field.ts'
import { ppPlaceReqShow } from '../form/required.ts'
import { ppDstLoaded } from '../form/summer_time.ts'
import { afterPaint } from '../keep/after_paint.ts'
import { ppSetEditMode } from '../keep/edit_mode.ts'
import { ppReplaceGuard } from '../keep/leave_guard.ts'
import { ppBadChartMsg } from '../keep/texts.ts'
import { chartCalls } from '../ports.ts'
import { showOnResult } from '../result/result.ts'
import { ppEditingId, ppEditModeOn, ppFormRecId, setFormChart } from '../state.ts'
import { showResult } from './cast.ts'
import { cityLabel, ppPlaceBackfill } from './place_rules.ts'

/** Opens the chart with this id; with `edit` on the form. */
export function ppLoadRecord(id: string, edit = false): void {
  if (ppReplaceGuard(() => ppLoadRecord(id, edit))) return
  // `saved` stays empty for a famous chart. That later decides under which id the result is shown,
  // and that the form is tied to no record.
  const saved = seeRecord(id)
  const record = saved ?? chartCalls.famousRec(id)
  if (!record) return
  const { from, to } = FORM_YEARS
  const year = Number(record.y)
  // Pillar records are exempt, and so is a missing or zero year, which counts as false here. The
  // limits themselves are allowed.
  if (record.cal !== 'ganzhi' && year && !(year >= from && year <= to)) {
    const text = qnT(
      `这条记录的年份（${record.y}）超出可排范围（${from}–${to}），暂时无法打开`,
      `This record's year (${record.y}) is outside the supported range (${from}–${to}) and cannot be opened`,
    )
    appToast(text, 3200)
    return
  }
  // Tried before anything on the form is touched, so a chart that cannot be shown leaves the form
  // as it was.
  if (!edit && !showOnResult(inputOf(record), saved ? { ppShownId: id } : { shownFamous: id })) {
    appToast(ppBadChartMsg(record))
    return
  }
  // who was changing it goes on with that
  const goesOn = edit && ((qwFormDirty() && ppEditingId === id) || chartCalls.takeUp(id))
  // The order matters: fillForm compares the record with the form's present id and edit mode, so
  // both may change only after it.
  const fill = () => {
    fillForm(record, edit)
    setFormChart({ ppFormRecId: saved ? id : null })
    ppSetEditMode(edit ? record : null)
  }
  if (edit) {
    // Refilling here would overwrite the changes that are being continued.
    if (!goesOn) fill()
    show('screen-paipan')
    return
  }
  // who only looks at a chart finds a half-filled form as it was
  const isFree = !qwFormDirty()
  showResult()
  if (isFree) afterPaint(fill)
}

/** Fills the form from a record, and from nothing else. One that was found from its pillars is edited by them. */
export function fillForm(record: ChartRecord, edit = false): void {
  const input = inputOf(record)
  // A date record found from its pillars goes to the pillar fields only for editing; when it is
  // merely viewed, the form gets its date.
  const pillars = input.cal === 'ganzhi' || (edit && ppTstIsGz(input))
  buildPPSelects()
  qwRelRender()
  ppFormClear(record.id === ppFormRecId && edit === ppEditModeOn())
  const name = byId<HTMLInputElement>('pp-name')
  if (name) name.value = input.name ?? ''
  ppFormMarksSet(input)
  setSeg('gender', input.gender)
  // Runs before the switch to pillars below, because fillDate sets the calendar to solar or lunar
  // and would undo that switch.
  if (input.cal !== 'ganzhi') fillDate(input)
  // For pillars the place comes from `np` if the record has one, with summer time off.
  ppFormPlaceLoad(record.id, pillars && input.np ? { ...input.np, dst: false } : input)
  if (pillars) {
    ppGZHemiSet(input.south === true, true)
    ppCalSet('ganzhi')
    ppGZSet(enteredPillars(input), input.y ?? 0)
    ppGZUpdate()
  }
  // Pillars have had their hemisphere set above, so the form's own is put back to northern for
  // them.
  const south = !pillars && input.south === true
  ppFormHemiSet(south, south)
  ppSyncPlaceTxt()
  // whose hour pillar was named has an answer without a birthplace, too
  const isOpen = ppRecNoHour(input) || (ppRecNoPlace(input) && input.tstMode !== 'clock')
  // For example, a record with a known hour and no birthplace passes null, but with tstMode
  // 'clock' it passes undefined.
  ppDstLoaded(isOpen ? null : undefined)
  if (!pillars) ppGZPreFor(record.id)
  // Comes last, so that the values just filled in do not count as changes by the user;
  // ppLoadRecord relies on this when it asks whether the form is dirty.
  qwFormClean()
}

/**
 * The calendar and the unknown-hour switch are set before the lists, and the leap month is synced
 * once year and month are chosen. The date text is written at the end, from the final values.
 */
function fillDate(input: ChartInput): void {
  ppCalSet(input.cal === 'lunar' ? 'lunar' : 'solar')
  ppHuSet(!!input.hu, true)
  for (const key of ['y', 'm', 'd', 'h', 'mi'] as const) {
    const list = select(`pp-${key}`)
    if (list) list.value = String(input[key])
  }
  ppLeapSync()
  tick('pp-leap', !!input.leap)
  ppSyncDateTxt()
}

// ---- The birthplace ----

/** Chooses a record's birthplace on the form. `id`: the record's; until the place is changed its own tokens count. */
function ppFormPlaceLoad(id: string, from: Pick<ChartInput, 'prov' | 'place' | 'dist' | 'dst'>): void {
  const [regions, cities, districts] = ['pp-prov', 'pp-place', 'pp-dist'].map(select)
  if (!regions || !cities || !districts) return
  setPlacePre(null)
  ppPlaceReqShow(false)
  // Clears what earlier records added before this one may add its own region.
  dropAdded(regions)
  const { region, place, newRegion, newCity } = ppPlaceBackfill(from)
  // A select ignores a value it has no option for, so a missing region, city or district is added
  // before it is chosen.
  if (newRegion) addPlace(regions, region)
  regions.value = region
  // Replaces all the cities, so an added city has to come after it. A region that is not listed
  // starts with none.
  setHtml(cities, newRegion ? html`` : ppCityOptions(region))
  if (newCity) addPlace(cities, place, cityLabel(place))
  cities.value = place
  tick('pp-dst', !!from.dst)
  ppFillDist()
  const { dist = '' } = from
  if (!chooseDistrict(dist)) {
    addPlace(districts, dist)
    districts.value = dist
  }
  // Keeps the place as the form now reads beside the record's own tokens; the district is read
  // back only after it has been chosen.
  setLoadBase({ id, place, dist: ppFormIn().dist, recPlace: from.place ?? '', recDist: dist })
}
