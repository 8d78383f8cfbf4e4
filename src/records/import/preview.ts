/** What an import has understood, before anything is stored: columns, numbers, doubles and problems. */
import type { ImportResult } from '../../archive/import/analyze.ts'
import { QWImport } from '../../archive/import/qw_import.ts'
import type { ImportedRecord } from '../../archive/import/shapes.ts'
import type { Runner } from '../../archive/import/steps.ts'
import { ppSeeRecords } from '../../archive/store.ts'
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { inSlices } from '../../base/slices.ts'
import { oneLine } from '../../base/text.ts'
import { afterPaint } from '../../chart/keep/after_paint.ts'
import { qwTstOn } from '../../engine/birth_chart.ts'
import { qnT } from '../../i18n/lang.ts'
import { qnRaw } from '../../i18n/raw.ts'
import { appDialog } from '../../shell/dialog.ts'
import { icon } from '../../shell/icons.ts'
import { modules } from '../../shell/ports.ts'
import { appToast } from '../../shell/toast.ts'
import { b21ImpCommit, type Committed } from './commit.ts'
import { Known } from './duplicates.ts'
import { b21ImpWhy, nameHtml, rowHtml } from './preview_rows.ts'
import { withProgress } from './progress.ts'
import { answerAll, answeredAs, isOpen, type MarkedRow, questionsHtml } from './questions.ts'
import { roomFor } from './room.ts'
import { b21ImpDeps, loadPlaceTables } from './services.ts'

/** The open preview: the source as it was given, what was made of it, and the rows that are asked about. */
interface Preview {
  text: unknown
  an: ImportResult
  asked: Set<MarkedRow>
}

let B21IMP: Preview | null = null

/** Reads a source whose reading takes long. */
export type Read = (run: Runner) => Promise<unknown>

/** How much of the work it is to read a workbook, before its rows are understood. */
const READING = 0.4

/** Understands a text or a workbook and shows the preview; answers what was imported. */
export async function b21ImpOpen(given: unknown): Promise<Committed | undefined> {
  let source = given
  const an = await withProgress(async seen => {
    const reads = typeof given === 'function'
    if (reads) source = await (given as Read)(steps => inSlices(steps, ({ done, all }) => seen((done / all) * READING)))
    await loadPlaceTables()
    const before = reads ? READING : 0
    return inSlices(QWImport.analyzing(source, b21ImpDeps()), ({ done, all }) =>
      seen(before + (done / all) * (1 - before)),
    )
  })
  if (!an) return undefined
  if (an.rows.length) return b21ImpPreview(source, an)
  appToast(
    qnT(
      '没有识别出记录：请用本应用的 JSON 备份、导入模板，或含姓名、性别、出生日期的表格',
      'No records found. Use a JSON backup, the import template, or a sheet with name, gender and birth date',
    ),
    3200,
  )
  return undefined
}

/** The preview that was open last: the same text is asked about only once. */
let last: Preview | undefined

/** So many rows are stored in a moment that one notices. */
const MANY = 500

async function b21ImpPreview(source: unknown, an: ImportResult): Promise<Committed | undefined> {
  const open = { text: source, an, asked: new Set<MarkedRow>() }
  B21IMP = open
  if (last && last.text === source) answeredAs(an.rows, last.an.rows)
  b21ImpDup(an)
  const answer = appDialog({
    type: 'neutral',
    title: qnT('识别预览', 'Import preview'),
    message: html`${b21ImpMapHtml(an)}<div id="b21-room"></div><div id="b21-res">${b21ImpResHtml(an, open.asked)}</div>`,
    buttons: [
      { label: importLabel(toImport(an)), value: 'ok', primary: true },
      { label: '取消', value: '' },
    ],
    cancelValue: '',
    dock: true,
    tall: true,
  })
  b21ImpSyncBtn(an)
  const agreed = (await answer) === 'ok'
  last = B21IMP ?? open
  const { an: read } = last
  B21IMP = null
  if (!agreed) return undefined
  if (read.rows.length > MANY) appToast(qnT('正在导入…', 'Importing…'))
  // thousands take a moment, in which the page stands still
  return new Promise(done => afterPaint(() => done(b21ImpCommit(read))))
}

/** Marks the rows that are there already, and counts them. */
function b21ImpDup(an: ImportResult): number {
  const known = new Known(ppSeeRecords())
  let count = 0
  for (const row of an.rows as MarkedRow[]) {
    row.dup = !!row.rec && known.repeats(row.rec)
    if (row.dup) count++
  }
  return count
}

/** The rows that come in when the user agrees: what is there already stays out, and what waits for an answer. */
const toImport = ({ rows }: ImportResult) => ready(rows).length
const ready = (rows: readonly MarkedRow[]) =>
  rows.filter((row): row is MarkedRow & { rec: ImportedRecord } => !!row.rec && !row.dup && !row.out && !isOpen(row))

export const importLabel = (count: number) =>
  count ? qnT(`确认导入 ${count} 条`, `Import ${count}`) : qnT('没有可导入的', 'Nothing to import')

/** Writes on the button how many it will import. */
function b21ImpSyncBtn(an: ImportResult): void {
  const button = document.querySelector<HTMLButtonElement>('#ad-btns .primary')
  if (!button) return
  const count = toImport(an)
  const waits = !count && an.rows.some(row => !(row as MarkedRow).dup && isOpen(row))
  const room = roomFor(ready(an.rows).map(({ rec }) => rec))
  setHtml(
    byId('b21-room'),
    html`${
      room < count &&
      html`<p class="note warn">${qnT(
        `这台设备存不下 ${count} 条，大约还能放 ${room} 条。先在表里挑出要用的，再导入。`,
        `This device has room for about ${room} more charts, not ${count}. Keep the ones you need in your file, then import it.`,
      )}</p>`
    }`,
  )
  setHtml(button, html`${waits ? qnT('先选一下上面的', 'Choose above first') : importLabel(count)}`)
  button.disabled = !count || room < count
}

