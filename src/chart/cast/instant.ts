/** The chart of the present moment: cast at once for the device's time zone, and moved when the position is known. */
import { changeRecord } from '../../archive/change.ts'
import { ppInstantName } from '../../archive/names.ts'
import type { Markup } from '../../base/html.ts'
import { qwTstOn, type TrueSolarResult } from '../../engine/birth_chart.ts'
import { jqDeviceTz, qwDeviceSouth } from '../../engine/hemisphere.ts'
import { DEVICE_REGION, ppCityVal, REGIONS } from '../../engine/places.ts'
import { qnT } from '../../i18n/lang.ts'
import { qwFormDirty } from '../../shell/form_baseline.ts'
import { offToast } from '../../shell/off_toast.ts'
import { activeScreen } from '../../shell/screens.ts'
import { appToast } from '../../shell/toast.ts'
import { ppGetDeviceLoc } from '../form/device_place.ts'
import { ppFormHemiSet } from '../form/fields.ts'
import { buildPPSelects, ppNewChartReset } from '../form/form.ts'
import { ppPlaceByTz, ppPlaceToUnknown, ppSmartLocDefault, setPlacePre } from '../form/place_field.ts'
import { ppSetEditMode } from '../keep/edit_mode.ts'
import { ppReplaceGuard } from '../keep/leave_guard.ts'
import { ppInstantAutoSave } from '../keep/save.ts'
import { ppDirtyEval, ppShownSync } from '../keep/shown.ts'
import { renderPaiPan, showOnResult } from '../result/result.ts'
import { ppData } from '../result/shown_data.ts'
import { changeShown, chartFor, ppFormHoldsShown, ppLastInput, ppShownId, ppShownNo } from '../state.ts'
import { enterResult, readForm } from './cast.ts'
import { atDevice, castInput, type DevicePlace } from './input_rules.ts'

/**
 * Works in two stages: the chart is cast, shown and kept with the time zone alone, then moved by
 * moveHere once the position arrives.
 */
export async function ppInstantPan(): Promise<void> {
  if (offToast('live')) return
  // If the guard steps in, this run ends here, and the callback it was given starts the whole cast
  // afresh.
  if (ppReplaceGuard(() => void ppInstantPan())) return
  buildPPSelects()
  ppNewChartReset()
  ppSetEditMode(null)
  ppPlaceToUnknown()
  setPlacePre(null)
  const city = ppPlaceByTz()
  // The form was reset above, so readForm brings nothing from an earlier chart. Without a city for
  // the time zone, place is undefined and atDevice stores the zone itself under the unknown
  // region.
  const input = atDevice(castInput(readForm()), { ...here(), prov: city?.prov, place: city?.val })
  Object.assign(input, { name: ppInstantName(input), src: 'now' })
  const chart = chartFor(input)
  if (chart?.place) {
    if (city) chart.place.est = city.city
    else chart.place.name = '设备时区'
  }
  ppFormHemiSet(!!input.south, !!input.south)
  // Starts out resolved, so that awaiting it works even if `keep` is not called.
  let saved: Promise<Markup | string> = Promise.resolve('')
  const keep = () => {
    saved = ppInstantAutoSave()
  }
  if (!showOnResult(input, { chart, keep })) return
  enterResult(saved)
  // Remembers which chart this run has shown. After each wait it is compared with the current
  // number, since another chart may have been opened meanwhile.
  const mine = ppShownNo
  // Started before the save is awaited, so that both run side by side.
  const located = ppGetDeviceLoc()
  await saved
  if (ppShownNo === mine) appToast(castMsg(ppShownId !== null))

  const { name } = await located
  // With another chart shown or the result screen left, a late position neither changes nor
  // announces anything.
  if (ppShownNo !== mine || activeScreen() !== 'screen-paipan-result') return
  if (name === DEVICE_REGION) moveHere()
  else appToast(qnT('未获取到定位 · 已按设备时区起盘', 'Location unavailable · kept device time zone'))
}

const here = (): DevicePlace => ({ zone: jqDeviceTz(), south: qwDeviceSouth() })

/** Moves the chart on the result and its record to the device's position. Whatever was changed in them since stays. */
function moveHere(): void {
  // If the region has no row, place stays undefined and atDevice falls back to the time zone.
  const row = REGIONS.get(DEVICE_REGION)?.[0]
  const place: DevicePlace = { ...here(), prov: DEVICE_REGION, place: row && ppCityVal(row) }
  const input = atDevice(ppLastInput!, place)
  const chart: TrueSolarResult | null = chartFor(input)
  if (!chart) return
  // Has to be read before the chart is redrawn, because the comparison below reads ppData again.
  const before = !!ppData?.south
  changeShown({ ppLastInput: input })
  // The record is moved from its own data and not overwritten with `input`, so fields that differ
  // from the shown chart survive.
  if (ppShownId !== null && changeRecord(ppShownId, record => atDevice(record, place))) ppShownSync()
  renderPaiPan(chart)
  ppDirtyEval()
  // The form follows only while it holds this chart and has no changes of the user's in it.
  if (ppFormHoldsShown() && !qwFormDirty()) ppSmartLocDefault()
  const turned = before !== !!ppData?.south
  appToast(refinedMsg(turned), turned ? 3600 : undefined)
}

/**
 * Both messages announce a correction that is still running; with true solar time off they speak
 * of the birthplace instead.
 */
function castMsg(saved: boolean): string {
  const [zh, en] = saved ? ['已起盘并存入记录', 'Chart saved to Records'] : ['已按设备时区起盘', 'Chart ready']
  return qwTstOn()
    ? qnT(`${zh} · 正在按位置校正真太阳时…`, `${en} · refining true solar time by your location…`)
    : qnT(`${zh} · 正在按位置校正出生地…`, `${en} · refining the place by your location…`)
}

/** `turned`: the chart changed its hemisphere. */
function refinedMsg(turned: boolean): string {
  const [zh, en] = qwTstOn()
    ? ['已按当前位置校正真太阳时', 'True solar time corrected by your location']
    : ['已按当前位置校正出生地', 'Place corrected by your location']
  if (!turned) return qnT(zh, en)
  return qnT(`${zh} · 已按所在半球调整月柱`, `${en} · month pillar adjusted to your hemisphere`)
}
