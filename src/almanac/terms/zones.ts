/** The time zones of the world with their names, by region. */
import { jqTzSouth } from '../../engine/hemisphere.ts'
import { ZONES_TEXT } from './zones.data.ts'

/** What the first part of an id says of the region. */
const REGIONS: Readonly<Record<string, string>> = {
  Africa: '非洲',
  America: '美洲',
  Antarctica: '南极洲',
  Arctic: '欧洲',
  Asia: '亚洲',
  Atlantic: '大西洋',
  Australia: '大洋洲',
  Europe: '欧洲',
  Indian: '印度洋',
  Pacific: '太平洋',
}

export interface ZoneRow {
  id: string
  /** In Chinese, as the region. */
  city: string
  south: boolean
  region: string
}

export const QW_TZ_ALL: readonly ZoneRow[] = ZONES_TEXT.split('\n').map(line => {
  const at = line.indexOf(' ')
  const id = line.slice(0, at)
  return { id, city: line.slice(at + 1), south: jqTzSouth(id), region: REGIONS[id.slice(0, id.indexOf('/'))]! }
})

export function jqTzRow(zone: string): ZoneRow | undefined {
  return QW_TZ_ALL.find(({ id }) => id === zone)
}
