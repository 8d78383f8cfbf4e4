/**
 * The rows that the cloud keeps of one collection. A row is only written over while it still has the version that the
 * caller knows, so that no device takes away what another has just sent.
 */
import { asRecord } from '../base/storage.ts'
import { QC } from '../cloud/client.ts'
import { ApiError, asApiError, ask } from '../cloud/request.ts'
import { signInMark } from '../cloud/session_changes.ts'
import type { ListQuery, RecordList, SyncedRow } from '../cloud/wire.ts'
import type { Known } from './marks.ts'
import { newer, type RowVersion, rowVersion, type Seen, same } from './versions.ts'

/** The new fields of a row, and the version that they make. */
export type Change = RowVersion & { deleted: boolean; data?: object | null; kind?: string }

export interface Write<Row extends SyncedRow> {
  cid: string
  /** The row as this device knows it. */
  row: RowHead<Row> | null
  change: Change
}

export const CHANGED = 'changed'

export const isRow = <Row extends SyncedRow>(answer: Row | string | ApiError): answer is Row =>
  typeof answer === 'object' && !(answer instanceof Error)

const PAGE = 200
const PAGES = 60
/** Without what they hold rows are small: the longest page that the service gives. */
const HEADS = 500
/** How many rows are named in one request. */
export const NAMED = 40
/** How many are written at a time. */
export const AT_ONCE = 6

/** A row, perhaps without what it holds. */
export type RowHead<Row extends SyncedRow = SyncedRow> = Omit<Row, 'owner' | 'data'> & Partial<Row>
const HEAD = 'id,cid,kind,rev,cupd,deleted'

/** A text as a filter takes it. */
export const quoted = (text: string) => `"${text.replace(/["\\]/g, '\\$&')}"`

export class Collection<Row extends SyncedRow> {
  readonly known: Known
  private readonly path: `/api/collections/${'charts' | 'combos'}/records`
  private readonly seenOf: (row: Row) => Seen

  constructor(name: 'charts' | 'combos', known: Known, seenOf: (row: Row) => Seen) {
    this.path = `/api/collections/${name}/records`
    this.known = known
    this.seenOf = seenOf
  }

  /** Whether this device has seen what a row holds, or has sent it. A late answer can be older than what was seen since. */
  knows(row: RowHead<Row>): boolean {
    const there = rowVersion(row)
    const seen = this.known.seen(row.cid)
    return (seen !== null && !newer(there, seen)) || this.known.sent(row.cid).some(version => same(version, there))
  }

  private async list(query: ListQuery, more = ''): Promise<Row[]> {
    const filter = `owner=${quoted(QC.user()?.id ?? '')}${more}`
    const answer = (await ask(`GET ${this.path}`, { ...query, filter })) as unknown as Partial<RecordList<Row>> | null
    // taken for an empty list, any other answer would say that everything was deleted
    if (!Array.isArray(answer?.items)) throw new ApiError('同步没有完成，请稍后再试', { data: answer })
    return answer.items
  }

  private async all(query: ListQuery & { perPage: number }, more?: string): Promise<Row[]> {
    const rows: Row[] = []
    for (let page = 1; page <= PAGES; page++) {
      // in an order that no change of a row touches: else one could slip from one page to another, unseen
      const items = await this.list({ ...query, sort: 'cid', page }, more)
      rows.push(...items)
      if (items.length < query.perPage) break
    }
    return rows
  }

  /** All rows, deleted ones too. What they hold is left out, unless this device knows none of them. */
  async pullHeads(): Promise<RowHead<Row>[]> {
    const asked = signInMark()
    const { seen } = this.known.snapshot()
    const rows = await this.all(seen.size ? { perPage: HEADS, fields: HEAD } : { perPage: PAGE })
    const there = new Set(rows.map(({ cid }) => cid))
    // somebody may have emptied the cloud
    if (asked === signInMark()) this.known.forget([...seen.keys()].filter(id => !there.has(id)))
    return rows
  }

  /** These rows with what they hold, as they are now. */
  async pullWhole(heads: readonly RowHead<Row>[]): Promise<Row[]> {
    const isWhole = (row: RowHead<Row>): row is Row => row.data !== undefined
    const missing = heads.filter(row => !isWhole(row)).map(({ cid }) => cid)
    return [...heads.filter(isWhole), ...(await this.rowsOf(missing))]
  }

  /** What there is of these charts, without what it holds. */
  headsOf(cids: readonly string[]): Promise<RowHead<Row>[]> {
    return this.rowsOf(cids, { fields: HEAD })
  }

  /** What there is of these charts. */
  async rowsOf(cids: readonly string[], query: ListQuery = {}): Promise<Row[]> {
    const rows: Row[] = []
    for (let i = 0; i < cids.length; i += NAMED) {
      const names = cids.slice(i, i + NAMED).map(cid => `cid=${quoted(cid)}`)
      rows.push(...(await this.list({ perPage: PAGE, ...query }, ` && (${names.join(' || ')})`)))
    }
    return rows
  }

  /** All rows that were deleted. */
  listDeleted(): Promise<Row[]> {
    return this.all({ perPage: PAGE }, ' && deleted=true')
  }

  /**
   * Writes rows, all at the same time; where there is none a new one is made. Each answer is the row as it is now, `changed`
   * when another device was there first, or what went wrong.
   */
  async send(writes: readonly Write<Row>[]): Promise<(Row | typeof CHANGED | ApiError)[]> {
    const asked = signInMark()
    this.known.noteSent(writes.map(({ cid, row, change }) => [cid, this.seenOf({ cid, ...row, ...change } as Row)]))
    const send = ({ cid, row, change }: Write<Row>) => this.write(cid, row, change).catch((error: ApiError) => error)
    const answers = await Promise.all(writes.map(send))
    if (asked === signInMark()) this.known.noteSeen(answers.filter(isRow).map(row => [row.cid, this.seenOf(row)]))
    return answers
  }

  private async write(cid: string, row: RowHead<Row> | null, change: Change): Promise<Row | typeof CHANGED> {
    const body = { owner: QC.user()?.id, ...change }
    if (!row) return this.create({ ...body, cid })
    let was = rowVersion(row)
    for (;;) {
      try {
        const query = { was: `${was.rev},${was.cupd}`, fields: HEAD }
        const answer = await ask(`PATCH ${this.path}/:id`, { ...body, id: row.id } as never, { query })
        return { ...row, ...body, ...asRecord(answer) } as Row
      } catch (error) {
        const { status, data } = asApiError(error)
        if (status !== 409) throw error
        const now = rowVersion(asRecord(data).data)
        // an earlier attempt has arrived after all
        if (same(now, change)) return { ...row, ...change } as Row
        const mine = this.known.sent(cid).some(version => same(version, now))
        if (!mine || !newer(change, now)) return CHANGED
        was = now
      }
    }
  }

  private async create(body: object): Promise<Row | typeof CHANGED> {
    try {
      // what was sent need not come back
      return {
        ...body,
        ...asRecord(await ask(`POST ${this.path}`, body, { query: { fields: HEAD } })),
      } as unknown as Row
    } catch (error) {
      const cid = asRecord(asRecord(asRecord(asApiError(error).data).data).cid)
      if (cid.code === 'validation_not_unique') return CHANGED
      throw error
    }
  }
}
