/** The chart of the present moment: cast at once for the device's time zone, and again when the position is known. */
import { qwTstOn } from '../../engine/adapter.ts'
import { jqDeviceTz, qwDeviceSouth } from '../../engine/hemisphere.ts'
import { DEVICE_REGION } from '../../engine/places.ts'
import { qnT } from '../../i18n/lang.ts'
import { qwFormDirty } from '../../shell/form_baseline.ts'
import { modules } from '../../shell/ports.ts'
import { activeScreen } from '../../shell/screens.ts'
import { appToast } from '../../shell/toast.ts'
import { type DeviceLocation, ppGetDeviceLoc, ppIsDevPlace } from '../form/device_place.ts'
import { ppFormIn } from '../form/fields.ts'
import { buildPPSelects, ppNewChartReset } from '../form/form.ts'
import { ppPlaceByTz, ppSmartLocDefault } from '../form/place_default.ts'
import { ppPlaceToUnknown, setPlacePre } from '../form/place_field.ts'
import { ppSetEditMode } from '../keep/edit_mode.ts'
import { ppLeaveGuard } from '../keep/leave_guard.ts'
import { ppData } from '../result/shown_data.ts'
import { ppEditingId, ppFamousView, setChart } from '../state.ts'
import { castForm, casts } from './cast.ts'

export async function ppInstantPan(): Promise<void> {
  if (modules.qwModOff('live')) return appToast(qnT('该功能暂未开放', 'Not available yet'))
  if (ppLeaveGuard(() => void ppInstantPan())) return
  buildPPSelects()
  setChart({ ppEditingId: null })
  ppSetEditMode(null)
  ppNewChartReset()
  ppPlaceToUnknown()
  setPlacePre(null)
  const rep = ppPlaceByTz()
  const stored = castForm({
    device: { name: '设备时区', zone: jqDeviceTz(), south: qwDeviceSouth(), placeStands: !!rep, rep, again: null },
  })
  if (!stored) return
  const mine = casts
  const located = ppGetDeviceLoc()
  await stored
  const record = ppEditingId
  if (casts === mine) appToast(castMsg(record !== null))

  const location = await located
  const gone = casts !== mine || activeScreen() !== 'screen-paipan-result' || ppEditingId !== record || ppFamousView
  // the chart is cast from the form, which the user may have changed meanwhile
  if (!gone && !qwFormDirty()) refine(location, record)
}

/** Casts the same chart for the device's position. */
function refine(location: DeviceLocation, again: string | null): void {
  if (location.name !== DEVICE_REGION) {
    appToast(qnT('未获取到定位 · 已按设备时区起盘', 'Location unavailable · kept device time zone'))
    return
  }
  const before = !!ppData?.south
  ppSmartLocDefault()
  const south = qwDeviceSouth()
  const placeStands = ppIsDevPlace(ppFormIn().place, location, south)
  castForm({ device: { name: location.name, zone: jqDeviceTz(), south, placeStands, again } })
  const turned = before !== !!ppData?.south
  appToast(refinedMsg(turned), turned ? 3600 : undefined)
}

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
