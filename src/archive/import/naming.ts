/**
 * What somebody is called. Two readers look at the words about them: rules know how people are introduced, and the
 * reader that has learned names knows what is none. Where they differ and neither is sure, the user chooses.
 */
import { isNoName, withoutTitle } from './called.ts'
import type { NameReading } from './name_reader.ts'

export interface Naming {
  name?: string
  /** What they may be called, the likeliest first; empty when perhaps nobody has said it. */
  names?: string[]
}

/** What the rules take for the name, and whether it was introduced as one. */
export interface Told {
  name: string
  isCalled?: boolean
}

const doubt = (...names: [string, ...string[]]): Naming => ({ name: names[0], names: Array.from(new Set(names)) })

/** How sure the learned reader must be to decide alone, to be heard, and not to speak against a name. */
const SURE = 0.9
const LIKELY = 0.3
const HARDLY = 0.02

/** The name in a text; `isPlace` knows what is rather a place. */
export function namingOf(
  text: string,
  { names, sureOf }: NameReading,
  { name: told, isCalled }: Told,
  isPlace: (word: string) => boolean,
): Naming {
  const at = told ? text.indexOf(told) : -1
  const sure = at < 0 ? 0 : sureOf(at, at + told.length)
  const [other] = names
    .map(one => ({ ...one, name: withoutTitle(text.slice(one.from, one.to)) }))
    .filter(one => one.name !== told && !isNoName(one.name) && (one.sure > SURE || !isPlace(one.name)))
    .sort((a, b) => b.sure - a.sure)
  const isOther = !!other && other.sure > SURE
  if (told && (sure > LIKELY || (isCalled && !isOther))) return { name: told }
  if (isOther) return isPlace(other.name) || isCalled ? doubt(other.name, told) : { name: other.name }
  if (sure > HARDLY) return doubt(told, other && other.sure > LIKELY ? other.name : '')
  if (!other || other.sure < LIKELY) return {}
  return told ? doubt(other.name, '') : doubt('', other.name)
}
