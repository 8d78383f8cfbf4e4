/** The texts of pillars that this device has refreshed in the cloud: it does so once, whatever other devices make of them. */
import { asRecord, local } from '../base/storage.ts'
import { qwNsKey } from '../cloud/keys.ts'
import { type RowVersion, rowVersion } from './versions.ts'

/** The version of the row that had an old text, and the new one. */
export interface BzFill extends RowVersion {
  bazi: string
}

const KEY = 'qc_bzfill'
const MOST = 400

export function readFills(): (id: string) => BzFill | undefined {
  const fills = new Map(Object.entries(asRecord(local.readJson(qwNsKey(KEY)))))
  return id => {
    const fill = fills.get(id)
    return fill === undefined ? undefined : { ...rowVersion(fill), bazi: String(asRecord(fill).bazi) }
  }
}

export function markBzFill(id: string, fill: BzFill): void {
  const fills = Object.entries(asRecord(local.readJson(qwNsKey(KEY)))).filter(([other]) => other !== id)
  local.writeJson(qwNsKey(KEY), Object.fromEntries([...fills, [id, fill]].slice(-MOST)))
}
