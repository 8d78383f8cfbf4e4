/**
 * What becomes of each chart when the device and the cloud are brought together: from the record here, the row there, the
 * version that this device has seen last and those that it has sent. Pure; `chart_sync.ts` carries it out.
 */
import { type Chart, contentHash, sameContent } from '../archive/content.ts'
import { otherVersionName } from '../archive/names.ts'
import { type ChartRecord, freeId, outsideRecord } from '../archive/record.ts'
import { qwHash } from '../base/hash.ts'
import { isRecord } from '../base/storage.ts'
import type { ChartRow } from '../cloud/wire.ts'
import { besideHash, recordOf, seenOf } from './content.ts'
import type { BzFill } from './fills.ts'
import { joinCharts } from './join.ts'
import type { RowHead } from './rows.ts'
import { hadBefore, newer, type RowVersion, rowVersion, type Seen, same, versionOf } from './versions.ts'

/** What the cloud keeps with a chart for its own lists. */
type Extra = { bazi?: string; createdAt?: string }

export interface Sides {
  /** Newest first. */
  records: readonly Chart[]
  /** All but the settled ones. */
  rows: readonly ChartRow[]
  /** Charts with which nothing is to be done (`settledCharts`). */
  settled: ReadonlySet<string>
  /** The version of each row that this device has seen last. */
  seen: ReadonlyMap<string, Seen>
  /** Versions that it has sent without an answer. */
  sent: (id: string) => readonly Seen[]
  /** Recently deleted here. */
  trash: readonly Chart[]
  /** Deleted here, which the cloud does not know yet. */
  deleted: ReadonlySet<string>
  /** When all was the same on both sides last, in ms, if that was before versions were noted; else 0. */
  lastSync: number
  now: number
  extraOf: (record: Chart) => Extra | null
  /** Refreshes that this device has made already. */
  filled: (id: string) => BzFill | undefined
}

/** A record to be sent; `row` is what it replaces. */
export interface Push {
  id: string
  row: ChartRow | null
  /** It is another version that is kept beside a record. */
  copy?: true
  fill?: BzFill
}

export interface ChartMerge {
  /** What replaces records here; null for those that were deleted elsewhere. */
  changes: Map<string, ChartRecord | null>
  /** Records that only the cloud has, newest first. */
  added: ChartRecord[]
  /** Other versions that become records of their own, by the record that they belong to. */
  copies: Map<string, ChartRecord>
  /** What replaces charts in the trash: the later version that the cloud has; null for those that leave it. */
  trash: Map<string, ChartRecord | null>
  toPush: Push[]
  /** Deletions to be sent; `spare` for a copy of a version that a chart here was made from. */
  toDelete: { id: string; row: ChartRow | null; spare?: true }[]
  /** Deletions that need not be sent any more. */
  settled: string[]
  /** The version of each of the rows. */
  seen: Map<string, Seen>
  /** Charts that were to be sent for such texts alone, and those of them that this device has sent before. */
  refreshes: number
  bzSkip: number
}

/** What is decided for one record. */
export interface Decision {
  /** What replaces the record here; null when it goes. */
  here?: ChartRecord | null
  /** The cloud gets what stands here then; `refresh` when only texts beside the chart are old there. */
  push?: true | 'refresh'
  /** The version that does not win. */
  other?: Other
}

interface Other {
  record: Chart
  version: RowVersion
  /** It comes from there. */
  cloud?: true
}

const REFRESHES = 40

/**
 * The charts that are the same here and in the cloud, or were seen deleted there, as far as versions tell: of all others the
 * merge must know what the cloud holds.
 */
export function* settledCharts(
  heads: readonly RowHead[],
  { records, trash, seen, sent, extraOf }: Pick<Sides, 'records' | 'trash' | 'seen' | 'sent' | 'extraOf'>,
): Generator<void, Set<string>> {
  const here = new Map(records.map(record => [record.id, record]))
  const thrown = new Map(trash.map(record => [record.id, record]))
  const isSettled = (row: RowHead) => {
    const known = seen.get(row.cid)
    if (!known || !same(known, rowVersion(row)) || sent(row.cid).length) return false
    const [record, old] = [here.get(row.cid), thrown.get(row.cid)]
    if (!record) return row.deleted && known.d === 1 && (!old || contentHash(old) === known.h)
    return !row.deleted && same(known, versionOf(record)) && known.b === besideHash({ ...record, ...extraOf(record) })
  }
  const settled = new Set(heads.map(({ cid }) => cid))
  for (const row of heads) {
    yield
    if (!isSettled(row)) settled.delete(row.cid)
  }
  // whether another version of a chart is kept already, its copies tell, deleted ones too
  if (settled.size < heads.length) for (const id of settled) if (COPY.test(id)) settled.delete(id)
  return settled
}

