/** English names that many screens need, by their Chinese ones. */
import { BRANCHES } from '../calendar/ganzhi.ts'
import { animalOf } from '../engine/elements.ts'

type Names = Readonly<Record<string, string>>

export const EN_ZOD: Names = Object.fromEntries(
  Array.from('鼠牛虎兔龙蛇马羊猴鸡狗猪', (animal, i) => [animal, animalOf(BRANCHES[i]!)]),
)

export const EN_XZ: Names = {
  白羊: 'Aries',
  金牛: 'Taurus',
  双子: 'Gemini',
  巨蟹: 'Cancer',
  狮子: 'Leo',
  处女: 'Virgo',
  天秤: 'Libra',
  天蝎: 'Scorpio',
  射手: 'Sagittarius',
  摩羯: 'Capricorn',
  水瓶: 'Aquarius',
  双鱼: 'Pisces',
}

/** Weekdays by the character that follows 周 or 星期. */
export const EN_WD: Names = { 一: 'Mon', 二: 'Tue', 三: 'Wed', 四: 'Thu', 五: 'Fri', 六: 'Sat', 日: 'Sun' }

/** Months in their order. */
export const EN_MONTHS: readonly string[] = 'Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec'.split(' ')
