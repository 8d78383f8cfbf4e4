/** The forms in which people write times of day, and which hours each of them may mean. */
import { MINUTE_WORDS, minuteOf } from './english.ts'
import { cnDigits, cnNum } from './numerals.ts'
import { animalAt, BRANCHES, IN_ENGLISH, STEMS } from './pillars.ts'
import { TAKEN } from './taking.ts'

export interface Time {
  h: number
  mi: number
  /** Given as this double hour, of which it is the start. */
  zhi?: string
  /** Of 子, through which midnight goes: the hour that begins the day, or the one that ends it. */
  early?: true
  late?: true
  /** Minutes after a midnight of which it is not clear whether it begins or ends the day. */
  turn?: number
}

export interface TimeAt {
  from: number
  to: number
  /** The likeliest reading first; empty when no clock shows it. */
  times: Time[]
  /** Without a word for the half of the day, and no later than noon. */
  loose: boolean
}

/** Words for the parts of a day, and which hour a number of the clock is there. */
const PARTS: readonly [words: string, hours: (h: number) => number[] | 'turn'][] = [
  ['凌晨|后半夜|下半夜', h => (h === 12 ? [0] : h > 7 && h < 12 ? [h, h + 12] : [h])],
  [
    '三更半夜|半夜三更|大半夜|[半深午]夜|夜[里间]|[前上]半夜|\\b(?:at |in (?:(?:the|da) )?)?(?:night|nite)(?![a-z])',
    h => (h === 12 || h === 0 || h === 24 ? 'turn' : h > 5 && h < 12 ? [h + 12] : [h]),
  ],
  [
    '早上|早晨|清晨|大?清早|一大?早|早[间起]|透早|[朝晨]早|天(?:刚|蒙蒙)?亮|上[午昼]|\\b(?:in (?:(?:the|da) )?|of )?(?:early )?mornin(?:g|.)?(?![a-z])|a\\.?\\s?m(?![a-z])\\.?',
    h => (h > 12 ? [h, h - 12] : [h]),
  ],
  ['大?中午|正午|晌午头?|晏昼|[午中]饭(?:时间|[前后])?', h => (h < 6 ? [h + 12] : [h])],
  [
    '下[午昼]|午后|后半?晌|下晡|傍晚|黄昏|下晚|傍黑|天?擦黑|麻麻黑|\\b(?:in (?:(?:the|da) )?)?(?:afternoon|arvo)(?![a-z])|p\\.?\\s?m(?![a-z])\\.?',
    h => (h < 12 ? [h + 12] : [h]),
  ],
  [
    '晚上|晚间|晚黑儿?|黑[了家]|[当夜]晚|晚[餐饭](?:时间|[前后])?|天(?:刚)?黑|入夜',
    h => (h === 12 || h === 0 || h === 24 ? 'turn' : h > 4 && h < 12 ? [h + 12] : [h]),
  ],
  [
    '\\b(?:in (?:(?:the|da) )?)?(?:early )?evenin(?:g|.)?(?![a-z])',
    h => (h === 12 || h === 0 ? 'turn' : h < 12 ? [h + 12] : [h]),
  ],
]
export const PART = PARTS.map(([words]) => words).join('|')
const PART_ALONE = new RegExp(`^(?:${PART}|[早晚]|[ap]m)$`, 'i')

/** Whether a cell holds nothing but a part of the day. */
export const isPartOfDay = (text: string) => PART_ALONE.test(text.trim())

/** Before a number am is a word, and not the end of Adam. */
export const PART_BEFORE = PART.replace(/[ap]\\.\?/g, word => `\\b${word}`)
const KINDS = PARTS.map(([words, hours]) => ({ test: new RegExp(`^(?:${words})$`, 'i'), hours }))
/** These count only right before a number. */
const SHORT: Readonly<Record<string, string>> = { 早: '早上', 晨: '早上', 朝: '早上', 晚: '晚上', 夜: '夜里' }

