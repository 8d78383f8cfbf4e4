/**
 * SQL with values: sql`select * from users where id = ${id}`. A value travels beside the statement and never becomes
 * part of its text; only another piece of `sql` does.
 */
export class Sql {
  constructor(
    readonly parts: readonly string[],
    readonly values: readonly unknown[],
  ) {}

  /** The statement as the database takes it, with $1, $2 ... where the values belong. */
  get text(): string {
    return this.parts.reduce((text, part, i) => `${text}$${i}${part}`)
  }
}

export function sql(texts: TemplateStringsArray, ...given: unknown[]): Sql {
  const parts = [texts[0]!]
  const values: unknown[] = []
  given.forEach((value, i) => {
    if (value instanceof Sql) {
      parts[parts.length - 1] += value.parts[0]!
      parts.push(...value.parts.slice(1))
      values.push(...value.values)
      parts[parts.length - 1] += texts[i + 1]!
    } else {
      values.push(value)
      parts.push(texts[i + 1]!)
    }
  })
  return new Sql(parts, values)
}

/** The name of a table or column. Only for names that stand in this code. */
export function name(word: string): Sql {
  if (!/^[a-z_]+$/.test(word)) throw new Error(`not a name: ${word}`)
  return new Sql([`"${word}"`], [])
}

export function join(pieces: Sql[], by: ', ' | ' and ' | ' or '): Sql {
  return pieces.reduce((all, piece) => sql`${all}${new Sql([by], [])}${piece}`)
}

/** `set` of an update, or what stands after `values`: the columns with their values, in the same order. */
export function columns(row: Record<string, unknown>): { names: Sql; values: Sql; set: Sql } {
  const entries = Object.entries(row)
  return {
    names: join(
      entries.map(([key]) => name(key)),
      ', ',
    ),
    values: join(
      entries.map(([, value]) => sql`${value}`),
      ', ',
    ),
    set: join(
      entries.map(([key, value]) => sql`${name(key)} = ${value}`),
      ', ',
    ),
  }
}
