/** A reading leaves the app: on paper, as a PDF, by e-mail. */
import { byId } from '../base/dom.ts'
import { QC } from '../cloud/qc.ts'
import { reportConsume } from '../cloud/reports.ts'
import { qwPrintFileName, qwPrintLabel } from '../documents/file_names.ts'
import { qnT } from '../i18n/lang.ts'
import { appToast } from '../shell/toast.ts'
import { type Paper, papers } from './ports.ts'
import { qwRqBody, qwRqInput, qwRqRecId } from './shown_chart.ts'
import { _qwRqCur, type ShownReport } from './shown_report.ts'
import { qwRqDoneToast } from './toasts.ts'

/** Notes that a reading has left the app. Nobody waits for that, and it may fail. */
export function qwRqLogExport(fileName: string, { chartKey, chartName, pillars, from }: ShownReport): void {
  if (!QC.loggedIn()) return
  // one from My Reports may belong to a chart that this device does not have
  const shown = from === 'gen' ? { recId: qwRqRecId(), input: qwRqInput() } : { recId: '', input: null }
  reportConsume(qwRqBody('export', 'baojie', { ...shown, chartKey, chartName, pillars }, fileName)).catch(() => {})
}

/** The reading as a document of its own. In a copy the page's first drawing would lend its colours to the second. */
export function paperOf(markup: string, name: string): Paper {
  return {
    markup: markup.replace(/(id="|url\(#|url\(&quot;#)(mx-?\d+)/g, '$1$2-paper'),
    file: qwPrintFileName('baojie', name),
    head: `${qwPrintLabel('baojie', ' · ')} · ${name}`,
  }
}

export async function printReading(markup: string, about: ShownReport): Promise<void> {
  const paper = paperOf(markup, about.chartName)
  qwRqLogExport(paper.file, about)
  qwRqDoneToast(await papers.print(paper))
}

/** The reading on the screen; null once it was said that there is none. */
export function readingOnScreen(): { markup: string; about: ShownReport } | null {
  const markup = byId('bj-body')?.innerHTML
  if (markup && _qwRqCur) return { markup, about: _qwRqCur }
  appToast(qnT('请先生成深度解读', 'Generate the Deep Reading first'))
  return null
}

export async function baojiePrint(): Promise<void> {
  const reading = readingOnScreen()
  if (reading) await printReading(reading.markup, reading.about)
}
