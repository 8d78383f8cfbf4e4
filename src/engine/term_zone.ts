/** The time zone and the hemisphere in which solar terms are shown, and what zones are called. */
import { guard } from '../base/guard.ts'
import { port } from '../base/port.ts'
import { hms, ppUtcLab, ymd } from '../calendar/date_text.ts'
import { msFace } from '../calendar/dates.ts'
import { jqDeviceTz, jqTzSouthEff, qwDeviceSouth, qwHemiRaw, storeHemisphere } from './hemisphere.ts'
import { zoneOf } from './zones.ts'

/** Who shows terms and hemispheres, and who knows the names of all zones. */
export const termViews = port({
  qwWidgetThemeSync: (): void => {},
  /** Repaints the seasonal look, even when the term is still the same. */
  qwJqApply: (_force: boolean): void => {},
  renderHome: (): void => {},
  renderHomeLive: (): void => {},
  /** Redraws the solar-terms view and its controls, if they are there. */
  redrawTerms: (): void => {},
  /** The Chinese city and region of a zone. */
  zoneName: (_zone: string): { city: string; region: string } | undefined => undefined,
})

export interface TermZone {
  tz: string
  /** Follows the device. */
  auto: boolean
  south: boolean
  /** The user set the hemisphere against the zone. */
  ownHemi: boolean
}

let shown: TermZone | undefined
/** The offset of the device's clock when `shown` was last read: asking for the zone itself takes long. */
let clock = 0

/** The zone and hemisphere in use: the device's until the user chooses others. A reload forgets the choice. */
export function termZone(): Readonly<TermZone> {
  const now = new Date().getTimezoneOffset()
  if (now !== clock && shown?.auto && shown.tz !== jqDeviceTz()) shown = undefined
  clock = now
  return (shown = shown ?? ofDevice())
}

function ofDevice(): TermZone {
  const tz = jqDeviceTz()
  return { tz, auto: true, south: jqTzSouthEff(tz), ownHemi: false }
}

export function setTermZone(zone: TermZone): void {
  shown = zone
}

/** The same with the zone's label. */
export function jqZoneInfo(english: boolean): { tz: string; south: boolean; label: string } {
  const { tz, south, auto } = termZone()
  const device = english ? ' (device)' : '（本机）'
  return { tz, south, label: jqTzLabel(tz, english) + (auto ? device : '') }
}

/** Stores on which side of the equator the device is, from its position, and refreshes what depends on it. */
export function qwHemiCacheSet(lat: number, lng?: number | null): void {
  if (!Number.isFinite(lat)) return
  const wasSouth = qwDeviceSouth()
  const before = qwHemiRaw()
  const now = storeHemisphere(lat, lng)
  if (before?.south !== now.south || before.tz !== now.tz || before.lng !== now.lng) {
    guard('widgets', () => termViews.qwWidgetThemeSync())
  }
  if (now.south === wasSouth) return
  guard('seasonal look', () => termViews.qwJqApply(true))
  if (shown?.auto && !shown.ownHemi && shown.tz === now.tz) {
    shown = { ...shown, south: now.south }
    guard('home', () => termViews.renderHome())
    guard('solar terms', () => termViews.redrawTerms())
  } else {
    guard('live chart', () => termViews.renderHomeLive())
  }
}

/** The zones offered first. */
export const QW_JQ_ZONES: readonly (readonly [zone: string, zh: string, south: 0 | 1, en: string])[] = [
  ['Asia/Shanghai', '北京 · 中国 / 港澳台 / 新马', 0, 'Beijing · China / HK / TW / SG'],
  ['Asia/Tokyo', '东京 · 日本', 0, 'Tokyo · Japan'],
  ['Asia/Seoul', '首尔 · 韩国', 0, 'Seoul · Korea'],
  ['Asia/Bangkok', '曼谷 · 泰国 / 越南', 0, 'Bangkok · Thailand / Vietnam'],
  ['Asia/Jakarta', '雅加达 · 印尼', 1, 'Jakarta · Indonesia'],
  ['Asia/Kolkata', '新德里 · 印度', 0, 'New Delhi · India'],
  ['Asia/Dubai', '迪拜 · 阿联酋', 0, 'Dubai · UAE'],
  ['Europe/Moscow', '莫斯科 · 俄罗斯', 0, 'Moscow · Russia'],
  ['Europe/Berlin', '柏林 · 中欧', 0, 'Berlin · Central Europe'],
  ['Europe/London', '伦敦 · 英国', 0, 'London · UK'],
  ['America/New_York', '纽约 · 美东 / 多伦多', 0, 'New York · US East / Toronto'],
  ['America/Chicago', '芝加哥 · 美中', 0, 'Chicago · US Central'],
  ['America/Los_Angeles', '洛杉矶 · 美西 / 温哥华', 0, 'Los Angeles · US West / Vancouver'],
  ['America/Sao_Paulo', '圣保罗 · 巴西', 1, 'São Paulo · Brazil'],
  ['America/Argentina/Buenos_Aires', '布宜诺斯艾利斯 · 阿根廷', 1, 'Buenos Aires · Argentina'],
  ['Africa/Johannesburg', '约翰内斯堡 · 南非', 1, 'Johannesburg · South Africa'],
  ['Australia/Perth', '珀斯 · 澳西', 1, 'Perth · Western Australia'],
  ['Australia/Sydney', '悉尼 · 澳东 / 墨尔本', 1, 'Sydney · Eastern Australia / Melbourne'],
  ['Pacific/Auckland', '奥克兰 · 新西兰', 1, 'Auckland · New Zealand'],
]

