/** The cloud's charts: single ones sent, deleted rows listed and restored, and what this device knows of them. */
import type { ChartRecord } from '../archive/record.ts'
import { ppSeeRecords } from '../archive/store.ts'
import { ppCloudExtra } from '../archive/summary.ts'
import { QC } from '../cloud/client.ts'
import { signInMark } from '../cloud/session_changes.ts'
import type { ChartRow } from '../cloud/wire.ts'
import { seenOf } from './content.ts'
import { Known } from './marks.ts'
import { CHANGED, type Change, Collection, type RowHead } from './rows.ts'
import { type RowVersion, rowVersion, same, versionOf } from './versions.ts'

export const charts = new Collection<ChartRow>('charts', new Known('qc_seen', 'qc_sent'), seenOf)

/** A chart as it is sent. */
export function sentChart(record: Readonly<ChartRecord>): Change {
  return { data: { ...record, ...ppCloudExtra(record) }, ...versionOf(record), deleted: false }
}

/** Whether the cloud has this very version of a chart, as far as this device knows. */
export function holds(record: ChartRecord): boolean {
  return same(charts.known.seen(record.id), versionOf(record))
}

/** Whether the cloud has some version of a chart, deleted or not, as far as this device knows. */
export function keeps(id: string): boolean {
  return charts.known.seen(id)?.h !== undefined
}

/** Sends a chart as it is saved now. False when another device has changed it: then both are to be brought together. */
export async function pushChart({ id }: ChartRecord): Promise<boolean> {
  const asked = signInMark()
  const row = await charts.findHead(id)
  const record = ppSeeRecords().find(saved => saved.id === id)
  if (!record || asked !== signInMark()) return true
  return (!row || follows(record, row)) && (await write(id, row, sentChart(record))) !== CHANGED
}

/** Whether a chart was made from what the row holds, as far as this device knows. */
function follows(record: Readonly<ChartRecord>, row: RowHead): boolean {
  const [mine, there] = [versionOf(record), rowVersion(row)]
  return isKnown(row) && (mine.rev > there.rev || same(mine, there))
}

/** Whether this device has seen what the row holds, or has sent it. */
export function isKnown(row: RowHead): boolean {
  const { seen, sent } = charts.known
  return [seen(row.cid), ...sent(row.cid)].some(version => same(version, rowVersion(row)))
}

async function write(cid: string, row: RowHead<ChartRow> | null, change: Change): Promise<ChartRow | typeof CHANGED> {
  const [answer] = await charts.send([{ cid, row, change }])
  if (answer instanceof Error) throw answer
  return answer!
}

/** Takes the deletion of a row back, unless it was emptied for good; null when there is none. */
export async function restore(id: string): Promise<(ChartRow & { wasLive?: boolean }) | null> {
  const row = QC.loggedIn() ? await charts.findRow(id) : null
  if (!row?.data) return row
  if (!row.deleted) return { ...row, wasLive: true }
  const written = await write(id, row, { deleted: false, ...nextVersion(row) })
  return written === CHANGED ? restore(id) : written
}

/** The version that follows on a row's when the row itself is changed, and not its chart. */
export function nextVersion(row: RowHead | null): RowVersion {
  return { rev: rowVersion(row).rev + 1, cupd: Date.now() }
}
