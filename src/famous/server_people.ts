/** The people whom the service adds to the library, or describes anew. */
import { asRecord, asText, local } from '../base/storage.ts'
import { QC } from '../cloud/qc.ts'
import type { FamousEntry } from './people.ts'

const KEY = 'qw_famous_x'
const PAGE = 500
const PAGES = 20

/** Another list whenever the service has sent one. */
export let FAMOUS_X: readonly FamousEntry[] = kept()

function kept(): FamousEntry[] {
  const list = local.readJson(KEY)
  return Array.isArray(list) ? list.map(entryOf).filter(({ name }) => name !== '') : []
}

/** Asks the service for its people; `changed` is called when they have come. Whatever fails leaves the list as it was. */
export async function loadFamous(changed: () => void): Promise<void> {
  if (!QC.base) return
  const rows: unknown[] = []
  try {
    for (let page = 1, last = 1; page <= Math.min(last, PAGES); page++) {
      const wanted = { perPage: PAGE, page, sort: 'sort,name' }
      const answer = asRecord(await QC.ask('GET /api/collections/famous/records', wanted, { asGuest: true }))
      if (!Array.isArray(answer.items)) return
      rows.push(...answer.items)
      last = Number(answer.totalPages) || 1
    }
  } catch {
    return
  }
  const shown = rows.filter(row => !asRecord(row).hidden)
  const people = shown.map(row => entryOf({ ...asRecord(row), _id: asRecord(row).id }))
  if (JSON.stringify(people) === JSON.stringify(FAMOUS_X)) return
  FAMOUS_X = people
  local.writeJson(KEY, people)
  changed()
}

/** A person as the service or the device has them, with every field of its kind. */
function entryOf(from: unknown): FamousEntry {
  const row = asRecord(from)
  const text = (key: string, otherwise = '') => asText(row[key]) || otherwise
  const number = (key: string, otherwise: number) => (typeof row[key] === 'number' ? row[key] : otherwise)
  return {
    name: text('name'),
    gender: !!row.gender,
    y: number('y', 0),
    m: number('m', 0),
    d: number('d', 0),
    hour: number('hour', -1),
    minute: number('minute', 0),
    timeConf: text('timeConf', '缺'),
    place: text('place'),
    pl: text('pl'),
    dst: !!row.dst,
    cat: text('cat', '其他'),
    brief: text('brief'),
    name_en: text('name_en'),
    brief_en: text('brief_en'),
    place_en: text('place_en'),
    tstNote: text('tstNote'),
    _id: text('_id'),
    ...(typeof row.south === 'boolean' && { south: row.south }),
  }
}
