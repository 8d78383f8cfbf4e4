/**
 * Charts and combos: one row for each that a person saved, seen and changed by nobody else. The devices decide which
 * version wins; the service only keeps what was sent last, exactly as it was sent.
 */
import { setImmediate as turn } from 'node:timers/promises'
import type { RecordList } from '../../src/cloud/wire.ts'
import { count, type Fields, flag, json, oneOf, text } from '../http/fields.ts'
import { notFound, refuse, wrong } from '../http/refusal.ts'
import { type Call, type Route, route } from '../http/route.ts'
import { underWay } from '../http/running.ts'
import { HOUR } from '../http/times.ts'
import { newId } from '../store/seal.ts'
import { columns, name, sql } from '../store/sql.ts'
import { lacksPhone } from './config.ts'
import { type Collection, fieldsOf, listRecords, readRow } from './list.ts'

const VERSION = {
  data: { column: 'data', type: 'json' },
  cupd: { column: 'cupd', type: 'number' },
  rev: { column: 'rev', type: 'number' },
  deleted: { column: 'deleted', type: 'flag' },
  past: { column: 'past', type: 'text' },
} as const
const ID = {
  id: { column: 'id', type: 'text' },
  owner: { column: 'owner', type: 'text' },
  cid: { column: 'cid', type: 'text' },
} as const

const CHARTS = { table: 'charts', columns: { ...ID, ...VERSION } } as const
const COMBOS = { table: 'combos', columns: { ...ID, kind: { column: 'kind', type: 'text' }, ...VERSION } } as const

type Change = { owner?: string; data?: string | null; cupd?: number; rev?: number; deleted?: boolean }

const KB = 1024
/** What an account may keep here in charts and combos: several times what a device has room for. */
const ACCOUNT = 64 * 1024 * KB
/**
 * What it may read of them in an hour, and what it may write: everything a few times over. The database keeps each version
 * for a while.
 */
const AN_HOUR = 4 * ACCOUNT
/** How much of a list the service holds in memory at a time: many may ask for all that they have at once. */
const PORTION = 512 * KB
/** Characters of `past`: some 25 versions. */
const PAST = 400

export const charts = routesOf(CHARTS, 128 * KB, {})
export const combos = routesOf(COMBOS, 96 * KB, { kind: oneOf('duibi', 'hepan') })

/** All at once: whoever wants the backup gone must not be left with half of it. */
export const clear: Route = route('POST /records/clear', {
  by: 'user',
  takes: { confirm: oneOf('ALL') },
  answer: ({ store, user }) =>
    store.together(async store => {
      await store.all(sql`delete from charts where owner = ${user.id}`)
      await store.all(sql`delete from combos where owner = ${user.id}`)
    }),
})

/** `more`: what a new row has besides the usual fields, and keeps. */
function routesOf(
  collection: Collection & { table: 'charts' | 'combos' },
  largest: number,
  more: Fields<Record<string, unknown>>,
): Route[] {
  const at = `/api/collections/${collection.table}/records` as const
  const data = json(largest)
  return [
    route(`GET ${at}`, {
      by: 'user',
      answer: call => list(call, collection),
    }),
    route(`POST ${at}`, {
      by: 'user',
      takes: { ...more, cid: text(64), data, cupd: count, rev: count, deleted: flag },
      may: { owner: text(15) },
      limits: [{ times: 6000, per: HOUR, by: 'user' }],
      answer: call => create(call, collection, call.body),
    }),
    route(`PATCH ${at}/:id`, {
      by: 'user',
      may: { owner: text(15), data, cupd: count, rev: count, deleted: flag },
      answer: call => change(call, collection, call.body),
    }),
    route(`DELETE ${at}/:id`, {
      by: 'user',
      answer: call => remove(call, collection),
    }),
  ]
}

async function list<Row>(call: Call<'user'>, collection: Collection): Promise<RecordList<Row> | Response> {
  const mine = sql`owner = ${call.user.id}`
  if (!fieldsOf(call, collection.columns).includes('data')) return listRecords<Row>(call, collection, mine)
  const sized = { ...collection, columns: { ...collection.columns, size: { column: 'size', type: 'number' } } } as const
  const param = (key: string) => (key === 'fields' ? 'id,size' : call.param(key))
  const { items, ...page } = await listRecords<Sized>({ store: call.store, param }, sized, mine)
  const size = items.reduce((sum, row) => sum + row.size, 0)
  await measure(call, 'read', size)
  if (size <= PORTION) return listRecords<Row>(call, collection, mine)

  const pieces = piecesOf(call, collection, items, page)
  const body = new ReadableStream<Uint8Array>({
    async pull(out) {
      const { done, value } = await pieces.next()
      if (done) out.close()
      else out.enqueue(Buffer.from(value))
    },
  })
  // with a tag of its own nobody reads it to the end to make one
  const headers = { 'Content-Type': 'application/json', 'Cache-Control': 'no-store', ETag: `"${newId()}"` }
  return new Response(body, { headers })
}

