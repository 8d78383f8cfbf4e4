/** Years of birth that are told without their number: by an age with its animal sign, 今年35岁，属马, or of a baby, 刚满月. */
import { isHead } from './chat.ts'
import { type DateAt, datesIn, plainText } from './dates.ts'
import { lineOf } from './lines.ts'
import { cnNum } from './numerals.ts'
import { ANIMALS, IN_ENGLISH, isOfYear } from './pillars.ts'
import { thisYear } from './row_birth.ts'
import { type Fold, LUNAR } from './texts.ts'
import { marksIn } from './who.ts'

const AGE =
  '(?:(?:今年|现在|刚刚?|已经|快|满|都|虚岁|周岁|了|[是有])\\s?){0,4}(\\d{1,2}|[二三四五六七八九]?十[一二三四五六七八九]?)'
const SIGN = `属(?:相|的)?(?:是|为)?[\\s:]?([${ANIMALS}])的?`
const BETWEEN = '[\\s,、;。.(的人]{0,3}(?:我|他|她|也|是){0,2}'
/** The age stands in front, or behind: 35岁，属马; 属马，今年35. */
const FORMS = [
  new RegExp(`()${AGE}(?:周?岁了?|了?(?=[\\s,、]{0,2}属))(?=${BETWEEN}${SIGN})`, 'g'),
  new RegExp(`(${SIGN}${BETWEEN})${AGE}(?:周?岁了?|了?(?=$|[\\s,;。)]))`, 'g'),
  new RegExp(
    `()(?:aged? )?(\\d{1,2})(?:[\\s-]years?[\\s-]old| yo)?(?=[\\s,]{1,3}(?:born in )?(?:the )?year of the (${IN_ENGLISH.join('|')})(?![a-z]))`,
    'gi',
  ),
]

/** The last year of an animal that fits an age, as people count it: from the birthday, or with the year of birth as the first. */
function yearOf(age: number, animal: string, now: number): number | undefined {
  return [0, -1, 1, 2].map(by => now - age + by).find(year => isOfYear(animal, year))
}

/** Somebody who was born but now. */
const BABY = /满月|刚(?:刚)?(?:出生|生[下了的])|新生儿|百[天日]宴?|出生\d+天|newborn|(?:days|weeks) old/i

/** 今年31岁 beside a birthday without its year; 大3岁 is said of two. */
const OWN_AGE = /(?:^|[^\d大小差长几])(\d{1,2})\s?(?:周?岁(?![时那就的生])|years?[ -]old|yo\b)/i

export interface Aged {
  text: string
  /** The years that stand in it now. */
  years: number[]
  /** What they were told by. */
  by: 'sign' | 'baby' | 'age' | 'today'
}

const BORN = '(?:出生|降生|剖|[^先医学女男考]生(?![日意病活气辰肖]))'
/** 昨天晚上八点生的, arrived this morning; 昨天我妈说 is followed by no birth of that day. */
const JUST_BORN: readonly [RegExp, daysAgo: number, part: string][] = [
  [new RegExp(`今[天日早晨](?=[^。;!?\\n说问讲查记]{0,16}?${BORN})`), 0, ''],
  [new RegExp(`昨[天日晚夜](?=[^。;!?\\n说问讲查记]{0,16}?${BORN})`), 1, ''],
  [new RegExp(`前天(?=[^。;!?\\n说问讲查记]{0,16}?${BORN})`), 2, ''],
  [/((?:born|arrived|came) (?:[a-z]+ ){0,3}?)(?:today|this morning)/i, 0, ''],
  [/((?:born|arrived|came) (?:[a-z]+ ){0,3}?)yesterday/i, 1, ''],
  [/((?:born|arrived|came) (?:[a-z]+ ){0,3}?)last night/i, 1, ' at night'],
]

/** The text with the date in the place of such a day: it was written today, or when the chat says. */
function byToday(text: string, plain: string, dates: readonly DateAt[], now: Date, fold: Fold): Aged | undefined {
  const isMoment = ({ from }: DateAt) => {
    const end = plain.indexOf('\n', from)
    return end > 0 && isHead(lineOf(plain.slice(plain.lastIndexOf('\n', from) + 1, end), fold))
  }
  for (const [form, daysAgo, part] of JUST_BORN) {
    const match = form.exec(plain)
    if (!match) continue
    if (!dates.every(isMoment)) return undefined
    const then = dates.filter(({ from }) => from < match.index).pop()?.days[0]
    const { y, m, d } = then ?? { y: now.getFullYear(), m: now.getMonth() + 1, d: now.getDate() }
    const day = new Date(y, m - 1, d - daysAgo)
    const [from, to] = [match.index + (match[1] ?? '').length, match.index + match[0].length]
    const [year, month, date] = [day.getFullYear(), day.getMonth() + 1, day.getDate()]
    // 昨晚, 今早
    const half = /[早晨晚夜]$/.exec(match[0])?.[0] ?? part
    return { text: put(text, [{ from, to, by: `${year}-${month}-${date}${half}` }]), years: [year], by: 'today' }
  }
  return undefined
}

