/** Whether the device can hold what an import would add, before anybody agrees to it. */
import type { ImportedRecord } from '../../archive/import/shapes.ts'
import { local } from '../../base/storage.ts'

const TRIAL = 'qw_import_room'
/** So many charts fit as long as anything does. */
const FEW = 500
/** What storing adds to a record: its id, its version and when it was changed. */
const MORE = 70

const fits = (length: number) => {
  const stored = local.write(TRIAL, ' '.repeat(length))
  local.remove(TRIAL)
  return stored
}

/** About how many of the charts fit into the device's storage; all of them when there is room. */
export function roomFor(records: readonly ImportedRecord[]): number {
  if (records.length <= FEW) return records.length
  // charts are much alike: a hundred tell how long all are
  const step = Math.ceil(records.length / 100)
  const some = records.filter((_, i) => i % step === 0)
  const each = JSON.stringify(some).length / some.length + MORE
  if (fits(each * records.length)) return records.length
  let [least, most] = [0, records.length]
  while (most - least > records.length / 50) {
    const middle = (least + most) >> 1
    if (fits(each * middle)) least = middle
    else most = middle
  }
  return Math.floor(least / 100) * 100
}
