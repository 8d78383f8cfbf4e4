/** Numbers that English texts spell out, as digits: the fourth lunar month, two thousand and two. */

const ONES = ['first', 'second', 'third', 'fourth', 'fifth', 'sixth', 'seventh', 'eighth', 'ninth']
const TEENS = ['tenth', 'eleventh', 'twelfth', 'thirteenth', 'fourteenth', 'fifteenth', 'sixteenth', 'seventeenth']
/**
 * The order is the value: a word's place plus one is its day, so "twenty-first" at place 20 gives
 * 21.
 */
const DAYS = [
  ...[...ONES, ...TEENS, 'eighteenth', 'nineteenth', 'twentieth'],
  ...[...ONES.map(one => `twenty-${one}`), 'thirtieth', 'thirty-first'],
]
const TEEN = ['thir', 'four', 'fif', 'six', 'seven', 'eigh', 'nine'].map(word => `${word}teen`)
const UNITS = ['one', 'two', 'three', 'four', 'five', 'six', 'seven', 'eight', 'nine', 'ten', 'eleven', 'twelve']
const TENS = ['twenty', 'thirty', 'forty', 'fifty', 'sixty', 'seventy', 'eighty', 'ninety']

/**
 * Alternation takes the first branch that fits, so without this order "six" would match the start
 * of "sixteen".
 */
const longest = (words: readonly string[]) => [...words].sort((a, b) => b.length - a.length).join('|')
const MONTH = 'jan|feb|mar|apr|may|jun|jul|aug|sep|oct|nov|dec'
/**
 * The word must be followed by one of these, so "first child" keeps its word.
 */
const DAY = new RegExp(`\\b(${longest(DAYS).replace(/-/g, '[ -]?')})(?=,? (?:of|day|lunar|month|moon|${MONTH}))`, 'gi')
const BEHIND_MONTH = new RegExp(
  `\\b((?:${MONTH})[a-z]*\\.? (?:the )?)(${longest(DAYS).replace(/-/g, '[ -]?')})\\b`,
  'gi',
)
const YEAR = new RegExp(
  `\\b(?:two thousand(?: and)?(?: (${longest(UNITS)}))?|nineteen (?:hundred and )?(${TENS.join('|')})[ -]?(${longest(UNITS.slice(0, 9))})?)\\b`,
  'gi',
)

/** The words for one to fifty-nine, as minutes are told. */
export const MINUTE_WORDS = `(?:${TENS.slice(0, 4).join('|')})(?:[ -](?:${longest(UNITS.slice(0, 9))}))?|${longest([...UNITS, ...TEEN])}`
/**
 * "forty-five" gives (2 + 2) * 10 + 5 = 45; "twelve" has no tens, so its factor is 0 and the unit
 * alone counts.
 */
export function minuteOf(words: string): number {
  const [tens = '', one = ''] = words.toLowerCase().split(/[ -]/)
  // TEEN must follow UNITS directly, so that "thirteen" at place 12 gives 13.
  const unit = [...UNITS, ...TEEN].indexOf(one || tens) + 1
  return (TENS.indexOf(tens) + 2) * (TENS.includes(tens) ? 10 : 0) + (one || !TENS.includes(tens) ? unit : 0)
}

/** The text with digits for such words, each with as many blanks as it takes to keep all places. */
export function inDigits(text: string): string {
  // Every form below needs one of these words, so a new form may need its word here too.
  if (!/(?:th|first|second|third|thousand|nineteen)\b/i.test(text)) return text
  const ordinal = (word: string) => {
    // "Twenty first" and "twentyfirst" both become "twenty-first", as DAYS spells it.
    const day = DAYS.indexOf(word.toLowerCase().replace(/^(twenty|thirty)[ -]?(?=[a-z])/, '$1-')) + 1
    // Days 4 to 20 take "th", others go by their last digit; blanks go in front, so "fourth"
    // becomes "   4th".
    return `${day}${['th', 'st', 'nd', 'rd'][day > 3 && day < 21 ? 0 : day % 10] ?? 'th'}`.padStart(word.length)
  }
  // A missing word gives -1 + 1 = 0, so "two thousand" stays 2000.
  const unit = (word = '') => UNITS.indexOf(word.toLowerCase()) + 1
  return text
    .replace(DAY, ordinal)
    .replace(BEHIND_MONTH, (_, month: string, day: string) => month + ordinal(day))
    .replace(YEAR, (all, after: string, tens: string, one: string) =>
      String(tens ? 1920 + TENS.indexOf(tens.toLowerCase()) * 10 + unit(one) : 2000 + unit(after)).padStart(all.length),
    )
}
