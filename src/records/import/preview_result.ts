/** The preview of an import as it is shown: how columns are read, what comes in, and what does not. */
import type { ImportResult } from '../../archive/import/analyze.ts'
import { FIELDS } from '../../archive/import/fields.ts'
import type { ImportedRecord } from '../../archive/import/shapes.ts'
import { qwRelLabel, recRels } from '../../archive/rel_tags.ts'
import { html, type Markup } from '../../base/html.ts'
import { oneLine } from '../../base/text.ts'
import { qwTstOn } from '../../engine/birth_chart.ts'
import { qnT } from '../../i18n/lang.ts'
import { qnRaw } from '../../i18n/raw.ts'
import { icon } from '../../shell/icons.ts'
import { modules } from '../../shell/ports.ts'
import { nameHtml, reasonsOf, rowHtml, whyHtml } from './preview_rows.ts'
import { isOpen, type MarkedRow, questionsHtml } from './questions.ts'

/** The rows that come in when the user agrees: what is there already stays out, and what waits for an answer. */
export const toImport = ({ rows }: ImportResult) => ready(rows).length
export const ready = (rows: readonly MarkedRow[]) =>
  rows.filter((row): row is MarkedRow & { rec: ImportedRecord } => !!row.rec && !row.dup && !row.out && !isOpen(row))

/** How many who are there already get something that they lack. */
export const toComplete = ({ rows }: ImportResult) => completing(rows).length
const completing = (rows: readonly MarkedRow[]) => rows.filter(({ completes }) => completes)

export function importLabel(count: number, more = 0): string {
  if (!count) return more ? qnT(`补全 ${more} 条`, `Complete ${more}`) : qnT('没有可导入的', 'Nothing to import')
  return more
    ? qnT(`导入 ${count} 条，补全 ${more} 条`, `Import ${count}, complete ${more}`)
    : qnT(`确认导入 ${count} 条`, `Import ${count}`)
}

/** More columns than this are no table of people. */
const MOST_COLUMNS = 100

/** The columns as they came, and what each is read as. */
export function mappingHtml({ headers, mapping }: ImportResult): Markup {
  const last = headers.reduce((at, header, i) => (header || mapping[i] ? i : at), -1)
  if (last < 0) return html`<p class="pc">${qnT('按行内文字识别（没有表头）', 'Read line by line (no header row)')}</p>`
  return html`<p class="pc">${qnT('每列识别成', 'Columns read as')}</p><div class="map">${headers
    .slice(0, Math.min(last + 1, MOST_COLUMNS))
    .map((header, i) => {
      const field = mapping[i] === 'skip' ? '' : mapping[i]
      const options = FIELDS.map(
        ({ k, zh, en }) => html`<option value="${k}"${k === field && html` selected`}>${qnT(zh, en)}</option>`,
      )
      return html`<label class="${!field && 'no'}"><b class="qw-raw">${oneLine(header, 40) || '—'}</b><span><i>${fieldLabel(field)}</i>${icon('down')}</span><select data-change="b21ImpRemap" data-i="${i}" aria-label="${header}">${options}</select></label>`
    })}</div>`
}

export function fieldLabel(field = ''): string {
  const { zh, en } = FIELDS.find(({ k }) => k === field) ?? FIELDS[0]!
  return qnT(zh, en)
}

/** Rows that are shown in full, further ones with errors, and rows of a list that opens. */
const FIRST = 5
/** So many people of a text are all shown. */
const READ = 30
const ERRORS = 20
const LISTED = 300

