/**
 * Finds the names of those whose births a text tells. Nobody can write rules for all that people write around a name, so
 * this reader has learned it from texts with known names (`tools/make_name_model.ts`). It goes token by token, and weighs
 * all ways to read the text against each other.
 */
import { hasSurname } from './called.ts'
import { WEIGHTS } from './name_reader.data.ts'
import { TAKEN } from './taking.ts'
import { remembered } from './texts.ts'
import { type Mark, marksIn } from './who.ts'

/** A Chinese character, a Latin word, a number, a sign, or a date that was taken out. */
interface Token {
  from: number
  to: number
  /** A number for what it says, and one for what kind of token it is. */
  word: number
  kind: number
  /** It begins like a Chinese name. */
  surname: number
  /** Where it stands among its like; what is before and behind all of them. */
  run: number
  before: number
  behind: number
  /** Signs and dates are no part of a name. */
  isWord: boolean
  /** The text has the same word once more, with the same one behind it. */
  isRepeated: boolean
}

const TOKEN = new RegExp(
  `${TAKEN}+|[\\u3400-\\u9fff]|\\p{Script=Latin}(?:['’-]?[\\p{Script=Latin}\\p{M}]+)*|\\d+|\\S`,
  'gu',
)

function kindOf(word: string): string {
  if (word.startsWith(TAKEN)) return 'date'
  if (/^[\u3400-\u9fff]/.test(word)) return 'han'
  if (/^\d/.test(word)) return `${Math.min(word.length, 4)}`
  if (!/^\p{Script=Latin}/u.test(word)) return word
  return /^\p{Lu}{2,}$/u.test(word) ? 'CAPITALS' : /^\p{Lu}/u.test(word) ? 'Capital' : 'small'
}

/** One number for several, which hardly any others share. */
function joined(parts: readonly number[]): number {
  let sum = 0x811c9dc5
  for (const part of parts) sum = Math.imul(sum ^ part, 0x01000193) ^ (sum >>> 13)
  return sum
}
const numberOf = (text: string) => joined(Array.from(text, char => char.codePointAt(0)!))

/** The tokens of a text without its dates and times; `marks` are its words for persons. */
function tokensOf(text: string, marks: readonly Mark[]): Token[] {
  const tokens: Token[] = []
  const kinds: string[] = []
  let next = 0
  TOKEN.lastIndex = 0
  for (let match = TOKEN.exec(text); match; match = TOKEN.exec(text)) {
    const [word] = match
    const from = match.index
    while (marks[next] && marks[next]!.to <= from) next++
    const mark = marks[next]
    const kind = kindOf(word) + (mark && mark.from <= from ? mark.kind : '')
    const isApart = from > (tokens[tokens.length - 1]?.to ?? 0)
    kinds.push(kind)
    tokens.push({
      ...{ from, to: from + word.length },
      word: numberOf(/^[\d\ue000]/.test(word) ? kind : word.toLowerCase()),
      kind: numberOf(isApart ? `_${kind}` : kind),
      surname: hasSurname(word) ? 1 : 0,
      ...{ run: 0, before: -1, behind: -1 },
      isWord: /^[\p{L}·]/u.test(word),
      isRepeated: false,
    })
  }
  const pairs = new Map<number, Token>()
  tokens.forEach((token, i) => {
    const pair = joined([token.word, tokens[i + 1]?.word ?? 0])
    const same = pairs.get(pair)
    if (same) same.isRepeated = token.isRepeated = true
    else pairs.set(pair, token)
  })
  // 林一凡, Lim Kok Wai
  const goesOn = (i: number) =>
    kinds[i] === kinds[i - 1] &&
    (kinds[i]!.startsWith('han') ? tokens[i]!.from === tokens[i - 1]!.to : kinds[i] === 'Capital')
  for (let start = 0, end = 1; start < tokens.length; start = end++) {
    while (end < tokens.length && goesOn(end)) end++
    for (let i = start; i < end; i++) {
      const token = tokens[i]!
      token.run = joined([Math.min(i - start, 5), Math.min(end - 1 - i, 5), token.kind, tokens[start]!.surname])
      token.before = start - 1
      token.behind = end
    }
  }
  return tokens
}

const NONE: Token = {
  ...{ from: 0, to: 0, word: 0, kind: 0, surname: 0, run: 0, before: -1, behind: -1, isWord: false, isRepeated: false },
}
/** So many keys there are. */
const KEYS = 1 << 20

/** What can be said of a token and its neighbours, each as a key that may have a weight. */
function keysOf(tokens: readonly Token[], i: number): number[] {
  const at = (place: number) => tokens[place] ?? NONE
  const one = at(i)
  if (!one.isWord) return []
  const { word, kind, run, surname } = one
  const [last, last2, next, next2, next3] = [at(i - 1), at(i - 2), at(i + 1), at(i + 2), at(i + 3)]
  const [before, behind] = [at(one.before), at(one.behind)]
  const [before2, behind2] = [at(one.before - 1), at(one.behind + 1)]
  return [
    ...[[], [word], [last.word], [next.word], [last2.word], [next2.word], [last.word, word], [word, next.word]],
    ...[
      [last.kind, kind, next.kind],
      [last2.kind, last.kind, kind, next.kind, next2.kind],
    ],
    ...[
      [last.kind, kind, next.kind, next2.kind, next3.kind, surname],
      [last.word, kind, surname],
    ],
    ...[[run], [word, run], [run, last.surname, last2.surname]],
    [word === next.word ? 1 : 0, word === last.word ? 1 : 0, run],
    ...[
      [before.word, run],
      [behind.word, run],
      [before.kind, behind.kind, run],
    ],
    // 林一凡,女: what stands beyond the signs
    ...[
      [before2.kind, before.kind, run],
      [behind.kind, behind2.kind, run],
      [before.kind, behind.kind, behind2.kind, run],
      [before2.word, before.kind, run],
      [behind2.word, behind.kind, run],
    ],
    [one.isRepeated ? 1 : 0, run],
  ].map((parts, form) => (joined([form, ...parts]) >>> 0) % KEYS)
}