const CN = '[一二两三四五六七八九十零〇]'
const NUMBER = `\\d{1,2}|${CN}{1,3}`
const HOUR = '\\d{1,2}|[零〇]|二?十[一二三四五六七八九]?|[一二两三四五六七八九]'
/** 零五, 十五, 三十二, 三五; in 八点十五九三年 and 八点二零零三年 a year begins behind them. */
const MINUTES =
  '[零〇过]\\s?[一二三四五六七八九](?!年)|[一二三四五]?十(?:[一二三四五六七八九](?![零〇一二三四五六七八九]年))?|廿[一二三四五六七八九]?|[一二三四五][零〇一二三四五六七八九](?![零〇一二三四五六七八九年])'
const FILL = '(?:at|about|around|time|大概|大约|差不多|刚过|刚刚?|过了?|时分|时间|那[会个]儿?|[\\s,，(:的约快在]){0,3}'
const FRONT = `(?:(${PART_BEFORE})${FILL}|([早晚夜]|[晨朝](?!\\s?(?:1[3-9]|2\\d)))(?:大概|大?约|\\s)?)?`
/** What may follow a part of the day that is said of a birth: in 7:20 晚上再聊 it begins the next sentence. */
const OF_BIRTH_BEHIND =
  '(?!(?!生(?![意病活气])|出[生世来]|的(?:$|[\\s,;。)生时])|[吧呢左降诞]|那[会个]|时[分候]|吉时|[男女](?![朋友生性儿人]))[\u4e00-\u9fff])'
/** The part of the day may follow: 三点 下午, 3:20 PM, 8 in the evening. */
const BACK = `(?:[ \\t]?[(,]?[ \\t]?(${PART}|[早晚](?=$|[\\s,;。)]))${OF_BIRTH_BEHIND}(?![ \\t]?(?:${NUMBER})\\s?[点时:]))?`
/** 08:30+08:00, 8:30 GMT+8 */
const ZONE = '(?:\\s?(?:(?:GMT|UTC)\\s?[+-]\\d{1,2}(?::?\\d\\d)?|\\+\\d\\d:?\\d\\d)(?![\\d:]))?'
/** 8:05 斤 is no time, but in 8:05 6斤2两 it is. */
const UNIT =
  '(?!\\d?[ \\t]?(?:斤|两(?![个人口位]|家)|公斤|千克|kg|米(?=$|[\\s,;。\\d])|cm|度|岁|水(?=$|[\\s,;。\\d])|元(?![宵旦])|块|%))'

/** 14h; behind it there may be more: 14h 5m, 14h-15h */
const FULL_HOUR = '([01]?\\d|2[0-3])\\s?h'
const ALONE = '(?![a-z\\d]|[\\s:.~–-]{1,3}\\d{1,2}(?!\\d))'

/** The times that an hour and a minute may mean in a part of the day. */
export function clock(h: number, mi: number, part = ''): Time[] {
  const word = SHORT[part] ?? part
  if (mi > 59 || h > 24) return []
  const hours = word ? KINDS.find(({ test }) => test.test(word))?.hours(h) : h === 24 ? 'turn' : [h]
  if (hours === 'turn') return [{ ...doubleHour('子'), turn: mi }]
  // twelve in the morning is noon for one and midnight for the other
  if (h === 12 && /^(?:早|晨|清|上午|上昼|朝|天)/.test(word))
    return [
      { h: 0, mi },
      { h: 12, mi },
    ]
  if (h === 12 && /^a\.?\s?m|mornin/i.test(word)) return [{ h: 0, mi }]
  return (hours ?? [h]).filter(hour => hour < 24).map(hour => ({ h: hour, mi }))
}

export function doubleHour(zhi: string): Time {
  return { h: (BRANCHES.indexOf(zhi) * 2 + 23) % 24, mi: 0, zhi }
}

/** The number of the double hour in which a time lies. */
export const branchOf = ({ h }: { h: number }) => (((h + 1) / 2) | 0) % 12

