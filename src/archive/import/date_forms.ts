/** The forms in which people write dates, and what each of them may mean. */
import { dayOfEnglishFeast, dayOfFeast, FEAST, FEAST_IN_YEAR, FEASTS, SOLAR_FEASTS } from './feasts.ts'
import { cnDigits, cnMonth, cnNum } from './numerals.ts'
import { BRANCHES, STEMS } from './pillars.ts'

/** What the whole source tells about its dates. */
export interface DateHints {
  /** Which comes first in 05/03/1990. */
  order?: 'day' | 'month'
  /** Years may count from 1911: all of them, those that are written with 年, or perhaps. */
  republic?: 'all' | 'written' | 'maybe'
  /** The present year. */
  year?: number
}

/** Why a date can be read in more than one way: day and month, solar or lunar, the year, or another date beside it. */
export type Doubt = 'order' | 'calendar' | 'year' | 'which'

/** The words for both calendars. */
export const CALENDAR =
  '[农阴旧老古夏]历|lunar(?: calendar)?|chinese calendar|[公阳新西国]历|西元|公元|solar|gregorian(?: calendar)?'
const CN = '[〇零○一二三四五六七八九]'
const YEAR = `\\d{4}|\\d{2,3}|${CN}{4}|[一二][〇零○一二]${CN}|一百[零〇]?(?:一?十)?${CN}?|[两二]千[零〇]?二?十?${CN}?|[一二三四五六七八九]?十${CN}?|[廿卅]${CN}?|${CN}{2}|元(?=年)`
/** Eras that old people and their papers count by, with the year before their first. */
const ERAS: Readonly<Record<string, number>> = {
  ...{ 民国: 1911, 国历: 1911, 光绪: 1874, 宣统: 1908, 大正: 1911, 昭和: 1925, 平成: 1988 },
}
const ERA = `(${Object.keys(ERAS).join('|')})?:?`
const GAP = `(?:[\\s,、()的生人次是]|出生|生日|属[鼠牛虎兔龙蛇马羊猴鸡狗猪]|${CALENDAR}|[${STEMS}][${BRANCHES}]年?){0,8}`
export const MONTH_NUMBER = '正|端|冬|腊|十[一二]?|[一二三四五六七八九]|\\d{1,2}'
export const CN_DAY =
  '半|初[一二三四五六七八九十]|[廿卅]十?[一二三四五六七八九]?|[一二三]?十[一二三四五六七八九]?|[一二三四五六七八九]'
const DAY_NUMBER = `${CN_DAY}|初?\\d{1,2}`
const LEAP = '(闰月?|润|后|又)?'
/** 二月二十几, 三月十五六; but 初三二哥, 初七七夕 and 十二几点 begin something else. */
const DAY_ENDS = '(?![点多来]|几(?!点)|七(?!夕)|[一二三四五六八九十](?![位个哥姐弟妹伯叔舅姨姑]))'
const MONTH_DAY = `${LEAP}\\s?(${MONTH_NUMBER})\\s?月份?的?\\s?(?:,(?=[二三]?十[一二三四五六七八九]?[\\s,]))?((?!${CN}(?:姐|哥|弟|妹|宝|儿|女|叔|舅|姨|姑|伯|嫂|婶))(?:${CN_DAY})${DAY_ENDS}|初?\\d{1,2}(?![\\d点:月]))\\s?([日号]?)`
const SEP = '\\s?[-/.]\\s?'
const MONTHS = ['jan', 'feb', 'mar', 'apr', 'may', 'jun', 'jul', 'aug', 'sep', 'oct', 'nov', 'dec']
export const MONTH =
  '(jan(?:uary)?|feb(?:ruary)?|mar(?:ch)?|apr(?:il)?|may|june?|july?|aug(?:ust)?|sept?(?:ember)?|oct(?:ober)?|nov(?:ember)?|dec(?:ember)?)'
const MONTH_ALIKE = `(?:${MONTHS.join('|')})`
const ORDINAL = '(?:st|nd|rd|th)?'
/** A number behind a month may also begin a time: 7:30, 17h, 4 pm, 8.15 am. */
export const NO_HOUR =
  '(?![\\d:]|\\.\\d|\\s?(?:[ap]\\.?\\s?m|h(?![a-z]))|\\s(?:(?:in the )?(?:morn|after|even)|(?:at )?night|month|moon))'
