/** A reading leaves the app: on paper, as a PDF, by e-mail. */
import { byId } from '../base/dom.ts'
import type { Markup } from '../base/html.ts'
import { asRecord } from '../base/storage.ts'
import { QC } from '../cloud/qc.ts'
import { reportConsume } from '../cloud/reports.ts'
import { qwPrintFileName, qwPrintLabel } from '../documents/file_names.ts'
import { qwPdfMake } from '../documents/pdf/make.ts'
import { QW_PDF } from '../documents/pdf/settings.ts'
import { qwPrintReport } from '../documents/print/print.ts'
import { qwBjPrintDoc } from '../documents/reading_cover.ts'
import { qnT } from '../i18n/lang.ts'
import { appToast } from '../shell/toast.ts'
import { QW_RQ_CV, qwRqBody, qwRqRecId } from './shown_chart.ts'
import { type ShownReport, shownReport } from './shown_report.ts'
import { qwRqDoneToast } from './toasts.ts'

/** Notes that a reading has left the app. Nobody waits for that, and it may fail. */
export function qwRqLogExport(fileName: string, { from, reportId, ...chart }: ShownReport): void {
  if (!QC.loggedIn()) return
  // one from My Reports may belong to a chart that this device does not have
  const known = from === 'gen' ? chart : { ...chart, recId: '', input: null }
  reportConsume({ ...qwRqBody('export', 'baojie', known, fileName), cv: QW_RQ_CV, reportId }).catch(() => {})
}

/** A reading that is ready to be printed. */
export interface Paper {
  content: Markup
  /** Its file's name, without ending. */
  file: string
  head: string
  /** Its first page is a cover. */
  cover: boolean
}

/** The reading as a document of its own. In a copy the page's first drawing would lend its colours to the second. */
export function paperOf({ markup, about: { chartName: name } }: Reading): Paper {
  const own = String(markup).replace(/(id="|url\(#|url\(&quot;#)(mx-?\d+)/g, '$1$2-paper')
  return {
    ...qwBjPrintDoc(own),
    file: qwPrintFileName('baojie', name),
    head: `${qwPrintLabel('baojie', ' · ')} · ${name}`,
  }
}

export async function printReading(reading: Reading): Promise<void> {
  const { content, cover, file, head } = paperOf(reading)
  const { about } = reading
  qwRqLogExport(file, about)
  const chart = { id: about.recId, famous: !!asRecord(about.input).famousId }
  qwRqDoneToast(await qwPrintReport(content, file, { head, noHead1: cover, noFoot1: cover, toast: false, chart }))
}

/** In smaller qualities, when the first file is too large. */
const QUALITIES = [QW_PDF.Q, 0.72, 0.55]

/** The reading as a PDF of at most so many bytes; null when there is none. */
export async function pdfOf({ content, cover, file, head }: Paper, most: number): Promise<Blob | 'tooLarge' | null> {
  for (const quality of QUALITIES) {
    const made = await qwPdfMake(content, file, { head, noHead1: cover, noFoot1: cover, blob: true, quality })
    if (!made.ok || !('blob' in made) || !made.blob) return null
    if (made.bytes <= most) return made.blob
  }
  return 'tooLarge'
}

/** A reading that is to leave the app, and whose it is, however long that takes. */
export interface Reading {
  markup: Markup | string
  about: ShownReport
}

/** The reading on the screen; null once it was said that there is none. */
export function readingOnScreen(): Reading | null {
  const markup = byId('bj-body')?.innerHTML
  // its chart may have been saved since it was written
  const saved = shownReport?.from === 'gen' && { recId: qwRqRecId() }
  if (markup && shownReport) return { markup, about: { ...shownReport, ...saved } }
  appToast(qnT('请先生成深度解读', 'Generate the Deep Reading first'))
  return null
}

export async function baojiePrint(): Promise<void> {
  const reading = readingOnScreen()
  if (reading) await printReading(reading)
}
