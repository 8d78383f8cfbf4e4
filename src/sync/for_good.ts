/**
 * What was deleted for good here goes from the cloud, too: of a chart only its id and a version stay, from which other devices
 * learn that they must let it go. That needs no sync to be on, for an earlier one may have left copies.
 */
import { qcGone, qcUnqueueGone } from '../archive/sync_queue.ts'
import { QC } from '../cloud/client.ts'
import { _shared, ask } from '../cloud/request.ts'
import { signInMark } from '../cloud/session_changes.ts'
import type { ChartRow } from '../cloud/wire.ts'
import { charts, isKnown, nextVersion } from './charts.ts'
import { CHANGED, quoted, type RowHead, type Write } from './rows.ts'

/** How many charts are emptied at the same time, and how many are looked up in one request. */
const [AT_ONCE, NAMED] = [6, 40]

/** Rejects while the cloud cannot be asked: what is left is done the next time. */
export const forgetInCloud = (): Promise<void> => _shared(`forget ${signInMark()}`, forgetAll)

async function forgetAll(): Promise<void> {
  const asked = signInMark()
  const ids = QC.loggedIn() ? qcGone() : []
  for (let i = 0; i < ids.length; i += NAMED) {
    const some = ids.slice(i, i + NAMED)
    const heads = new Map((await charts.headsOf(some)).map(row => [row.cid, row]))
    if (asked !== signInMark()) return
    const writes = some.flatMap(id => emptied(id, heads.get(id) ?? null))
    for (let n = 0; n < writes.length; n += AT_ONCE) {
      const answers = await charts.send(writes.slice(n, n + AT_ONCE))
      if (asked !== signInMark()) return
      const failure = answers.find(answer => answer instanceof Error)
      if (failure) throw failure
      // another device was faster, and may have written something
      if (answers.includes(CHANGED)) return forgetAll()
    }
    await forgetReadings(some)
    if (asked !== signInMark()) return
    qcUnqueueGone(...some)
  }
}

function emptied(cid: string, row: RowHead<ChartRow> | null): Write<ChartRow>[] {
  // one that was sent may still arrive, and must find its deletion there; what another device has written since stays
  const goes = row ? row.deleted || isKnown(row) : charts.known.sent(cid).length > 0
  return goes ? [{ cid, row, change: { deleted: true, data: null, ...nextVersion(row) } }] : []
}

/** Readings name the person and the birth. */
async function forgetReadings(ids: readonly string[]): Promise<void> {
  const filter = ids.map(id => `recId=${quoted(id)}`).join(' || ')
  for (;;) {
    const { items } = await ask('GET /api/collections/report_log/records', { perPage: 200, fields: 'id', filter })
    for (const { id } of items) await ask('DELETE /api/collections/report_log/records/:id', { id: String(id) })
    if (items.length < 200) return
  }
}
