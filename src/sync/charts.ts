/** The cloud's charts: single ones sent, deleted rows listed and restored, and what this device knows of them. */
import { cmbGet } from '../archive/combos.ts'
import type { ChartRecord } from '../archive/record.ts'
import { ppSeeRecords, seeRecord } from '../archive/store.ts'
import { ppCloudExtra } from '../archive/summary.ts'
import { qcGone, qcLastSync, qcPendingDel } from '../archive/sync_queue.ts'
import { ppGetTrash } from '../archive/trash.ts'
import { local } from '../base/storage.ts'
import { QC } from '../cloud/client.ts'
import { qwNsKey } from '../cloud/keys.ts'
import { signInMark } from '../cloud/session_changes.ts'
import { syncOn } from '../cloud/sync_switch.ts'
import type { ChartRow } from '../cloud/wire.ts'
import { cmbSyncState } from './combo_state.ts'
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

/** Whether the cloud has everything that the user would lose with this device. */
export function hasAll(): boolean {
  const waits = qcPendingDel().length + qcGone().length > 0 || local.read(qwNsKey('qw_note_draft')) !== null
  const combos = (['db', 'hp'] as const).flatMap(cmbGet)
  return (
    syncOn() &&
    // a cloud that was emptied has nothing before the next sync
    qcLastSync() > 0 &&
    !waits &&
    ppSeeRecords().every(holds) &&
    ppGetTrash().every(({ id }) => keeps(id)) &&
    combos.every(combo => cmbSyncState(combo) === 'synced')
  )
}

/** Sends a chart as it is saved now. False when another device has changed it: then both are to be brought together. */
export async function pushChart({ id }: ChartRecord): Promise<boolean> {
  const asked = signInMark()
  const [row = null] = await charts.headsOf([id])
  const record = seeRecord(id)
  if (!record || asked !== signInMark()) return true
  return (!row || follows(record, row)) && (await write(id, row, sentChart(record))) !== CHANGED
}

/** Whether a chart was made from what the row holds, as far as this device knows. */
function follows(record: Readonly<ChartRecord>, row: RowHead<ChartRow>): boolean {
  const [mine, there] = [versionOf(record), rowVersion(row)]
  return charts.knows(row) && (mine.rev > there.rev || same(mine, there))
}

async function write(cid: string, row: RowHead<ChartRow> | null, change: Change): Promise<ChartRow | typeof CHANGED> {
  const [answer] = await charts.send([{ cid, row, change }])
  if (answer instanceof Error) throw answer
  return answer!
}

/** Takes the deletion of a row back, unless it was emptied for good; null when there is none. */
export async function restore(id: string): Promise<(ChartRow & { wasLive?: boolean }) | null> {
  const [row = null] = QC.loggedIn() ? await charts.rowsOf([id]) : []
  if (!row?.data) return row
  if (!row.deleted) return { ...row, wasLive: true }
  const written = await write(id, row, { deleted: false, ...nextVersion(row) })
  return written === CHANGED ? restore(id) : written
}

/** The version that follows on a row's when the row itself is changed, and not its chart. */
export function nextVersion(row: RowHead | null): RowVersion {
  return { rev: rowVersion(row).rev + 1, cupd: Date.now() }
}
