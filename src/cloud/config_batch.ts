/**
 * One request for all configuration records. Each loader still asks for its own records; what the batch has is handed
 * out in their place, each key once and for a minute.
 */
import { asRecord } from '../base/storage.ts'

const RECORDS = '/api/collections/app_config/records?'
const KEY = '[a-z_]{1,24}'
const FILTER = new RegExp(`^key="${KEY}"( \\|\\| key="${KEY}")*$`)

export type ConfigRecord = Record<string, unknown>

/** The path that reads the records of these keys; `more` are further parameters. */
export function configPath(keys: readonly string[], perPage: number, more = ''): string {
  const filter = keys.map(key => `key="${key}"`).join(' || ')
  return `${RECORDS}perPage=${perPage}${more}&filter=${encodeURIComponent(filter)}`
}

interface Batch {
  /** Keys that nobody has asked for yet. */
  left: Set<string>
  at: number
  self: string
  records: Promise<ConfigRecord[] | null>
  /** The service had too much to do. */
  limited: boolean
}

let batch: Batch | undefined

/** What a read gets when the service has refused the batch: it must not ask either. */
export const RATE_LIMITED = Symbol('rate limited')

/** Starts a batch in the place of the one before; null when no key is one. `limited` is called when the service is busy. */
export function cfgBatchStart(
  given: readonly string[],
  read: (path: string) => Promise<unknown>,
  limited: () => void,
): Promise<ConfigRecord[] | null> | null {
  const keys = given.filter((key, i) => new RegExp(`^${KEY}$`).test(key) && given.indexOf(key) === i)
  if (!keys.length) return null
  const self = configPath(keys, 50)
  const started: Batch = { left: new Set(keys), at: Date.now(), self, records: Promise.resolve(null), limited: false }
  batch = started
  started.records = read(self).then(
    answer => {
      const { items } = asRecord(answer)
      return Array.isArray(items) ? items.map(asRecord) : null
    },
    error => {
      if (error.status !== 429) return null
      started.limited = true
      limited()
      return null
    },
  )
  return started.records
}

/**
 * Answers a read from the batch: null when it must go out, else a promise of the list, of `RATE_LIMITED`, or of null when
 * the batch turns out not to have it. The keys are taken at once, so that two reads of one turn never share them.
 */
export function cfgBatchAnswer(path: string): Promise<unknown> | null {
  const from = batch
  if (!from || path === from.self || Date.now() - from.at > 60_000) return null
  const query = parametersOf(path)
  const { perPage = '', filter = '', fields } = query ?? {}
  if (!query || !/^[1-9]\d*$/.test(perPage) || !FILTER.test(filter)) return null
  const names = fields?.split(',')
  if (names && !names.every(name => /^[a-z_]\w*$/i.test(name))) return null
  const keys = filter.split(' || ').map(clause => clause.slice(5, -1))
  if (!keys.every(key => from.left.has(key))) return null
  for (const key of keys) from.left.delete(key)
  return from.records.then(records => {
    if (!records) return from.limited ? RATE_LIMITED : null
    if (!keys.every(key => records.some(record => record.key === key))) return null
    const items = records.filter(record => keys.includes(String(record.key))).slice(0, Number(perPage))
    const copies = JSON.parse(JSON.stringify(items)) as ConfigRecord[]
    const shown = names ? copies.map(record => pick(record, names)) : copies
    return { page: 1, perPage: Number(perPage), totalPages: 1, totalItems: items.length, items: shown }
  })
}

/** The parameters of a read of configuration records; null when there are others, or one twice. */
function parametersOf(path: string): Partial<Record<string, string>> | null {
  if (!path.startsWith(RECORDS) || path.includes('#')) return null
  const found: Record<string, string> = {}
  for (const piece of path.slice(RECORDS.length).split('&')) {
    const [, name = '', value = ''] = /^(perPage|filter|fields)=(.*)$/.exec(piece) ?? []
    if (!name || name in found) return null
    try {
      found[name] = decodeURIComponent(value)
    } catch {
      return null
    }
  }
  return found
}

function pick(record: ConfigRecord, names: readonly string[]): ConfigRecord {
  return Object.fromEntries(names.filter(name => name in record).map(name => [name, record[name]]))
}
