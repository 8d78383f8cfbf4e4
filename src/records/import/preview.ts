/** The preview of an import, before anything is stored: it opens, takes answers, and hands on what comes in. */
import type { ImportResult } from '../../archive/import/analyze.ts'
import { analyzing } from '../../archive/import/analyze.ts'
import type { Runner } from '../../archive/import/steps.ts'
import type { ChartRecord } from '../../archive/record.ts'
import { ppSeeRecords } from '../../archive/store.ts'
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, setHtml } from '../../base/html.ts'
import { inSlices } from '../../base/slices.ts'
import { afterPaint } from '../../chart/keep/after_paint.ts'
import { ownerNow } from '../../cloud/keys.ts'
import { qnT } from '../../i18n/lang.ts'
import { appDialog } from '../../shell/dialog.ts'
import { appToast } from '../../shell/toast.ts'
import { type Committed, storeImported } from './commit.ts'
import { Known } from './duplicates.ts'
import { completed } from './lacking.ts'
import { fieldLabel, importLabel, mappingHtml, outcomeHtml, ready, toComplete, toImport } from './preview_result.ts'
import { withProgress } from './progress.ts'
import { answerAll, answeredAs, answerName, isOpen, type MarkedRow } from './questions.ts'
import { roomFor } from './room.ts'
import { importDeps, loadPlaceTables, readerSoon } from './services.ts'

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
export async function openPreview(given: unknown): Promise<Committed | undefined> {
  let source = given
  const owner = ownerNow()
  const an = await withProgress(async seen => {
    const reads = typeof given === 'function'
    if (reads) source = await (given as Read)(steps => inSlices(steps, ({ done, all }) => seen((done / all) * READING)))
    await Promise.all([loadPlaceTables(), typeof source === 'string' && readerSoon()])
    const before = reads ? READING : 0
    return inSlices(analyzing(source, importDeps()), ({ done, all }) => seen(before + (done / all) * (1 - before)))
  })
  // somebody else may have signed in meanwhile
  if (!an || owner !== ownerNow()) return undefined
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
    message: html`${mappingHtml(an)}<div id="b21-room"></div><div id="b21-res">${outcomeHtml(an, open.asked)}</div>`,
    buttons: [
      { label: importLabel(toImport(an), toComplete(an)), value: 'ok', primary: true },
      { label: '取消', value: '' },
    ],
    cancelValue: '',
    dock: true,
    tall: true,
  })
  // a trial whether there is room for thousands takes a moment
  afterPaint(() => B21IMP === open && b21ImpSyncBtn(open.an))
  const agreed = (await answer) === 'ok'
  last = B21IMP ?? open
  const { an: read } = last
  B21IMP = null
  if (!agreed) return undefined
  if (read.rows.length > MANY) appToast(qnT('正在导入…', 'Importing…'))
  // thousands take a moment, in which the page stands still
  return new Promise(done => afterPaint(() => done(storeImported(read))))
}

/** Marks the rows that are there already. */
function b21ImpDup(an: ImportResult): void {
  const known = new Known(ppSeeRecords())
  for (const row of an.rows as MarkedRow[]) {
    const there = row.rec && known.find(row.rec)
    row.dup = !!there
    const chart = there?.stored ? (there.chart as ChartRecord) : undefined
    row.completes = chart && !row.out && completed(chart, row) ? chart.id : undefined
  }
}

/** Writes on the button how many it will import. */
function b21ImpSyncBtn(an: ImportResult): void {
  const button = document.querySelector<HTMLButtonElement>('#ad-btns .primary')
  if (!button) return
  const count = toImport(an)
  const more = toComplete(an)
  const waits = !count && !more && an.rows.some(row => !(row as MarkedRow).dup && isOpen(row))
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
  setHtml(button, html`${waits ? qnT('先选一下上面的', 'Choose above first') : importLabel(count, more)}`)
  button.disabled = !(count || more) || room < count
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
  const an = await inSlices(analyzing(open.text, importDeps(), wanted), () => {})
  if (B21IMP !== open || choices.get(open) !== wanted) return
  answeredAs(an.rows, open.an.rows)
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
  setHtml(byId('b21-res'), outcomeHtml(an, asked))
  if (code)
    document.querySelector<HTMLElement>(`.asks [data-i="${i}"][data-code="${code}"][data-way="${way}"]`)?.focus()
}

function b21ImpAnswer({ dataset }: HTMLElement): void {
  if (!B21IMP) return
  answerAll(B21IMP.an.rows, dataset)
  drawResult()
}

function b21ImpName(input: HTMLInputElement): void {
  const row = B21IMP?.an.rows[Number(input.dataset.i)]
  if (!row) return
  answerName(row, input.value)
  drawResult()
}

const choices = new WeakMap<object, unknown[]>()

actions('change', {
  b21ImpRemap: el => b21ImpRemap(el as HTMLSelectElement),
  b21ImpName: el => b21ImpName(el as HTMLInputElement),
})
actions('tap', { b21ImpAnswer })