const DAY_BEHIND_MONTH = `(2[5-9]|3[01]|\\d{1,2}(?:(?=st|nd|rd|th)|${NO_HOUR}))${ORDINAL}(?![\\da-z:]|\\s?(?:month|moon))`
/** The last day of the lunar year, whose months have 29 or 30 days. */
export const EVE = '除夕|大年三十|年三十|大年夜'

export interface Found {
  /** Year, month and day, the likeliest first. */
  ways: [y: number, m: number, d: number][]
  doubt?: Doubt
  leap?: boolean
  /** What its numbers say of the calendar. */
  script?: 'lunar' | 'open' | 'solar'
  weak?: true
  /** The last day of the lunar year. */
  isEve?: true
  /** The calendar of the feast by which it is called. */
  feastIn?: 'lunar' | 'solar'
}

/** 除夕 of a year is its last day; many mean the one on which it begins. */
export const evesOf = (years: readonly number[], before: readonly number[] = [0, 1]): Found['ways'] =>
  years.flatMap(y => before.flatMap(by => [30, 29].map((d): Found['ways'][number] => [y - by, 12, d])))

type Form = readonly [RegExp, (groups: string[], hints: DateHints) => Found | undefined]

const one = (y: string | number, m: string | number, d: string | number, more: Partial<Found> = {}): Found => ({
  ...{ ways: [[Number(y), Number(m), Number(d)]], ...more },
})
export const monthOf = (name = '') => MONTHS.indexOf(name.slice(0, 3).toLowerCase()) + 1
const possible = ([, m, d]: readonly number[]) => m! >= 1 && m! <= 12 && d! >= 1 && d! <= 31

/** A year of two digits lies in the hundred years up to now, or counts from 1911. */
export function yearsOf(written: string, { republic, year = 2030 }: DateHints, named = ''): number[] {
  const [, own = '', text = ''] = ERA_YEAR.exec(written) ?? []
  const era = named || own
  const [, units] = /^[两二]千[零〇]?(.{0,3})$/.exec(text) ?? []
  const number = units !== undefined ? 2000 + cnNum(units || '零') : text === '元' ? 1 : yearNumber(text)
  if (number > 999 || Number.isNaN(number)) return [number]
  if (era || number > 99 || republic === 'all' || republic === 'written') return [number + (ERAS[era] ?? 1911)]
  const usual = number + (number <= year % 100 ? 2000 : 1900)
  const other = number + 1911
  // hardly anybody is a hundred years old
  return republic && other <= year && other > year - 100 ? [usual, other] : [usual]
}

const ERA_YEAR = new RegExp(`^(${Object.keys(ERAS).join('|')})?(.*)$`)
/** 八八, 七十七, and 一百零一 of 民国. */
function yearNumber(text: string): number {
  const [, rest] = /^一百[零〇]?(.*)$/.exec(text) ?? []
  if (rest !== undefined) return 100 + cnNum(rest || '零')
  return Number.isNaN(cnDigits(text)) ? cnNum(text) : cnDigits(text)
}

const PILLAR_YEAR = new RegExp(`[${STEMS}][${BRANCHES}]年`)
export const yearPillar = (y: number) => STEMS.charAt((y + 6) % 10) + BRANCHES.charAt((y + 8) % 12)

/** What a date in Chinese numbers says of its calendar. */
function scriptOf(leap: string, m: string, d: string, sign: string): Found['script'] {
  // in speech 号 is said of the solar calendar
  if ((/^\d+$/.test(m + d) && !leap) || (sign === '号' && !/[初廿卅正冬腊]/.test(m + d) && !leap)) return undefined
  // 初三, 廿五 and 十二 without 日 are said of lunar days only
  return leap || /[正端冬腊]/.test(m) || /[初廿卅]/.test(d) || (!sign && !/^\d+$/.test(d)) ? 'lunar' : 'open'
}

function ofRepublic(y: string, m: string, d: string, { year = 2030 }: DateHints, more?: Partial<Found>) {
  const isDate = Number(y) + 1911 <= year && possible([0, Number(m), Number(d)])
  return isDate ? one(Number(y) + 1911, m, d, more) : undefined
}

/** 05/03/1990: day or month first. */
export function dayAndMonth(a: number, b: number, years: readonly number[], { order }: DateHints): Found {
  const ways = years.flatMap((y): Found['ways'] => {
    const [month, day]: Found['ways'] = [
      [y, a, b],
      [y, b, a],
    ]
    if (a === b || !possible(day!)) return [month!]
    if (!possible(month!)) return [day!]
    return order ? [order === 'day' ? day! : month!] : [month!, day!]
  })
  return { ways, ...(ways.length > 1 && { doubt: 'order' as const }) }
}

