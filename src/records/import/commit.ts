/** The import is agreed to: the charts are stored, and the user learns how many there are. */
import { changeRecords, putBack } from '../../archive/change.ts'
import type { ImportResult } from '../../archive/import/analyze.ts'
import { writes } from '../../archive/ports.ts'
import { type ChartRecord, freeId } from '../../archive/record.ts'
import { redrawRecords } from '../../archive/redraw.ts'
import { ppSeeRecords } from '../../archive/store.ts'
import { ppGetTrash } from '../../archive/trash.ts'
import { nameGiver } from '../../archive/unique_names.ts'
import { guard } from '../../base/guard.ts'
import { ppNameTidy } from '../../base/text.ts'
import { qnT } from '../../i18n/lang.ts'
import { qwTrack, redraw } from '../../shell/ports.ts'
import { appToast } from '../../shell/toast.ts'
import { recCalls } from '../ports.ts'
import { Known } from './duplicates.ts'
import { completed } from './lacking.ts'
import { isOpen, type MarkedRow } from './questions.ts'
import { timeBasis } from './time_basis.ts'

export interface Committed {
  added: number
  skipped: number
  failed: number
  /** Charts that were there and got what they lacked. */
  completed: number
  /** Charts that got another name, for theirs was taken or missing. */
  fixed: number
  /** Rows whose questions nobody has answered. */
  open: number
}

/** Adds the rows that can be imported at the end of the records. Undefined when the device could not store them. */
export function storeImported(source: ImportResult): Committed | undefined {
  const { kind, rows } = source
  const failed = rows.filter(({ lv }) => lv === 'err').length
  const stored = store(kind, there => {
    const now = Date.now()
    const taken = new Set([...there, ...ppGetTrash()].map(({ id }) => id))
    const known = new Known(there)
    const added: ChartRecord[] = []
    rows.forEach((row: MarkedRow, i) => {
      const { rec } = row
      if (!rec || row.out || isOpen(row) || known.repeats(rec)) return
      const id = freeId(`c${now + i}`, taken)
      taken.add(id)
      const notes = rec.notes && { notes: { ...rec.notes, at: now } }
      added.push({
        ...rec,
        ...notes,
        ...timeBasis(row, row.of ?? source),
        name: ppNameTidy(rec.name),
        id,
        updatedAt: now,
        rev: 1,
      })
    })
    return added
  })
  if (!stored) return undefined
  const { added, fixed } = stored
  const more = complete(rows, kind)
  const skipped = rows.length - failed - added - more
  const open = rows.filter(isOpen).length
  appToast(
    qnT(
      `导入 ${added} 条 · ${more ? `补全 ${more} 条 · ` : ''}跳过 ${skipped} 条 · 失败 ${failed} 条${fixed ? `（已整理 ${fixed} 条未命名或重名）` : ''}`,
      `Imported ${added} · ${more ? `Completed ${more} · ` : ''}Skipped ${skipped} · Failed ${failed}${fixed ? ` (${fixed} names tidied)` : ''}`,
    ),
    3000,
  )
  return { added, completed: more, skipped, failed, fixed, open }
}

/** Gives charts that are there what the rows have of them and they lack. Answers for how many rows. */
function complete(rows: readonly MarkedRow[], kind: string): number {
  const lacking = rows.filter(row => row.completes)
  if (!lacking.length) return 0
  guard('change log', () => writes.ctx({ act: 'import', src: 'import', sub: kind }))
  const outcome = changeRecords(new Set(lacking.map(row => row.completes!)), old => {
    const own = lacking.filter(row => row.completes === old.id)
    return own.reduce((record, row) => completed(record, row) ?? record, old)
  })
  if (outcome !== 'stored') {
    guard('change log', () => writes.ctx())
    return 0
  }
  redrawRecords()
  return lacking.length
}

/** An id that a backup may bring. */
const ID = /^[A-Za-z0-9_-]{1,40}$/

/** The charts of a backup that are not here yet, as they were, and how many of its entries are none or are here. */
export function newFromBackup(
  list: readonly unknown[],
  there: readonly Readonly<ChartRecord>[],
): { records: ChartRecord[]; skipped: number } {
  const ids = new Set<unknown>(there.map(({ id }) => id))
  const records = list.filter((entry): entry is ChartRecord => {
    const id = (entry as ChartRecord | null)?.id
    if (typeof id !== 'string' || !ID.test(id) || ids.has(id)) return false
    ids.add(id)
    return true
  })
  return { records, skipped: list.length - records.length }
}

/** Adds the charts of a backup at the end of the records. False when the device could not store them. */
export function commitBackup(list: readonly unknown[]): boolean {
  let skipped = list.length
  const stored = store('json', there => {
    const found = newFromBackup(list, there)
    skipped = found.skipped
    return found.records.map(record => ({ ...record }))
  })
  if (!stored) return false
  const { added, fixed } = stored
  appToast(
    qnT(
      `导入完成：新增 ${added} 条${skipped ? `，跳过重复 ${skipped} 条` : ''}${fixed ? `，已整理 ${fixed} 条未命名或重名的记录` : ''}`,
      `Import done: ${added} added${skipped ? `, ${skipped} duplicate${skipped === 1 ? '' : 's'} skipped` : ''}${fixed ? `, ${fixed} unnamed or duplicate name${fixed === 1 ? '' : 's'} tidied` : ''}`,
    ),
    3000,
  )
  return true
}

/** Stores new charts under names of their own. Counts what is there afterwards; undefined when the device refused. */
function store(
  kind: string,
  make: (there: readonly ChartRecord[]) => ChartRecord[],
): { added: number; fixed: number } | undefined {
  let made: ChartRecord[] = []
  let fixed = 0
  guard('change log', () => writes.ctx({ act: 'import', src: 'import', sub: kind }))
  const outcome = putBack(there => {
    const nameFor = nameGiver(there)
    made = make(there)
    for (const record of made) {
      const name = nameFor(record.name)
      // blanks alone make no other name
      if (name === ppNameTidy(record.name)) continue
      record.name = name
      // a chart of a backup may be in the cloud, too, under its old name
      if (kind === 'json') Object.assign(record, { rev: (record.rev ?? 0) + 1, updatedAt: Date.now() })
      fixed++
    }
    return made
  }, true)
  if (outcome !== 'stored') guard('change log', () => writes.ctx())
  if (outcome === 'refused') return undefined
  redrawRecords()
  // whoever imports wants to see what has come; the rows that were in view may be hundreds further down now
  recCalls.renderAnew()
  redraw.renderPaipanRecent()
  guard('usage', () => qwTrack.feature(`import_${kind}`))
  const ids = new Set(made.map(({ id }) => id))
  return { added: ppSeeRecords().filter(({ id }) => ids.has(id)).length, fixed }
}