/** The numbers, the first rows, and the problems of the others. */
export function outcomeHtml(an: ImportResult, asked: Set<MarkedRow>): Markup {
  const rows: readonly MarkedRow[] = an.rows
  // sentences can be misread in more ways than a table: everybody is shown, as long as one can look through them
  const isRead = (an.kind === 'lines' || an.kind === 'kv') && rows.length <= READ
  const shown = rows.slice(FIRST, isRead ? READ : FIRST)
  const rest = rows.slice(FIRST + shown.length)
  const errors = rest.filter(({ lv }) => lv === 'err')
  const filled = rest.filter(({ lv }) => lv === 'warn').length
  const order =
    an.order === 'day'
      ? qnT('日期按「日/月/年」读', 'Dates are read as day/month/year')
      : qnT('日期按「月/日/年」读', 'Dates are read as month/day/year')
  return html`${sumHtml(an)}${an.order && html`<p class="pc">${order}</p>`}${questionsHtml(rows, asked)}${b21ImpStatHtml(an)}
<p class="pc">${rows.length > FIRST ? qnT('前 5 条', 'First 5') : qnT('解析结果', 'Parsed')}</p>
${rows.slice(0, FIRST).map(rowHtml)}${
  shown.length > 0 &&
  html`<p class="pc">${qnT(`其余 ${shown.length} 条`, `The other ${shown.length}`)}</p>${shown.map(rowHtml)}`
}
${errors
  .slice(0, ERRORS)
  .map(
    row =>
      html`<p class="came err one num"><span>${placeHtml(row)}　<b>${nameHtml(row)}</b>${qnT('：', ': ')}${whyHtml(row)}</span></p>`,
  )}
${
  errors.length > ERRORS &&
  html`<div class="sta">${list(qnT('其余有问题的', 'Others with problems'), [], errors.slice(ERRORS), whyHtml)}</div>`
}
${
  filled > 0 &&
  html`<p class="note">${qnT(
    `另有 ${filled} 条按默认值补全（标黄的同类），导入后可逐条核对。`,
    `${filled} more were completed with defaults (like the yellow rows); check them after import.`,
  )}</p>`
}`
}

/** Where a row stands in its file. */
const placeHtml = ({ n, of }: MarkedRow) =>
  html`${of && html`${qnRaw(of.sheet)} `}${qnT(`第 ${of?.n ?? n} 条`, `Row ${of?.n ?? n}`)}`

function sumHtml(an: ImportResult): Markup {
  const { rows, counts } = an
  const check = ready(rows).filter(row => row.lv === 'warn' && reasonsOf(row).length > 0).length
  const good = toImport(an)
  const parts = qnT(
    [
      html`共 ${rows.length} 条`,
      html`可导入 <b>${good}</b>${check > 0 && `（${check} 条需核对）`}`,
      html`有问题 ${counts.err}`,
      counts.skip > 0 && html`示例 ${counts.skip}`,
    ],
    [
      html`<b>${good}</b> to import`,
      check > 0 && html`${check} to check`,
      counts.err > 0 && html`${counts.err} with errors`,
      counts.skip > 0 && html`${counts.skip} examples`,
    ],
  ).filter(Boolean)
  return html`<p class="sum num">${parts.map((part, i) => html`${i > 0 && ' · '}<span>${part}</span>`)}</p>`
}

/** What the user may want to know before agreeing; nothing when all is plain. */
function b21ImpStatHtml(an: ImportResult): Markup | false {
  const rows: readonly MarkedRow[] = an.rows
  const doubles = rows.filter(({ dup }) => dup)
  const good = ready(rows)
  const homeless = good.filter(({ rec }) => !rec.place)
  const differing = good.filter(({ issues }) => issues.some(({ code }) => /_mis$/.test(code)))
  const noted = rows.filter(({ rec, dup, out, noted }) => rec && !dup && !out && noted)
  const lacking = completing(rows)
  const all = [doubles, homeless, differing, noted, an.unread]
  if (!all.some(({ length }) => length) && !an.pairs) return false
  const file = an.preset
    ? qnT('与问真四柱不一致', 'Differs from Wenzhen')
    : qnT('与原表四柱不一致', 'Differs from the file')
  const importable = qnT('可导入', 'To import')
  return html`<div class="sta">${
    // a table that has grown since the last import: who is new?
    (doubles.length > 0 && list(importable, [], good, () => '')) || line(importable, good.length)
  }
${list(qnT('重复（同名同生辰，跳过）', 'Duplicates (skipped)'), [], doubles, () => '')}
${list(
  qnT('其中要补全的', 'Of these, to complete'),
  [qnT('补上缺的标签和备注，你写过的不动', 'Adds missing tags and remarks; what you wrote stays')],
  lacking,
  ({ rec, noted: lines = [] }) => html`${recRels(rec).map(qwRelLabel).join(qnT('、', ', '))} ${qnRaw(lines.join(' '))}`,
)}
${list(
  qnT('表里的标签写进笔记', 'Tags that go to the notes'),
  [qnT('这里没有这些标签', 'This app does not have these tags')],
  noted,
  ({ noted: lines = [] }) => qnRaw(lines.join(' ')),
)}
${list(
  qnT('出生地待补', 'Birthplace to fill'),
  [qnT('照常导入，之后在记录里补出生地', 'Imported anyway; add it later')],
  homeless,
  ({ issues }) => {
    const given = issues.find(({ code }) => code === 'place_unknown')?.v
    return given ? qnRaw(oneLine(given, 40)) : qnT('未知地', 'Unknown')
  },
)}
${list(file, clockNotes(), differing, pillarsHtml)}
${an.unread.map(unreadHtml)}
${an.pairs > 0 && line(modules.qwModOff('hepan') ? qnT('其他表暂不导入', 'Other sheets (not imported)') : qnT('合盘暂不导入', 'Pair charts (not imported)'), an.pairs)}</div>`
}

