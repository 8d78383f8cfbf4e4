/** Simplified to traditional script, loaded on traditional pages only. */
import { S2T_PAIRS } from './characters.data.ts'
import { converter } from './convert.ts'
import { OWN_WORDS, PAGE_WORDS, RUNNING, S2T_PHRASES } from './phrases.ts'
import { WORD_LISTS } from './words.data.ts'

function pairsOf(text: string): Map<string, string> {
  return new Map((text.match(/../g) ?? []).map((pair): [string, string] => [pair.charAt(0), pair.charAt(1)]))
}

/** One traditional character for each simplified one; no traditional one is simplified elsewhere. */
export const S2T_MAP: ReadonlyMap<string, string> = pairsOf(S2T_PAIRS)

const running = pairsOf(RUNNING)
const lists = [OWN_WORDS, ...WORD_LISTS]
const convert = converter({ forms: S2T_MAP, running, lists })

function replacer(words: typeof S2T_PHRASES): (text: string) => string {
  const found = new Map(words)
  const any = new RegExp(Array.from(found.keys()).join('|'), 'g')
  return text => text.replace(any, word => found.get(word)!)
}

const withPhrases = replacer(S2T_PHRASES)
const withPageWords = replacer(PAGE_WORDS)

function inTraditional(text: string, words: typeof withPhrases): string {
  // the characters of a title may stand apart: 生 克
  if (/^(\S )+\S$/.test(text)) return Array.from(convert(words(text.replace(/ /g, '')))).join(' ')
  return convert(words(text))
}

/** The text in traditional script. Converting converted text changes nothing. */
export function toTraditional(text: string): string {
  return inTraditional(text, withPhrases)
}

/** A text of the interface in traditional script, in the words of those who read it. */
export function toTraditionalPage(text: string): string {
  return inTraditional(text, withPageWords)
}

/** The simplified characters that a traditional one may stand for: 鐘 and 鍾 are both 钟. */
export function simplifiedOf(): ReadonlyMap<string, string> {
  const map = new Map<string, string>()
  const add = (to: string, from: string) => {
    const others = map.get(to) ?? ''
    if (from !== to && !others.includes(from)) map.set(to, others + from)
  }
  S2T_MAP.forEach(add)
  running.forEach(add)
  for (const key of lists.flatMap(Object.keys)) add(key.charAt(1), key.charAt(0))
  return map
}
