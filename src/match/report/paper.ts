/** The report on paper and as a PDF for somebody else. */
import { html, type Markup, raw } from '../../base/html.ts'
import { jqCurTerm } from '../../calendar/terms.ts'
import { qwdCover } from '../../documents/cover.ts'
import { qwPrintCleanName, qwPrintFileName, qwPrintLabel } from '../../documents/file_names.ts'
import { qwdBrand, qwdColophon, qwdDate, qwdMast, qwdWrap } from '../../documents/kit.ts'
import { qwPdfMake } from '../../documents/pdf/make.ts'
import { makingPdf } from '../../documents/print/making.ts'
import { type PrintOutcome, qwPrintReport } from '../../documents/print/print.ts'
import { qnT } from '../../i18n/lang.ts'
import { isNativeApp } from '../../shell/bridge.ts'
import { qwTrack } from '../../shell/ports.ts'
import { appToast } from '../../shell/toast.ts'
import type { Matched } from '../state.ts'
import { build, type HePanReportContext } from './build.ts'

/**
 * A function and not a finished context, so that it runs inside the try of the export and a
 * failure there is handled like a failure to build.
 */
type Written = (match: Matched) => HePanReportContext

/** The term of a date of birth, by noon; none without a date. */
function termOf(date: string): number | undefined {
  // 04:00 UTC is noon in China. An empty date makes the string unparsable, Date.parse gives NaN,
  // and the term stays undefined.
  const noon = Date.parse(`${date}T04:00:00Z`)
  return Number.isFinite(noon) ? jqCurTerm(noon).i : undefined
}

function hpReportDoc(match: Matched, context: HePanReportContext): Markup {
  const subtitle = `${qwdBrand().name}${qnT(' · 时间局合盘 · 生成于 ', ' · Time Chart Match · generated ')}${qwdDate()}`
  const mast = qwdMast(qnT('合盘深度报告', 'Comparison Report'), subtitle)
  // print and mast come after the spread and so win over the caller's context. The result is
  // turned into text because a class is added to it below.
  const report = build(match, { ...context, print: true, mast }).toString()
  // Snapshots are matched to people by index, so both lists must have the same order. A missing
  // one counts as no date.
  const people = match.people.map(({ name, gender, gz, hu }, i) => {
    return { name, gender, gz, hu, term: termOf(match.snaps[i]?.date ?? '') }
  })
  // The report is markup already, so raw keeps it from being escaped again. The replacement
  // touches the first match alone and starts the report on a new page behind the added cover.
  return qwdWrap(
    'hepan',
    html`${qwdCover('hepan', people)}${raw(report.replace('class="hpr-cover"', 'class="hpr-cover qwd-newpage"'))}${qwdColophon(true)}`,
  )
}

const HEAD_NAME = 8

/** What stands above each page; a long name is cut. */
function headOf({ people }: Matched, cutMark: string): string {
  const names = people.map(({ name }) => {
    // Splits by code point, so a character made of two UTF-16 units is not cut in half. A name of
    // eight stays whole; one of ten becomes its first eight and the mark.
    const chars = Array.from(qwPrintCleanName(name))
    return chars.length > HEAD_NAME ? chars.slice(0, HEAD_NAME).join('') + cutMark : chars.join('')
  })
  return `${qwPrintLabel('hepan', ' · ')} · ${names.join(' × ')}`
}

const fileOf = ({ people }: Matched) => qwPrintFileName('hepan', people.map(({ name }) => name).join('×'))

/**
 * Undefined means that the report could not be built and that the reader has been told; otherwise
 * the outcome of printing is returned.
 */
export async function hpReportPrint(match: Matched, written: Written): Promise<PrintOutcome | undefined> {
  let content: Markup
  try {
    content = hpReportDoc(match, written(match))
  } catch (error) {
    appToast(html`${qnT('报告生成失败：', 'Could not build the report: ')}${(error as Error).message}`)
    return undefined
  }
  // Counted after the document exists, so a failed build leaves no count.
  qwTrack.feature('hepan_report_pdf')
  return qwPrintReport(content, fileOf(match), { head: headOf(match, '…'), noHead1: true, noFoot1: true })
}

/** Hands the PDF to the share sheet; where there is none for files, the report is printed. */
export async function hpReportShare(match: Matched, written: Written): Promise<void> {
  if (isNativeApp() || !navigator.share || !navigator.canShare) return void (await hpReportPrint(match, written))
  const name = fileOf(match)
  // Links the making of the PDF to what the reader sees: seen and stopped are handed to the maker,
  // and stopped is asked again once it returns.
  const making = makingPdf()
  try {
    const made = await qwPdfMake(hpReportDoc(match, written(match)), name, {
      head: headOf(match, ''),
      noHead1: true,
      noFoot1: true,
      blob: true,
      seen: making.seen,
      stopped: making.stopped,
    })
    making.close()
    // A reader who stopped it wants neither the share sheet nor the printed version, hence a plain
    // return and no error.
    if (making.stopped()) return
    // Thrown to reach the catch below, which turns a missing file into printing.
    if (!made.ok || !('blob' in made) || !made.blob) throw new Error('no file')
    const files = [new File([made.blob], `${name}.pdf`, { type: 'application/pdf' })]
    // Support for sharing in general does not cover files, so the finished file itself is asked
    // about.
    if (!navigator.canShare({ files })) throw new Error('no files')
    await navigator.share({ files, title: qwPrintLabel('hepan', ' · ') })
  } catch (error) {
    // Needed a second time for errors thrown before the first close. If the report itself cannot
    // be built, the print path fails on it as well and shows the message.
    making.close()
    // closed by the user
    if ((error as Error).name !== 'AbortError') await hpReportPrint(match, written)
  }
}
