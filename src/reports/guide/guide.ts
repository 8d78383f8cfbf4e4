/** The Five Elements Guide of the chart on the result, as a document. */
import { ppNoName } from '../../archive/names.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup } from '../../base/html.ts'
import { jqCurTerm } from '../../calendar/terms.ts'
import { ppData, ppLastRender } from '../../chart/result/shown_data.ts'
import { ppFamousView, ppLastInput, ppShownId } from '../../chart/state.ts'
import { QC } from '../../cloud/qc.ts'
import { reportLog } from '../../cloud/reports.ts'
import { qwdCover } from '../../documents/cover.ts'
import { qwPrintCleanName, qwPrintFileName, qwPrintLabel } from '../../documents/file_names.ts'
import { madeLine, qwdCnNum, qwdH2, qwdMast, qwdWrap } from '../../documents/kit.ts'
import { qwPrintReport } from '../../documents/print/print.ts'
import { qnT } from '../../i18n/lang.ts'
import { qwLiuNianYear } from '../../shell/this_year.ts'
import { appToast } from '../../shell/toast.ts'
import { qwRqBody, shownChart } from '../shown_chart.ts'
import type { Book } from './book.ts'
import {
  elementsSection,
  palacesSection,
  personalitySection,
  pillarsSection,
  relationsSection,
} from './chart_sections.ts'
import { factsHtml } from './facts.ts'
import { climateSection, godsSection, starsSection } from './meaning_sections.ts'
import { classicsSection, glossaryAndEnd } from './references.ts'
import { luckSection, yearsSection } from './year_sections.ts'

/**
 * Puts the guide together from the chart on the result and sends it to print. ppExportReport asks
 * ppManualHtml for the content, which gathers the shared chart state into one Book and passes that
 * to every section in turn, after the cover, the masthead and the facts. The chart, the input and
 * the shown name are read from shared state and the page at that moment, so the guide describes
 * whatever is on the result when the export starts.
 */
const shownName = () => byId('pp-name-t')?.textContent?.trim() || ppLastInput?.name || ''

/** Null when there is no chart. */
function ppManualHtml(): Markup | null {
  // Both imports can change while the program runs. The local copies keep the null check valid for
  // all that follows and give the sections one consistent pair.
  const [data, state] = [ppData, ppLastRender]
  if (!data || !state) return null
  const { gender, hu, gz4: gz } = data
  const name = shownName() || ppNoName()
  let number = 0
  const book: Book = {
    data,
    state,
    n: hu ? 3 : 4,
    year: qwLiuNianYear().year,
    // The number goes up when a section asks for its heading, not by its place in the list.
    // Without stars, starsSection returns before asking, and the climate section becomes 7 instead
    // of 8.
    heading: (title, subtitle) => {
      number++
      return qwdH2(qnT(qwdCnNum(number), String(number)), title, subtitle)
    },
  }
  // This order is both the order on the page and the order of numbering, because map calls the
  // sections one after the other with the same book.
  const sections = [
    pillarsSection,
    elementsSection,
    relationsSection,
    personalitySection,
    palacesSection,
    godsSection,
    starsSection,
    climateSection,
    luckSection,
    yearsSection,
    classicsSection,
    glossaryAndEnd,
  ]
  return qwdWrap(
    'manual',
    html`${qwdCover('manual', [{ name, gender, gz, hu, term: birthTerm() }])}${qwdMast(qnT('五行说明书', 'Five Elements Guide'), madeLine(), true)}${factsHtml(data, state, name)}${sections.map(write => write(book))}`,
  )
}

/** The solar term of birth; none for a chart without a date. */
function birthTerm(): number | undefined {
  if (ppLastRender?.type !== 'solar') return undefined
  const { core, bjSolar } = ppLastRender
  // A legacy core is placed by its date alone, at midnight UTC; the others use their exact moment.
  // Date.UTC counts months from 0, hence m - 1.
  const ms = core.legacy ? Date.UTC(bjSolar.y, bjSolar.m - 1, bjSolar.d) : core.utcMs
  return jqCurTerm(ms).i
}

export async function ppExportReport(): Promise<void> {
  if (!ppData) return appToast('请先排一盘')
  const name = qwPrintCleanName(shownName())
  let content: Markup | null = null
  // An error in any section leaves content null, so it ends in the same message as a missing chart
  // and nothing is printed.
  try {
    content = ppManualHtml()
  } catch (error) {
    console.error('五行说明书', error)
  }
  if (!content) {
    appToast(qnT('说明书生成失败，请重新排盘后再试', 'Could not build the guide; please redo the chart and try again'))
    return
  }
  const file = qwPrintFileName('manual', name)
  const chart = shownChart()
  // nobody waits for the list of what was exported
  if (chart && QC.loggedIn()) reportLog(qwRqBody('export', 'manual', chart, file)).catch(() => {})
  // Outside the try above, so a failure while printing reaches the caller as a rejected promise.
  await qwPrintReport(content, file, {
    head: `${qwPrintLabel('manual', ' · ')} · ${name}`,
    noHead1: true,
    noFoot1: true,
    chart: { id: ppShownId, famous: ppFamousView },
  })
}
