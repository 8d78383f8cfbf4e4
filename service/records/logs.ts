/** What devices report about themselves. */
import { isDeep, json, line } from '../http/fields.ts'
import { countUp } from '../http/limits.ts'
import { refuse, wrong } from '../http/refusal.ts'
import { type Route, route } from '../http/route.ts'
import { HOUR } from '../http/times.ts'
import { newId } from '../store/seal.ts'
import { sql } from '../store/sql.ts'

const KB = 1024
/** Entries that are kept of one user. */
const KEPT = 300

export const logs: Route[] = [
  // Which changes of saved charts reached the cloud and which did not, for whoever looks into a lost one.
  route('POST /chart-log', {
    by: 'user',
    takes: { dev: line(24), plat: line(12), ver: line(24), state: json(4 * KB) },
    may: {
      items(value) {
        const text = isDeep(value) ? '' : JSON.stringify(value)
        if (!text || !Array.isArray(value) || value.length > 100 || text.length > 64 * KB)
          throw wrong('items', 'invalid', 'items')
        return text
      },
    },
    async answer({ store, user, body, now }) {
      const { times } = await countUp(store, `chart log ${user.id}`, HOUR, now())
      if (times > 120) throw refuse(429, 'log_limit', '太频繁了 · Too many requests')
      const { dev, plat, ver, state, items = '[]' } = body
      await store.all(sql`
        delete from chart_log
        where id in (select id from chart_log where owner = ${user.id} order by at desc offset ${KEPT - 1})`)
      await store.all(
        sql`insert into chart_log values (${newId()}, ${user.id}, ${now()}, ${dev}, ${plat}, ${ver}, ${state}, ${items})`,
      )
      return { ok: true }
    },
  }),

  // Usage events are taken and thrown away until somebody reads them; the configuration asks the app not to send any.
  route('POST /ingest', { answer: async () => {} }),
]