/** The forms of a date; the first group is what stands before it. */
export const DATE_FORMS: readonly Form[] = [
  // 1991 April 19, but not 1986, not 1968. April 21, 1986
  [
    new RegExp(
      `(^|\\D)((?:1[89]|20)\\d\\d)[\\s,./-]{1,3}${MONTH}[\\s,./-]{1,3}(?:the\\s)? {0,12}${DAY_BEHIND_MONTH}(?!,?\\s(?:19|20)\\d\\d(?![-/.]?\\d))`,
      'gi',
    ),
    ([, , y = '', m, d = '']) => one(y, monthOf(m), d),
  ],
  [
    new RegExp(
      `(^|[^a-z])${MONTH}[.,]?\\s?(?:the\\s)? {0,12}(\\d{1,2})${ORDINAL}[\\s,]{1,18}'?(\\d{4}|\\d{2}(?!\\s?${MONTH_ALIKE})${NO_HOUR})(?!\\d)`,
      'gi',
    ),
    ([, , m, d = '', y = ''], hints) => one(yearsOf(y, hints)[0]!, monthOf(m), d),
  ],
  // Nov-23-1988, Nov/23/88
  [
    new RegExp(`(^|[^a-z])${MONTH}([-/])(\\d{1,2})\\3(\\d{4}|\\d{2})(?![\\d:])`, 'gi'),
    ([, , m, , d = '', y = ''], hints) => one(yearsOf(y, hints)[0]!, monthOf(m), d),
  ],
  [
    new RegExp(
      `(^|[^\\d:]|\\D:)(\\d{1,2})${ORDINAL}(?:\\s?day)?(?:\\s?of)?[\\s./-]{0,3}${MONTH}(?:[.,\\s/-]|in the year|in){0,18}'?(\\d{4}|\\d{2}(?!\\s?${MONTH_ALIKE})${NO_HOUR})(?!\\d)`,
      'gi',
    ),
    // 1. October 20
    ([all = '', , d = '', m, y = ''], hints) =>
      y.length < 4 && /\d\.\s/.test(all) ? undefined : one(yearsOf(y, hints)[0]!, monthOf(m), d),
  ],
  [
    new RegExp(
      `(^|[^\\d])${ERA}\\s?(${YEAR})\\s?年(?:的|农历)?(?:[一正五七八九]月)?(${Object.keys(FEASTS).join('|')})节?`,
      'g',
    ),
    ([, , era, year = '', feast = ''], hints) => {
      const [m, d] = FEASTS[feast]!
      return one(yearsOf(year, hints, era)[0]!, m, d, { script: 'lunar', feastIn: 'lunar' })
    },
  ],
  [
    new RegExp(
      `(^|[^\\d])(${YEAR})\\s?年(?:的)?(${SOLAR_FEASTS.map(([word]) => word).join('|')})节?(?!\\d|[前后](?!一[天日])|期间|放?假|[结领回])`,
      'g',
    ),
    ([, , year = '', feast = ''], hints) => {
      const [, m, d] = SOLAR_FEASTS.find(([word]) => new RegExp(`^(?:${word})$`).test(feast))!
      return one(yearsOf(year, hints)[0]!, m, d, { feastIn: 'solar' })
    },
  ],
  [
    FEAST_IN_YEAR,
    ([, , feast = '', year = '']) => {
      const day = dayOfEnglishFeast(feast)
      if (!day) return undefined
      return one(year, day.m, day.d, day.isLunar ? { script: 'lunar', feastIn: 'lunar' } : { feastIn: 'solar' })
    },
  ],
  // midnight in China, as programs write it for Greenwich
  [
    /()(\d{4})-(\d\d)-(\d\d)T1[56]:00:00(?:\.0+)?Z/g,
    ([, , y, m, d]) => {
      const next = new Date(Date.UTC(Number(y), Number(m) - 1, Number(d) + 1))
      const day: [number, number, number] = [next.getUTCFullYear(), next.getUTCMonth() + 1, next.getUTCDate()]
      return { ways: [day, [Number(y), Number(m), Number(d)]], doubt: 'which' }
    },
  ],
  [
    new RegExp(`(^|[^\\d])${ERA}\\s?(${YEAR})\\s?年(?:(农历腊月三十)|(?:的|农历)?(?:${EVE}|腊月三十))`, 'g'),
    ([, , era, year = '', written], hints) => {
      const [y = 0] = yearsOf(year, hints, era)
      return written
        ? { ways: evesOf([y], [0]), isEve: true, script: 'lunar' }
        : { ways: evesOf([y]), isEve: true, doubt: 'year', script: 'lunar' }
    },
  ],
  [
    new RegExp(
      `(^|[^\\d])${ERA}\\s?(?:(${YEAR})\\s?年${GAP}|(\\d{4})\\s?(?:${CALENDAR})\\s?)(?:${MONTH_DAY}|(\\d{1,2})${SEP}(\\d{1,2})(?![\\d:]))`,
      'gi',
    ),
    ([all = '', , era, year, plain, leap = '', m = '', d = '', sign = '', month, day], hints) => {
      // 83年次 is said in Taiwan only
      const years = yearsOf(year ?? plain ?? '', /年次/.test(all) ? { ...hints, republic: 'all' } : hints, era)
      const [mm, dd] = month ? [Number(month), Number(day)] : [cnMonth(m), cnNum(d)]
      const script = month ? undefined : scriptOf(leap, m, d, sign)
      return {
        ways: years.map((y): [number, number, number] => [y, mm, dd]),
        ...(years.length > 1 && { doubt: 'year' as const }),
        // 一九八二年壬戌年四月十四 counts as the almanac does
        ...{
          leap: !!leap,
          script: script === 'open' && PILLAR_YEAR.test(all) ? 'lunar' : script === 'open' && era ? 'solar' : script,
        },
      }
    },
  ],
  // 民國77/11/23, 昭和51.3.4
  [
    /((?:民国|大正|昭和|平成)\s?)(\d{1,3})([-/.])(\d{1,2})\3(\d{1,2})(?!\d)/g,
    ([, era = '', year = '', , m = '', d = ''], hints) =>
      possible([0, Number(m), Number(d)]) ? one(yearsOf(year, hints, era.trim())[0]!, m, d) : undefined,
  ],
  // 080.02.28, 101/5/23: nobody but those who count from 1911 writes three digits
  [
    /(^|[^\d./:-]|\D:)(0[1-9]\d|1[01]\d)([-/.])(\d{1,2})\3(\d{1,2})(?![\d./:-]?\d)/g,
    ([, , y = '', , m = '', d = ''], hints) => ofRepublic(y, m, d, hints),
  ],
  // 0850617, but not 工号0850617
  [
    /(^|[\s,:男女日生])(0[1-9]\d|1[01]\d)(\d\d)(\d\d)(?![\d./:-])/g,
    ([, , y = '', m = '', d = ''], hints) => ofRepublic(y, m, d, hints, { weak: true }),
  ],
  // 1982-闰4-9, 2020/闰四/十二
  [
    new RegExp(`(^|\\D)(\\d{4})([-/.])闰(${MONTH_NUMBER})月?\\3(${CN_DAY}|\\d{1,2})(?!\\d)`, 'g'),
    ([, , y = '', , m = '', d]) => one(y, cnMonth(m), cnNum(d), { leap: true, script: 'lunar' }),
  ],
  // 85腊月初六, 1960八月十三, 95闰八月廿二
  [
    new RegExp(
      `(^|[^\\d./:-])(\\d{4}|[3-9]\\d)\\s?${LEAP}([正端冬腊]|十[一二]?|[一二三四五六七八九])月(${CN_DAY})${DAY_ENDS}日?`,
      'g',
    ),
    ([, , year = '', leap, m = '', d], hints) =>
      one(yearsOf(year, hints)[0]!, cnMonth(m), cnNum(d), { leap: !!leap, script: 'lunar' }),
  ],
  // 戊辰年三月初一 comes again after sixty years, unless a number stands before it
  [
    new RegExp(
      `(^|[^\\d])(?:(\\d{4})年?[\\s,(]{0,2})?([${STEMS}][${BRANCHES}])年[\\s,)生的]{0,3}${MONTH_DAY}(?:[\\s,(]{1,2}(\\d{4})(?![-/.\\d]|年\\d)年?\\)?)?`,
      'g',
    ),
    ([, , before, pillar, leap = '', m = '', d = '', , behind], { year = 2030 }) => {
      const plain = before ?? (behind && yearPillar(Number(behind)) === pillar ? behind : undefined)
      const [month, day, isLunar] = [cnMonth(m), cnNum(d), { leap: !!leap, script: 'lunar' as const }]
      if (plain) return one(plain, month, day, isLunar)
      const years = Array.from({ length: 90 }, (_, i) => year - i).filter(y => yearPillar(y) === pillar)
      return {
        ways: years.map((y): [number, number, number] => [y, month, day]),
        ...(years.length > 1 && { doubt: 'which' as const }),
        ...isLunar,
      }
    },
  ],
  // 13/06/1999. 14.00 does not begin with the year
  [
    new RegExp(
      `(^|[^\\d\\s./-]\\s?|[^\\d\\s][./-]\\s)(\\d{1,2})${SEP}(\\d{1,2})${SEP}((?:19|20)\\d\\d)(?=${SEP}\\d)`,
      'g',
    ),
    ([, , a, b, y], hints) => dayAndMonth(Number(a), Number(b), [Number(y)], hints),
  ],
  [
    /(^|\D)(\d{4})\s?[-/.]\s?(\d{1,2})\s?[-/.月]\s?(\d{1,2})(?!\d)日?(?:T00:00:00(?:\.0+)?(?:Z|\+08:?00)|[T ]0?0:00:00(?![.\d]))?/g,
    ([, , y = '', m = '', d = '']) => one(y, m, d),
  ],
  // 1983，5，27
  [
    /(^|[^\d,]|[^\d],\s?)((?:1[89]|20)\d\d),\s?(\d{1,2}),\s?(\d{1,2})(?![\d点:.])/g,
    ([, , y = '', m = '', d = '']) => (possible([0, Number(m), Number(d)]) ? one(y, m, d) : undefined),
  ],
  // 1992 0815
  [
    /(^|[^\d.:/-]|\D:)((?:1[89]|20)\d\d) ([01]\d)([0-3]\d)(?![\d:点])/g,
    ([, , y = '', m = '', d = '']) => (possible([0, Number(m), Number(d)]) ? one(y, m, d) : undefined),
  ],
  [
    /(^|[^\d.:/-]|\D:)((?:1[89]|20)\d\d) (\d{1,2}) (\d{1,2})(?![\d:点])/g,
    ([, , y = '', m = '', d = '']) => one(y, m, d),
  ],
  // 男 85 11 23
  [
    /(^|[男女\s,]\s?)([4-9]\d) (\d{1,2}) (\d{1,2})(?![\d:点.])/g,
    ([, , y = '', m = '', d = ''], hints) =>
      possible([0, Number(m), Number(d)]) ? one(yearsOf(y, hints)[0]!, m, d) : undefined,
  ],
  // the number of an identity card
  [
    /(^|[^\dA-Za-z])\d{6}((?:1[89]|20)\d\d)(\d\d)(\d\d)\d{3}[\dXx](?!\d)/g,
    ([, , y = '', m = '', d = '']) => one(y, m, d, { weak: true }),
  ],
  [
    /(^|\D)((?:1[5-9]|20|21)\d\d)(\d\d)(\d\d)(?=\D|$|(?:[01]\d|2[0-3])(?:[0-5]\d(?:\d\d)?(?!\d)|[点时:]))/g,
    ([, , y = '', m = '', d = '']) => (possible([0, Number(m), Number(d)]) ? one(y, m, d) : undefined),
  ],
  [
    new RegExp(`(^|[^\\d])(\\d{1,2})${SEP}(\\d{1,2})${SEP}(\\d{4})(?!\\d)`, 'g'),
    ([, , a, b, y], hints) => dayAndMonth(Number(a), Number(b), [Number(y)], hints),
  ],
  // 7.8.81, 女/81.11.07/申时
  [
    /(^|[^\d./:-]|\D:|[\u4e00-\u9fff]\/)(\d{1,2})([-/.])(\d{1,2})\3(\d{1,2})(?![\d./:-]?\d)/g,
    ([, , first = '', , second = '', third = ''], hints) => {
      const [a, b, c] = [first, second, third].map(Number) as [number, number, number]
      const republic = hints.republic === 'written' ? 'maybe' : hints.republic
      const begins = first.length === 2 && possible([0, b, c]) ? yearsOf(first, { ...hints, republic }) : []
      const front = begins.map((y): [number, number, number] => [y, b, c])
      if (a > 31) return front.length ? { ways: front, ...(front.length > 1 && { doubt: 'year' as const }) } : undefined
      if (third.length === 1 || (!possible([0, a, b]) && !possible([0, b, a])))
        return front.length ? { ways: front } : undefined
      const back = dayAndMonth(a, b, yearsOf(third, { year: hints.year }), hints)
      const ways = c > 31 || hints.order ? back.ways : [...front, ...back.ways]
      return { ways, ...(ways.length > 1 && { doubt: 'order' as const }) }
    },
  ],
  [
    /(^|[^\d.:/-]|\D:)(\d\d)(\d\d)(\d\d)(?![\d.:/-])/g,
    ([, , y = '', m = '', d = ''], hints) =>
      possible([0, Number(m), Number(d)])
        ? one(yearsOf(y, hints)[0]!, m, d, { weak: true, doubt: 'which' })
        : undefined,
  ],
]

