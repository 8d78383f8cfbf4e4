/** English names that many screens need, by their Chinese ones. */

type Names = Readonly<Record<string, string>>

export const EN_ZOD: Names = {
  鼠: 'Rat',
  牛: 'Ox',
  虎: 'Tiger',
  兔: 'Rabbit',
  龙: 'Dragon',
  蛇: 'Snake',
  马: 'Horse',
  羊: 'Goat',
  猴: 'Monkey',
  鸡: 'Rooster',
  狗: 'Dog',
  猪: 'Pig',
}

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
