import type { UserRecord } from '../../src/cloud/user_fields.ts'

/** The column that keeps a field: `realName` is in `real_name`. */
export type Column<Field extends string> = Field extends `${infer First}${infer Rest}`
  ? `${First extends Lowercase<First> ? First : `_${Lowercase<First>}`}${Column<Rest>}`
  : ''

export function columnOf<Field extends string>(field: Field): Column<Field> {
  return field.replace(/[A-Z]/g, letter => `_${letter.toLowerCase()}`) as Column<Field>
}

/** What is made from other columns. */
type Derived = 'hasPassword' | 'regAt' | 'joinedAt'
type Time = 'created' | 'mailMktAt'
type Plain = Omit<UserRecord, Derived | Time>

/** A row of the table `users`: the fields of the record, JSON as text, and what its owner is not told. */
export type User = {
  [Field in keyof Plain as Column<Field>]: Plain[Field] extends string | number | boolean ? Plain[Field] : string | null
} & {
  created: number
  mail_mkt_at: number | null
  password: string | null
  blocked: boolean
  /** May ask the assistant while it is open to testers only. */
  ai_tester: boolean
  ai_suspended_until: number | null
}
