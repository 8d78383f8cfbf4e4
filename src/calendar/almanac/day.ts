/** What the almanac says of a day. Year and month change with the whole day on which their term falls. */
import { BEIJING_MS, DAY_MS, dateOfDay, dayNumber } from '../dates.ts'
import {
  BRANCHES,
  branchIndex,
  mod,
  monthPillar,
  nayin,
  PILLARS,
  type Pillar,
  pillarAt,
  yearPillar,
} from '../ganzhi.ts'
import { type LunarDate, lunarOf, zodiac } from '../lunar.ts'
import { solarMonth } from '../pillars.ts'
import { jqCurTerm, jqNextTerm, jqYearTerms, type SolarTermEntry } from '../terms.ts'
import { ADDED, rowOnDay } from './date_rules.ts'
import { type AlmanacRow, almanacRow } from './rows.ts'

export type Luck = '吉' | '凶'

/** One of the twelve gods that take turns from day to day and from hour to hour. */
export interface DutyGod {
  name: string
  road: '黄道' | '黑道'
  luck: Luck
}

export interface AlmanacDay extends AlmanacRow {
  lunar: LunarDate
  year: Pillar
  month: Pillar
  day: Pillar
  /** Of the year from 立春 to 立春, and of the day. */
  yearAnimal: string
  dayAnimal: string
  nayin: string
  /** The pillar that the day clashes with, its animal, and the side of the 煞. */
  clash: { pillar: Pillar; animal: string; side: string }
  god: DutyGod
  /** 建, 除 … 闭. */
  officer: string
  /** The double hours from 子 on. */
  hours: readonly { pillar: Pillar; luck: Luck }[]
  fetus: string
  /** What the day's stem and branch forbid after 彭祖. */
  pengzu: readonly [string, string]
  /** Such as 角木蛟. */
  mansion: { name: string; luck: Luck }
  /** Where joy, fortune and wealth are. */
  joy: string
  fortune: string
  wealth: string
  /** The term in force and the next one; whole days count. */
  terms: readonly [SolarTermEntry, SolarTermEntry]
}

const listed = (text: string) => text.split(' ')

const GODS = listed('青龙 明堂 天刑 朱雀 金匮 天德 白虎 玉堂 天牢 玄武 司命 勾陈')
const OFFICERS = '建除满平定执破危成收开闭'
const SIDES = '南东北西'
const PENGZU = [
  listed('甲不开仓 乙不栽植 丙不修灶 丁不剃头 戊不受田 己不破券 庚不经络 辛不合酱 壬不决水 癸不词讼'),
  listed('子不问卜 丑不冠带 寅不祭祀 卯不穿井 辰不哭泣 巳不远行 午不苫盖 未不服药 申不安床 酉不会客 戌不吃狗 亥不嫁娶'),
] as const
/** By the day's stem. */
const JOY = listed('东北 西北 西南 南 东南')
const WEALTH = listed('东北 东北 西南 西南 北 北 东 东 南 南')
const FORTUNE = listed('东南 东南 东 东 北 南 西南 西南 西北 西')
/** From 2000-01-07, a day of 鬼, backwards to 角; a star is a lucky one. */
const MANSIONS = listed(
  '角木蛟* 亢金龙 氐土貉 房日兔* 心月狐 尾火虎* 箕水豹* 斗木獬* 牛金牛 女土蝠 虚日鼠 危月燕 室火猪* 壁水貐* ' +
    '奎木狼 娄金狗* 胃土雉* 昴日鸡 毕月乌* 觜火猴 参水猿* 井木犴* 鬼金羊 柳土獐 星日马 张月鹿* 翼火蛇 轸水蚓*',
)
const FIRST_MANSION = dayNumber(2000, 1, 7) - 22
/** Where the fetal god is from 甲子 on: the side, and the places of the house on the days that it stays there. */
const FETUS = [
  '外东南: 占门碓 碓磨厕',
  '外正南: 厨灶炉 仓库门 房床栖 占门床 占碓磨',
  '外西南: 厨灶厕 仓库炉 房床门 门鸡栖 碓磨床 厨灶碓',
  '外正西: 仓库厕 房床炉 占大门 碓磨栖 厨灶床',
  '外西北: 仓库碓 房床厕 占门炉 碓磨门 厨灶栖 仓库床',
  '外正北: 房床碓 占门厕 碓磨炉 厨灶门 仓库栖',
  '房内北: 占房床 占门碓 碓磨厕 厨灶炉 仓库门',
  '房内中: 房床栖 占门床',
  '房内南: 占碓磨 厨灶厕 仓库炉',
  '房内西: 房床门',
  '房内东: 门鸡栖 碓磨床 厨灶碓 仓库厕',
  '房内中: 房床炉',
  '外东北: 占大门 碓磨栖 厨灶床 仓库碓 房床厕 占门炉',
  '外正东: 碓磨门 厨灶栖 仓库床 房床碓 占门厕',
  '外东南: 碓磨炉 厨灶门 仓库栖 占房床',
].flatMap(line => {
  const [side, places] = line.split(': ') as [string, string]
  return listed(places).map(place => `${place} ${side}`)
})

