/** My Reports: what was written and exported, page by page. What can be opened is a book, the rest are lines. */
import './screens.css'
import { ppSeeRecords } from '../archive/store.ts'
import { all, byId } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { underWay } from '../base/under_way.ts'
import { myReportList, reportDelete } from '../cloud/reports.ts'
import { asApiError } from '../cloud/request.ts'
import { signInMark } from '../cloud/session_changes.ts'
import type { RecordList, ReportItem } from '../cloud/wire.ts'
import { qwPrintCleanName } from '../documents/file_names.ts'
import { qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { sureToDelete } from '../shell/deleting.ts'
import { qwEyeSvg } from '../shell/icons.ts'
import { asMeant } from '../shell/part.ts'
import { activeScreen } from '../shell/screens.ts'
import { appToast } from '../shell/toast.ts'
import { book } from './book.ts'
import { qwRqTime } from './dates.ts'
import { printReading } from './export.ts'
import { qwRqItemHtml } from './kept_reading.ts'
import { qwRqGenForget } from './known_readings.ts'
import { mailReading } from './mail.ts'
import { qwRqMarksPull } from './marks.ts'
import { openReport } from './report_screen.ts'
import { staleHtml } from './stale.ts'

const SCREEN = 'screen-myreports'

/** The page that is shown. */
let shown = 1
/** The entries of the page. */
let entries: readonly ReportItem[] = []
/** Counts the drawings, of which the last one counts. */
let drawing = 0

export function openMyReports(): void {
  shown = 1
  void qwMyReportsLoad()
}

export function qwMrPage(step: number): void {
  newTap()
  shown = Math.max(1, shown + step)
  window.scrollTo(0, 0)
  void qwMyReportsLoad()
}

export async function qwMyReportsLoad(): Promise<void> {
  const body = byId('mr-body')
  const mine = ++drawing
  setHtml(body, html`<p class="pp-note bj-wait" role="status">${qnT('加载中…', 'Loading…')}</p>`)
  let list: RecordList<ReportItem> | null = null
  try {
    list = await myReportList(shown)
  } catch {
    // said below
  }
  if (mine !== drawing) return
  // its last entry was deleted
  if (shown > 1 && list?.items.length === 0) return qwMrPage(-1)
  entries = list?.items ?? []
  setHtml(body, list ? pageHtml(list) : offlineHtml())
}

const emptyHtml = (text: string, next: Markup) => html`<div class="empty">${qwEyeSvg()}<b>${text}</b>${next}</div>`

function offlineHtml(): Markup {
  return emptyHtml(
    qnT('查看我的报告需要联网，请稍后再试', 'My Reports needs a connection — please try again later'),
    html`<p class="note"></p><button class="btn low" data-tap="qwMyReportsLoad">${qnT('重试', 'Retry')}</button>`,
  )
}

function pageHtml({ items, page, totalPages }: RecordList<ReportItem>): Markup {
  const pager =
    totalPages > 1 &&
    html`<div class="mr-pager"><button data-tap="qwMrPage" data-step="-1"${page <= 1 && html` disabled`}>${qnT('上一页', 'Previous')}</button><span class="num">${qnT(`第 ${page} / ${totalPages} 页`, `Page ${page} / ${totalPages}`)}</span><button data-tap="qwMrPage" data-step="1"${page >= totalPages && html` disabled`}>${qnT('下一页', 'Next')}</button></div>`
  return html`<h2 class="mr-h">${qnT('生成 / 导出记录', 'Generate / export history')}</h2>
<div class="mr-card" id="mr-log">${items.length ? items.map(rowHtml) : noneHtml()}${pager}</div>`
}

/** Readings are made from a chart: the way leads to those that there are, or to the first one. */
function noneHtml(): Markup {
  const next = ppSeeRecords().length
    ? html`<button class="btn primary" data-tap="openRecords">${qnT('选一张时间局', 'Choose a chart')}</button>`
    : html`<button class="btn primary" data-tap="openPaiPan">${qnT('开始排盘', 'Cast a chart')}</button>`
  const how = qnT(
    '打开一张时间局，在页面下方的「解读服务」里生成。',
    'Open a chart. Its readings are under “Reading Services”, further down the page.',
  )
  return emptyHtml(qnT('还没有记录', 'No history yet'), html`<p class="note">${how}</p>${next}`)
}

function kindOf({ kind, reportType, stored }: ReportItem): string {
  if (reportType === 'manual') return qnT('五行说明书', 'Five Elements Guide')
  if (kind !== 'generate') return qnT('导出', 'Exported')
  return stored ? qnT('生成', 'Generated') : qnT('查看（旧规则）', 'Viewed (old rule)')
}

function rowHtml(item: ReportItem): Markup {
  const { chartName, created, fileName, pillars, reportType, stored } = item
  const kept = stored && reportType === 'baojie'
  const id = item.id.replace(/[^a-z0-9]/g, '')
  const act = (tap: string, label: string) => html`<button data-tap="${tap}" data-id="${id}">${label}</button>`
  const acts = html`<p class="mr-acts">${
    kept && [
      act('qwMrOpen', qnT('打开', 'Open')),
      act('qwMrDownload', qnT('下载 PDF', 'Download PDF')),
      act('qwMrMail', qnT('发送到邮箱', 'Email')),
    ]
  }${act('qwMrDelete', qnT('删除', 'Delete'))}</p>`
  return html`<div class="mr-row${kept && ' mr-kept'}">${kept && book(pillars.split(' ')[2] ?? '', true)}<div><p class="mr-1"><b>${chartName ? qnRaw(chartName) : '—'}</b><span class="mr-tag${stored && ' on'}">${kindOf(item)}</span></p><p class="mr-2">${qwRqTime(created)}${fileName && html`<i>${qnRaw(fileName)}</i>`}</p>${acts}${staleHtml(item)}</div></div>`
}

/** Counts the taps on the list, of which the last one counts. */
let taps = 0

/** What was asked for before is given up, and its buttons wait no more. */
function newTap(): number {
  for (const button of all('#mr-log [aria-busy]')) button.removeAttribute('aria-busy')
  return ++taps
}

/**
 * The kept reading of an entry; null also for who has tapped something else meanwhile, or has left the list. Its buttons
 * wait with it: one of them was tapped.
 */
async function fetched(id: string) {
  const acts = document.querySelector(`#mr-log [data-tap="qwMrOpen"][data-id="${id}"]`)?.parentElement
  if (acts?.hasAttribute('aria-busy')) return null
  const [mine, isMeant, asker] = [newTap(), asMeant(), signInMark()]
  const { recId = '', input = null, created = '' } = entries.find(entry => entry.id === id) ?? {}
  const opened = await underWay(acts, qwRqItemHtml(id))
  if (!opened || mine !== taps || !isMeant() || asker !== signInMark()) return null
  const { id: reportId, chartKey, pillars, chartName: name } = opened.item
  const chart = { chartKey, pillars, recId, input, chartName: qwPrintCleanName(name) }
  return { markup: opened.markup, about: { ...chart, reportId, from: 'item' } as const, created }
}

/** Opens a kept reading as it was written; one of another year says so, for it speaks of "this year". */
export async function qwMrOpen(id: string): Promise<void> {
  const reading = await fetched(id)
  if (!reading) return
  openReport(reading.markup, reading.about)
  const day = qwRqTime(reading.created).slice(0, 10)
  if (!day || day.slice(0, 4) === String(new Date().getFullYear())) return
  appToast(
    qnT(
      `这篇写于 ${day}，里面的「今年」是那一年。要看今年的，从时间局里再打开一次`,
      `Written on ${day}; “this year” is that one. For the present year, open the reading from the chart`,
    ),
    5000,
  )
}

export async function qwMrDownload(id: string): Promise<void> {
  const reading = await fetched(id)
  if (reading) await printReading(reading)
}

export async function qwMrMail(id: string): Promise<void> {
  const reading = await fetched(id)
  if (reading) await mailReading(reading)
}

/** Deletes an entry for good, when the user agrees. The saved chart stays. */
export async function qwMrDelete(id: string): Promise<void> {
  newTap()
  const sure = await sureToDelete({
    title: qnT('删除这条报告记录？', 'Delete this entry?'),
    message: qnT(
      '存在你账号里的报告正文也一起删除，不能找回。时间局不受影响。',
      'The report that your account keeps is deleted with it, and cannot be brought back. The chart stays.',
    ),
  })
  if (!sure) return
  try {
    await reportDelete(id)
  } catch (error) {
    // it may be gone already: another device, or an answer that got lost
    if (asApiError(error).status !== 404) {
      appToast(qnT('没有删除成功，请稍后再试', 'It was not deleted. Please try again later'))
      return
    }
  }
  qwRqGenForget(id)
  void qwRqMarksPull(true)
  appToast(qnT('已删除', 'Deleted'))
  if (activeScreen() === SCREEN) await qwMyReportsLoad()
}