/** In steps, so that thousands of charts don't hold up the page. */
export function* mergeCharts(sides: Sides): Generator<void, ChartMerge> {
  const rows = new Map<string, ChartRow>()
  for (const row of sides.rows) {
    const twin = rows.get(row.cid)
    if (!twin || newer(rowVersion(row), rowVersion(twin))) rows.set(row.cid, row)
  }
  const merge: ChartMerge = {
    changes: new Map(),
    added: [],
    copies: new Map(),
    trash: new Map(),
    toPush: [],
    toDelete: [],
    settled: [],
    seen: new Map(),
    refreshes: 0,
    bzSkip: 0,
  }
  for (const [id, row] of rows) {
    yield
    merge.seen.set(id, seenOf(row))
  }
  const here = new Set(sides.records.map(record => record.id))
  const isKept = copiesOf(sides)
  const comesAgain = arriving(sides, rows, merge.seen, here)
  const ids = new Set([...here, ...rows.keys()])

  for (const record of sides.records) {
    const { id } = record
    if (sides.settled.has(id)) continue
    yield
    const row = rows.get(id) ?? null
    if (!row && comesAgain(record)) {
      merge.changes.set(id, null)
      continue
    }
    const { here: change, push, other } = decide(record, row, sides)
    if (change !== undefined) merge.changes.set(id, change)
    if (other && !isKept(id, other)) {
      const copy = copyOfVersion(id, other, ids, sides.now)
      ids.add(copy.id)
      merge.copies.set(id, copy)
      merge.toPush.push({ id: copy.id, row: null, copy: true })
    }
    if (push === true) merge.toPush.push({ id, row })
    else if (push === 'refresh') refresh(merge, sides, record, row!)
  }

  for (const [id, row] of rows) {
    if (row.deleted || here.has(id)) continue
    yield
    if (isSpare(row, sides, merge)) {
      merge.toDelete.push({ id, row, spare: true })
      continue
    }
    // a deletion does not take away what another device has written since
    const record = sides.deleted.has(id) && !changedThere(row, baseOf(row, sides)) ? null : recordOf(row)
    if (record) merge.added.push(record)
  }
  for (const id of sides.deleted) {
    if (here.has(id)) continue
    const row = rows.get(id) ?? null
    // a chart that was sent may still arrive, and must find its deletion there
    const open = row ? !row.deleted && !changedThere(row, baseOf(row, sides)) : sides.sent(id).length > 0
    if (open) merge.toDelete.push({ id, row })
    else merge.settled.push(id)
  }
  const back = new Set(merge.added.map(({ id }) => id))
  for (const record of sides.trash) {
    const last = back.has(record.id) ? null : lastOf(record, rows.get(record.id))
    if (last !== record) merge.trash.set(record.id, last)
  }
  merge.added.sort((a, b) => (b.updatedAt ?? 0) - (a.updatedAt ?? 0))
  return merge
}

/**
 * Tells whether a chart that was cast here before the sign-in, and never sent, comes from the cloud to the letter: people try
 * a new device with their own birthday first.
 */
function arriving(
  { deleted, sent }: Sides,
  rows: ReadonlyMap<string, ChartRow>,
  seen: ReadonlyMap<string, Seen>,
  here: ReadonlySet<string>,
): (record: Chart) => boolean {
  const coming = new Map<Seen['h'], ChartRow>()
  for (const [id, row] of rows) if (!row.deleted && !here.has(id) && !deleted.has(id)) coming.set(seen.get(id)?.h, row)
  return record => {
    if (!coming.size || !record.name || sent(record.id).length) return false
    const row = coming.get(contentHash(record))
    const twin = row && recordOf(row)
    return !!twin && sameContent(twin, record)
  }
}

/**
 * A chart of the trash as it was when it was deleted last: another device may have changed it before. Null when it was deleted
 * for good.
 */
function lastOf(record: Chart, row: ChartRow | undefined): Chart | null {
  if (row?.deleted && row.data === null) return null
  const data = row?.deleted ? outsideRecord(row.data, record.id) : null
  return data && newer(versionOf(data), versionOf(record)) ? { ...data, deletedAt: record.deletedAt } : record
}

