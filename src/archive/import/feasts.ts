/** Days that people call by a feast: 1990年中秋, 生日是圣诞节. */

export const FEASTS: Readonly<Record<string, readonly [month: number, day: number]>> = {
  ...{
    春节: [1, 1],
    元宵: [1, 15],
    端午: [5, 5],
    七夕: [7, 7],
    中元: [7, 15],
    中秋: [8, 15],
    重阳: [9, 9],
    腊八: [12, 8],
  },
}
/** 8月15日中秋节 is said of the lunar one. */
const FEAST_BEHIND = new RegExp(`^[\\s,(]?(${Object.keys(FEASTS).join('|')})`)
/**
 * The first of the three numbers is ignored, and the feast must begin behind them after at most
 * one blank, comma or bracket. With 8 and 15 before 中秋节 it holds, with 9 and 10 it does not.
 */
export function isOnFeast([, m, d]: readonly number[], behind: string): boolean {
  const feast = FEASTS[FEAST_BEHIND.exec(behind)?.[1] ?? '']
  return !!feast && feast[0] === m && feast[1] === d
}

/**
 * The words are sources of patterns. They must have no capturing group of their own, since the
 * pattern below tells the feasts apart by the number of the group.
 */
export const SOLAR_FEASTS: readonly [word: string, month: number, day: number][] = [
  ['元旦', 1, 1],
  ['情人节', 2, 14],
  ['(?:三八)?妇女节|三八节', 3, 8],
  ['愚人节', 4, 1],
  ['(?:五一)?劳动节|五一', 5, 1],
  ['(?:六一)?儿童节|六一', 6, 1],
  ['(?:七一)?建党节', 7, 1],
  ['(?:八一)?建军节|八一', 8, 1],
  ['教师节', 9, 10],
  ['(?:十一)?国庆', 10, 1],
  ['平安夜', 12, 24],
  ['圣诞', 12, 25],
]
const SOLAR_FEAST_BEHIND = new RegExp(
  `^[\\s,(]{0,2}(?:就?是)?(?:${SOLAR_FEASTS.map(([word]) => `(${word})`).join('|')})`,
)
/** 二月十四，情人节 is said of the solar one. */
export function isOnSolarFeast([, m, d]: readonly number[], behind: string): boolean {
  // The index of the only filled group is that of the feast: 情人节 fills the second one, so 2 and 14
  // are compared. Without a match the index is -1 and no feast is found.
  const [, ...words] = SOLAR_FEAST_BEHIND.exec(behind) ?? []
  const feast = SOLAR_FEASTS[words.findIndex(Boolean)]
  return !!feast && feast[1] === m && feast[2] === d
}

/**
 * Here, too, a capturing group would shift the groups of FEAST_IN_YEAR, whose third one is the
 * year.
 */
export const ENGLISH_FEASTS: readonly [word: string, month: number, day: number][] = [
  ['new year.?s? eve', 12, 31],
  ['(?:christmas|x-?mas) eve', 12, 24],
  ['christmas|x-?mas', 12, 25],
  ['boxing', 12, 26],
  ['valentine.?s?', 2, 14],
  ['leap day', 2, 29],
  ['(?:st\\.?|saint) patrick.?s?', 3, 17],
  ['april fool.?s?.?', 4, 1],
  ['may day', 5, 1],
  ['halloween', 10, 31],
  ['(?:guy fawkes|bonfire)(?: night)?', 11, 5],
  ['(?:chinese |lunar )?new year.?s?|cny', 1, 1],
]

/** Boxing Day 1983. The day after Christmas and the last one of a lunar year are none of these. */
export const FEAST_IN_YEAR = new RegExp(
  `(^|[^a-z\\d])((?:day (?:after|before) |(?:chinese|lunar) )?(?:${ENGLISH_FEASTS.map(([word]) => word).join('|')}))(?: day)?,? (?:in |of )?((?:19|20)\\d\\d)(?!\\d)`,
  'gi',
)
/**
 * The form must fit the whole word, so that "day after christmas" gives undefined although
 * FEAST_IN_YEAR takes it in. Chinese new year and new year share 1 and 1, and only isLunar parts
 * them.
 */
export function dayOfEnglishFeast(word: string): { m: number; d: number; isLunar: boolean } | undefined {
  const isLunar = /^(?:chinese|lunar|cny)/i.test(word)
  const [, m = 0, d = 0] = ENGLISH_FEASTS.find(([form]) => new RegExp(`^(?:${form})$`, 'i').test(word)) ?? []
  return m ? { m, d, isLunar } : undefined
}

const ALL_FEASTS: readonly [string, number, number, 'lunar'?][] = [
  ...SOLAR_FEASTS,
  ...Object.entries(FEASTS).map(([word, [m, d]]): [string, number, number, 'lunar'] => [word, m, d, 'lunar']),
]
/** The word of any of them. */
export const FEAST = ALL_FEASTS.map(([word]) => word).join('|')

/**
 * 生日中秋 is not found, as a Chinese character stands right before the feast.
 */
export const FEAST_ALONE = new RegExp(`(^|[^\\u4e00-\\u9fff])(${FEAST})节?(?![\\u4e00-\\u9fff])`, 'g')

/**
 * The word must be one that FEAST matches, without the 节 that FEAST_ALONE leaves outside its
 * group: 国庆 is found, but 国庆节 would throw.
 */
export function dayOfFeast(word: string): { m: number; d: number; leap: boolean; script?: 'lunar' } {
  const [, m, d, script] = ALL_FEASTS.find(([form]) => new RegExp(`^(?:${form})$`).test(word))!
  return { m, d, leap: false, script }
}
