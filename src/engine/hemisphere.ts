/** On which side of the equator: a chart, a time zone, the device. */
import { asRecord, local } from '../base/storage.ts'
import type { ChartInput } from './chart_input.ts'

/** Whether a chart or record is southern, by its own mark or by its place. */
export function recIsSouth(record: ChartInput | null | undefined): boolean {
  return record?.south === true || String(record?.place ?? '').split('|')[3] === '1'
}

/** What the names of southern zones begin with, by area; an area without names is southern as a whole. */
const SOUTHERN = Object.entries({
  Africa:
    'Johannesburg Maputo Windhoek Lusaka Harare Gaborone Maseru Mbabane Blantyre Kinshasa Lubumbashi Luanda ' +
    'Dar_es_Salaam Nairobi Kigali Bujumbura Brazzaville',
  America:
    'Rosario Porto_Acre Sao_Paulo Argentina Santiago Lima La_Paz Montevideo Asuncion Guayaquil Recife Fortaleza ' +
    'Bahia Belem Manaus Cuiaba Campo_Grande Porto_Velho Rio_Branco Punta_Arenas Araguaina Maceio Buenos_Aires ' +
    'Catamarca Cordoba Coyhaique Eirunepe Jujuy Mendoza Noronha Santarem',
  Antarctica: '',
  Asia: 'Ujung_Pandang Jakarta Pontianak Makassar Jayapura Dili',
  Atlantic: 'South_Georgia St_Helena Stanley',
  Australia: '',
  Brazil: '',
  Chile: '',
  Indian: 'Mauritius Reunion Antananarivo Mahe Comoro Mayotte Cocos Christmas Chagos Kerguelen',
  Pacific:
    'Kanton Enderbury Samoa Auckland Chatham Fiji Tongatapu Apia Port_Moresby Bougainville Guadalcanal Noumea Efate ' +
    'Tahiti Marquesas Gambier Easter Rarotonga Niue Pitcairn Norfolk Funafuti Wallis Fakaofo Galapagos Nauru Pago_Pago',
}).flatMap(([area, cities]) => cities.split(' ').map(city => `${area}/${city}`))
const SOUTHERN_IDS = ['NZ', 'NZ-CHAT', 'US/Samoa']
/** In Mexico, though it begins like the Brazilian America/Bahia. */
const NORTHERN_ID = 'America/Bahia_Banderas'

/** Whether a time zone lies in the southern hemisphere. */
export function jqTzSouth(zone: string): boolean {
  if (zone === NORTHERN_ID) return false
  return SOUTHERN_IDS.includes(zone) || SOUTHERN.some(start => zone.startsWith(start))
}

/** The device's time zone. */
export function jqDeviceTz(): string {
  try {
    return Intl.DateTimeFormat().resolvedOptions().timeZone || 'Asia/Shanghai'
  } catch {
    return 'Asia/Shanghai'
  }
}

/** The hemisphere of a position that the device once had. It counts for half a year, and for the zone it was made in. */
export interface DeviceHemisphere {
  south: boolean
  tz: string
  /** When the position was had, in ms. */
  at: number
  /** Degrees east, to two places. */
  lng: number | null
}

const QW_HEMI_KEY = 'qw_hemi_loc'
const QW_HEMI_TTL = 180 * 86_400_000

/** The last record written: it stands in when storage holds none. */
let memory: DeviceHemisphere | null = null

/** The stored record, whatever zone it was made in; null when there is none that counts. */
export function qwHemiRaw(now = Date.now()): DeviceHemisphere | null {
  const { south, tz, at, lng } = asRecord(local.readJson(QW_HEMI_KEY) ?? memory)
  if (typeof south !== 'boolean' || typeof tz !== 'string' || !tz || typeof at !== 'number') return null
  if (!(at > 0 && Math.abs(now - at) <= QW_HEMI_TTL)) return null
  return { south, tz, at, lng: typeof lng === 'number' && Math.abs(lng) <= 180 ? lng : null }
}

/** The record, when it was made in the device's present zone. */
export function qwHemiCache(): DeviceHemisphere | null {
  const record = qwHemiRaw()
  return record && record.tz === jqDeviceTz() ? record : null
}

/** Whether the device is in the southern hemisphere: by its last position, else by its zone. */
export function qwDeviceSouth(): boolean {
  return qwHemiCache()?.south ?? jqTzSouth(jqDeviceTz())
}

/** The hemisphere of a zone; for the device's own zone that of the device. */
export function jqTzSouthEff(zone: string): boolean {
  return zone && zone === jqDeviceTz() ? qwDeviceSouth() : jqTzSouth(zone)
}

/** Stores the hemisphere of a position. A longitude that is not given stays as it was. */
export function storeHemisphere(lat: number, lng?: number | null): DeviceHemisphere {
  const degrees = lng === undefined ? (qwHemiRaw()?.lng ?? null) : lng
  const known = degrees !== null && Math.abs(degrees) <= 180
  memory = { south: lat < 0, tz: jqDeviceTz(), at: Date.now(), lng: known ? Math.round(degrees * 100) / 100 : null }
  local.writeJson(QW_HEMI_KEY, memory)
  return memory
}