/**
 * The version from which both sides have gone on, as far as this device knows. `mine` is the record here, `sent` what it has
 * sent: a change whose answer got lost may have arrived, and others may have gone on from it.
 */
function baseOf(row: ChartRow, { seen, sent }: Pick<Sides, 'seen' | 'sent'>, mine?: RowVersion): Seen | undefined {
  const there = rowVersion(row)
  const known = seen.get(row.cid)
  const own = sent(row.cid)
  // a chart that is here although the deletion is known was restored since
  if (own.some(version => same(version, there)) || (row.deleted && same(known, there))) return seenOf(row)
  const arrived = [...(mine ? [mine] : []), ...own].find(version => hadBefore(row, version))
  // a cloud can be set back to an older state
  return arrived ?? (known && newer(known, there) ? seenOf(row) : known)
}

/** A row that was never seen is new since the last sync, whatever time another clock has given it. */
const changedThere = (row: ChartRow, base: RowVersion | undefined) => !same(rowVersion(row), base)

/** What becomes of one record here. */
export function decide(record: Chart, row: ChartRow | null, sides: Sides): Decision {
  if (!row) return { push: true }
  const [mine, there] = [versionOf(record), rowVersion(row)]
  if (same(mine, there) && !row.deleted) return { push: 'refresh' }

  const base = baseOf(row, sides, mine)
  const changedHere = base ? !same(mine, base) : mine.cupd > sides.lastSync
  const changed = changedThere(row, base)
  // whoever changes a record raises its rev; who restores it goes on from before its deletion, and wants what it holds
  const onBase = base && (mine.rev > base.rev || (base.d && mine.rev === base.rev))
  const edited = (chart: Chart) => !onBase || base.d || base.h === undefined || contentHash(chart) !== base.h
  // no list goes back to an older version: other pages of the app would take that for a lost change
  const above = (chart: Chart): ChartRecord => ({ ...chart, rev: Math.max(mine.rev, there.rev) + 1 })
  // a new name that the app has given by itself is no loss
  const onlyNamed = isTidied(record, mine, base, sides.lastSync)
  // what is back after a deletion need not have been made from what was deleted last
  const join = (theirs: Chart) => {
    const joined = onBase && !base.d && base.h !== undefined ? joinCharts(record, theirs, base.h) : null
    return joined && { ...joined, updatedAt: sides.now }
  }
  const data = recordOf(row)
  const theirsAside =
    data && ({ record: data, version: versionOf(outsideRecord(row.data, row.cid)!), cloud: true } as const)
  if (row.deleted) {
    // nobody knows what was deleted there to come from this one, such as a chart of a backup that somebody has gone on with
    const unknown = !base && (data ? !sameContent(record, data) : !!row.past)
    // for good: then only what somebody has written since, not knowing of it, is more than what was deleted
    const more = changedHere && (data !== null || edited(record))
    const stays = base ? more || same(mine, there) : newer(mine, there) || unknown
    if (!stays || (onlyNamed && changed)) return { here: null }
    // somebody had changed it before it was deleted
    const both = base && changed && data && edited(data) && edited(record) && !sameContent(record, data)
    const joined = both ? join(data) : null
    return { here: above(joined ?? record), push: true, other: both && !joined ? theirsAside! : undefined }
  }

  const elsewhere = changed || (changedHere && base && !onBase)
  const keep: Decision = mine.rev > there.rev ? { push: true } : { here: above(record), push: true }
  if (!data || (changedHere && !elsewhere)) return keep
  const theirs = withZone(data, record)
  const take: Decision = newer(there, mine)
    ? { here: theirs, push: theirs === data ? undefined : 'refresh' }
    : { here: above(theirs), push: true }
  if (!changedHere && elsewhere) return take
  // two devices can make the same copy, and give it different names
  const twins = !base && COPY.test(record.id) && sameContent(unnamed(record), unnamed(data))
  if (!changedHere || twins || sameContent(record, data)) return newer(mine, there) ? keep : take

  if (onlyNamed || !edited(record)) return take
  if (!edited(data)) return keep
  if (isTidied(data, there, base, sides.lastSync)) {
    const name = record.name?.trim() ? record.name : data.name
    return { here: { ...above(record), updatedAt: sides.now, name }, push: true }
  }
  const joined = join(theirs)
  if (joined) return sameContent(joined, theirs) ? take : { here: above(joined), push: true }
  return newer(mine, there) ? { ...keep, other: theirsAside! } : { ...take, other: { record, version: mine } }
}