/** More columns than this are no table of people. */
const MOST_COLUMNS = 100

/** The columns as they came, and what each is read as. */
function b21ImpMapHtml({ headers, mapping }: ImportResult): Markup {
  const last = headers.reduce((at, header, i) => (header || mapping[i] ? i : at), -1)
  if (last < 0) return html`<p class="pc">${qnT('按行内文字识别（没有表头）', 'Read line by line (no header row)')}</p>`
  return html`<p class="pc">${qnT('每列识别成', 'Columns read as')}</p><div class="map">${headers
    .slice(0, Math.min(last + 1, MOST_COLUMNS))
    .map((header, i) => {
      const field = mapping[i] === 'skip' ? '' : mapping[i]
      const options = QWImport.FIELDS.map(
        ({ k, zh, en }) => html`<option value="${k}"${k === field && html` selected`}>${qnT(zh, en)}</option>`,
      )
      return html`<label class="${!field && 'no'}"><b class="qw-raw">${oneLine(header, 40) || '—'}</b><span><i>${fieldLabel(field)}</i>${icon('down')}</span><select data-change="b21ImpRemap" data-i="${i}" aria-label="${header}">${options}</select></label>`
    })}</div>`
}

function fieldLabel(field = ''): string {
  const { zh, en } = QWImport.FIELDS.find(({ k }) => k === field) ?? QWImport.FIELDS[0]!
  return qnT(zh, en)
}

/** The user reads a column as something else. The last choice counts, should they be quicker than the work. */
async function b21ImpRemap(select: HTMLSelectElement): Promise<void> {
  const open = B21IMP
  if (!open) return
  const label = select.closest('label')
  label?.classList.toggle('no', !select.value)
  const name = label?.querySelector('i')
  if (name) name.textContent = fieldLabel(select.value)
  const wanted: unknown[] = [...(choices.get(open) ?? open.an.mapping)]
  wanted[Number(select.dataset.i)] = select.value
  choices.set(open, wanted)
  const an = await inSlices(QWImport.analyzing(open.text, b21ImpDeps(), wanted), () => {})
  if (B21IMP !== open || choices.get(open) !== wanted) return
  open.an = an
  open.asked.clear()
  drawResult()
}

/** Draws what came of the source anew. What had the focus has it again. */
function drawResult(): void {
  if (!B21IMP) return
  const { an, asked } = B21IMP
  const { i, code, way } = (document.activeElement as HTMLElement | null)?.dataset ?? {}
  b21ImpDup(an)
  b21ImpSyncBtn(an)
  setHtml(byId('b21-res'), b21ImpResHtml(an, asked))
  if (code) document.querySelector<HTMLElement>(`.ask [data-i="${i}"][data-code="${code}"][data-way="${way}"]`)?.focus()
}

function b21ImpAnswer({ dataset }: HTMLElement): void {
  if (!B21IMP) return
  answerAll(B21IMP.an.rows, dataset)
  drawResult()
}

const choices = new WeakMap<object, unknown[]>()

actions('change', { b21ImpRemap: el => b21ImpRemap(el as HTMLSelectElement) })
actions('tap', { b21ImpAnswer })

/** Rows that are shown in full, further ones with errors, and rows of a list that opens. */
const FIRST = 5
/** So many people of a text are all shown. */
const READ = 30
const ERRORS = 20
const LISTED = 300

/** The numbers, the first rows, and the problems of the others. */
function b21ImpResHtml(an: ImportResult, asked = new Set<MarkedRow>()): Markup {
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
      html`<p class="in err one num"><span>${qnT(`第 ${row.n} 条`, `Row ${row.n}`)}　<b>${nameHtml(row)}</b>${qnT('：', ': ')}${b21ImpWhy(row)}</span></p>`,
  )}
${
  errors.length > ERRORS &&
  html`<p class="note">${qnT(`……另有 ${errors.length - ERRORS} 条有问题`, `… ${errors.length - ERRORS} more with problems`)}</p>`
}
${
  filled > 0 &&
  html`<p class="note">${qnT(
    `另有 ${filled} 条按默认值补全（标黄的同类），导入后可逐条核对。`,
    `${filled} more were completed with defaults (like the yellow rows); check them after import.`,
  )}</p>`
}`
}

function sumHtml(an: ImportResult): Markup {
  const { rows, counts } = an
  const marked: readonly MarkedRow[] = rows
  const check = marked.filter(row => row.lv === 'warn' && !row.dup && !isOpen(row)).length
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
  if (!doubles.length && !homeless.length && !differing.length && !an.pairs) return false
  const file = an.preset
    ? qnT('与问真四柱不一致', 'Differs from Wenzhen')
    : qnT('与原表四柱不一致', 'Differs from the file')
  return html`<div class="sta">${line(qnT('可导入', 'To import'), good.length)}
${list(qnT('重复（同名同生辰，跳过）', 'Duplicates (skipped)'), [], doubles, () => '')}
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
${an.pairs > 0 && line(modules.qwModOff('hepan') ? qnT('其他表暂不导入', 'Other sheets (not imported)') : qnT('合盘暂不导入', 'Pair charts (not imported)'), an.pairs)}</div>`
}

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