type Sized = { id: string; size: number }

/** A list as JSON text, read from the database no faster than the caller takes it. */
async function* piecesOf(call: Call<'user'>, { table, columns: known }: Collection, rows: Sized[], page: object) {
  let before = `${JSON.stringify(page).slice(0, -1)},"items":[`
  for (let next = 0; next < rows.length; ) {
    // the embedded database never lets go of this thread by itself: other callers have their turn
    await turn()
    const ids: string[] = []
    for (let size = 0; next < rows.length && size < PORTION; next++) {
      ids.push(rows[next]!.id)
      size += rows[next]!.size
    }
    const read = call.store.all<Record<string, unknown>>(
      sql`select * from ${name(table)} where id = any(${ids}) order by array_position(${ids}, id)`,
    )
    for (const row of await underWay(read)) {
      yield before + JSON.stringify(readRow(row, known, fieldsOf(call, known)))
      before = ','
    }
  }
  yield ']}'
}

async function create(call: Call<'user'>, { table, columns: known }: Collection, row: Change & { cid: string }) {
  await mayStore(call, row)
  if (!/^[\w-]+$/.test(row.cid)) throw wrong('cid', `${table.slice(0, -1)}_invalid`, '编号不对 · The id is not valid')
  const { names, values } = columns({ id: newId(), ...row, owner: call.user.id })
  const made = await call.store.one<Record<string, unknown>>(
    sql`insert into ${name(table)} (${names}) values (${values}) on conflict (owner, cid) do nothing returning *`,
  )
  if (!made) throw wrong('cid', 'validation_not_unique', '这条记录已经在云端 · This record exists already')
  return readRow(made, known, fieldsOf(call, known))
}

/**
 * With `?was=REV,CUPD` the row is only changed while it still has that version, in one step with the comparison;
 * else the answer is 409 with the version that it has now.
 */
async function change(call: Call<'user'>, { table, columns: known }: Collection, row: Change) {
  await mayStore(call, row)
  const given = Object.fromEntries(Object.entries(row).filter(([, value]) => value !== undefined))
  if (!Object.keys(given).length) throw refuse(400, 'bad_request', '没有要改的内容 · Nothing to change')
  const mine = sql`id = ${call.param('id')} and owner = ${call.user.id}`
  const was = /^(\d{1,15}),(\d{1,15})$/.exec(call.param('was'))
  const still = was ? sql`${mine} and rev = ${Number(was[1])} and cupd = ${Number(was[2])}` : mine
  // a device whose answer got lost learns from the earlier versions that its change was taken, and then changed again
  const past = sql`left(rev || ',' || cupd || ' ' || past, ${PAST})`
  const changed = await call.store.one<Record<string, unknown>>(
    sql`update ${name(table)} set ${columns(given).set}, past = ${past} where ${still} returning *`,
  )
  if (changed) return readRow(changed, known, fieldsOf(call, known))
  const now = await call.store.one<{ rev: number; cupd: number }>(
    sql`select rev, cupd from ${name(table)} where ${mine}`,
  )
  if (!now) throw notFound()
  throw refuse(409, 'changed', '这条记录已在别处改过 · Changed elsewhere meanwhile', { data: { ...now } })
}

async function remove(call: Call<'user'>, { table }: Collection) {
  const gone = await call.store.one(
    sql`delete from ${name(table)} where id = ${call.param('id')} and owner = ${call.user.id} returning id`,
  )
  if (!gone) throw notFound()
}

const measure = ({ limit, user }: Call<'user'>, done: 'read' | 'written', size: number) =>
  limit(`kilobytes ${done} by ${user.id}`, AN_HOUR / KB, HOUR, Math.ceil(size / KB))

async function mayStore(call: Call<'user'>, { owner, data }: Change): Promise<void> {
  const { user } = call
  // a device that has changed users meanwhile must not write into the other one's cloud
  if (owner !== undefined && owner !== user.id)
    throw wrong('owner', 'not_owner', '这条记录属于另一个账号 · This record belongs to another account')
  if (!data) return
  if (await lacksPhone(call)) throw refuse(400, 'phone_required', '请先绑定手机号 · Please add your phone number first')
  await measure(call, 'written', Buffer.byteLength(data))
  const stored = await call.store.one<{ size: number }>(sql`
    select ((select coalesce(sum(size), 0) from charts where owner = ${user.id})
      + (select coalesce(sum(size), 0) from combos where owner = ${user.id}))::int as size`)
  if (stored!.size + Buffer.byteLength(data) > ACCOUNT)
    throw refuse(413, 'account_full', '云端空间已满 · Your cloud storage is full')
}
