/** Places in sentences that don't speak of a birth: We met in London, 在臺北唸書. Whether somebody was born there is asked. */
import type { DateAt } from './dates.ts'
import type { FoundPlace } from './shapes.ts'
import { TAKEN } from './taking.ts'
import type { Mark } from './who.ts'

/** A text of which something was read. All its forms are of the same length. */
export interface Spoken {
  /** With its line breaks. */
  plain: string
  /** Without dates and times. */
  untimed: string
  /** Without the words for persons, too. */
  rest: string
  marks: readonly Mark[]
  dates: readonly DateAt[]
  birth?: DateAt
}

/** What speaks of a birth beside its date. */
const OF_BIRTH = /(?:^|[^先学医男女])生(?![活意病])|籍|老家|出世|剖|顺产|\b(?:born|birth|raised|deliver)/i
/** What may stand before a birthplace: early morning in, near, the city is. */
const BESIDE =
  'a|also|and|at|both|city|downtown|early|evening|from|greater|hospital|in|is|local|morning|near|night|of|place|the|time|town'
/** Any other word tells what somebody does there, or is: we met in, a nurse in. */
const DONE_THERE = new RegExp(
  `(?:^|[^\\p{L}'’])(?!(?:${BESIDE})\\s)\\p{Ll}[\\p{L}'’]*\\s(?:.*\\s)?(?:in|at|near)\\s$`,
  'u',
)
/** 都在杭州, 坐标在杭州 */
const IS_THERE = /^(?:[都也就]|坐标|地[点址])?在$/
/** 西湖区, 市妇幼保健院 */
const PART_OF_PLACE = /^$|^[省市区县州]|[省市区县镇乡村路街院号人的]$|乡下$|^附近/
/** Hospitals and homes are birthplaces right behind the time: 8点生，在北京协和; 2:57 pm, at home in Denver. */
const BEHIND_TIME = new RegExp(`${TAKEN}(?:[\\s,]|左右|出?生的?|[男女]|\\b(?:(?:fe)?male|[mf])\\b)*$`, 'i')
const HOSPITAL = /^(?:协和|仁济|瑞金|华西|湘雅|红房子|和睦家|妇[幼产保婴])$/
const AT_HOME = /^ ?at home (?:in|near) $/
/** Longer sentences are not looked through. */
const NEAR = 80

/** The words before and behind a place that belong to it: in Chinese up to the next blank. */
const AROUND = {
  han: [/[\u4e00-\u9fff]*$/, /^[\u4e00-\u9fff]*\??/],
  latin: [/(?:[^,;:。!?()\n.]|\.(?!\s))*$/, /^(?:[^,;:。!?()\n.]|\.(?!\s|$))*\??/],
} as const

export function isAside(
  { plain, untimed, rest, marks, dates, birth }: Spoken,
  word: string,
  at: number,
  find: (name: string) => FoundPlace | undefined,
): boolean {
  const isHan = /[\u4e00-\u9fff]/.test(word)
  const [before, behind] = AROUND[isHan ? 'han' : 'latin']
  const front = before.exec(plain.slice(Math.max(0, at - NEAR), at))![0]
  const back = behind.exec(plain.slice(at + word.length, at + word.length + NEAR))![0]
  const from = at - front.length
  // 3 May 2001 may be the day on which somebody died
  const isLast = dates.filter(({ to }) => to <= from).pop() === birth
  const isBehindTime = isLast && BEHIND_TIME.test(untimed.slice(Math.max(0, from - NEAR), from))
  const isOfOther = dates.some(date => date !== birth && date.to >= from && date.from < at)
  const isTimed = untimed.slice(isHan ? Math.max(0, from - 1) : from, at).includes(TAKEN)
  if (OF_BIRTH.test(front + word + back) || (isTimed && !isOfOther)) return false
  const isAsked = /[?吗呢]$/.test(back) && /\p{L}/u.test(front)
  if (isAsked || /^ (?:is|was) /.test(back)) return true
  // behind a birth, 先生在東京 and his wife is from Toronto are said of others
  const isOther = ({ kind, from: start }: Mark) => kind === 'role' && start >= from && start < at
  const isOfAnother = () => marks.some(isOther) && marks.some(mark => mark.from < birth!.from)
  if (birth && from >= birth.to && isOfAnother()) return true
  if (!isHan) {
    // a sentence begins with a capital letter: Works in Paris
    const said = rest
      .slice(from, at)
      .replace(/^ ?\p{L}/u, first => (plain.charAt(from - 1) === '.' ? first.toLowerCase() : first))
    return DONE_THERE.test(said) && !(isBehindTime && AT_HOME.test(front + back))
  }
  const place = front.endsWith('在') && find(word)
  if (!place) return false
  const isWhole = (name: string) => {
    const found = find(name)
    return found?.place === place.place && found.dist === place.dist
  }
  let size = 2
  while (size < word.length && !isWhole(word.slice(0, size))) size++
  // 青岛·未婚
  const done = /^[\u4e00-\u9fff]*/.exec(word.slice(size) + back)![0]
  return !IS_THERE.test(front) || !(PART_OF_PLACE.test(done) || (isBehindTime && HOSPITAL.test(done)))
}
