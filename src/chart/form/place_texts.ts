/** What the form says about a birthplace and the clock there. */
import { html, type Markup } from '../../base/html.ts'
import { ppUtcLab } from '../../calendar/date_text.ts'
import type { PlaceSummary } from '../../engine/birth_chart.ts'
import type { DistrictToken, PlaceToken } from '../../engine/chart_input.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { ppPlaceEn } from '../../i18n/place_names.ts'

/** A birthplace as the form shows it, such as 浙江 · 杭州 · 西湖区. */
export function placeText(region: string, place: PlaceToken, dist: DistrictToken): string {
  const [city, district] = [place, dist].map(token => token.split('|')[0]!) as [string, string]
  if (qnEn()) return ppPlaceEn(region, city, district)
  const known = region !== city && !region.includes('未知')
  return [known && region, city, district].filter(Boolean).join(' · ')
}

/** A birthplace that the form filled in by itself. */
export interface PlacePrefill {
  /** Where it came from: the place used last, the device's position, or its time zone. */
  src: 'last' | 'loc' | 'tz'
  val: PlaceToken
  dist: DistrictToken
  /** The device's zone, for a place that only stands for it. */
  tz?: string
}

/** Says where a birthplace came from that nobody has chosen. */
export function prefillText({ src, tz }: PlacePrefill): string {
  if (src === 'last') {
    return qnT('已按你上次用过的出生地预填，可改', 'Prefilled with the birthplace you used last time — tap to change')
  }
  if (src === 'loc')
    return qnT('已按手机所在地预填，可改', 'Prefilled with your phone’s current location — tap to change')
  return qnT(
    `已按手机所在地预填（按手机时区 ${tz} 估算），可改`,
    `Prefilled from your phone’s time zone (${tz}) — tap to change`,
  )
}

/** How the birthplace's clock stood from UTC. */
export interface ClockOffset {
  /** Such as UTC+8; empty when it is not known. */
  label: string
  /** It stood otherwise than it does there now. */
  special: boolean
  /** There was no standard time yet, so nothing to put forward either. */
  localMean: boolean
}

export function clockOffset(place: Pick<PlaceSummary, 'mode' | 'off' | 'dst' | 'tz'>, chosen: boolean): ClockOffset {
  const { mode, off, dst, tz } = place
  return {
    label: ppUtcLab(off),
    special: chosen && !dst && tz !== null && tz * 60 !== off,
    localMean: mode === 'lmt',
  }
}

/** What is said about the clock at the birthplace; nothing when it was as usual. */
export function dstNote(detected: boolean, on: boolean, { label, special, localMean }: ClockOffset): Markup | null {
  if (localMean) return html`※ 当时当地用地方平时，已按出生地经度换算。`
  if (on) {
    return html`※ 出生地当时实行<b>夏令时</b>${label && `（${label}）`}，已自动校正 <span class="link">（点此取消）</span>`
  }
  if (detected) return html`※ 检测到夏令时但已被你取消校正，按表针时间直接排盘 <span class="link">（点此恢复）</span>`
  return special ? html`※ 当时当地使用 ${label}。` : null
}
