/**
 * What was deleted for good here goes from the cloud, too: of a chart only its id and a version stay, from which other devices
 * learn that they must let it go. That needs no sync to be on, for an earlier one may have left copies.
 */
import { qcGone, qcUnqueueGone } from '../archive/sync_queue.ts'
import { QC } from '../cloud/client.ts'
import { _shared, ask } from '../cloud/request.ts'
import { signInMark } from '../cloud/session_changes.ts'
import { syncOn } from '../cloud/sync_switch.ts'
import type { SyncedRow } from '../cloud/wire.ts'
import { charts, nextVersion } from './charts.ts'
import { pending, setPending } from './combo_queue.ts'
import { combos } from './combo_sync.ts'
import { AT_ONCE, CHANGED, type Collection, NAMED, quoted, type Write } from './rows.ts'

/** Rejects while the cloud cannot be asked: what is left is done the next time. */
export const forgetInCloud = (): Promise<void> => _shared(`forget ${signInMark()}`, forgetAll)

async function forgetAll(): Promise<void> {
  if (!QC.loggedIn()) return
  const forgetCharts = async (ids: readonly string[]) => forgetReadings(await empty(charts, ids))
  await inTurn(qcGone(), forgetCharts, ids => qcUnqueueGone(...ids))
  // with the sync on, that one does it
  const others = syncOn() ? [] : pending().filter(id => combos.known.seen(id))
  const unqueue = (ids: readonly string[]) => setPending(pending().filter(id => !ids.includes(id)))
  await inTurn(others, ids => empty(combos, ids), unqueue)
}

async function inTurn(
  ids: readonly string[],
  forget: (some: readonly string[]) => Promise<unknown>,
  done: (some: readonly string[]) => void,
): Promise<void> {
  const asked = signInMark()
  for (let i = 0; i < ids.length && asked === signInMark(); i += NAMED) {
    const some = ids.slice(i, i + NAMED)
    await forget(some)
    if (asked === signInMark()) done(some)
  }
}

/** Answers which of them are gone then: what another device has written since stays. */
async function empty<Row extends SyncedRow>(rows: Collection<Row>, ids: readonly string[]): Promise<string[]> {
  const asked = signInMark()
  const heads = new Map((await rows.headsOf(ids)).map(row => [row.cid, row]))
  const gone = ids.filter(cid => {
    const row = heads.get(cid)
    return !row || row.deleted || rows.knows(row)
  })
  const writes = gone.flatMap((cid): Write<Row>[] => {
    const row = heads.get(cid) ?? null
    // one that was sent may still arrive, and must find its deletion there
    const goes = row !== null || rows.known.sent(cid).length > 0
    return goes ? [{ cid, row, change: { deleted: true, data: null, ...nextVersion(row) } }] : []
  })
  for (let i = 0; i < writes.length && asked === signInMark(); i += AT_ONCE) {
    const answers = await rows.send(writes.slice(i, i + AT_ONCE))
    const failure = answers.find(answer => answer instanceof Error)
    if (failure) throw failure
    // another device was faster, and may have written something
    if (answers.includes(CHANGED)) return empty(rows, ids)
  }
  return gone
}

/** Readings name the person and the birth. */
async function forgetReadings(ids: readonly string[]): Promise<void> {
  if (!ids.length) return
  const filter = ids.map(id => `recId=${quoted(id)}`).join(' || ')
  for (;;) {
    const { items } = await ask('GET /api/collections/report_log/records', { perPage: 200, fields: 'id', filter })
    for (const { id } of items) await ask('DELETE /api/collections/report_log/records/:id', { id: String(id) })
    if (items.length < 200) return
  }
}