/** For keys what they say for a token that begins a name, and for one that goes on with it. */
export interface Weights {
  places: ReadonlyMap<number, number>
  begins: Float32Array
  goesOn: Float32Array
}

/**
 * The weights as they are kept, all signs being digits: how far each key is from the last one, with the highest digit
 * for a part of a long way, and then two weights in steps.
 */
export const FORM = { sign: 35, signs: 90, step: 0.12 }
let known: Weights | undefined
function learned(): Weights {
  const digit = (at: number) => WEIGHTS.charCodeAt(at) - FORM.sign
  const weight = (at: number) => (digit(at) - FORM.signs / 2) * FORM.step
  const places = new Map<number, number>()
  const [begins, goesOn]: number[][] = [[], []]
  let key = 0
  for (let at = 0; at < WEIGHTS.length; at += 3) {
    while (digit(at) === FORM.signs - 1) key += digit(at++)
    key += digit(at)
    places.set(key, places.size)
    begins!.push(weight(at + 1))
    goesOn!.push(weight(at + 2))
  }
  return { places, begins: Float32Array.from(begins!), goesOn: Float32Array.from(goesOn!) }
}

/** The logarithm of the sum of two numbers of which the logarithms are given. */
const plus = (a: number, b: number) => Math.max(a, b) + Math.log1p(Math.exp(-Math.abs(a - b)))
const NEVER = -1e6

/** For each token how likely it begins a name, and how likely it goes on with one. */
export interface Chances {
  begins: number[]
  goesOn: number[]
}

export function chancesOf(keys: readonly (readonly number[])[], { places, begins, goesOn }: Weights): Chances {
  const own = keys.map(list => {
    if (!list.length) return { begin: NEVER, more: NEVER }
    let [begin, more] = [0, 0]
    for (const key of list) {
      const place = places.get(key)
      if (place === undefined) continue
      begin += begins[place]!
      more += goesOn[place]!
    }
    return { begin, more }
  })
  // all ways to read what stands before a token, and those that end within a name
  let [all, within] = [0, NEVER]
  const before = own.map(({ begin, more }) => {
    const ways = { all, within }
    within = plus(begin + all, more + within)
    all = plus(all, within)
    return ways
  })
  // all ways to read what stands behind it, when it is part of a name and when it is not
  let [inside, outside] = [0, 0]
  const behind = own.map(() => 0)
  for (let i = own.length - 1; i >= 0; i--) {
    behind[i] = inside
    const { begin, more } = own[i]!
    outside = plus(outside, begin + inside)
    inside = plus(outside, more + inside)
  }
  return {
    begins: own.map(({ begin }, i) => Math.exp(before[i]!.all + begin + behind[i]! - all)),
    goesOn: own.map(({ more }, i) => Math.exp(before[i]!.within + more + behind[i]! - all)),
  }
}

/** The places of a text's tokens, and their keys. */
export function tokensWithKeys(text: string) {
  const tokens = tokensOf(text, marksIn(text).marks)
  return { tokens, keys: tokens.map((_, i) => keysOf(tokens, i)) }
}

export interface Named {
  from: number
  to: number
  /** How likely it is a name, from 0 to 1. */
  sure: number
}

export interface NameReading {
  /** What may be a name, in the order of the text. */
  names: Named[]
  /** How likely any other part of the text is one. */
  sureOf(from: number, to: number): number
}

/** Less likely names are none. */
const LIKELY = 0.05

/** The names in a text without its dates and times. */
export const readNames = remembered((text: string): NameReading => {
  known ??= learned()
  const { tokens, keys } = tokensWithKeys(text)
  const { begins, goesOn } = chancesOf(keys, known)
  const sure = (first: number, last: number) =>
    Math.min(begins[first]!, ...goesOn.slice(first + 1, last + 1), 1 - (goesOn[last + 1] ?? 0))
  const names: Named[] = []
  for (let first = 0; first < tokens.length; first++) {
    if (begins[first]! < LIKELY) continue
    let last = first
    while ((goesOn[last + 1] ?? 0) > begins[first]! / 2) last++
    names.push({ from: tokens[first]!.from, to: tokens[last]!.to, sure: sure(first, last) })
    first = last
  }
  return {
    names,
    sureOf(from, to) {
      const first = tokens.findIndex(token => token.from === from)
      const last = tokens.findIndex(token => token.to === to)
      return first < 0 || last < first ? 0 : sure(first, last)
    },
  }
})