/** A sheet without births: what stands there can be looked at. */
const unreadHtml = ({ sheet, rows }: ImportResult['unread'][number]) =>
  html`<details><summary><span>${qnT('工作表', 'Sheet')} ${qnRaw(sheet)}<small>${qnT('没有读：找不到出生日期', 'Not read: no dates of birth found')}</small></span><b class="num">${rows.length}</b>${icon('down')}</summary><ul class="num">${rows
    .slice(0, LISTED)
    .map(({ n, text }) => html`<li><span>${n}</span><span>${qnRaw(oneLine(text, 60))}</span></li>`)}</ul></details>`

const line = (label: string, count: number) => html`<p class="l"><span>${label}</span><b class="num">${count}</b></p>`

/** A line that opens its rows. */
function list(
  label: string,
  notes: readonly string[],
  rows: readonly MarkedRow[],
  about: (row: MarkedRow) => Markup | string,
): Markup | false {
  return (
    rows.length > 0 &&
    html`<details><summary><span>${label}${notes.map(note => html`<small>${note}</small>`)}</span><b class="num">${rows.length}</b>${icon('down')}</summary><ul class="num">${rows
      .slice(0, LISTED)
      .map(
        row => html`<li><span>${row.n}</span><span>${nameHtml(row)}</span><span>${about(row)}</span></li>`,
      )}</ul></details>`
  )
}

/** Why pillars may differ from those of the source. */
function clockNotes(): string[] {
  return qwTstOn()
    ? [
        qnT('以本系统为准（按出生地真太阳时重算）', 'This app recalculates with true solar time'),
        qnT('多因真太阳时或早晚子时口径不同', 'Usually a solar-time or Zi-hour setting'),
      ]
    : [
        qnT('以本系统为准（按出生地钟表时间重算）', 'This app recalculates with local clock time'),
        qnT('多因时区、夏令时或早晚子时口径不同', 'Usually a time-zone, DST or Zi-hour setting'),
      ]
}

/** The pillars that differ, as the source has them and as they are computed. */
function pillarsHtml({ issues }: MarkedRow): Markup | string {
  const found = issues.find(({ code }) => code === 'pillars_mis')
  if (!found) return qnT('农历闰月不同', 'Leap month differs')
  const [given, computed] = [found.v, found.sys].map(text => (text ?? '').split(' '))
  const labels = [qnT('年柱', 'Year'), qnT('月柱', 'Month'), qnT('日柱', 'Day'), qnT('时柱', 'Hour')]
  const parts = labels
    .map((label, i) => ({ label, from: given?.[i], to: computed?.[i] }))
    .filter(({ from, to }) => from && to && from !== to && to !== '—')
  return html`${parts.map(({ label, from, to }, i) => html`${i > 0 && ' · '}${label} ${qnRaw(`${from}→${to}`)}`)}`
}
