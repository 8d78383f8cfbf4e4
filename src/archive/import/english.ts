/** Numbers that English texts spell out, as digits: the fourth lunar month, two thousand and two. */

const ONES = ['first', 'second', 'third', 'fourth', 'fifth', 'sixth', 'seventh', 'eighth', 'ninth']
const TEENS = ['tenth', 'eleventh', 'twelfth', 'thirteenth', 'fourteenth', 'fifteenth', 'sixteenth', 'seventeenth']
const DAYS = [
  ...[...ONES, ...TEENS, 'eighteenth', 'nineteenth', 'twentieth'],
  ...[...ONES.map(one => `twenty-${one}`), 'thirtieth', 'thirty-first'],
]
const UNITS = ['one', 'two', 'three', 'four', 'five', 'six', 'seven', 'eight', 'nine', 'ten', 'eleven', 'twelve']
const TENS = ['twenty', 'thirty', 'forty', 'fifty', 'sixty', 'seventy', 'eighty', 'ninety']

const longest = (words: readonly string[]) => [...words].sort((a, b) => b.length - a.length).join('|')
const MONTH = 'jan|feb|mar|apr|may|jun|jul|aug|sep|oct|nov|dec'
const DAY = new RegExp(`\\b(${longest(DAYS)})(?=,? (?:of|day|lunar|month|moon|${MONTH}))`, 'gi')
const YEAR = new RegExp(
  `\\b(?:two thousand(?: and)?(?: (${longest(UNITS)}))?|nineteen (${TENS.join('|')})[ -]?(${longest(UNITS.slice(0, 9))})?)\\b`,
  'gi',
)

/** The text with digits for such words, each with as many blanks as it takes to keep all places. */
export function inDigits(text: string): string {
  if (!/(?:th|first|second|third|thousand|nineteen)\b/i.test(text)) return text
  const unit = (word = '') => UNITS.indexOf(word.toLowerCase()) + 1
  return text
    .replace(DAY, word => {
      const day = DAYS.indexOf(word.toLowerCase()) + 1
      return `${day}${['th', 'st', 'nd', 'rd'][day > 3 && day < 21 ? 0 : day % 10] ?? 'th'}`.padStart(word.length)
    })
    .replace(YEAR, (all, after: string, tens: string, one: string) =>
      String(tens ? 1920 + TENS.indexOf(tens.toLowerCase()) * 10 + unit(one) : 2000 + unit(after)).padStart(all.length),
    )
}
