/** Where a labelled text names somebody. */
import { isRole } from '../../src/archive/import/who.ts'

export type Place = [from: number, to: number]

/** Whether a label has no name to look for: none is given, or 妈妈 stands for one. */
export const isNameless = (name: string) => !name || name === '*' || isRole(name)

const isLetter = (char: string) => /^[a-z]$/i.test(char)

export function namePlaces(text: string, name: string): Place[] {
  if (!name || name === '*') return []
  const places: Place[] = []
  for (let from = text.indexOf(name); from >= 0; from = text.indexOf(name, from + 1)) {
    const to = from + name.length
    // Al is no part of Alice
    const isCut = name.charCodeAt(0) < 128 && (isLetter(text.charAt(from - 1)) || isLetter(text.charAt(to)))
    if (!isCut) places.push([from, to])
  }
  if (places.length) return places
  const small = text.toLowerCase().indexOf(name.toLowerCase())
  if (small >= 0) return [[small, small + name.length]]
  // 姓凌名志刚
  for (const surname of /^[\u4e00-\u9fff]{2,4}$/.test(name) ? [1, 2] : []) {
    const given = name.slice(surname)
    const from = given && text.includes(`姓${name.slice(0, surname)}`) ? text.indexOf(given) : -1
    if (from >= 0) return [[from, from + given.length]]
  }
  return []
}