export const EARLY: Time = { h: 0, mi: 0, zhi: '子', early: true }
export const LATE: Time = { ...doubleHour('子'), late: true }
/** Which half of 子 a word beside it means; 半夜 says nothing of it. */
const EARLY_WORD = /^(?:凌晨|后半夜|下半夜|早)/
const LATE_WORD = /^(?:晚|当晚|[前上]半夜|夜$)/

const WORDS = ['one', 'two', 'three', 'four', 'five', 'six', 'seven', 'eight', 'nine', 'ten', 'eleven', 'twelve']
const WORD = `\\d{1,2}|${WORDS.join('|')}`
const numberOf = (word = '') => minuteOf(word) || cnNum(word)

/** The double hours as they sound in Chinese. */
export const HOUR_PINYIN = ['zi', 'chou', 'yin', 'mao', 'chen', 'si', 'wu', 'wei', 'shen', 'you', 'xu', 'hai']
const HOURS = [...IN_ENGLISH, ...HOUR_PINYIN].join('|')
const hourOf = (name: string) => {
  const animal = animalAt(name)
  return BRANCHES.charAt(animal < 0 ? HOUR_PINYIN.indexOf(name) : animal)
}

const PART_IN_ENGLISH =
  '\\b(?:(?:in(?: the| da)?|at|of) )?(?:early )?(?:mornin(?:g|.)?|afternoon|arvo|evenin(?:g|.)?|night|nite)(?![a-z])'

type Form = readonly [
  RegExp,
  (groups: (string | undefined)[]) => { times: Time[]; part?: string; h?: number } | undefined,
]

/** 三五 is said for 三十五. */
const minutesOf = (text: string) => (Number.isNaN(cnNum(text)) ? cnDigits(text) : cnNum(text))

const at = (h: number, mi: number, part = '') => ({ times: clock(h, mi, part), part, h })

interface Span {
  /** Not one of two. */
  isSpan?: boolean
  /** It lasts until a minute before: 8:59. */
  last?: boolean
  /** 之间 is said of it. */
  isWithin?: boolean
  /** The part of the day stands behind, and is said of the end. */
  isBehind?: boolean
  partOfEnd?: string
}

/** From one hour to another, or one of two. */
export function between(
  from: number,
  to: number,
  part: string,
  { isSpan, last, isWithin, isBehind, partOfEnd = part }: Span,
) {
  // 11-1 am
  const isTurned = isBehind && from === 11 && to === 1
  const [start, end] = [clock(from, 0, part)[0], clock(to, 0, partOfEnd)[0]]
  if (!start || !end) return undefined
  if (isTurned) start.h = (end.h + 22) % 24
  // 晚上12点到1点: half past midnight may be on either side of it
  if (start.turn !== undefined && isSpan) return { times: [{ ...start, turn: 30 }], part: ' ', h: from }
  const hours = (to - from + (last ? 25 : 24)) % 12
  // 1点到3点 is a double hour, of which 2点到3点 may miss the true one; 1:00-1:59 lies within it
  const isHalf = hours === 1 && (last || isWithin || start.h === 23 || start.h === 0)
  const isWhole = isSpan && (isHalf || (hours === 2 && start.h % 2 === 1))
  const whole = () => doubleHour(BRANCHES.charAt(((start.h + 1) >> 1) % 12))
  const times = !isWhole ? [start, end] : !start.h ? [EARLY] : [start.h === 23 && isHalf ? LATE : whole()]
  return { times, part: isWhole ? part : part || ' ', h: from }
}

