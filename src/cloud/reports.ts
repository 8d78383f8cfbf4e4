/** What the app asks of the service about readings, exported files and requests to people. Loaded with whoever needs it. */
import { asRecord, parseJson } from '../base/storage.ts'
import { cut } from '../base/text.ts'
import { chosenLang } from '../i18n/lang.ts'
import { device } from './ports.ts'
import { QC } from './qc.ts'
import { ApiError, ask, clientError } from './request.ts'
import type {
  ExpertRequest,
  ExportedReading,
  GenerateRequest,
  NamingRequest,
  RecordList,
  ReportItem,
  ReportRequest,
  ServiceChartSummary,
  ServiceRequest,
} from './wire.ts'

/** Somebody looks at a button, or at an empty page. */
const patience = 20_000

/** Not repeated: each call counts, and a person waits. */
export const reportGenerate = (request: GenerateRequest) =>
  ask('POST /report/generate', request, { once: true, patience: 60_000 })

/** Whether the account keeps a reading of a chart: the same birth with the same pillars. */
export const reportStatus = (chartKey: string, pillars: string) =>
  ask('GET /report/status', { chartKey, pillars }, { patience })

/** Tells that a deep reading has left the app; `reportLog` tells it of a guide. */
export const reportConsume = (request: ExportedReading) => ask('POST /report/consume', request, { once: true })
export const reportLog = (request: ReportRequest) => ask('POST /report/log', request)

/** `lang`: what it is to be read in. */
export const reportItem = (id: string, lang: string) => ask('GET /report/item', { id, lang }, { patience })

/** Deletes an entry of My Reports, with the reading that it keeps. */
export const reportDelete = (id: string) => ask('DELETE /api/collections/report_log/records/:id', { id }, { patience })

const FIELDS: readonly (keyof ReportItem)[] = [
  ...(['id', 'kind', 'reportType', 'chartName', 'fileName', 'recId', 'chartKey', 'created', 'pillars'] as const),
  ...(['input', 'stored'] as const),
]

/** A page of what was written and exported for the user, the newest first. */
export async function myReportList(page = 1, perPage = 30, more = ''): Promise<RecordList<ReportItem>> {
  const id = QC.user()?.id
  if (!id) throw new ApiError('请先登录')
  const owner = `owner = "${id.replace(/[^a-z0-9]/gi, '')}"`
  const filter = more ? `${owner} && (${more})` : owner
  const asked = { page, perPage, sort: '-created', filter, fields: FIELDS.join() }
  return (await ask('GET /api/collections/report_log/records', asked, { patience })) as RecordList<never>
}

export interface MailExport {
  kind: 'report_pdf' | 'records_csv'
  name: string
  to: string
  file: Blob
  fileName?: string
}

/** Sends a file to an e-mail address. A form with a file is no JSON, so it takes a way of its own. */
export async function mailExport(job: MailExport, again = false): Promise<{ to?: string }> {
  const form = new FormData()
  for (const key of ['kind', 'name', 'to'] as const) form.append(key, job[key])
  form.append('file', job.file, job.fileName || 'file')
  const token = QC.token()
  const answer = await fetch(`${QC.base}/mail/export`, {
    method: 'POST',
    headers: token ? { Authorization: token } : {},
    body: form,
  }).catch(() => {
    throw new ApiError('网络不可达，请检查网络后重试', { offline: true })
  })
  const { status } = answer
  if (status === 401 && token && !again && (await QC.refresh())) return mailExport(job, true)
  const data = parseJson(await answer.text().catch(() => '')) ?? {}
  if (answer.ok) return data
  const { error, message } = asRecord(data)
  throw new ApiError(String(error || message || `HTTP ${status}`), { status, data })
}

const text = (value: unknown, units: number) => cut(value == null ? '' : String(value), units)

function summary({ gans, zhis, dayGan, gender, hu, tst }: ServiceChartSummary, clock: boolean): ServiceChartSummary {
  const four = (list: unknown): string[] => (Array.isArray(list) ? list.slice(0, 4) : [])
  return {
    gans: four(gans),
    zhis: four(zhis),
    dayGan: text(dayGan, 1),
    hu: hu === true,
    ...((gender === 0 || gender === 1) && { gender }),
    ...(clock && tst === 'clock' && { tst }),
  }
}

/** What both kinds of request have; the time within which somebody gets in touch comes back. */
function common({ contactType, contact, agree }: ServiceRequest) {
  if (!QC.token()) throw clientError('login_required', { data: { error: 'login_required' } })
  return { contactType, contact: text(contact, 120), agree: agree === true, lang: chosenLang(), plat: device._plat() }
}

export async function expertRequest(given: ExpertRequest) {
  const more = { question: text(given.question, 200), chart: summary(given.chart, true) }
  return ask('POST /expert/request', { ...common(given), ...more })
}

export async function namingRequest(given: NamingRequest) {
  const more = {
    purpose: text(given.purpose, 12),
    scene: text(given.scene, 60),
    surname: text(given.surname, 8),
    prefs: text(given.prefs, 500),
  }
  return ask('POST /naming/request', { ...common(given), ...more, chart: summary(given.chart, false) })
}
