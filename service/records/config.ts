/** The app's configuration: records that everybody may read. */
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

/** Brings the records to what this version ships, except those that an operator has changed. */
export async function seedConfig(store: Store): Promise<void> {
  for (const [key, { enabled = true, pub = null, more = {} }] of Object.entries(CONFIG_SEEDS)) {
    const content = JSON.stringify(pub)
    const beside = JSON.stringify(more)
    const seed = `${enabled}${content}${beside}`
    await store.all(sql`
      insert into app_config values (${newId()}, ${key}, ${enabled}, ${content}, ${beside}, ${seed})
      on conflict (key) do update
      set enabled = excluded.enabled, pub = excluded.pub, more = excluded.more, seed = excluded.seed
      where app_config.seed <> excluded.seed
        and app_config.seed = app_config.enabled::text || app_config.pub || app_config.more`)
  }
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
