/** English names that many screens need, by their Chinese ones. */
import type { ShiShen } from '../engine/elements.ts'

type Names = Readonly<Record<string, string>>

export const EN_ZOD: Names = {
  ...{ 鼠: 'Rat', 牛: 'Ox', 虎: 'Tiger', 兔: 'Rabbit', 龙: 'Dragon', 蛇: 'Snake' },
  ...{ 马: 'Horse', 羊: 'Goat', 猴: 'Monkey', 鸡: 'Rooster', 狗: 'Dog', 猪: 'Pig' },
}

export const EN_XZ: Names = {
  ...{ 白羊: 'Aries', 金牛: 'Taurus', 双子: 'Gemini', 巨蟹: 'Cancer', 狮子: 'Leo', 处女: 'Virgo' },
  ...{ 天秤: 'Libra', 天蝎: 'Scorpio', 射手: 'Sagittarius', 摩羯: 'Capricorn', 水瓶: 'Aquarius', 双鱼: 'Pisces' },
}

/** Weekdays by the character that follows 周 or 星期. */
export const EN_WD: Names = { 一: 'Mon', 二: 'Tue', 三: 'Wed', 四: 'Thu', 五: 'Fri', 六: 'Sat', 日: 'Sun' }

/** Months in their order. */
export const EN_MONTHS: readonly string[] = 'Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec'.split(' ')

/** The ten gods where they stand in running text, and so need no marks for where they may be parted. */
export const HP_SS_EN: Readonly<Record<ShiShen, string>> = {
  ...{ 比肩: 'Friend', 劫财: 'Rob Wealth', 食神: 'Eating God', 伤官: 'Hurting Officer', 偏财: 'Indirect Wealth' },
  ...{ 正财: 'Direct Wealth', 七杀: 'Seven Killings', 正官: 'Direct Officer', 偏印: 'Indirect Resource' },
  ...{ 正印: 'Direct Resource' },
}
