/**
 * What the almanac's table cannot know: rules that hang on the solar terms, the lunar month and the year. They are
 * applied one after the other, as the book of 1741 does; a day that is good for nothing stays so.
 */
import { beijingDay } from '../dates.ts'
import { BRANCHES, mod, STEMS } from '../ganzhi.ts'
import { type LunarDate, monthDays } from '../lunar.ts'
import { phaseOn } from '../moon.ts'
import { betweenTerms, jqYearTerms, QW_JQ_NAMES, termMoment } from '../terms.ts'
import { ACTIVITIES, type AlmanacRow, NOTHING } from './rows.ts'

/** A day as the rules see it. */
export interface RuleDay {
  /** Gregorian year and day number (days since 1970). */
  y: number
  n: number
  lunar: LunarDate
  /** Number of the year in which 立春 falls last, of the solar month (0 for 寅), and the day's pillar. */
  solarYear: number
  month: number
  pillar: string
}

/** The day number of a term of the day's Gregorian year. */
const term = (day: RuleDay, name: string) => beijingDay(jqYearTerms(day.y)[QW_JQ_NAMES.indexOf(name)]!.ms)
const from = (day: RuleDay, first: string, end: string) => day.n >= term(day, first) && day.n < term(day, end)
const isTerm = (day: RuleDay, names: string, before = 0) =>
  names.split(' ').some(name => day.n === term(day, name) - before)
const has = (list: string, word: string) => list.split(' ').includes(word)

/** The last eighteen days before each season, in which earth rules. */
function earthRules(day: RuleDay): boolean {
  return [0, 6, 12, 18].some(
    i => day.n >= beijingDay(betweenTerms(day.y, i - 2, 0.8)) && day.n < beijingDay(termMoment(day.y, i)),
  )
}

/** On which day after its first term each solar month has 气往亡. */
const GOING = [7, 14, 21, 8, 16, 24, 9, 18, 27, 10, 20, 30]
const JIE = '立春 惊蛰 清明 立夏 芒种 小暑 立秋 白露 寒露 立冬 大雪 小寒'.split(' ')
const isGoing = (day: RuleDay) => day.n - term(day, JIE[day.month]!) + 1 === GOING[day.month]

/** The lunar days of 反支 (by the branch of the month's first day), 长星 and 短星. */
function isReverse({ n, lunar }: RuleDay): boolean {
  return lunar.day === 6 - (mod(n + 17 - lunar.day + 1, 12) >> 1)
}
const LONG_STAR = [[7], [4], [1], [9], [15], [10], [8], [2, 5], [3, 4], [1], [12], [9]]
const SHORT_STAR = [[21], [19], [16], [25], [25], [20], [22], [18, 19], [16, 17], [14], [22], [25]]
const isStar = ({ lunar: { month, day } }: RuleDay) =>
  [...LONG_STAR[month - 1]!, ...SHORT_STAR[month - 1]!].includes(day)

/** Whether a day is the first, second … one with a stem from the day `since` on, which counts too. */
const nth = (day: RuleDay, stem: string, count: number, since: number) =>
  day.pillar.charAt(0) === stem && Math.floor((day.n - since) / 10) === count - 1 && day.n >= since

/** The three days of great heat, and the days of the earth god: the 戊 day nearest to each equinox. */
function noBath(day: RuleDay): boolean {
  const [summer, autumn] = [term(day, '夏至'), term(day, '立秋')]
  if (nth(day, '庚', 3, summer) || nth(day, '庚', 4, summer) || nth(day, '庚', 1, autumn)) return true
  return ['春分', '秋分'].some(name => nth(day, '戊', 1, term(day, name) - 5))
}

type Rule = readonly [when: (day: RuleDay) => boolean, activities: string]

/** What becomes forbidden. */
const FORBID: readonly Rule[] = [
  [earthRules, '修造 动土 筑堤 修仓 安产室 开渠 掘井 安磨 补垣 修墙 修路 拆屋 栽种 破土'],
  [isGoing, '受封 上书 出行 赴任 临政 嫁娶 进人口 移徙 入宅 求医 捕捉 畋猎 捕鱼'],
  [isReverse, '受封 上书'],
  [isStar, '进人口 裁衣 经络 开市 交易 纳财 纳畜'],
  [({ n, lunar }) => lunar.day === 1 || lunar.day === 15 || (phaseOn(n) ?? 0) > 0, '求医'],
  [({ lunar }) => [12, 15].includes(lunar.day), '理发'],
  [({ lunar }) => [1, 6, 15, 19, 21, 23].includes(lunar.day), '修甲'],
  [noBath, '沐浴'],
]

/**
 * What a day is good for besides, unless it is forbidden: in a solar month from a term on (or while earth rules) on days
 * of these pillars.
 */
const ALLOW: readonly (readonly [month: number, first: string, pillars: string, activities: string])[] = [
  [0, '雨水', '癸酉 乙亥 乙酉 乙未 己亥 己酉 己未 癸亥', '捕鱼'],
  [8, '霜降', '丁卯 己巳 己卯 癸未 辛卯 癸巳 乙未 癸卯 乙巳 丁未 乙卯 丁巳 己未', '畋猎'],
  [8, '', '己巳 乙巳 丁巳', '纳财 牧养 纳畜'],
  [8, '', '辛巳', '纳财'],
  [8, '', '癸巳', '纳畜'],
  [8, '', '甲午 戊午', '牧养'],
  [11, '', '己巳 癸巳', '牧养'],
  [11, '', '庚午', '纳财'],
]