/** English city names of zones whose id carries an old one. */
export const QW_TZ_ALIAS: ReadonlyMap<string, string> = new Map([
  ['Asia/Calcutta', 'Kolkata'],
  ['Europe/Kiev', 'Kyiv'],
  ['Asia/Saigon', 'Ho Chi Minh'],
  ['Asia/Katmandu', 'Kathmandu'],
  ['Asia/Rangoon', 'Yangon'],
  ['America/Godthab', 'Nuuk'],
  ['Atlantic/Faeroe', 'Faroe'],
  ['Pacific/Truk', 'Chuuk'],
  ['Pacific/Ponape', 'Pohnpei'],
  ['Asia/Ujung_Pandang', 'Makassar'],
  ['Asia/Macao', 'Macau'],
  ['Europe/Zaporozhye', 'Zaporizhzhia'],
  ['Asia/Dacca', 'Dhaka'],
  ['Asia/Thimbu', 'Thimphu'],
  ['Africa/Asmera', 'Asmara'],
  ['America/Buenos_Aires', 'Buenos Aires'],
  ['America/Indianapolis', 'Indianapolis'],
  ['Asia/Ulan_Bator', 'Ulaanbaatar'],
  ['Pacific/Enderbury', 'Kanton'],
  ['America/Argentina/ComodRivadavia', 'Comodoro Rivadavia'],
  ['Europe/Uzhgorod', 'Uzhhorod'],
  ['Asia/Ashkhabad', 'Ashgabat'],
  ['Asia/Chongqing', 'Chongqing'],
  ['Asia/Chungking', 'Chongqing'],
  ['America/Atka', 'Adak'],
  ['Asia/Istanbul', 'Istanbul'],
])

const spaced = (part: string) => part.replace(/_/g, ' ')

/** The English city name of a zone. */
export function jqTzEnName(zone: string): string {
  return QW_TZ_ALIAS.get(zone) ?? spaced(zone.slice(zone.lastIndexOf('/') + 1))
}

/** What a zone is called, such as 东京 · 日本 or Kolkata · Asia. */
export function jqTzLabel(zone: string, english: boolean): string {
  const row = QW_JQ_ZONES.find(([id]) => id === zone)
  if (row) return english ? row[3] : row[1]
  if (english) return jqTzEnName(zone) + (zone.indexOf('/') > 0 ? ` · ${spaced(zone.split('/')[0]!)}` : '')
  const name = termViews.zoneName(zone)
  return name ? `${name.city} · ${name.region}` : jqTzEnName(zone)
}

/** A zone's offset at an instant as UTC+8, UTC+5:30 or UTC−3; empty for an unknown zone. */
export function jqTzOffset(zone: string, ms = Date.now()): string {
  const offset = zoneOf(zone)?.offsetAt(ms)
  return offset === undefined ? '' : ppUtcLab(offset / 60)
}

export interface ZonedMomentText {
  /** YYYY-MM-DD. */
  date: string
  /** 2月4日. */
  md: string
  /** HH:MM:SS. */
  time: string
}

/** An instant as the clocks of a zone show it; of an unknown zone, as the device's own clock does. */
export function jqFmt(ms: number, zone: string): ZonedMomentText {
  // terms are published in UTC+8, also for the years when Beijing's clocks had summer time
  const offset =
    zone === 'Asia/Shanghai' ? 28_800 : (zoneOf(zone)?.offsetAt(ms) ?? -60 * new Date(ms).getTimezoneOffset())
  const face = msFace(ms + offset * 1000)
  return { date: ymd(face), md: `${face.m}月${face.d}日`, time: hms(face) }
}
