/** Plugs readings and reports in. Their screens and forms are loaded when they are opened. */
import { openAccount } from '../account/start.ts'
import { views } from '../archive/ports.ts'
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { loadOnce } from '../base/load_once.ts'
import { slots } from '../chart/result/slots.ts'
import { received } from '../cloud/ports.ts'
import { QC } from '../cloud/qc.ts'
import { qnT } from '../i18n/lang.ts'
import { mailExport } from '../records/import/ports.ts'
import { recViews } from '../records/ports.ts'
import { appDialog } from '../shell/dialog.ts'
import { fillScreen, withPart } from '../shell/part.ts'
import { modules, redraw } from '../shell/ports.ts'
import { activeScreen, qwOnShowAdd, show } from '../shell/screens.ts'
import { appToast } from '../shell/toast.ts'
import { qwRqHeadBadge, qwRqMarksPull, reportMark } from './marks.ts'
import { ppDtXpHtml, qwSvcHtml, refreshServices } from './services.ts'
import { shownKey } from './shown_chart.ts'
import { shownReport } from './shown_report.ts'
import { qwStripFamous } from './strip_famous.ts'

const LIST = 'screen-myreports'
const REPORT = 'screen-report'

const deep = loadOnce(() => import('./deep_reading.ts'))
const list = loadOnce(() => import('./my_reports.ts'))
const exports = loadOnce(() => import('./export.ts'))
const mail = loadOnce(() => import('./mail.ts'))
const guide = loadOnce(() => import('./guide/guide.ts'))
const requests = loadOnce(() => import('./requests.ts'))

let opening = false

async function qwMyReports(): Promise<void> {
  if (QC.loggedIn()) {
    opening = true
    show(LIST)
    opening = false
    return fillScreen(list, screen => screen.openMyReports())
  }
  const answer = await appDialog({
    type: 'info',
    title: qnT('我的报告', 'My Reports'),
    message: qnT(
      '写过的解读和导出的文件都记在账号里。登录后就能看到，也能再打开。',
      'Your readings and exports are kept with your account. Sign in to see them and open them again.',
    ),
    buttons: [
      { label: qnT('去登录', 'Sign in'), value: true, primary: true },
      { label: qnT('先不用', 'Not now'), value: false },
    ],
    cancelValue: false,
  })
  if (answer) openAccount()
}

const openExpert = () => withPart(requests, ({ qwExpertOpen }) => qwExpertOpen())
const loadList = () => withPart(list, screen => screen.qwMyReportsLoad())

/** The library of famous people was switched off: a reading that is open loses its chapter about them. */
export function withoutFamous(): void {
  const body = byId('bj-body')
  if (body && modules.qwModOff('famous')) qwStripFamous(body)
}

/** The screen of a reading is shown, perhaps on the way back: the chart on the result may have changed since. */
function reportShown(): void {
  const there = byId('bj-body')?.firstChild
  // without a report one is being made, and one from My Reports belongs to no chart here
  if (there && (!shownReport || shownReport.from === 'item' || shownReport.chartKey === shownKey())) return
  void fillScreen(deep, ({ readAgain }) => readAgain())
}

/** Called once. The guide is for everybody; readings are written by the service, and without one there are none. */
export function startReports(): void {
  slots.provide({ qwSvcHtml })
  actions('tap', { ppExportReport: () => withPart(guide, ({ ppExportReport }) => ppExportReport()) })
  if (!QC.base) return
  slots.provide({ ppDtXpHtml, qwMyReportsLoad: loadList })
  received.provide({ expert: refreshServices, naming: refreshServices })
  views.provide({ reportMark })
  redraw.provide({ qwRqHeadBadge })
  recViews.provide({ qwRqMarksPull: () => qwRqMarksPull() })
  mailExport.provide({
    ready: () => true,
    qwMxRecords: records => withPart(mail, ({ qwMxRecords }) => qwMxRecords(records)),
  })
  qwOnShowAdd(id => id === REPORT && reportShown())
  if (activeScreen() === REPORT) reportShown()
  // the browser's way back leads there too
  qwOnShowAdd(id => id === LIST && !opening && QC.loggedIn() && fillScreen(list, screen => screen.qwMyReportsLoad()))
  // somebody else may have signed in, in another tab
  window.addEventListener('qw:auth', () => activeScreen() === LIST && QC.loggedIn() && loadList())
  const kept = (act: 'qwMrOpen' | 'qwMrDownload' | 'qwMrMail' | 'qwMrDelete') => (button: HTMLElement) =>
    withPart(list, screen => screen[act](button.dataset.id ?? ''))
  actions('tap', {
    openBaojie: () => withPart(deep, ({ openBaojie }) => openBaojie()),
    baojiePrint: () => withPart(exports, ({ baojiePrint }) => baojiePrint()),
    baojieMail: () => withPart(mail, ({ baojieMail }) => baojieMail()),
    qwMyReports,
    qwMyReportsLoad: loadList,
    qwMrPage: button => withPart(list, screen => screen.qwMrPage(Number(button.dataset.step))),
    qwMrOpen: kept('qwMrOpen'),
    qwMrDownload: kept('qwMrDownload'),
    qwMrMail: kept('qwMrMail'),
    qwMrDelete: kept('qwMrDelete'),
    qwChartFixRegen: button =>
      withPart(
        () => import('./stale.ts'),
        ({ qwChartFixRegen }) => qwChartFixRegen(button.dataset.id ?? ''),
      ),
    qwExpertOpen: openExpert,
    // a tile that the service has put on home, whether or not experts are there at present
    qwExpertTile: () =>
      QC.expertOn() ? openExpert() : appToast(qnT('专家解读暂未开放', 'Expert readings are not open yet.'), 2400),
    qwNamingOpen: () => withPart(requests, ({ qwNamingOpen }) => qwNamingOpen()),
  })
}