/** The forms of a time; the first group is what stands before it. */
export const TIME_FORMS: readonly Form[] = [
  // 3:15p, 12:10a, but not 8:30A型血
  [
    /(^|[^\d:.])(\d{1,2})[:.]([0-5]\d)(\s?p|a(?![型血]))(?![.'’]?[a-z\d])/gi,
    ([, , h, mi, half = '']) => at(Number(h), Number(mi), `${half.trim()}m`),
  ],
  // 3:15 de la tarde, 8h15 du soir
  [
    /(^|[^\d:.])(\d{1,2})(?:[:.h]([0-5]\d)?)? (?:d[ea] (?:la )?(tarde)|de l.(apr)[eè]s.midi|d[ea] (?:la )?no(?:ch|it)e|du soir|mlm)(?![a-z])/gi,
    ([, , h, mi, ...afternoon]) => at(Number(h), Number(mi ?? 0), afternoon.some(Boolean) ? '下午' : '晚上'),
  ],
  // three thirty in the afternoon, eight oh five pm
  [
    new RegExp(`(^|[^a-z\\d])(${WORDS.join('|')})[\\s-](?:oh?[\\s-])?(${MINUTE_WORDS})[\\s,]{1,2}(${PART})`, 'gi'),
    ([, , hour, minutes = '', part]) => at(numberOf(hour), minuteOf(minutes), part),
  ],
  [
    new RegExp(
      `(^|[^a-z\\d:])(?:(?:a )?(quarter|half)|(five and twenty|\\d{1,2}|${MINUTE_WORDS})(?: min(?:ute)?s?)?) (past|to|after|before) (${WORD}|noon|midnight)(?![a-z\\d])(?: o'?clock)?${BACK}`,
      'gi',
    ),
    ([all = '', , part, minutes, way, hour, behind]) => {
      // 1 to 3 am
      if (/^\d*[1-46-9]$/.test(minutes ?? '') && /to|before/i.test(way!) && !/min/i.test(all)) return undefined
      const mi = part ? (/^q/i.test(part) ? 15 : 30) : /and/i.test(minutes ?? '') ? 25 : numberOf(minutes)
      const [named, half] = /noon/i.test(hour!)
        ? [12, '中午']
        : /midnight/i.test(hour!)
          ? [24, '夜里']
          : [numberOf(hour), behind]
      const isPast = /past|after/i.test(way!)
      if (named === 24) return { times: isPast ? [{ h: 0, mi }] : [{ h: 23, mi: 60 - mi }], part: ' ' }
      return isPast ? at(named, mi, half) : at(named - 1, 60 - mi, half)
    },
  ],
  // half eight
  [
    new RegExp(`(^|[^a-z\\d])half (${WORD})(?![a-z\\d])${BACK}`, 'gi'),
    ([, , hour, behind]) => at(numberOf(hour), 30, behind),
  ],
  // 8 30 pm, 840pm, 8-45 pm; 10-11 am is a span
  [
    new RegExp(
      `(^|[^\\d:./-])(\\d{1,2})(?:[ .]?([0-5]\\d)|\\s?-\\s?((?!1[0-2])[0-5]\\d))[\\s-]{0,3}(p\\.?\\s?m(?![a-z])\\.?|a\\.?\\s?m(?![a-z])\\.?|${PART_IN_ENGLISH})`,
      'gi',
    ),
    ([, , h, mi, behind, part]) => (Number(h) < 13 ? at(Number(h), Number(mi ?? behind), part) : undefined),
  ],
  // between 1 and 3 in the afternoon, from seven to nine at night, 4 or 5 am
  [
    new RegExp(
      `(^|[^a-z\\d/:.-])(?:between |from |(?=[a-z\\d]+ or ))(${WORD})(?::00)?(?: ?(${PART_IN_ENGLISH}|[ap]\\.?m(?![a-z])\\.?))?(?:\\s?-\\s?| (?:and|to|till|until|or) )(${WORD})(?::00)?(?: o'?clock)?[\\s,]{0,2}(${PART_IN_ENGLISH}|[ap]\\.?m(?![a-z])\\.?)`,
      'gi',
    ),
    ([, , from, first, to, part = '']) =>
      between(numberOf(from), numberOf(to), first ?? part, { isSpan: true, isBehind: !first, partOfEnd: part }),
  ],
  // 晚上八点多快九点, 九点多10点不到
  [
    new RegExp(
      `(^|[^\\d:/.-])${FRONT}(${NUMBER})点多?钟?多?,?(?:(?:快|将近|不到|没到|差点)到?(${NUMBER})点钟?|到?(${NUMBER})点钟?[不没]到)`,
      'g',
    ),
    ([, , part, short, hour, before, behind]) => {
      const [from, to] = [cnNum(hour), cnNum(before ?? behind)]
      return to === from + 1 ? between(from, to, part ?? short ?? '', { isSpan: true, isWithin: true }) : undefined
    },
  ],
  // 7-9点, 07:00-08:59, 10点到11点之间, 3点和5点之间, 8点或者10点, 3-4 pm
  [
    new RegExp(
      `(^|[^\\d:/.-])${FRONT}(${NUMBER})(?::00|[点时]钟?)?\\s?(?:([-–—~至到]|and|to|[和与](?=[^,;。]{2,6}之?间))|或者?|还是)\\s?(早上|晚上|上午|下午|凌晨|中午)?(${NUMBER})(?::00|(:59)|[点时](?!半)|(?=\\s?[ap]\\.?m))(?![\\d:/.-])(?=(之间)|)${BACK}`,
      'gi',
    ),
    ([, , before, short, from, span, partOfEnd, to, last, within, behind]) =>
      between(cnNum(from), cnNum(to), before ?? short ?? behind ?? '', {
        ...{ isSpan: !!span, last: !!last, isWithin: !!within, partOfEnd },
        isBehind: !before && !short && !!behind,
      }),
  ],
  // 七八点, 4、5点
  [
    new RegExp(
      `(^|[^一二两三四五六七八九十])${FRONT}(十?)([一二两三四五六七八九]|\\d(?=、))、?([二两三四五六七八九十]|\\d)[点时]钟?(?=(之间)|)`,
      'g',
    ),
    ([, , part, short, ten, first = '', second = '', within]) => {
      const [a, b] = [cnNum(first), cnNum(second)]
      const span = { isSpan: !!within, isWithin: !!within }
      return b === a + 1 ? between(a + (ten ? 10 : 0), b + (ten ? 10 : 0), part ?? short ?? '', span) : undefined
    },
  ],
  [
    new RegExp(
      `(^|[^\\d:.]:?)${FRONT}(\\d{1,2})(?: ?: ?(?!\\d\\d:\\d\\d)|:)(\\d{1,2})(?::\\d{1,2}(?:\\.\\d+)?)?(?![\\d:])${ZONE}${UNIT}${BACK}`,
      'gi',
    ),
    ([, , part, short, h, mi, behind]) => at(Number(h), Number(mi), part ?? short ?? behind),
  ],
  // 十一點搭三: the hand stands at three
  [
    new RegExp(`()${FRONT}(${NUMBER})点搭正?(\\d{1,2}|${CN}{1,2})(?![\\d分])`, 'g'),
    ([, , part, short, hour, five]) => at(cnNum(hour), cnNum(five) * 5, part ?? short),
  ],
  // 差五分八点, 差10分钟下午4点
  [
    new RegExp(`()${FRONT}差\\s?(?:(${NUMBER})\\s?分钟?|(一刻)钟?)[到就]?(${PART_BEFORE})?(${NUMBER})点钟?`, 'g'),
    ([, , part, short, minutes, quarter, behind, hour]) =>
      at(cnNum(hour) - 1, quarter ? 45 : 60 - cnNum(minutes), part ?? short ?? behind),
  ],
  [
    new RegExp(
      `(^|[^\\d.:一二两三四五六七八九十]|[一二三四五六日](?=${PART_BEFORE})|[一二三四五六七八九十](?=\\d|[零〇]点)|十(?=[早晚]上)|[^\\d]:)${FRONT}(${HOUR})\\s?(?:点钟?|时(?!辰))(?:\\s?差\\s?(${NUMBER})\\s?分|(?:刚?过|[零〇,])?\\s?(${NUMBER})\\s?分|(?: (?=[0-5]\\d|${CN}{2}))?(${MINUTES}|[零〇过]?(?:\\d{2}(?!\\d)|\\d(?!\\d)|${CN}(?![\u4e00-\u9fff])|${CN}(?=[出生左右的多])))(?!刻|个字)分?|\\s?(半)|([一两二三1-3])刻|([一二两三四五六七八九十\\d]{1,2})个字)?${UNIT}${BACK}`,
      'gi',
    ),
    ([, , part, short, hour, less, minutes, more, half, quarter, fives, behind]) => {
      const h = cnNum(hour)
      if (Number.isNaN(h)) return undefined
      const word = part ?? short ?? behind
      if (less) return at(h - 1, 60 - cnNum(less), word)
      // 朝早6点3: in Cantonese the hand stands at three
      if (more?.length === 1 && /朝早|昼|夜晚/.test(word ?? '')) return at(h, cnNum(more) * 5, word)
      const mi = minutesOf(minutes ?? more?.replace(/^[零〇过]\s?/, '') ?? '0')
      return at(h, half ? 30 : quarter ? cnNum(quarter) * 15 : fives ? cnNum(fives) * 5 : mi || 0, word)
    },
  ],
  // 9h15 pm
  [
    /(^|[^\d:.])(\d{1,2})(?:[:.h](\d\d))?\s?([ap])\.?\s?m(?![a-z])\.?/gi,
    ([, , h, mi, half = '']) => at(Number(h), Number(mi ?? 0), `${half}m`),
  ],
  // 8.20早上, 9.15 night
  [
    new RegExp(`(^|[^\\d.])(\\d{1,2})\\.([0-5]\\d)[ \\t]?(${PART})(?!\\s?(?:${NUMBER})\\s?[点时:])`, 'gi'),
    ([, , h, mi, part]) => at(Number(h), Number(mi), part),
  ],
  // 3 o'clock early morning, ten at night
  [
    new RegExp(
      `(^|[^a-z\\d])(${WORD})(?:\\s?o.?\\s?clock)?[ ,]{1,2}(${PART_IN_ENGLISH}|[ap]\\.?\\s?m(?![a-z])\\.?)`,
      'gi',
    ),
    ([, , hour, part]) => at(numberOf(hour), 0, part),
  ],
  // morning 5 o'clock, in the afternoon at three
  [
    new RegExp(
      `(^|[^a-z])(${PART_IN_ENGLISH})[ ,]{1,2}(?:(?:at|about|around|time) )?(${WORD})(?:\\.([0-5]\\d))?(?:\\s?o.?\\s?clock)?(?![a-z\\d])`,
      'gi',
    ),
    ([, , part, hour, mi]) => at(numberOf(hour), Number(mi ?? 0), part),
  ],
  [new RegExp(`(^|[^a-z\\d])(${WORD})\\s?o.?\\s?clock`, 'gi'), ([, , hour]) => at(numberOf(hour), 0)],
  [/(^|[^a-z])(?:noon|midday)(?![a-z])/gi, () => at(12, 0, '中午')],
  [/(^|[^a-z])midnight(?![a-z])/gi, () => at(12, 0, '半夜')],
  [/(^|\D)([01]\d|2[0-3])([0-5]\d)\s?(?:h(?:rs?|ours)?)(?![a-z])/gi, ([, , h, mi]) => at(Number(h), Number(mi), ' ')],
  // 下午2h, 晚8h30
  [
    new RegExp(`()(?:(${PART_BEFORE})${FILL}|([早晚夜]))${FULL_HOUR}(?:\\s?([0-5]\\d)(?!\\d)|${ALONE})`, 'gi'),
    ([, , part, short, h, mi = '0']) => at(Number(h), Number(mi), part ?? short),
  ],
  // 15h30
  [/(^|[^\d:])([01]?\d|2[0-3])\s?h\s?([0-5]\d)(?!\d)/gi, ([, , h, mi]) => at(Number(h), Number(mi), ' ')],
  // 14h, alone or behind a date; anywhere else, and in 14h产程, it may be how long something took
  [
    new RegExp(`((?:^|${TAKEN})[\\s,]{0,2})${FULL_HOUR}${ALONE}(?![\u4e00-\u9fff]| of )${BACK}`, 'gi'),
    ([, , h, part]) => at(Number(h), 0, part),
  ],
  // 晚8.30, 下午3.20
  [
    new RegExp(`()(?:(${PART_BEFORE})\\s?|([早晚夜]))(\\d{1,2})\\.([0-5]\\d)(?![\\d.])${UNIT}`, 'gi'),
    ([, , part, short, h, mi]) => at(Number(h), Number(mi), part ?? short),
  ],
  // 1990.5.6 8.30; 19900506 0830
  [
    new RegExp(`(${TAKEN}[\\s,]{0,2}(?:[男女]\\s)?)(\\d{1,2})\\.([0-5]\\d)(?![\\d.])${UNIT}`, 'gi'),
    ([, , h, mi]) => at(Number(h), Number(mi)),
  ],
  // 1991 10 15 20 30
  [
    new RegExp(`(${TAKEN}[\\s./-])([01]?\\d|2[0-3])[\\s./-]([0-5]\\d)(?![\\d./-])${UNIT}`, 'gi'),
    ([, , h, mi]) => at(Number(h), Number(mi), ' '),
  ],
  [
    new RegExp(`(^|[^a-z])(?:hour(?: of|:)(?: the)? (${HOURS})|(${HOURS}) hour)(?![a-z])`, 'gi'),
    ([, , of, before]) => ({ times: [doubleHour(hourOf((of ?? before ?? '').toLowerCase()))], part: ' ' }),
  ],
  // 时间0530
  [
    new RegExp(`(时[间辰][是为:\\s]{0,2})([01]\\d|2[0-3])([0-5]\\d)(?!\\d)${UNIT}`, 'gi'),
    ([, , h, mi]) => at(Number(h), Number(mi), ' '),
  ],
  // 晚8
  [/(^|[^\u4e00-\u9fff])([早晚])(\d{1,2})(?=$|[\s,;。)])/g, ([, , part, h]) => at(Number(h), 0, part)],
  // 时辰是亥
  [
    new RegExp(`(时辰[是为:\\s]{0,2})([${BRANCHES}])(?![\u4e00-\u9fff])`, 'g'),
    ([, , zhi = '']) => ({ times: [doubleHour(zhi)], part: ' ' }),
  ],
  // 1962.2.5卯; 1961.5.17 / 亥 / 寡居
  [
    new RegExp(`(${TAKEN}[\\s/|,]{0,3})([${BRANCHES}])(?=$|[\\s,;。/|](?!${TAKEN}))`, 'g'),
    ([, , zhi = '']) => ({ times: [doubleHour(zhi)], part: ' ' }),
  ],
  [
    new RegExp(`(${TAKEN}[\\s,]{0,2})([01]\\d|2[0-3])([0-5]\\d)(?:[0-5]\\d)?(?!\\d|年|[-/.]\\d)${UNIT}`, 'gi'),
    ([, , h, mi]) => at(Number(h), Number(mi), ' '),
  ],
  // neither 甲子时 nor 王子时 is an hour
  [
    new RegExp(
      `(^|[^上中下王李张刘陈杨${STEMS}])(?:(${PART})的?\\s?)?([早晚夜正]?)([${BRANCHES}])(?:时(?!间|分)辰?[初中末正]?(?:[一二三四]刻)?|[初正][一二三四]刻|[初末正](?![\u4e00-\u9fff]))(?=[\\s(,]{0,2}(凌晨|后半夜|下半夜|晚上)(?:$|[\\s),;。]|出?生)|)`,
      'g',
    ),
    ([, , part = '', which = '', zhi = '', behind = '']) => {
      const word = which || part || behind
      if (zhi === '子' && EARLY_WORD.test(word)) return { times: [EARLY], part: ' ' }
      return { times: [zhi === '子' && LATE_WORD.test(word) ? LATE : doubleHour(zhi)], part: ' ' }
    },
  ],
]
