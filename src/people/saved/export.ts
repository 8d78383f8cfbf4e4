/** Saved matches and comparisons leave the device: as a sheet with a line for each person, or as they are stored. */
import type { ComboKind, ComboRecord } from '../../archive/ports.ts'
import { csvCell } from '../../archive/records_csv.ts'
import { recRels } from '../../archive/rel_tags.ts'
import { guard } from '../../base/guard.ts'
import { html } from '../../base/html.ts'
import { ppDateStamp, ymd } from '../../calendar/date_text.ts'
import { localDay } from '../../calendar/dates.ts'
import { qnT, qwL3 } from '../../i18n/lang.ts'
import { optCancelBtn, optRow } from '../../records/import/options.ts'
import { appDialog } from '../../shell/dialog.ts'
import { ppExportFile } from '../../shell/export_file.ts'
import { qwTrack } from '../../shell/ports.ts'
import { personInOrder } from '../snapshot.ts'
import { changedAt } from './order.ts'
import { GROUP_TEXTS } from './words.ts'

/** The headers are Chinese on every page, as in the sheet of charts. */
const HEADERS = '类型 组名 序号 姓名 性别 年柱 月柱 日柱 时柱 出生日期 保存时间 标记'.split(' ')

/**
 * Gives each person a row of twelve cells, in the order of HEADERS; a new column has to be added
 * in both places. A record without people leaves no row.
 */
function cmbCsv(kind: ComboKind, list: readonly ComboRecord[]): string {
  const { word, title } = GROUP_TEXTS[kind]
  const rows = list.flatMap(combo => {
    // The same choice as titleOf makes, but as plain text for a cell: a name counts only when
    // `named` is set too. An unnamed match of three gets "3 人合盘" or "Match · 3".
    const name = combo.named && combo.name ? combo.name : qnT(...title(combo.people.length))
    return combo.people.map(personInOrder).map((person, i) => {
      const [year, month, day, hour] = person.gz
      const sex = person.gender ? '男' : '女'
      const saved = ymd(localDay(new Date(changedAt(combo))))
      // personInOrder blanks the hour pillar when `hu` is set, so the cell says that the hour is
      // unknown instead of standing empty.
      const pillars = [year, month, day, hour || (person.hu && '时辰未知')]
      return [word, name, i + 1, person.name, sex, ...pillars, person.date, saved, recRels(combo).join('、')]
    })
  })
  // The byte order mark lets Excel read the Chinese text as UTF-8. Each line ends in CRLF, the
  // last one too.
  return `\ufeff${[HEADERS, ...rows].map(row => `${row.map(csvCell).join(',')}\r\n`).join('')}`
}

/** What the phone's sheet is called that sends them. */
const SHEETS = {
  hp: ['发送 / 备份合盘记录', 'Send / back up matches'],
  db: ['发送 / 备份对比记录', 'Send / back up boards'],
} as const

export async function cmbExport(kind: ComboKind, list: readonly ComboRecord[]): Promise<void> {
  const mode = await appDialog({
    type: 'neutral',
    title: qnT('导出', 'Export'),
    message: html`<div class="ways">${optRow('csv', qnT('CSV 表格', 'CSV sheet'), qnT('一人一行 · Excel / WPS 直接打开', 'One row per person · opens in Excel'), true)}${optRow('json', qnT('JSON 备份', 'JSON backup'), qnT('完整数据', 'Full data'))}</div>`,
    buttons: optCancelBtn(),
    cancelValue: '',
  })
  // Cancelling gives the empty `cancelValue`, so nothing is counted and no file is made.
  if (!mode) return
  const { file, word, type } = GROUP_TEXTS[kind]
  guard('usage', () => qwTrack.feature(`export_${kind}_${mode}`))
  // The chosen option is also the file extension, so its value must stay `csv` or `json`.
  const name = `${file}-${ppDateStamp()}.${mode}`
  const [zh, en] = SHEETS[kind]
  const sheet = qwL3(zh, en)
  if (mode === 'csv') {
    await ppExportFile(name, cmbCsv(kind, list), 'text/csv;charset=utf-8', `青梧道 · ${word}记录（CSV）`, sheet)
  } else {
    // The records go out as stored, without personInOrder; `type` tells matches from boards.
    const text = JSON.stringify({ type, v: 1, records: list }, null, 2)
    await ppExportFile(name, text, 'application/json', `青梧道 · ${word}记录（备份）`, sheet)
  }
}
