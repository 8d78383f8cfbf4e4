/** The app's configuration: records that everybody may read. */
import { isRecord, parseJson } from '../../src/base/storage.ts'
import type { ConfigRecord } from '../../src/cloud/wire.ts'
import { type Call, type Route, route } from '../http/route.ts'
import { HOUR } from '../http/times.ts'
import { newId } from '../store/seal.ts'
import { sql } from '../store/sql.ts'
import type { Store } from '../store/store.ts'
import { CONFIG_SEEDS } from './config_seeds.ts'
import { type Collection, listRecords } from './list.ts'

const CONFIG: Collection = {
  table: 'app_config',
  columns: {
    id: { column: 'id', type: 'text' },
    key: { column: 'key', type: 'text' },
    enabled: { column: 'enabled', type: 'flag' },
    pub: { column: 'pub', type: 'json' },
    more: { column: 'more', type: 'beside' },
  },
}

export const config: Route[] = [
  route('GET /api/collections/app_config/records', {
    async answer(call) {
      const list = await listRecords<ConfigRecord>(call, CONFIG, sql`true`)
      if (!call.model) for (const item of list.items) if (item.key === 'ai') item.enabled = false
      return list
    },
  }),

  // A pass lets a guest see what is not published yet. Who runs the service writes it into `secrets`, with its last day.
  route('GET /preview/check', {
    limits: [{ times: 60, per: HOUR, by: 'address' }],
    async answer({ store, param, now }) {
      const row = await store.one<{ value: string }>(
        sql`select value from secrets where name = ${`preview ${param('pv')}`}`,
      )
      const exp = Date.parse(row?.value ?? '')
      return exp > now() ? { ok: true, exp } : { ok: false }
    },
  }),
]

interface Row {
  key: string
  enabled: boolean
  pub: string
  more: string
  seed: string
}

/**
 * Brings the records to what this version ships, except those that an operator has changed. One that nobody can read,
 * from before the database looked at them, would keep everybody out: it is shipped anew, and the log has what it said.
 */
export async function seedConfig(store: Store): Promise<void> {
  const rows = await store.all<Row>(sql`select key, enabled, pub, more, seed from app_config`)
  for (const [key, { enabled = true, pub = null, more = {} }] of Object.entries(CONFIG_SEEDS)) {
    const content = JSON.stringify(pub)
    const beside = JSON.stringify(more)
    const seed = `${enabled}${content}${beside}`
    const row = rows.find(row => row.key === key)
    const broken = row && !canBeRead(row)
    if (broken) console.error(`app_config: ${key} could not be read and was reset. It was: ${row.pub} ${row.more}`)
    const untouched = row && row.seed === `${row.enabled}${row.pub}${row.more}`
    if (row && !broken && (row.seed === seed || !untouched)) continue
    await store.all(sql`
      insert into app_config values (${newId()}, ${key}, ${enabled}, ${content}, ${beside}, ${seed})
      on conflict (key) do update
      set enabled = excluded.enabled, pub = excluded.pub, more = excluded.more, seed = excluded.seed`)
  }
}

/** As the database wants it now. */
function canBeRead({ pub, more }: Row): boolean {
  const said = parseJson(pub)
  return (said === null || isRecord(said)) && isRecord(parseJson(more))
}

/** `pub` of a record that is switched on, else an empty record. */
export async function readConfig(store: Store, key: string): Promise<Record<string, unknown>> {
  const row = await store.one<{ pub: string }>(sql`select pub from app_config where key = ${key} and enabled`)
  return (row && JSON.parse(row.pub)) ?? {}
}

/** The site wants a number that is proved, and this user has none. */
export async function lacksPhone(call: Pick<Call<'user'>, 'post' | 'config' | 'user'>): Promise<boolean> {
  return !call.user.phone_verified && (await smsOn(call)) && (await call.config('auth')).requirePhone !== false
}

/** Text messages can be sent, and the site wants phone numbers to be proved by them. */
export async function smsOn({ post, config }: Pick<Call, 'post' | 'config'>): Promise<boolean> {
  return post.sms && (await config('auth')).phoneVerify === 'aliyun'
}
