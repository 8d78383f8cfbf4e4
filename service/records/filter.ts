/**
 * Filters of a record list: comparisons like `owner="x"`, `deleted = false` or `rev!=2`, joined by && and ||, with
 * parentheses. They are read into conditions with values; no text of a filter ever becomes SQL.
 */
import { refuse } from '../http/refusal.ts'
import { join, name, type Sql, sql } from '../store/sql.ts'

/**
 * The fields that a collection lets be read, compared and sorted by, each with its column. Of a column `beside`, which
 * holds a record as JSON, every key is a field of its own.
 */
export type Columns = Record<string, { column: string; type: 'text' | 'number' | 'flag' | 'time' | 'json' | 'beside' }>

const TOKEN = /\s*(?:(&&|\|\||!=|=|\(|\))|"((?:[^"\\]|\\.)*)"|'((?:[^'\\]|\\.)*)'|([\w.-]+))\s*/y
/** What a field is compared with; the others are not compared. */
const COMPARED: Record<string, string> = { text: 'string', number: 'number', flag: 'boolean' }
const DEEPEST = 20
const MOST = 200

type Value = string | number | boolean
interface Token {
  mark?: string
  word?: string
  value?: Value
}

export function readFilter(filter: string, columns: Columns): Sql {
  const tokens = split(filter)
  if (tokens.length > MOST) throw bad()
  let at = 0
  const take = (mark: string) => tokens[at]?.mark === mark && ++at > 0

  function either(depth: number): Sql {
    const parts = [both(depth)]
    while (take('||')) parts.push(both(depth))
    return parts.length > 1 ? sql`(${join(parts, ' or ')})` : parts[0]!
  }
  function both(depth: number): Sql {
    const parts = [one(depth)]
    while (take('&&')) parts.push(one(depth))
    return parts.length > 1 ? sql`(${join(parts, ' and ')})` : parts[0]!
  }
  function one(depth: number): Sql {
    if (depth > DEEPEST) throw bad()
    if (take('(')) {
      const inner = either(depth + 1)
      if (!take(')')) throw bad()
      return inner
    }
    const word = tokens[at++]?.word
    const field = word !== undefined && Object.hasOwn(columns, word) ? columns[word] : undefined
    const differs = take('!=')
    if (!field || (!differs && !take('='))) throw bad()
    const value = tokens[at++]?.value
    if (value === undefined || typeof value !== COMPARED[field.type]) throw bad()
    return differs ? sql`${name(field.column)} is distinct from ${value}` : sql`${name(field.column)} = ${value}`
  }

  const condition = either(0)
  if (at < tokens.length) throw bad()
  return condition
}

function split(filter: string): Token[] {
  const tokens: Token[] = []
  TOKEN.lastIndex = 0
  while (TOKEN.lastIndex < filter.length) {
    const found = TOKEN.exec(filter)
    if (!found) throw bad()
    const [, mark, double, single, word] = found
    const quoted = double ?? single
    if (mark) tokens.push({ mark })
    else if (quoted !== undefined) tokens.push({ value: quoted.replace(/\\(.)/gs, '$1') })
    else if (word === 'true' || word === 'false') tokens.push({ value: word === 'true' })
    else if (/^-?\d+(\.\d+)?$/.test(word!)) tokens.push({ value: Number(word) })
    else tokens.push({ word: word! })
  }
  return tokens
}

const bad = () => refuse(400, 'bad_filter', '筛选条件不对 · The filter is not valid')
