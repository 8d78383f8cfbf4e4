/** The charts saved last, below the form. */

import { ppNoName } from '../../archive/names.ts'
import type { ChartRecord } from '../../archive/record.ts'
import { qwRelLabel, recRels } from '../../archive/rel_tags.ts'
import { ppSeeRecords } from '../../archive/store.ts'
import { type RecordSummary, recSummary } from '../../archive/summary.ts'
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { EN_XZ, EN_ZOD } from '../../i18n/en_names.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { icon } from '../../shell/icons.ts'
import { chartCalls } from '../ports.ts'
import { ppEditingId } from '../state.ts'
import { columnsHtml } from './preview_texts.ts'

/** Draws the charts saved last; nothing where none is saved. */
export function renderPaipanRecent(): void {
  const records = ppSeeRecords()
  setHtml(byId('pp-recent'), records.length ? recentHtml(records, ppEditingId) : html``)
}

export function recentHtml(records: readonly ChartRecord[], current: string | null): Markup {
  const more =
    records.length > SHOWN ? `查看全部 ${records.length} 条 · 搜索 · 导入导出 ›` : '管理记录 · 导入导出 · 最近删除 ›'
  return html`<h2 class="cap">排 盘 记 录</h2><ul>${recentRecords(records).map(
    record => html`<li>${rowHtml(record, record.id === current)}</li>`,
  )}</ul><button class="rec-all" data-tap="openRecords">${more}</button>`
}

const SHOWN = 6

/** The records that are shown: starred ones first, each kind in the order of the store. */
export function recentRecords(records: readonly ChartRecord[]): ChartRecord[] {
  return [...records.filter(({ fav }) => fav), ...records.filter(({ fav }) => !fav)].slice(0, SHOWN)
}

function rowHtml(record: ChartRecord, current: boolean): Markup {
  const summary = recSummary(record)
  const pillars = summary.sz.split(' ')
  return html`<button class="rec-row" data-tap="openRecent" data-id="${record.id}" aria-current="${current && 'true'}">
    <span class="rec-who">
      <span class="nm"><b class="serif qw-raw">${record.name || ppNoName()}</b>${record.fav && star()}${sex(record)}${recRels(
        record,
      ).map(tag => html`<span class="tag ${tag === '本人' && 'self'}">${qwRelLabel(tag)}</span>`)}</span>
      <span class="note num">${recDateLine(summary)}${summary.xz && html`<span>${recXzLabel(summary.xz)}</span>`}</span>
    </span>
    ${
      pillars.length === 4
        ? html`<span class="gz wx low">${columnsHtml(pillars, html`<i class="none">—</i>`)}</span>`
        : html`<span class="soft">${summary.sz}</span>`
    }
  </button>`
}

function star(): Markup {
  return html`<span class="fav" role="img" aria-label="${qnT('星标', 'Starred')}">${icon('star')}</span>`
}

function sex({ gender }: ChartRecord): Markup {
  const [seal, word, english] = gender ? ['乾', '男', 'M'] : ['坤', '女', 'F']
  return html`<span class="sex">${qnEn() ? english : html`${seal}<small aria-hidden="true">${word}</small>`}</span>`
}

/** The date of birth with its animal and its lunar date, such as 1990-05-12 · 马年四月十八. */
export function recDateLine({ date, sx, nl }: RecordSummary): string {
  if (qnEn()) {
    const lunar = nl && `${nl.leap ? 'Leap' : 'Lunar'} ${nl.m}/${nl.d}`
    return [date, sx && (EN_ZOD[sx] ?? sx), lunar].filter(Boolean).join(' · ')
  }
  return [date, (sx && `${sx}年`) + (nl?.zh ?? '')].filter(Boolean).join(' · ')
}

/** English short forms of the star signs. */
const EN_XZ3: Readonly<Record<string, string>> = {
  ...{ 白羊: 'Ari', 金牛: 'Tau', 双子: 'Gem', 巨蟹: 'Can', 狮子: 'Leo', 处女: 'Vir' },
  ...{ 天秤: 'Lib', 天蝎: 'Sco', 射手: 'Sag', 摩羯: 'Cap', 水瓶: 'Aqu', 双鱼: 'Pis' },
}

export function recXzLabel(sign: string): string {
  return qnT(`${sign}座`, EN_XZ3[sign] ?? EN_XZ[sign] ?? sign)
}

actions('tap', { openRecent: ({ dataset }) => chartCalls.ppLoadRecord(dataset.id ?? '') })
