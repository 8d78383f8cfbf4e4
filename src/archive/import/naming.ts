/**
 * What somebody is called. Two readers look at the words about them: rules know how people are introduced, and the
 * reader that has learned names knows what is none. Where they differ and neither is sure, the user chooses.
 */
import { isNeverName, isNoName, withoutTitle } from './called.ts'
import type { NameReading } from './name_reader.ts'
import { isRole } from './who.ts'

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

/**
 * How sure the learned reader must be to decide alone, to speak against what was introduced as a name, to agree with the
 * rules, to be heard at all, and not to speak against a name.
 */
const SURE = 0.9
const QUITE = 0.5
const ENOUGH = 0.3
const LIKELY = 0.15
const HARDLY = 0.02

/** The name in a text; `isPlace` knows what is rather a place. */
export function namingOf(
  text: string,
  { names, sureOf }: NameReading,
  { name: told, isCalled }: Told,
  isPlace: (word: string) => boolean,
): Naming {
  const at = told ? text.indexOf(told) : -1
  const own = at < 0 ? 0 : sureOf(at, at + told.length)
  const [other] = names
    .map(one => ({ ...one, name: withoutTitle(text.slice(one.from, one.to)) }))
    .filter(({ name }) => name !== told && !isRole(name) && !isNeverName(name))
    // some are called 东方不亮
    .filter(({ name, sure }) => sure > QUITE || !((sure < ENOUGH && isNoName(name)) || isPlace(name)))
    .sort((a, b) => b.sure - a.sure)
  const isOther = !!other && other.sure > SURE
  // 大师晚上好 and 郗望 may both be names for all that one knows
  if (told && own > ENOUGH && own < SURE && other && other.sure > ENOUGH)
    return own > other.sure ? doubt(told, other.name) : doubt(other.name, told)
  if (told && own > ENOUGH) return { name: told }
  // 大名还没定
  if (told && isCalled && !(other && other.sure > QUITE)) return { name: told }
  if (other && isCalled) return doubt(other.name, told)
  if (isOther) return isPlace(other.name) ? doubt(other.name, told) : { name: other.name }
  if (own > HARDLY) return doubt(told, other && other.sure > LIKELY ? other.name : '')
  if (!other || other.sure < LIKELY) return {}
  return told ? doubt(other.name, '') : doubt('', other.name)
}