/**
 * Whether a row is another device's copy of a version that was changed further here, which that device could not know. Only
 * while both devices' versions are kept whole nobody needs it: where they were joined, it may be the last to hold something.
 */
function isSpare(row: ChartRow, { seen, sent }: Sides, { copies }: ChartMerge): boolean {
  const copyOf = row.data?.copyOf
  if (!isRecord(copyOf) || rowVersion(row).rev !== 1) return false
  const cid = String(copyOf.cid)
  return copies.has(cid) && [seen.get(cid), ...sent(cid)].some(mark => same(mark, rowVersion(copyOf)))
}

/** Whether nothing has happened to a record since `base` but that the app gave it another name. */
function isTidied(record: Chart, version: RowVersion, base: RowVersion | undefined, lastSync: number): boolean {
  const { tidied, tidyFrom } = record
  if (!tidied || tidied !== version.cupd) return false
  return base ? tidyFrom === base.cupd && version.rev === base.rev + 1 : (tidyFrom ?? 0) <= lastSync
}

const BIRTH = ['y', 'm', 'd', 'h', 'mi'] as const

/** Devices that know no time zones send a chart back without its own. */
function withZone(theirs: ChartRecord, mine: Chart): ChartRecord {
  const lost = mine.tzid && !theirs.tzid && !theirs.place
  const sameBirth = BIRTH.every(key => mine[key] === theirs[key]) && (mine.cal ?? 'solar') === (theirs.cal ?? 'solar')
  return lost && sameBirth ? { ...theirs, tzid: mine.tzid } : theirs
}

/** The id of a version that is kept beside a record. */
const COPY = /^c\d+d$/
const unnamed = (record: Chart): Chart => ({ ...record, name: '' })

/** Whether a copy still says how a version was called, whatever number it was given beside others of its name. */
const saysName = (copy: Chart, version: Chart) =>
  copy.name === version.name || !!copy.name?.startsWith(otherVersionName(version.name))

/** Tells whether there is a copy of a version already: the same one, or one of the same name and content. */
function copiesOf({ records, rows }: Sides): (id: string, other: Other) => boolean {
  const copies = [
    ...records.filter(({ id }) => COPY.test(id)),
    ...rows.filter(({ cid, deleted }) => !deleted && COPY.test(cid)).flatMap(row => recordOf(row) ?? []),
  ]
  const version = (id: string, { rev, cupd }: RowVersion) => `${rev} ${cupd} ${id}`
  const versions = new Set<string>()
  for (const { copyOf } of [...copies, ...rows.map(row => row.data ?? {})])
    if (isRecord(copyOf)) versions.add(version(String(copyOf.cid), rowVersion(copyOf)))
  return (id, other) =>
    versions.has(version(id, other.version)) ||
    copies.some(
      copy => copy.id !== id && saysName(copy, other.record) && sameContent(unnamed(copy), unnamed(other.record)),
    )
}

/**
 * A version as a record of its own. Its id follows from the version: two devices that keep the same one make the same copy.
 */
function copyOfVersion(id: string, other: Other, ids: ReadonlySet<string>, now: number) {
  const { copyOf: _, tidied: __, tidyFrom: ___, ...record } = other.record
  const made = (other.version.cupd || now) + (qwHash(id) % 1000)
  const copy: ChartRecord = {
    ...record,
    id: freeId(`c${made}d`, ids),
    name: otherVersionName(record.name),
    updatedAt: now,
    rev: 1,
  }
  return other.cloud ? { ...copy, copyOf: { cid: id, ...other.version } } : copy
}

/** Sends a chart that has not changed, when texts or marks that the cloud has beside it are old. */
function refresh(merge: ChartMerge, sides: Sides, record: Chart, row: ChartRow): void {
  const old = row.data ?? {}
  const { id, rv, sr } = record
  const { bazi } = sides.extraOf(record) ?? {}
  const there = rowVersion(row)
  const filled = sides.filled(id)
  const stale = bazi !== undefined && bazi !== old.bazi
  const again = stale && same(filled, there) && filled?.bazi === bazi
  if (again) merge.bzSkip++
  const marked = (rv && rv !== old.rv) || (sr && sr !== old.sr) || merge.changes.has(id)
  if (!marked && (!stale || again)) return
  if (old.bazi !== undefined && merge.refreshes++ >= REFRESHES) return
  merge.toPush.push({ id, row, fill: { ...there, bazi: bazi ?? '' } })
}
