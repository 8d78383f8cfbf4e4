/**
 * The deep reading of the chart on the result: opens the one that the account keeps, or has one written. What belongs to
 * the chart is taken once at the start: another one may be on the result when the service answers.
 */
import { openToRegister } from '../account/start.ts'
import { byId } from '../base/dom.ts'
import { html } from '../base/html.ts'
import { underWay } from '../base/under_way.ts'
import { shownFamous } from '../chart/state.ts'
import { QC } from '../cloud/qc.ts'
import { reportGenerate, reportStatus } from '../cloud/reports.ts'
import { asApiError } from '../cloud/request.ts'
import { signInMark } from '../cloud/session_changes.ts'
import type { GenerateAnswer } from '../cloud/wire.ts'
import { qnT } from '../i18n/lang.ts'
import type { ReadingInput } from '../reading/input.ts'
import { render, renderCover } from '../reading/report/render.ts'
import type { Wording } from '../reading/wording.ts'
import { appDialog } from '../shell/dialog.ts'
import { moves, qwTrack } from '../shell/ports.ts'
import { activeScreen, goBack } from '../shell/screens.ts'
import { appToast } from '../shell/toast.ts'
import { qwRqGenGet, qwRqGenSet } from './known_readings.ts'
import { qwRqMark } from './marks.ts'
import { clearReport, openReport, putReport, SCREEN } from './report_screen.ts'
import { samePillars } from './same_pillars.ts'
import { refreshEntry } from './services.ts'
import { QW_RQ_CV, qwRqBody, type ReportedChart, shownChart, shownReading } from './shown_chart.ts'
import { qwBnSig } from './sign.ts'
import { qwRqFail } from './toasts.ts'

interface Wanted {
  chart: ReportedChart
  reading: ReadingInput
  /** Who asked: what comes back is noted for nobody else. */
  asker: ReturnType<typeof signInMark>
}

/** The chart whose reading is being looked for. */
let lookedFor = ''

export async function openBaojie(): Promise<void> {
  const [chart, reading] = [shownChart(), shownReading()]
  if (!chart || !reading) return appToast('请先排一盘')
  if (!QC.loggedIn()) return signInFirst()
  if (lookedFor === chart.chartKey) return
  lookedFor = chart.chartKey
  const from = activeScreen()
  const asker = signInMark()
  const looked = Promise.all([qwRqGenGate({ chart, asker }), samePillars(reading, shownFamous)])
  const [decision, famousMatch] = await underWay(byId('bj-entry-tx')?.parentElement, looked)
  lookedFor = ''
  // who has gone on is left in peace: nothing was made yet
  if (!decision || activeScreen() !== from || shownChart()?.chartKey !== chart.chartKey) return
  if (decision.reuse && from !== SCREEN)
    appToast(qnT('同盘已生成 · 直接打开', 'Already generated for this chart · opened'))
  await make({ chart, asker, reading: { ...reading, famousMatch } }, decision)
}

/** The way back leads to the reading of a chart, which is not there any more: the page is new, or another one came. */
export async function readAgain(): Promise<void> {
  if (lookedFor) return
  clearReport()
  if (shownChart() && QC.loggedIn()) await openBaojie()
  if (activeScreen() === SCREEN && !byId('bj-body')?.firstChild) goBack()
}

async function signInFirst(): Promise<void> {
  const answer = appDialog({
    type: 'info',
    icon: 'book',
    title: qnT('深度解读 · 登录后阅读', 'Deep Reading · Sign in'),
    message: qnT(
      '解读由青梧道的服务写成，需要把名字、出生时间与地点发过去；写好后存进「我的报告」，换了手机也在。',
      'Our service writes the reading, so the name, time and place of birth are sent there. It is then kept in My Reports, on any phone of yours.',
    ),
    buttons: [
      { label: qnT('去登录 / 注册', 'Sign in / Sign up'), value: true, primary: true },
      { label: qnT('先逛逛', 'Not now'), value: false },
    ],
    cancelValue: false,
    stack: true,
  })
  moves.qwWipeGated()
  if (await answer) openToRegister()
}

interface Decision {
  /** The account keeps a reading of the chart: this one. */
  reuse?: string
}

type Asked = Pick<Wanted, 'chart' | 'asker'>

/** Whether there is a reading already; null when that cannot be told. */
async function qwRqGenGate(asked: Asked): Promise<Decision | null> {
  const { chartKey, pillars } = asked.chart
  try {
    const { generated } = await reportStatus(chartKey, pillars)
    if (!generated?.reportId) return {}
    know(asked, generated.reportId)
    return { reuse: generated.reportId }
  } catch (error) {
    const known = qwRqGenGet(chartKey)
    if (known && asApiError(error).offline) return { reuse: known.id }
    if (asked.asker === signInMark()) qwRqFail(error, 'gen')
    return null
  }
}

function know({ chart, asker }: Asked, id: string): void {
  if (asker !== signInMark()) return
  qwRqGenSet(chart.chartKey, id)
  refreshEntry()
}

async function make(wanted: Wanted, { reuse }: Decision): Promise<void> {
  const { chart, reading } = wanted
  openReport(
    renderCover(
      reading,
      html`<p class="pp-note bj-wait" role="status" lang="${qnT('zh-Hans', 'en')}">${qnT('深度解读生成中…', 'Writing the reading…')}</p>`,
    ),
  )
  const waiting = document.querySelector('#bj-body .bj-wait')
  const answer = await qwRqGenFetch(wanted, !reuse)
  // another reading may stand there by now, or nobody may be signed in any more
  if (!waiting?.isConnected) return
  if (!answer) {
    clearReport()
    if (activeScreen() === SCREEN) goBack()
    return
  }
  try {
    const { html: markup } = render(reading, answer.data as Partial<Wording>, qwBnSig())
    putReport(markup, { ...chart, reportId: answer.reportId || reuse || '', from: 'gen' })
    if (answer.stored) {
      appToast(qnT('已生成并存入「我的报告」', 'Generated and saved to My Reports'), 2800)
    }
    qwTrack.feature('baojie_full')
  } catch (error) {
    console.error('深度解读渲染出错', error)
    waiting.remove()
    appToast(qnT('深度解读生成出错', 'The reading could not be put together'))
  }
}

/** The wording of a reading, which the service keeps when `confirm` is set; null once a failure was told. */
async function qwRqGenFetch(wanted: Wanted, confirm: boolean): Promise<GenerateAnswer | null> {
  const { chart, reading, asker } = wanted
  const request = { ...qwRqBody('generate', 'baojie', chart), cv: QW_RQ_CV, confirm, chart: reading, sig: qwBnSig() }
  let answer: Partial<GenerateAnswer> | null
  try {
    answer = await reportGenerate(request)
  } catch (error) {
    // nobody waits for it any more
    if (asker !== signInMark()) return null
    const { status, refusal } = asApiError(error)
    if (status === 409 && refusal === 'need_confirm' && !confirm) {
      // the service has lost it meanwhile, or never had it
      const again = await qwRqGenGate(wanted)
      if (again && !again.reuse) return qwRqGenFetch(wanted, true)
      if (again) qwRqFail(null, 'gen')
    } else qwRqFail(error, 'gen')
    return null
  }
  if (!answer?.ok || !answer.data) {
    qwRqFail(null, 'gen')
    return null
  }
  know(wanted, answer.reportId ?? '')
  if (confirm && asker === signInMark()) qwRqMark(chart.recId, chart.chartKey, answer.stored === true)
  return answer as GenerateAnswer
}
