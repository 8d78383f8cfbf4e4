/** Forms of times that mean something only where somebody else decides whether they belong to a birth: 0745, 男早8, 卯. */
import { IS, type LooseForm, NEXT } from './loose_dates.ts'
import { cnNum } from './numerals.ts'
import type { PartHeld } from './part.ts'
import { BRANCHES, STEMS } from './pillars.ts'
import { TAKEN } from './taking.ts'
import { clock, doubleHour, PART, PART_BEFORE } from './time_forms.ts'

const time = (h: string | number | undefined, mi: string | number = 0, part = ''): PartHeld | undefined => {
  const times = clock(cnNum(h), Number(mi), part)
  return times.length ? { kind: 'time', times } : undefined
}
const branch = (zhi = ''): PartHeld => ({ kind: 'time', times: [doubleHour(zhi)] })

/** Numbers of times that would else be taken for years or days. */
export const TIMES_BEHIND_DATES: readonly LooseForm[] = [
  // 时:22 分:05; hour 22, minute 5
  [
    new RegExp(`(^|[^a-z])(?:[时时]间?|hour|h)${IS}(\\d{1,2})${NEXT}(?:分|min(?:ute)?|m)${IS}(\\d{1,2})(?!\\d)`, 'gi'),
    ([, , h, mi]) => time(h, mi),
  ],
  // 19870623 1940; but 10月8日 1958 is a year
  [
    new RegExp(
      `(${TAKEN}[\\s,|/_-]{0,3}(?:[男女mf][\\s,|/_-]{1,3})?(?:at )?)([01]\\d|2[0-3])([0-5]\\d)(?!\\d|年|[./:-]\\d|\\s?[ap]\\.?\\s?m)`,
      'gi',
    ),
    ([, , h, mi], _, isBehindDate) => (isBehindDate() ? time(h, mi) : undefined),
  ],
  // 1990\t12\t2\t21\t5
  [new RegExp(`(${TAKEN}([\\t,;|]))(\\d{1,2})\\2(\\d{1,2})(?!\\d)`, 'g'), ([, , , h, mi]) => time(h, mi)],
  // time (24h): 1835; TIME 18 00; 时间:15,25
  [
    /((?:\bat |\b(?:time|tob)[^\d\n]{0,12}|时[间辰刻][^\d\n]{0,12})(?:24\s?(?:h|小时制)\)?:?\s?)?)([01]?\d|2[0-3])[\s,-]?([0-5]\d)(?!\d|年|[.:/-]\d|\s?(?:[ap]\.?\s?m|in |at ))/gi,
    ([, , h, mi]) => time(h, mi),
  ],
]

/** Han characters that may stand right before a branch which is an hour: 男辰, 农卯, 他申我酉. */
const BEFORE_BRANCH = '男女农历阴写的是个方爸妈我他她爷奶公婆哥姐弟妹夫妻父母'

export const LOOSE_TIMES: readonly LooseForm[] = [
  // 戊辰 癸亥 辛未 癸巳
  [
    new RegExp(`((?:[${STEMS}][${BRANCHES}][年月日柱]?[\\s,]{0,2}){3}[${STEMS}])([${BRANCHES}])时?`, 'g'),
    ([, , zhi]) => branch(zhi),
  ],
  // 夫辰妻戌, 一个卯一个酉
  [
    new RegExp(`([${BEFORE_BRANCH}])([${BRANCHES}])(?=一?[${BEFORE_BRANCH}][${BRANCHES}])`, 'g'),
    ([, , zhi]) => branch(zhi),
  ],
  [
    new RegExp(`(^|[^\\u4e00-\\u9fff]|[${BEFORE_BRANCH}](?!子)|[生时](?!辰))([${BRANCHES}])(?![\\u4e00-\\u9fff])`, 'g'),
    ([, , zhi]) => branch(zhi),
  ],
  [new RegExp(`(自己)([${BRANCHES}])时`, 'g'), ([, , zhi]) => branch(zhi)],
  [/()(?:正午|晌午头)/g, () => time(12)],
  // the night has five watches
  [/()([一二三四五])更/g, ([, , watch]) => branch(BRANCHES.charAt((cnNum(watch) + 9) % 12))],
  // 男早8, 中午12, 上午10 20, 早八
  [
    new RegExp(
      `()(${PART_BEFORE}|[早晚朝夜午晨])[ ,]?(\\d{1,2}|[一二三四五六七八九十]{1,2}(?![\\u4e00-\\u9fff]))(?:[.,\\s]([0-5]\\d))?(?![\\d月年日号])`,
      'gi',
    ),
    ([, , part, h, mi]) => time(h, mi, part === '午' ? '中午' : part),
  ],
  // 17h, 8h30, 12nn, 6-ish pm, 8+
  [
    new RegExp(
      `(^|[^\\d.:])(\\d{1,2})\\s?(?:h|nn|-?ish|\\+| something)(?:\\s?([0-5]\\d))?(?: (${PART}))?(?![a-z\\d])`,
      'gi',
    ),
    ([, , h, mi, part]) => time(h, mi, part),
  ],
  // 14.35, 0745
  [
    new RegExp(`(^|[^\\d.:/-]|${TAKEN}[./-]|[^\\d${TAKEN}][:-])([01]?\\d|2[0-3])[.:]([0-5]\\d)(?!\\d|[.:/-]\\d)`, 'g'),
    ([, , h, mi]) => time(h, mi),
  ],
  [/(^|[^\d.:/-]|\D[:/-])([01]\d|2[0-3])([0-5]\d)(?!\d|[.:/-]\d)/g, ([, , h, mi]) => time(h, mi)],
  [
    /(^|[^a-z])(?:at|about|around|bout|round|a las|às|à|um|kl) (\d{1,2})(?!\d|[./:-]\d|\s?(?!de )[a-z]{2})/gi,
    ([, , h]) => time(h),
  ],
]

/** 13, in a cell of its own. */
export const LONE_HOUR: LooseForm = [/(^|[\t,;|]\s?)(\d{1,2})(?=$|[\t,;|\n])/g, ([, , h]) => time(h)]
