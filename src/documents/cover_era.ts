/** The day on which a document was made, as the old calendar has it. */
import { guard } from '../base/guard.ts'
import { localDay } from '../calendar/dates.ts'
import type { Branch, Stem } from '../calendar/ganzhi.ts'
import { dayName, lunarOf, monthName } from '../calendar/lunar.ts'
import { jqCurTerm, jqDisp, jqNextTerm, QW_JQ_IDS } from '../calendar/terms.ts'
import { qwDeviceSouth } from '../engine/hemisphere.ts'
import { qnEn } from '../i18n/lang.ts'
import { qwLiuNianYear } from '../shell/this_year.ts'
import { qwdCnNum } from './kit.ts'

const QWDC_GAN_PY: Readonly<Record<Stem, string>> = {
  甲: 'Jia',
  乙: 'Yi',
  丙: 'Bing',
  丁: 'Ding',
  戊: 'Wu',
  己: 'Ji',
  庚: 'Geng',
  辛: 'Xin',
  壬: 'Ren',
  癸: 'Gui',
}
const QWDC_ZHI_PY: Readonly<Record<Branch, string>> = {
  子: 'Zi',
  丑: 'Chou',
  寅: 'Yin',
  卯: 'Mao',
  辰: 'Chen',
  巳: 'Si',
  午: 'Wu',
  未: 'Wei',
  申: 'Shen',
  酉: 'You',
  戌: 'Xu',
  亥: 'Hai',
}

/** Year, lunar day and solar term of today, such as 岁次丙午 · 冬月十五 · 冬至后一日. */
export function qwdCoverEra(now = Date.now()): string {
  // A part that is empty, as the lunar day is in English, drops out before the joining, so no
  // separator is left without a text beside it.
  return [yearText, lunarText, termText]
    .map(part => guard('era', () => part(now), ''))
    .filter(Boolean)
    .join(' · ')
}

function yearText(now: number): string {
  // The year that holds 丙 and 午 reads Bing-Wu year in English and 岁次丙午 in Chinese.
  const { gan, zhi, gz } = qwLiuNianYear(now)
  return qnEn() ? `${QWDC_GAN_PY[gan]}-${QWDC_ZHI_PY[zhi]} year` : `岁次${gz}`
}

function lunarText(now: number): string {
  if (qnEn()) return ''
  const { y, m, d } = localDay(new Date(now))
  const { month, leap, day } = lunarOf(y, m, d)
  return `${monthName(month, leap)}月${dayName(day)}`
}

function termText(now: number): string {
  // Midnights are local ones, so a term counts by its calendar day and not by its hour.
  const midnight = (ms: number) => new Date(ms).setHours(0, 0, 0, 0)
  const next = jqNextTerm(now)
  // A term due at 18:00 is still the next one at 09:00 that day, yet the day already belongs to
  // it. Without this comparison the morning would be counted from the term before.
  const term = midnight(next.ms) === midnight(now) ? next : jqCurTerm(now)
  const { name, en, idx } = jqDisp(term, qwDeviceSouth())
  // Where clocks change, two midnights can lie 23 or 25 hours apart; 23 / 24 rounds to 1 and not
  // down to 0.
  const days = Math.round((midnight(now) - midnight(term.ms)) / 86_400_000)
  if (!qnEn()) return `${name}${days ? `后${qwdCnNum(days)}日` : '当日'}`
  const id = QW_JQ_IDS[idx]!
  const since = days === 0 ? 'the day of' : `${days} day${days === 1 ? '' : 's'} after`
  return `${since} ${id.charAt(0).toUpperCase()}${id.slice(1)} (${en})`
}
