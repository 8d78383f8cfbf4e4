/**
 * Deep readings: written here, kept for the account that asked, and sent again when it asks for the same chart. A device
 * gets the wording and renders the reading for itself with the present year; what is kept stays as it was written, and is
 * written once more only for who reads it in another language.
 */
import { gunzipSync, gzipSync } from 'node:zlib'
import type { GenerateAnswer, KeptReport, ReportStatus } from '../../src/cloud/wire.ts'
import { qwChartKey, type ReportSnapshot } from '../../src/reading/chart_key.ts'
import { pillarsText, type ReadingInput } from '../../src/reading/input.ts'
import { render } from '../../src/reading/report/render.ts'
import { flag, json, line, oneOf } from '../http/fields.ts'
import { countUp } from '../http/limits.ts'
import { refuse } from '../http/refusal.ts'
import { type Call, type Route, route } from '../http/route.ts'
import { DAY, HOUR, MINUTE } from '../http/times.ts'
import { newId } from '../store/seal.ts'
import { columns, sql } from '../store/sql.ts'
import type { Store } from '../store/store.ts'
import { readingChart } from './chart.ts'
import { wordingFor } from './wording.ts'

const kind = oneOf('generate', 'export')
const reportType = oneOf('baojie', 'manual')

/** What each call tells of its chart. */
const ABOUT = {
  kind,
  reportType,
  chartKey: line(16),
  chartName: line(60),
  fileName: line(160),
  recId: line(40),
  input: json(4096),
  pillars: line(20),
}

const NEW_A_DAY = 60
const EXPORTS_OF_A_CHART = 20
const EXPORTS_AN_HOUR = 60
/** Entries of one account. The oldest readings go first: each is written anew when its chart is read again. */
const MOST = { generate: 2000, export: 300 }

/** The reading of a chart that the account has. Other pillars for the same birth are another chart. */
const kept = (store: Store, owner: string, chartKey: string, pillars: string) =>
  store.one<{ id: string }>(
    sql`select id from report_log where stored and owner = ${owner} and chart_key = ${chartKey} and pillars = ${pillars}`,
  )

type Told = Record<'kind' | 'reportType' | 'chartKey' | 'chartName' | 'fileName' | 'recId' | 'pillars', string> & {
  input: string | null
}

const entry = (call: Pick<Call<'user'>, 'user' | 'now'>, told: Told) => ({
  id: newId(),
  owner: call.user.id,
  created: call.now(),
  kind: told.kind,
  report_type: told.reportType,
  chart_name: told.chartName,
  file_name: told.fileName,
  rec_id: told.recId,
  chart_key: told.chartKey,
  pillars: told.pillars,
  input: told.input,
})

async function logExport(call: Call<'user', Told>): Promise<{ ok: true }> {
  const { store, user, now } = call
  const { times, until } = await countUp(store, `exports ${user.id}`, HOUR, now())
  if (times > EXPORTS_AN_HOUR) {
    const data = { retryAfter: Math.ceil((until - now()) / 1000) }
    throw refuse(429, 'log_limit', '太频繁了 · Too many requests', { data })
  }
  const { names, values } = columns(entry(call, { ...call.body, kind: 'export' }))
  await store.all(sql`insert into report_log (${names}) values (${values})`)
  await dropOldest(call, 'export')
  return { ok: true }
}

async function dropOldest(
  { store, user }: Pick<Call<'user'>, 'store' | 'user'>,
  kind: keyof typeof MOST,
): Promise<void> {
  await store.all(sql`
    delete from report_log where id in (
      select id from report_log where owner = ${user.id} and kind = ${kind} order by created desc offset ${MOST[kind]})`)
}

export const reports: Route[] = [
  route('GET /report/status', {
    by: 'user',
    async answer({ store, user, param }): Promise<ReportStatus> {
      const found = await kept(store, user.id, param('chartKey'), param('pillars'))
      return found ? { generated: { reportId: found.id } } : {}
    },
  }),

  route('POST /report/generate', {
    by: 'user',
    takes: { ...ABOUT, confirm: flag, chart: readingChart, sig: line(60) },
    limits: [{ times: 20, per: MINUTE, by: 'user' }],
    async answer(call): Promise<GenerateAnswer> {
      const { store, user, body, limit } = call
      const { chart, sig, confirm, input } = body
      // the device sends the key too; what it was worked out from decides
      const chartKey = input ? qwChartKey(JSON.parse(input) as ReportSnapshot) : body.chartKey
      const pillars = pillarsText(chart)
      const wording = wordingFor(pillars, chart.lang)
      const answer = (reportId: string, stored: boolean): GenerateAnswer => ({
        ok: true,
        data: wording,
        reportId,
        stored,
      })

      const before = await kept(store, user.id, chartKey, pillars)
      if (before) return answer(before.id, false)
      if (!confirm) throw refuse(409, 'need_confirm', '这张盘还没有报告 · No reading of this chart yet')
      await limit(`new readings ${user.id}`, NEW_A_DAY, DAY)
      const content = gzipSync(String(render(chart, wording, sig).html)).toString('base64')
      const told = entry(call, { ...body, chartKey, pillars, kind: 'generate', reportType: 'baojie' })
      const { names, values } = columns({ ...told, stored: true, content, chart: JSON.stringify(chart) })
      // of two requests at the same time one is kept
      const made = await store.one<{ id: string }>(
        sql`insert into report_log (${names}) values (${values}) on conflict do nothing returning id`,
      )
      await dropOldest(call, 'generate')
      return made ? answer(made.id, true) : answer((await kept(store, user.id, chartKey, pillars))!.id, false)
    },
  }),

  route('GET /report/item', {
    by: 'user',
    async answer({ store, user, param }): Promise<KeptReport> {
      const row = await store.one<
        Record<'id' | 'chart_key' | 'chart_name' | 'pillars' | 'content', string> & { chart: string | null }
      >(
        sql`select id, chart_key, chart_name, pillars, content, chart from report_log where id = ${param('id')} and owner = ${user.id}`,
      )
      if (!row?.content) throw refuse(404, 'no_content', '这份记录没有存报告正文 · No saved report for this entry')
      const { id, chart_key: chartKey, chart_name: chartName, pillars } = row
      const chart: ReadingInput | null = row.chart && JSON.parse(row.chart)
      const lang = param('lang') === 'en' ? 'en' : 'zh'
      if (chart && lang !== (chart.lang ?? 'zh'))
        return { ...{ id, chartKey, chartName, pillars }, fmt: 'chart', chart, data: wordingFor(pillars, lang) }
      const contentText = gunzipSync(Buffer.from(row.content, 'base64')).toString()
      return { id, chartKey, chartName, pillars, fmt: 'html', contentText }
    },
  }),

  // A deep reading was saved as a file or sent by e-mail.
  route('POST /report/consume', {
    by: 'user',
    takes: ABOUT,
    async answer(call) {
      const { store, user, body, now } = call
      const { times } = await countUp(store, `exports ${user.id} ${body.chartKey}`, DAY, now())
      if (times > EXPORTS_OF_A_CHART)
        throw refuse(429, 'reexport_limit', '这张盘今天导出得够多了 · Exported often enough')
      return logExport(call)
    },
  }),

  // So was the guide.
  route('POST /report/log', {
    by: 'user',
    takes: ABOUT,
    answer: logExport,
  }),
]