/** What a day can become good for by its date. */
export const ADDED: ReadonlySet<string> = new Set(ALLOW.flatMap(([, , , names]) => names.split(' ')))

function allowed(day: RuleDay): string[] {
  return ALLOW.filter(
    ([month, first, pillars]) =>
      month === day.month && has(pillars, day.pillar) && (first ? day.n >= term(day, first) : earthRules(day)),
  ).flatMap(([, , , names]) => names.split(' '))
}

/** What no longer counts as good, without being forbidden. */
const DROP: readonly Rule[] = [
  [isGoing, '袭爵'],
  [
    day => isTerm(day, '春分 夏至 秋分 冬至'),
    '受封 上书 会亲友 出行 赴任 临政 订盟 纳采 嫁娶 进人口 移徙 入宅 开市 交易 捕捉 畋猎 捕鱼',
  ],
  [day => isTerm(day, '冬至'), '伐木'],
]

/** What is left of the good on a bad day. */
const LEFT = '祭祀 解除 沐浴 理发 修甲 补垣 塞穴 扫舍 修墙 修路 拆屋 伐木'
const LIMIT: readonly Rule[] = [
  [({ lunar }) => [5, 14, 23].includes(lunar.day), '祭祀 会亲友 沐浴 理发 修甲 求医 补垣 扫舍 修墙 修路 拆屋'],
  [({ lunar }) => lunar.day === monthDays(lunar.year, lunar.month, lunar.leap), LEFT],
]

/**
 * 无禄: the day's stem has its 禄 in a branch that the day's decade lacks. The rest of a line are its exceptions: a
 * branch of year or month, terms between which the day lies, and stems of the year with branches of the month.
 */
const NO_LUCK: readonly (readonly [pillar: string, branch: string, first: string, end: string, pairs: string])[] = [
  ['甲辰', '寅', '小雪', '冬至', ''],
  ['乙巳', '卯', '霜降', '小雪', '乙庚 巳酉丑'],
  ['丙申', '巳', '处暑', '秋分', '丙辛 巳'],
  ['丁亥', '午', '大暑', '处暑', '丁壬 申子辰'],
  ['戊戌', '巳', '处暑', '秋分', '戊癸 申'],
  ['己丑', '午', '大暑', '处暑', '甲己 亥卯未'],
  ['庚辰', '申', '小满', '夏至', '乙庚 亥'],
  ['辛巳', '酉', '谷雨', '小满', '丙辛 寅午戌'],
  ['壬申', '亥', '雨水', '春分', '丁壬 寅'],
]

function isLuckless(day: RuleDay, row: AlmanacRow): boolean {
  if (day.pillar === '癸亥') return true
  const rule = NO_LUCK.find(([pillar]) => pillar === day.pillar)
  if (!rule || row.good.includes('天德') || row.good.includes('月德')) return false
  const [, branch, first, end, pairs] = rule
  const yearStem = STEMS[mod(day.solarYear - 4, 10)]!
  const monthStem = STEMS[mod((day.solarYear - 4) * 12 + 2 + day.month, 10)]!
  const monthBranch = BRANCHES[(day.month + 2) % 12]!
  if (yearStem === monthStem && yearStem === day.pillar.charAt(0)) return false
  if (BRANCHES[mod(day.solarYear - 4, 12)] === branch || monthBranch === branch || from(day, first, end)) return false
  const [stems = '', branches = ''] = pairs.split(' ')
  return !(stems.includes(yearStem) && branches.includes(monthBranch))
}

/** 上朔, by the year's stem. */
const LOST_BY_YEAR = '癸亥 己巳 乙亥 辛巳 丁亥 癸巳 己亥 乙巳 辛亥 丁巳'.split(' ')
/** 上朔, and the eves of the seasons and of their middles. */
const isLost = (day: RuleDay) =>
  isTerm(day, '春分 夏至 秋分 冬至 立春 立夏 立秋 立冬', 1) || day.pillar === LOST_BY_YEAR[mod(day.solarYear - 4, 10)]

/** The row of the table as it holds on this day. */
export function rowOnDay(row: AlmanacRow, day: RuleDay): AlmanacRow {
  if (row.ji.includes(NOTHING)) return row
  const of = (rules: readonly Rule[]) => rules.filter(([when]) => when(day)).flatMap(([, names]) => names.split(' '))
  const mother = /[巳午]/.test(day.pillar) && earthRules(day) && !row.good.includes('母仓')
  const good = mother ? [...row.good, '母仓'] : row.good
  let yi = new Set(row.yi)
  const ji = new Set(row.ji)
  for (const name of of(FORBID)) {
    yi.delete(name)
    ji.add(name)
  }
  for (const name of allowed(day)) if (!ji.has(name)) yi.add(name)
  for (const name of of(DROP)) yi.delete(name)
  const keep = (names: string) => {
    yi = new Set([...yi].filter(name => has(names, name)))
  }
  for (const [when, names] of LIMIT) if (when(day)) keep(names)
  if (isLuckless(day, row)) keep(LEFT.replace('补垣 塞穴 ', ''))
  if (isLost(day)) {
    keep(LEFT)
    for (const name of ACTIVITIES) if (name !== NOTHING && !has(LEFT, name)) ji.add(name)
    if (!yi.size) return { ...row, good, yi: [], ji: [NOTHING] }
  }
  const inOrder = (names: Set<string>) => ACTIVITIES.filter(name => names.has(name))
  return { ...row, good, yi: inOrder(yi), ji: inOrder(ji) }
}
