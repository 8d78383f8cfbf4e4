/** A reading leaves the app: on paper, as a PDF, by e-mail. */
import { byId } from '../base/dom.ts'
import type { Markup } from '../base/html.ts'
import { ppFamousView, ppShownId } from '../chart/state.ts'
import { QC } from '../cloud/qc.ts'
import { reportConsume } from '../cloud/reports.ts'
import { qwPrintFileName, qwPrintLabel } from '../documents/file_names.ts'
import { qwPdfMake } from '../documents/pdf/make.ts'
import { QW_PDF } from '../documents/pdf/settings.ts'
import { qwPrintReport } from '../documents/print/print.ts'
import { qwBjPrintDoc } from '../documents/reading_cover.ts'
import { qnT } from '../i18n/lang.ts'
import { appToast } from '../shell/toast.ts'
import { QW_RQ_CV, qwRqBody, qwRqInput, qwRqRecId } from './shown_chart.ts'
import { type ShownReport, shownReport } from './shown_report.ts'
import { qwRqDoneToast } from './toasts.ts'

/** Notes that a reading has left the app. Nobody waits for that, and it may fail. */
export function qwRqLogExport(fileName: string, { reportId, chartKey, chartName, pillars, from }: ShownReport): void {
  if (!QC.loggedIn()) return
  // one from My Reports may belong to a chart that this device does not have
  const shown = from === 'gen' ? { recId: qwRqRecId(), input: qwRqInput() } : { recId: '', input: null }
  const request = qwRqBody('export', 'baojie', { ...shown, chartKey, chartName, pillars }, fileName)
  reportConsume({ ...request, cv: QW_RQ_CV, reportId }).catch(() => {})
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
export function paperOf(markup: string, name: string): Paper {
  const own = markup.replace(/(id="|url\(#|url\(&quot;#)(mx-?\d+)/g, '$1$2-paper')
  return {
    ...qwBjPrintDoc(own),
    file: qwPrintFileName('baojie', name),
    head: `${qwPrintLabel('baojie', ' · ')} · ${name}`,
  }
}

export async function printReading(markup: string, about: ShownReport): Promise<void> {
  const { content, cover, file, head } = paperOf(markup, about.chartName)
  qwRqLogExport(file, about)
  const chart = { id: ppShownId, famous: ppFamousView }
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

/** The reading on the screen; null once it was said that there is none. */
export function readingOnScreen(): { markup: string; about: ShownReport } | null {
  const markup = byId('bj-body')?.innerHTML
  if (markup && shownReport) return { markup, about: shownReport }
  appToast(qnT('请先生成深度解读', 'Generate the Deep Reading first'))
  return null
}

export async function baojiePrint(): Promise<void> {
  const reading = readingOnScreen()
  if (reading) await printReading(reading.markup, reading.about)
}
