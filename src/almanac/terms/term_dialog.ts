/** One solar term: its moment, where it stands in the year, and what is told of it. */
import { html, type Markup } from '../../base/html.ts'
import type { Day } from '../../calendar/dates.ts'
import { jqYearTerms, QW_JQ_DEG, type SolarTermEntry } from '../../calendar/terms.ts'
import { jqFmt, jqZoneInfo } from '../../engine/term_zone.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { appDialog } from '../../shell/dialog.ts'
import { icon } from '../../shell/icons.ts'
import { offToast } from '../../shell/off_toast.ts'
import { modules, qwTrack } from '../../shell/ports.ts'
import { YEARS } from '../month/month.ts'
import { jqLinkSoon } from './link.ts'
import { jqShare, termDrawing } from './pictures.ts'
import { jqMonthGZ, jqShown, SEASONS_EN } from './shown_term.ts'
import { jqY } from './view.ts'

/** Shows a term of the year on view. `goToDay` shows its day in the calendar. */
export async function jqOpen(index: number, goToDay: (day: Day) => void): Promise<void> {
  // Stops before anything is drawn, linked or counted. The index is a place in the year `jqY`,
  // which is 0 until the view is drawn or a year is set; an index without a term ends quietly
  // below.
  if (offToast('huangli')) return
  const term = jqYearTerms(jqY)[index]
  if (!term) return
  void jqLinkSoon(term)
  const { tz, south } = jqZoneInfo(qnEn())
  const { label, idx } = jqShown(term)
  const share = qnT('分享', 'Share')
  const answer = appDialog({
    type: 'info',
    icon: 'cal',
    compact: true,
    title: `${label} · ${term.y}${south ? qnT('（南半球）', ' · S. Hemisphere') : ''}`,
    message: html`${termDrawing(idx)}${body(term)}`,
    cancelValue: false,
    corner: { icon: icon('share'), label: share, value: 'share' },
    buttons: [
      { label: '查看当日黄历', value: 'go' },
      { label: '生成节气海报', value: 'share', primary: true },
    ],
  })
  // Counted once the dialog is up and before the answer, so closing it unused still counts. The
  // module is asked about again after the wait, because it may have been switched off meanwhile.
  // The day to go to is read in the zone the dialog was opened with: 20:30 UTC on 3 February is
  // the 4th in Beijing but still the 3rd in New York. Outside the calendar's years, the term's own
  // date is passed instead.
  qwTrack.feature('jieqi_open')
  const chosen = await answer
  if (modules.qwModOff('huangli')) return
  if (chosen === 'share') jqShare(term.i, term.y)
  if (chosen !== 'go') return
  const { date } = jqFmt(term.ms, tz)
  const [y, m, d] = date.split('-').map(Number) as [number, number, number]
  goToDay(y >= YEARS.from && y <= YEARS.to ? { y, m, d } : term)
}

/**
 * Mixes two readings of one term: `term.i` gives the longitude of the moment, while `idx` gives
 * the term as the reader's hemisphere has it, and with it texts and place in the season. Six terms
 * make a season, so `idx` 5 is the sixth and `idx` 6 is the first of the next.
 */
function body(term: SolarTermEntry): Markup {
  const { tz, label, south } = jqZoneInfo(qnEn())
  const { date, time } = jqFmt(term.ms, tz)
  const { name, en, other, otherEn, season, idx, info } = jqShown(term)
  const degrees = QW_JQ_DEG[term.i]
  const place = (idx % 6) + 1
  const beijing = tz !== 'Asia/Shanghai' && html`<br>${qnT('北京时间 ', 'Beijing time ')}${term.bj}`
  const facts = qnT(
    `太阳黄经 ${degrees}° · 月建 ${jqMonthGZ(term)} · ${season}季第 ${place} 个节气${term.jie ? '（节）' : '（中气）'}`,
    `Solar longitude ${degrees}° · Month ${jqMonthGZ(term)} · ${SEASONS_EN[season]}, term ${place} of 6 (${term.jie ? 'jie' : 'zhongqi'})`,
  )
  // Built for every reader but placed in the markup only for the south, where `other` is the
  // northern name. At 315° it sets 立春 in the north against 立秋 in the south; for a northern reader
  // the two names would be the wrong way round.
  const reversed = qnT(
    `此刻太阳到达黄经 ${degrees}°，北半球正交「${other}」；南半球季节相反，正当「${name}」时节，以下按南半球时节解读。`,
    `At this instant the Sun reaches ${degrees}°: ${otherEn} in the north, while the south enters the season of ${en}.`,
  )
  return html`<div class="jq-dlg"><p class="when num">${date} ${time}</p><p class="note num">${label}${beijing}</p><p class="note num">${facts}</p>${
    south && html`<h4>${qnT('南半球', 'Southern Hemisphere')}</h4><p>${reversed}</p>`
  }<h4>释义</h4><p>${info.intro}</p><h4>三候</h4><div class="hou">${info.sanhou.map(pentad => html`<span>${pentad}</span>`)}</div><h4>古籍</h4><blockquote>${info.classic}${
    info.classicSrc && html`<small>—— ${info.classicSrc}</small>`
  }</blockquote><h4>${qnT('生活', 'Daily life')}</h4><p>${info.life}<span class="soft">${qnT('（传统时令经验，不作医疗建议）', ' (traditional seasonal custom, not medical advice)')}</span></p></div>`
}