/** The god on duty in a branch of a larger time: the day in its month, the hour in its day. */
function dutyGod(larger: number, branch: number): DutyGod {
  const turn = mod(branch - 2 * (larger - 2), 12)
  const good = [0, 1, 4, 5, 7, 10].includes(turn)
  return { name: GODS[turn]!, road: good ? '黄道' : '黑道', luck: good ? '吉' : '凶' }
}

/** What the rules need of a date. */
function ruleDay(y: number, m: number, d: number) {
  const n = dayNumber(y, m, d)
  const { year: solarYear, index: month } = solarMonth(n * 86_400_000, 'day')
  return { y, n, lunar: lunarOf(y, m, d), solarYear, month, pillar: pillarAt(n + 17) }
}

/** Whether a day is good for one thing: quickly, for the month at a glance. */
export function isGoodFor(activity: string, y: number, m: number, d: number): boolean {
  const day = ruleDay(y, m, d)
  const row = almanacRow(day.month, PILLARS.indexOf(day.pillar))
  return (row.yi.includes(activity) || ADDED.has(activity)) && rowOnDay(row, day).yi.includes(activity)
}

/** Everything the almanac knows of a date from 1583 on. */
export function almanacDay(y: number, m: number, d: number): AlmanacDay {
  const rules = ruleDay(y, m, d)
  const { n, lunar, solarYear, month, pillar } = rules
  const index = PILLARS.indexOf(pillar)
  const [stem, branch] = [index % 10, index % 12]
  const mansion = MANSIONS[mod(n - FIRST_MANSION, 28)]!
  const against = pillarAt(index - 6)
  const lastSecond = (n + 1) * DAY_MS - BEIJING_MS - 1000
  return {
    ...rowOnDay(almanacRow(month, index), rules),
    lunar,
    year: yearPillar(solarYear),
    month: monthPillar(solarYear, month),
    day: pillar,
    yearAnimal: zodiac(solarYear),
    dayAnimal: animalOf(pillar),
    nayin: nayin(pillar),
    clash: { pillar: against, animal: animalOf(against), side: SIDES.charAt(branch % 4) },
    god: dutyGod((month + 2) % 12, branch),
    officer: OFFICERS.charAt(mod(branch - month - 2, 12)),
    hours: BRANCHES.map((_, i) => ({ pillar: pillarAt(index * 12 + i), luck: dutyGod(branch, i).luck })),
    fetus: FETUS[index]!,
    pengzu: [PENGZU[0][stem]!, PENGZU[1][branch]!],
    mansion: { name: mansion.slice(0, 3), luck: mansion.endsWith('*') ? '吉' : '凶' },
    joy: JOY[stem % 5]!,
    fortune: FORTUNE[stem]!,
    wealth: WEALTH[stem]!,
    terms: [jqCurTerm(lastSecond), jqNextTerm(lastSecond)],
  }
}

function animalOf(pillar: Pillar): string {
  return zodiac(branchIndex(pillar.charAt(1)) + 4)
}

/** The solar term that begins on a date, if one does. */
export function termOn(y: number, m: number, d: number): SolarTermEntry | undefined {
  return jqYearTerms(y).find(term => term.m === m && term.d === d)
}

/** A year as people say it: 2026 is 二千零二十六. */
export function cnYear(n: number): string {
  const digits = Array.from(String(n), Number)
  const words = digits.map((digit, i) =>
    digit ? '零一二三四五六七八九'[digit]! + ['', '十', '百', '千'][digits.length - 1 - i]! : '零',
  )
  return words.join('').replace(/零+/g, '零').replace(/零$/, '')
}

/** The week of a date after ISO 8601: it begins on Monday and belongs to the year of its Thursday. */
export function isoWeek(y: number, m: number, d: number): number {
  const n = dayNumber(y, m, d)
  const thursday = n - mod(n + 3, 7) + 3
  return 1 + Math.floor((thursday - dayNumber(dateOfDay(thursday).y, 1, 1)) / 7)
}
