/** Lists of records: pages, sorting, filters, chosen fields. */
import type { RecordList } from '../../src/cloud/wire.ts'
import { refuse } from '../http/refusal.ts'
import type { Call } from '../http/route.ts'
import { timeText } from '../http/times.ts'
import { join, name, type Sql, sql } from '../store/sql.ts'
import { type Columns, readFilter } from './filter.ts'

const LONGEST_PAGE = 500

export interface Collection {
  table: string
  columns: Columns
}

/**
 * The page that the call asks for, of the records that `visible` lets the caller see; a `Row` has the fields that are asked
 * for.
 */
export async function listRecords<Row = Record<string, unknown>>(
  call: Pick<Call, 'store' | 'param'>,
  { table, columns }: Collection,
  visible: Sql,
): Promise<RecordList<Row>> {
  const { store, param } = call
  const page = whole(param('page'), 1)
  const perPage = Math.min(whole(param('perPage'), 30), LONGEST_PAGE)
  const filter = param('filter').trim()
  const where = filter ? sql`${visible} and ${readFilter(filter, columns)}` : visible
  const order = join([...sorting(param('sort'), columns), sql`id`], ', ')

  const fields = fieldsOf(call, columns)
  const read = join(
    [...fields.map(field => name(columns[field]!.column)), sql`count(*) over ()::int as total_items`],
    ', ',
  )
  const rows = await store.all<Record<string, unknown>>(
    sql`select ${read} from ${name(table)} where ${where} order by ${order} limit ${perPage} offset ${(page - 1) * perPage}`,
  )
  const counting =
    rows.length || page === 1
      ? rows[0]
      : await store.one<Record<string, unknown>>(
          sql`select count(*)::int as total_items from ${name(table)} where ${where}`,
        )
  const totalItems = Number(counting?.total_items ?? 0)
  const items = rows.map(row => readRow(row, columns, fields) as Row)
  return { page, perPage, totalPages: Math.ceil(totalItems / perPage), totalItems, items }
}

/** The fields that the call asks for; all when it names none. */
export function fieldsOf({ param }: Pick<Call, 'param'>, columns: Columns): string[] {
  const asked = param('fields') ? param('fields').split(',') : Object.keys(columns)
  // each once: a query with one name a thousand times over reads all of its rows as often
  return [...new Set(asked.map(field => field.trim()))].filter(field => Object.hasOwn(columns, field))
}

export function readRow(row: Record<string, unknown>, columns: Columns, fields = Object.keys(columns)) {
  const record: Record<string, unknown> = {}
  for (const field of fields) {
    const { column, type } = columns[field]!
    const value = row[column]
    if (type === 'beside') Object.assign(record, JSON.parse(String(value)))
    else if (type === 'json') record[field] = value === null ? null : JSON.parse(String(value))
    else record[field] = type === 'time' ? timeText(value as number) : value
  }
  return record
}

function sorting(sort: string, columns: Columns): Sql[] {
  return [...new Set(sort.split(','))].filter(Boolean).map(key => {
    const field = key.replace(/^[-+]/, '')
    if (!Object.hasOwn(columns, field)) throw refuse(400, 'bad_sort', '排序方式不对 · The sort field is not known')
    const column = name(columns[field]!.column)
    return key.startsWith('-') ? sql`${column} desc` : column
  })
}

function whole(text: string, missing: number): number {
  const value = Number(text || missing)
  return Number.isSafeInteger(value) && value > 0 && value < 1e6 ? value : missing
}