export const DAY_FORMS: readonly (readonly [
  RegExp,
  (groups: string[]) => { m: number; d: number; leap: boolean; script?: Found['script'] },
])[] = [
  // 生日是情人节, 三八妇女节生的
  [
    new RegExp(
      `(^|[^\\u4e00-\\u9fff]|[年是在子爸妈哥姐弟妹])(?:生日[^\\d,;。]{0,5}?(${FEAST})节?|(${FEAST})节?[那当]?天?[出]?生(?!日))`,
      'g',
    ),
    ([, , before, behind]) => {
      return dayOfFeast(before ?? behind ?? '')
    },
  ],
  [
    new RegExp(`(^|[^\\d])${MONTH_DAY}`, 'g'),
    ([, , leap = '', m = '', d = '', sign = '']) => ({
      ...{ m: cnMonth(m), d: cnNum(d), leap: !!leap, script: scriptOf(leap, m, d, sign) },
    }),
  ],
  [
    new RegExp(`((?:(?:${CALENDAR})(?:生日)?|生日)[\\s:是]{0,3})(\\d{1,2})${SEP}(\\d{1,2})(?![\\d:])`, 'gi'),
    ([, , m, d]) => ({ m: Number(m), d: Number(d), leap: false }),
  ],
  [
    new RegExp(`(^|[^a-z])${MONTH}[.,]?\\s?(?:the\\s)? {0,12}${DAY_BEHIND_MONTH}`, 'gi'),
    ([, , m, d]) => ({ m: monthOf(m), d: Number(d), leap: false }),
  ],
  [
    new RegExp(`(^|[^\\d:])(\\d{1,2})${ORDINAL}(?: day)?(?: of)?[\\s./-]{1,3}${MONTH}(?![a-z])`, 'gi'),
    ([, , d, m]) => ({ m: monthOf(m), d: Number(d), leap: false }),
  ],
  [
    /(^|\D)(\d{1,2})(?:st|nd|rd|th)(?: day)? of\s+(?:the\s+)?(?:(?:lunar|leap)\s+)*(\d{1,2})(?:st|nd|rd|th) (?:lunar |leap )?(?:month|moon)/gi,
    ([all = '', , d, m]) => ({ m: Number(m), d: Number(d), leap: /leap/i.test(all), script: 'lunar' }),
  ],
  [
    /(^|\D)(?:leap )?(\d{1,2})(?:st|nd|rd|th) (?:lunar |leap )?(?:month|moon)(?: leap)?[\s,]{0,2}(\d{1,2})(?:st|nd|rd|th)?(?: day)?(?!\d)/gi,
    ([all = '', , m, d]) => ({ m: Number(m), d: Number(d), leap: /leap/i.test(all), script: 'lunar' }),
  ],
]

