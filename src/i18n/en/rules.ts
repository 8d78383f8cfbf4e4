/** English for texts that carry numbers, dates and names: tried in order on a whole text that the map lacks. */
import { two } from '../../base/text.ts'
import { EN_WD, EN_XZ, EN_ZOD } from '../en_names.ts'

/** `$1`, `$2` … in a template stand for the captured parts. */
export type Rule = readonly [pattern: RegExp, english: string | ((parts: string[], map: Map<string, string>) => string)]

/**
 * A name that the table lacks comes back unchanged, so an unexpected animal stays in Chinese
 * instead of vanishing.
 */
const zodiac = (name = '') => EN_ZOD[name] ?? name
/**
 * Only the presence of the captured mark counts; the leading space sets it off from the zone
 * before it.
 */
const dst = (mark?: string) => (mark ? ' (DST)' : '')

/** The correction of the clock, `-5分8秒`, in its place behind the zone. */
function offset(tail?: string): string {
  // The group is undefined when the text has no correction at all, and then nothing is added.
  if (tail === undefined) return ''
  // Both kinds of minus are accepted. If the pattern fails, the empty array leaves minutes and
  // seconds undefined.
  const [, sign = '', minutes, seconds] = /^([+\-−]?)(?:(\d+)分)?(?:(\d+)秒)?$/.exec(tail) ?? []
  // With neither part read, the tail is shown as it came. A captured '0' is a non-empty string and
  // still counts as a part.
  if (!minutes && !seconds) return ` · offset ${tail}`
  // `+12分` gives `+12m`, and `-30秒` gives `−30s`.
  const time = minutes ? `${minutes}m${seconds ? `${two(seconds)}s` : ''}` : `${seconds}s`
  return ` · offset ${sign.replace('-', '−')}${time}`
}

/**
 * Backslashes are doubled because this string goes through `new RegExp`. Its one group has to stay
 * the last in both patterns that append it, since their functions read it as the final part.
 */
const CORRECTION = '(?: · 校正([+\\-−]?(?:\\d+分)?(?:\\d+秒)?))?）$'

/**
 * Each pattern is anchored at both ends, so a rule fits a whole text and not a piece of it. None
 * has the g flag: with it, `exec` would remember its position between calls and miss matches.
 * `（东经116.4° · UTC+8 · 校正-14分）` becomes `(E 116.4° · UTC+8 · offset −14m)`.
 */
const EN_RX: readonly Rule[] = [
  [/^重新发送（(\d+) 秒）$/, 'Resend ($1s)'],
  [
    /^暂未上云（(.+)），稍后自动重试$/,
    ([, why = ''], map) => `Not backed up yet (${map.get(why) ?? why}). The app will try again automatically`,
  ],
  [/^已添加 (\d+) 个$/, '$1 added'],
  [/^共 (\d+) 个，点选生成完整时间局：$/, '$1 matches · tap one to build the full chart:'],
  [/^型：(.*)$/, 'type: $1'],
  [/^(\S子) 23点$/, '$1 11pm'],
  [/^(\d+) [条次]$/, '$1'],
  [/^(\d+) 天$/, '$1 days'],
  [/^(\d+)岁$/, 'Age $1'],
  [/^(\d{4}) (\d+)岁$/, '$1 · age $2'],
  [/^(\d{4}) 年 · 流月（点查流日）$/, '$1 · months (tap one for its days)'],
  [/^(\d+) 位名人四柱 · 只读参考盘$/, '$1 celebrity charts · read-only reference'],
  [/^(\d+) 部典籍 · (\d+) 条名句$/, '$1 classics · $2 quotes'],
  [/^查看全部 (\d+) 条 · 搜索 · 导入导出 ›$/, 'View all $1 · search · import / export ›'],
  [/^共 (\d+) 条$/, '$1 records'],
  [/^已选 (\d+) 条$/, '$1 selected'],
  [/^(\d{4}-\d{2}-\d{2}) · (.)年$/, ([, date, animal]) => `${date} · ${zodiac(animal)}`],
  [/^· (.)年 · (.+)座$/, ([, animal, sign = '']) => `· ${zodiac(animal)} · ${EN_XZ[sign] ?? sign}`],
  [
    /^起运：出生后 (\d+) 年 (\d+) 个月 (\d+) 天起运。已自动定位到$/,
    'Luck pillars begin $1 y $2 m $3 d after birth. Auto-positioned to ',
  ],
  [
    new RegExp(`^（([东西])经([\\d.]+)° · (UTC[+\\-−][\\d:]+|地方平时|local mean time)(（夏令时）)?${CORRECTION}`),
    ([, side, degrees, zone = '', summer, tail]) =>
      `(${side === '东' ? 'E' : 'W'} ${degrees}° · ${zone.replace('地方平时', 'local mean time')}${dst(summer)}${offset(tail)})`,
  ],
  [
    new RegExp(
      `^（(无经度（未知地）|超出内核年份范围|outside engine range) · (UTC[+\\-−][\\d:]+)(（夏令时）)?${CORRECTION}`,
    ),
    ([, reason = '', zone, summer, tail]) =>
      `(${reason.startsWith('无') ? 'no longitude, place unknown' : 'outside engine range'} · ${zone}${dst(summer)}${offset(tail)})`,
  ],
  [
    /^日 · 属(.) · 周(.) · 第(\d+)周$/,
    ([, animal, day = '', week]) => ` · ${zodiac(animal)} · ${EN_WD[day] ?? day} · week ${week}`,
  ],
  [/^（(UTC[+−][\d:]+)），已自动校正$/, ' ($1) was in effect — corrected automatically'],
  [/^※ 当时当地使用 (UTC[+−][\d:]+)。$/, '※ At that time the birthplace used $1.'],
  [
    /^※ 当时当地用地方平时，已按出生地经度换算。$/,
    '※ Local mean time was in use there then; converted by the birthplace’s longitude.',
  ],
  [/^节气：(.+)$/, 'Solar terms: $1'],
  [/^(\d+) 年$/, '$1'],
  [/^(\d+) 月$/, 'Month $1'],
  [/^(.+) · 流日（点查流时）$/, '$1 · days (tap one for hours)'],
  [/^(.+)日 · 流时（点某时入动态盘）$/, '$1 day · hours (tap one for the live chart)'],
  // 春分 and 秋分 are solar terms
  [/^([^春秋])分$/, '$1'],
  [/^(..)时 ·$/, '$1 hour ·'],
  [/^登录失败：(.+)$/, ([, reason = ''], map) => `Sign-in failed: ${map.get(reason) ?? reason}`],
  [/^注册失败：(.+)$/, ([, reason = ''], map) => `Sign-up failed: ${map.get(reason) ?? reason}`],
  [/^例：(.+)$/, 'e.g. $1'],
]

/** The English of a text by the first rule that fits it. */
export function byRule(text: string, map: Map<string, string>): string | undefined {
  // The first match wins, so a narrower rule has to stand before a wider one. In a template `$`
  // takes a single digit, which limits it to nine groups, and a group that took no part becomes
  // empty: `已选 3 条` gives `3 selected`.
  for (const [pattern, english] of EN_RX) {
    const parts = pattern.exec(text)
    if (!parts) continue
    return typeof english === 'string' ? english.replace(/\$(\d)/g, (_, n) => parts[n] ?? '') : english(parts, map)
  }
  // Undefined tells the caller that no rule fitted.
  return undefined
}
