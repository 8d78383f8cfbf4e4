/**
 * Simplified to traditional script. Most characters have one traditional form. Where there are several (发 is 發 or
 * 髮), the longest known word around the character decides.
 */

/**
 * Words by the form that a character takes in them: `{ 发髮: '头发 理发' }`. Under `_` stand words in which every
 * character takes its usual form; they keep others from being found across them.
 */
export type Words = Readonly<Record<string, string>>

export interface Tables {
  /** The traditional form of a character, as it stands alone. */
  readonly forms: ReadonlyMap<string, string>
  /** What a few characters become in running text, while they keep their form alone, as in a table's cell. */
  readonly running: ReadonlyMap<string, string>
  /** Of two words of one length that overlap, that of the earlier list decides. */
  readonly lists: readonly Words[]
}

interface Word {
  readonly text: string
  /** Where in the word the character stands. */
  readonly at: number
  readonly form: string
  readonly list: number
}

/** The words with one character, by the character that follows it in them, or precedes it at their end. */
interface Around {
  readonly next: Map<string, Word[]>
  readonly last: Map<string, Word[]>
}

export function converter({ forms, running, lists }: Tables): (text: string) => string {
  const usual = (char: string) => running.get(char) ?? forms.get(char) ?? char
  const known = wordsOf(lists, usual)

  function find(words: readonly Word[] | undefined, text: string, i: number): Word | undefined {
    return words?.find(word => {
      for (let k = 0; k < word.text.length; k++) {
        if (usual(text.charAt(i - word.at + k)) !== word.text.charAt(k)) return false
      }
      return true
    })
  }

  return text =>
    text.replace(/[\u4e00-\u9fff]/g, (char, i: number) => {
      const words = known(char)
      if (!words && !running.has(char)) return forms.get(char) ?? char
      const [before, after] = [text.charAt(i - 1), text.charAt(i + 1)]
      const a = find(words?.next.get(usual(after)), text, i)
      const b = find(words?.last.get(usual(before)), text, i)
      const word = a && b ? (order(a, b) > 0 ? b : a) : (a ?? b)
      return word?.form ?? (text.length > 1 ? usual(char) : (forms.get(char) ?? char))
    })
}

/** Answers the words with a character. They are read when it first occurs, for few texts have all of them. */
function wordsOf(lists: readonly Words[], usual: (char: string) => string): (char: string) => Around | undefined {
  const keys = new Map<string, string[]>()
  for (const key of new Set(lists.flatMap(Object.keys))) {
    if (key !== '_') keys.set(key.charAt(0), [...(keys.get(key.charAt(0)) ?? []), key])
  }
  const known = new Map<string, Around>()
  return char => {
    const itsKeys = keys.get(char)
    let around = known.get(char)
    if (around || !itsKeys) return around
    known.set(char, (around = { next: new Map(), last: new Map() }))
    const add = addTo(around, char, usual)
    lists.forEach((list, at) => {
      for (const key of itsKeys) for (const word of list[key]?.split(' ') ?? []) add(word, key.charAt(1), at)
      for (const word of list._?.match(new RegExp(`[^ ]*${char}[^ ]*`, 'g')) ?? []) add(word, usual(char), at)
    })
    for (const words of [...around.next.values(), ...around.last.values()]) words.sort(order)
    return around
  }
}

function addTo({ next, last }: Around, char: string, usual: (char: string) => string) {
  return (word: string, form: string, list: number) => {
    // in their usual forms, so that converted text finds the same words
    const text = Array.from(word, usual).join('')
    for (let at = word.indexOf(char); at >= 0; at = word.indexOf(char, at + 1)) {
      const [words, beside] = at < word.length - 1 ? [next, text.charAt(at + 1)] : [last, text.charAt(at - 1)]
      const others = words.get(beside)
      if (others) others.push({ text, at, form, list })
      else words.set(beside, [{ text, at, form, list }])
    }
  }
}

/** Longer words first, then those of the earlier list. */
function order(a: Word, b: Word): number {
  return b.text.length - a.text.length || a.list - b.list
}
