/** Lists that the app only reads. */
import { notFound } from '../http/refusal.ts'
import { type Route, route } from '../http/route.ts'
import { sql } from '../store/sql.ts'
import { type Collection, listRecords } from './list.ts'

/** Charts of well-known people that are added to those in the app. */
const FAMOUS: Collection = {
  table: 'famous',
  columns: {
    id: { column: 'id', type: 'text' },
    sort: { column: 'sort', type: 'number' },
    name: { column: 'name', type: 'text' },
    more: { column: 'more', type: 'beside' },
  },
}

/** What was generated or exported for a person. */
const REPORTS: Collection = {
  table: 'report_log',
  columns: {
    id: { column: 'id', type: 'text' },
    owner: { column: 'owner', type: 'text' },
    kind: { column: 'kind', type: 'text' },
    reportType: { column: 'report_type', type: 'text' },
    chartName: { column: 'chart_name', type: 'text' },
    fileName: { column: 'file_name', type: 'text' },
    recId: { column: 'rec_id', type: 'text' },
    chartKey: { column: 'chart_key', type: 'text' },
    created: { column: 'created', type: 'time' },
    pillars: { column: 'pillars', type: 'text' },
    input: { column: 'input', type: 'json' },
    stored: { column: 'stored', type: 'flag' },
  },
}

export const lists: Route[] = [
  route('GET /api/collections/famous/records', {
    answer: call => listRecords(call, FAMOUS, sql`true`),
  }),
  route('GET /api/collections/report_log/records', {
    by: 'user',
    answer: call => listRecords(call, REPORTS, sql`owner = ${call.user.id}`),
  }),
  route('DELETE /api/collections/report_log/records/:id', {
    by: 'user',
    async answer({ store, user, param }) {
      const gone = await store.one(
        sql`delete from report_log where id = ${param('id')} and owner = ${user.id} returning id`,
      )
      if (!gone) throw notFound()
    },
  }),
]
