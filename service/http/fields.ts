/** Readers for the fields of a body. A field that does not fit is refused by name; what is not read is ignored. */
import { wrong } from './refusal.ts'

export type Field<T> = (value: unknown, name: string) => T
/** The readers for a body of type B. */
export type Fields<B> = { [K in keyof B]: Field<B[K]> }

const refused = (name: string) => wrong(name, 'invalid', `${name} 不对 · ${name} is not valid`)

/** A text of at most so many characters; '' when it is missing. */
export function text(max: number): Field<string> {
  return (value, name) => {
    if (value === undefined || value === null) return ''
    if (typeof value !== 'string' || value.includes('\0')) throw refused(name)
    if (value.length > max) throw wrong(name, 'too_long', `${name} 太长了 · ${name} is too long`)
    return value
  }
}

/** A text on one line, without blanks around it or more than one between its words. */
export function line(max: number): Field<string> {
  const read = text(max * 4)
  return (value, name) => text(max)(read(value, name).replace(/\s+/g, ' ').trim(), name)
}

export const flag: Field<boolean> = (value, name) => {
  if (value !== undefined && typeof value !== 'boolean') throw refused(name)
  return value === true
}

/** A whole number from 0 on; 0 when it is missing. */
export const count: Field<number> = (value, name) => {
  if (value === undefined || value === null) return 0
  if (!Number.isSafeInteger(value) || Number(value) < 0) throw refused(name)
  return Number(value)
}

/** A record as JSON text, its keys in the order in which they were sent. */
export function json(maxBytes: number): Field<string | null> {
  return (value, name) => {
    if (value === undefined || value === null) return null
    if (typeof value !== 'object' || Array.isArray(value) || isDeep(value)) throw refused(name)
    const written = JSON.stringify(value)
    if (Buffer.byteLength(written) > maxBytes) throw wrong(name, 'size_limit', `${name} 太大了 · size_limit: ${name}`)
    return written
  }
}

/** Whether records and lists lie in each other so deep that writing them as JSON might fail. */
export function isDeep(value: unknown, levels = 50): boolean {
  if (typeof value !== 'object' || !value) return false
  return levels === 0 || Object.values(value).some(inner => isDeep(inner, levels - 1))
}

/** Give it a name outside of the route, else the route's body does not know the words. */
export function oneOf<const T extends string>(...words: T[]): Field<T> {
  return (value, name) => {
    const word = words.find(known => known === value)
    if (word === undefined) throw refused(name)
    return word
  }
}

/** A language of the app. */
export const language = oneOf('zh', 'tw', 'en')

export function readFields(fields: Fields<Record<string, unknown>>, body: Record<string, unknown>) {
  return Object.fromEntries(Object.entries(fields).map(([name, read]) => [name, read(body[name], name)]))
}
