/** The report on its own screen. */
import './report.css'
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, setHtml } from '../../base/html.ts'
import { loadOnce } from '../../base/load_once.ts'
import { ymd } from '../../calendar/date_text.ts'
import { localDay } from '../../calendar/dates.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { closeSheet, openSheet } from '../../people/sheet.ts'
import { hpDy } from '../../people/snapshot.ts'
import { type IconName, icon } from '../../shell/icons.ts'
import { withPart } from '../../shell/part.ts'
import { qwTrack } from '../../shell/ports.ts'
import { show } from '../../shell/screens.ts'
import { appToast } from '../../shell/toast.ts'
import { hpRepOffToast } from '../report_switch.ts'
import { hpOffToast } from '../run.ts'
import { layOutLater, scrollToPart } from '../scrolling.ts'
import { starsFor } from '../stars.ts'
import { HP, type Matched } from '../state.ts'
import { build, type HePanReportContext } from './build.ts'

/** What a report on this match is written from today, in the language of the page. */
function hpReportCtx({ snaps }: Matched): HePanReportContext {
  // Read anew for each report, so the year and the luck pillars follow the current day. The
  // entries of dy keep the order of snaps.
  const day = localDay()
  return { en: qnEn(), year: day.y, date: ymd(day), dy: snaps.map(hpDy), starsFor }
}

/** The match that the report on the page is about. */
let told: Matched | null = null

function draw(match: Matched): void {
  const page = byId('hp-rep')!
  // The report is built before the page is touched. If building throws, the old report stays, and
  // told still names the match it belongs to.
  setHtml(page, build(match, hpReportCtx(match)))
  layOutLater(page)
  told = match
}

/**
 * Draws first and shows the screen afterwards, so a report that fails leaves the reader where they
 * were, with a message.
 */
function hpReport(): void {
  closeSheet('hp-pop')
  // Either check shows its own message when it stops the action, so nothing more is said here.
  if (hpOffToast() || hpRepOffToast()) return
  const match = HP.res
  if (!match) {
    appToast(qnT('报告还没准备好，稍后再试', 'The report is not ready yet; please try again'))
    return
  }
  try {
    draw(match)
  } catch (error) {
    appToast(html`${qnT('报告生成失败：', 'Could not build the report: ')}${(error as Error).message}`)
    return
  }
  qwTrack.feature(`hepan_report_${match.people.length}`)
  show('screen-hepan-report')
}

/** On the way back it is the report on the match that was there. */
export function reportShown(): void {
  // Compares the objects themselves, not their content. The same match is not drawn again; without
  // any match the page stays as it is.
  if (HP.res && HP.res !== told) draw(HP.res)
}

/**
 * The import sits inside a function, so the code for printing and PDF is fetched when an export is
 * asked for and not with the screen.
 */
const paper = loadOnce(() => import('./paper.ts'))
/**
 * One id for opening and closing; leave needs it to shut the menu.
 */
const MENU = 'hp-repm'

function hpRepMenu(): void {
  if (hpOffToast() || hpRepOffToast()) return
  // The tap value must be a key of the actions at the end, or the row does nothing of its own.
  const row = (tap: string, name: IconName, title: string, text: string) =>
    html`<button class="row" data-tap="${tap}">${icon(name)}<span><b>${title}</b><small>${text}</small></span></button>`
  openSheet(
    MENU,
    qnT('导出与分享', 'Export & share'),
    html`<div class="sh-in">${row(
      'hpReportPrint',
      'doc',
      qnT('导出 PDF（A4）', 'Export PDF (A4)'),
      qnT('正式版式，可打印、可存档', 'Formal A4 layout, ready to print or keep'),
    )}${row(
      'hpReportShare',
      'upload',
      qnT('分享 PDF', 'Share PDF'),
      qnT('发给微信好友或存到文件', 'Send to a chat or save to Files'),
    )}</div>`,
  )
}

/** The match of the report leaves the app. */
function leave(how: 'hpReportPrint' | 'hpReportShare'): Promise<void> | undefined {
  // The menu goes first, so it is closed even when a check below ends the export.
  closeSheet(MENU)
  // Checked again although the menu did so, because the state may have changed while it was open.
  if (hpOffToast() || hpRepOffToast()) return undefined
  const match = HP.res
  // The name is at once the action and the export of paper.ts, so renaming needs both places.
  // hpReportCtx is passed uncalled; it then runs within the error handling there.
  if (match) return withPart(paper, part => part[how](match, hpReportCtx))
  appToast(qnT('报告还没准备好，稍后再试', 'The report is not ready yet; please try again'))
  return undefined
}

// The handlers that data-tap attributes name. The two exports share leave, which differs only in
// the function it calls.
actions('tap', {
  hpReport,
  hpRepMenu,
  hpReportPrint: () => leave('hpReportPrint'),
  hpReportShare: () => leave('hpReportShare'),
  hpReportGo: el => scrollToPart(el.dataset.go ?? ''),
})