interface Put {
  from: number
  to: number
  by: string
}

/** The text with other words in such places. */
const put = (text: string, places: readonly Put[]) =>
  [...places]
    .sort((a, b) => b.from - a.from)
    .reduce((all, { from, to, by }) => all.slice(0, from) + by + all.slice(to), text)

/** 去年冬月初六丑时生的 */
const LAST_YEAR =
  /([今去前]年)(?=(?:的?[\u4e00-\u9fff]历)?的?闰?[\d正冬腊一二三四五六七八九十]{1,2}月[^。;!?\n说问讲查记]{1,16}?(?:出生|降生|剖|生的|生(?:$|[\s,;。])))/g

/** My son turns 10 on 3 March 2027. */
const TURNS = /\bturn(?:s|ing|ed) (\d{1,2}) (?:years old )?(?:on )?$/i

/** 姐姐2009年1月8日，弟弟2013年同一天 */
const SAME_DAY = /(\d{4})年的?(?:同一?天|同月同日)|(?:on )?the same day (?:in|of) (\d{4})/gi

/** Dates whose years are told by an age, or by the words for the same day of another year. */
function reckonedIn(text: string, plain: string, dates: readonly DateAt[]): Put[] {
  const places: Put[] = []
  for (const { from, to, days } of dates) {
    const { y } = days[0]!
    const [, age] = TURNS.exec(plain.slice(Math.max(0, from - 40), from)) ?? []
    if (age) places.push({ from, to, by: text.slice(from, to).replace(String(y), String(y - Number(age))) })
  }
  for (let match = SAME_DAY.exec(plain); match; match = SAME_DAY.exec(plain)) {
    const { index } = match
    const year = match[1] ?? match[2]!
    const before = dates.filter(({ to }) => to <= index).pop()
    const by = before && text.slice(before.from, before.to).replace(/(?:19|20)\d\d|\d\d(?=年)/, year)
    if (by?.includes(year)) places.push({ from: index, to: index + match[0].length, by })
  }
  return places
}

/** The text with the year in the place of each such age, or before a baby's birthday, where no date tells it. */
export function withYears(text: string, now: number, fold: Fold): Aged {
  const plain = plainText(text, fold)
  const none: Aged = { text, years: [], by: 'sign' }
  if (plain.length !== text.length) return none
  const places: Put[] = []
  const years: number[] = []
  for (let match = LAST_YEAR.exec(plain); match; match = LAST_YEAR.exec(plain)) {
    const year = thisYear(now) - '今去前'.indexOf(match[0].charAt(0))
    years.push(year)
    places.push({ from: match.index, to: match.index + match[0].length, by: `${year}年` })
  }
  if (years.length) return { text: put(text, places), years, by: 'today' }
  const { dates, days } = datesIn(plain)
  const reckoned = reckonedIn(text, plain, dates)
  if (reckoned.length) return { ...none, text: put(text, reckoned) }
  const bornNow = days.length ? undefined : byToday(text, plain, dates, new Date(now), fold)
  if (bornNow) return bornNow
  if (/属|year of the/i.test(plain)) return bySign(text, plain, thisYear(now))
  const [, said] = OWN_AGE.exec(plain) ?? []
  if (!(said || BABY.test(plain)) || /(?:19|20)\d\d|\d\d年/.test(plain)) return none
  const [day, ...others] = days
  if (dates.length || !day || others.length) return none
  const today = new Date(now)
  // lunar months begin a month later, more or less
  const later = /[初廿正冬腊]/.test(text.slice(day.from, day.to)) || LUNAR.test(plain) ? 0 : 1
  const isToCome = (day.m - later - today.getMonth() || day.d - today.getDate()) > 0
  const year = thisYear(now) - (isToCome ? 1 : 0) - Number(said ?? 0)
  const by = said ? 'age' : 'baby'
  return { text: put(text, [{ from: day.from, to: day.from, by: `${year}年` }]), years: [year], by }
}

function bySign(text: string, plain: string, now: number): Aged {
  const { dates } = datesIn(plain)
  /** 张三 1990.5.6，36岁属马 needs no other year; somebody else's date says nothing. */
  const isDated = (from: number, to: number) =>
    dates.some(date => {
      const between = date.to <= from ? plain.slice(date.to, from) : plain.slice(to, date.from)
      return between.length < 24 && !between.includes('\n') && !marksIn(between).marks.length
    })
  const found: (Put & { year: number })[] = []
  FORMS.forEach((form, i) => {
    form.lastIndex = 0
    for (let match = form.exec(plain); match; match = form.exec(plain)) {
      const [all, before = '', a = '', b = ''] = match
      const [age, animal] = i === 1 ? [b, a] : [a, b]
      const [from, to] = [match.index + before.length, match.index + all.length]
      const year = yearOf(cnNum(age), animal, now)
      if (year && !isDated(match.index, to) && !found.some(one => one.from < to && from < one.to))
        found.push({ from, to, year, by: `${year}年` })
    }
  })
  return { text: put(text, found), years: found.map(({ year }) => year), by: 'sign' }
}