/** 1995年7月, 具体7号; 1984年，腊月生日，初八: a month and a day that stand apart. */
export const MONTH_ALONE =
  /(^|[^\d一二三四五六七八九十个几])(\d{1,2}|[一二三四五六七八九正冬腊]|十[一二]?)月(?!子|龄|大|\s?[\d一二三四五六七八九十初廿])/g
export const DAY_ALONE = new RegExp(
  `(^|[^\\d月十廿卅${CN.slice(1, -1)}])(?:(${DAY_NUMBER})\\s?[号日]|(?:具体|日子|哪天)[是为:]{0,2}(${DAY_NUMBER})(?![\\d点:月])|(${DAY_NUMBER})(?=[那当]天)|(初[一二三四五六七八九十]|廿${CN}))`,
  'g',
)

/** A year that stands alone. */
export const LONE_YEAR = new RegExp(
  `(^|[^\\d.:/-]|\\D:)((?:1[89]|20)\\d\\d|(?:一九|二[〇零○])${CN}{2}(?!${CN})|(?:(?:${Object.keys(ERAS).join('|')})(?:\\d{1,3}|元|[零〇一二三四五六七八九十百]{1,6})|\\d{2}|${CN}{2}|${CN}{4})(?=\\s?年))(?![\\d:/-]|\\.\\d)(?:\\s?年)?`,
  'g',
)
