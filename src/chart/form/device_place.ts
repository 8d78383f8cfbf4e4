/** Where the device is: asked of the platform, and offered on the form as a place of its own. */
import { guard } from '../../base/guard.ts'
import { jqDeviceTz } from '../../engine/hemisphere.ts'
import { DEVICE_REGION, REGIONS } from '../../engine/places.ts'
import { qwHemiCacheSet } from '../../engine/term_zone.ts'
import { standardHours } from '../../engine/zones.ts'
import { isNativeApp } from '../../shell/bridge.ts'
import { fillByItself } from '../../shell/form_baseline.ts'
import { select } from './fields.ts'
import { ppPlacePre, ppPlacePreOn, ppSmartLocDefault } from './place_field.ts'

export interface DeviceLocation {
  /** 当前位置 for a real position. */
  name: string
  /** Degrees east and north. */
  lng: number
  lat?: number
  /** The device's present hours from UTC, and its zone. */
  tzh: number
  tz?: string
}

/** Stands in when there is no position. */
const FALLBACK: DeviceLocation = { name: '上海 · 默认', lng: 121.5, tzh: 8 }

/** The device's present hours from UTC. */
function deviceHours(): number {
  return -new Date().getTimezoneOffset() / 60
}

/** The device's position, or Shanghai when it cannot be had in time. Never fails. */
export function ppGetDeviceLoc(): Promise<DeviceLocation> {
  // the app's first question waits for the user's permission
  const wait = isNativeApp() ? 20_000 : 3000
  return new Promise(resolve => {
    const failed = () => resolve(FALLBACK)
    const { geolocation } = navigator
    if (!geolocation) return failed()
    setTimeout(failed, wait)
    const options = { timeout: wait - 200, maximumAge: 600_000 }
    const found = ({ coords }: GeolocationPosition) => {
      const { longitude: lng, latitude: lat } = coords
      const location = { name: DEVICE_REGION, lng, lat, tzh: deviceHours(), tz: jqDeviceTz() }
      guard('hemisphere', () => qwHemiCacheSet(lat, lng))
      guard('device position', () => ppRegisterDeviceLoc(location))
      resolve(location)
    }
    try {
      geolocation.getCurrentPosition(found, failed, options)
    } catch {
      failed()
    }
  })
}

/** Offers a position as the region 当前位置. A form that only stood for the device's zone moves there. */
function ppRegisterDeviceLoc({ lng, lat = 0, tz = jqDeviceTz(), tzh }: DeviceLocation): void {
  if (!Number.isFinite(lng)) return
  const degrees = Math.round(lng * 100) / 100
  REGIONS.set(DEVICE_REGION, [[DEVICE_REGION, degrees, standardHours(tz) ?? tzh, lat < 0 ? 1 : 0, tz]])
  const regions = select('pp-prov')
  if (regions?.length && !Array.from(regions.options).some(option => option.value === DEVICE_REGION)) {
    regions.add(new Option(DEVICE_REGION, DEVICE_REGION), 1)
  }
  if (ppPlacePreOn() && ppPlacePre?.src === 'tz') fillByItself(ppSmartLocDefault)
}
