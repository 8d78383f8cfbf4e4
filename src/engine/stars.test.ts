/*
 * Runs whole charts through `QWShenSha` and compares the stars as short texts of name and basis.
 * The helpers split a chart at spaces, let the engine compute it and flatten each pillar's list,
 * so both the finds and their order are under test. Fixed charts cover the full listing, further
 * pillars and invalid input. A table then isolates one star at a time under varying options, and
 * the last test covers a requested order.
 */
import { describe, expect, test } from 'vitest'
import { QWShenSha, type ShenShaOptions, type ShenShaStar } from './stars.ts'

const plain = (stars: readonly ShenShaStar[]) => stars.map(star => `${star.name} ${star.basis}`)
const calc = (pillars: string, options?: ShenShaOptions) =>
  QWShenSha.calc(pillars.split(' '), options).pillars.map(plain)
/** Stars of the four pillars whose name begins so. */
const only = (name: string, pillars: string, options?: ShenShaOptions) =>
  calc(pillars, options).map(stars => stars.filter(star => star.startsWith(name)).map(star => star.split(' ')[1]))

const CHART = '甲子 丙寅 戊辰 庚午'

test('a whole chart', () => {
  // Within a pillar the stars follow `ord`. 驿马 stands twice on 寅, because year branch 子 and day
  // branch 辰 both lead there and its finds are not merged.
  expect(calc(CHART)).toEqual([
    ['太极贵人 年干甲→子', '将星 日支辰→子', '飞刃 日干戊→子', '福星贵人 年干甲→子'],
    [
      '月德贵人 月令寅→丙',
      '驿马 年支子→寅',
      '驿马 日支辰→寅',
      '孤辰 年支子→寅',
      '丧门 年支子→寅',
      '福星贵人 年干甲→寅',
    ],
    ['太极贵人 日干戊→辰', '金舆 年干甲→辰', '华盖 年支子→辰', '红艳煞 日干戊→辰', '日德 日柱戊辰'],
    ['太极贵人 年干甲→午', '灾煞 年支子→午', '羊刃 日干戊→午', '白虎 年支子→午', '隔角 日支辰→午'],
  ])
  // 甲子 and 戊辰 lie in the same run of ten pillars, 甲子 to 癸酉, which leaves 戌 and 亥 unreached.
  expect(QWShenSha.calc(CHART.split(' ')).kongwang).toEqual({ year: '戌亥', day: '戌亥' })
})

test('other pillars held against a chart', () => {
  const extra = QWShenSha.calcExtra(CHART.split(' '), ['辛未', 'xx', '丁丑'])
  // The invalid `xx` keeps an empty list in its place, so the results stay aligned with the
  // extras.
  expect(extra.map(plain)).toEqual([
    ['天乙贵人 年干甲→未；日干戊→未', '月德合 月令寅→辛', '太极贵人 日干戊→未', '金舆 日干戊→未'],
    [],
    [
      '天乙贵人 年干甲→丑；日干戊→丑',
      '天德贵人 月令寅→丁',
      '太极贵人 日干戊→丑',
      '国印贵人 日干戊→丑',
      '天医 月令寅→丑',
    ],
  ])
  expect(QWShenSha.calcExtra(CHART.split(' '))).toEqual([])
})

test('what belongs to one pillar of a chart falls on no further ones', () => {
  const options = { tier: 'all' }
  // the same pillar as the hour has it, as a year it does not
  expect(only('截路空亡', '甲子 丙寅 戊辰 壬子', options)[3]).toEqual(['日干戊→子'])
  const [year] = QWShenSha.calcExtra('甲子 丙寅 戊辰 庚午'.split(' '), ['壬子'], options)
  expect(year!.map(star => star.name)).not.toContain('截路空亡')
  // Shows that the list is not simply empty, which would let the check above pass too.
  expect(year!.map(star => star.name)).toContain('将星')
})

// 丙丑 pairs a yang stem with a yin branch, which the cycle of sixty does not contain. The trailing
// space gives a fourth entry that is empty, and the empty text gives one entry instead of four.
test.each(['甲子 丙寅 戊辰', '甲子 丙丑 戊辰 庚午', '甲子 丙寅 戊辰 ', ''])('refuses "%s"', pillars => {
  expect(() => calc(pillars)).toThrow(`四柱干支不合法: ${pillars}`)
})

describe('one star', () => {
  // `expected` holds year, month, day and hour between bars; a comma parts two entries on one
  // pillar, while ； joins reasons inside one entry. For 元辰, a man of the yang year 甲子 counts 7 on
  // from 子 to 未, found in the month; a woman counts 5 to 巳, found on the day.
  const cases: [star: string, pillars: string, expected: string, options?: ShenShaOptions][] = [
    // Two stems give one entry with two reasons, two branches give two entries.
    ['天乙贵人', '甲子 丙寅 甲午 乙丑', '|||年干甲→丑；日干甲→丑'],
    ['天乙贵人', '甲子 丙寅 甲午 乙丑', '|||年干甲→丑,日干甲→丑', { variants: { ganDual: 'per' } }],
    ['天乙贵人', '甲子 丙寅 甲午 乙丑', '|||日干甲→丑', { variants: { ganBasis: 'd' } }],
    ['天乙贵人', '丁酉 壬子 癸亥 癸丑', '年干丁→酉||年干丁→亥|'],
    ['天乙贵人', '甲子 丙寅 甲午 乙丑', '|||', { enable: { tianyi: false } }],
    ['将星', '甲子 丙寅 戊子 壬子', '日支子→子||年支子→子|年支子→子,日支子→子'],
    ['将星', '甲子 丙寅 戊子 壬子', '日支子→子||年支子→子|年支子→子', { dedupe: true }],
    // Extra rules
    ['天官贵人', '甲子 丙寅 戊辰 己未', '|||'],
    ['天官贵人', '甲子 丙寅 戊辰 己未', '|||年干甲→未', { enable: { tianguan: true } }],
    ['天官贵人', '甲子 丙寅 戊辰 己未', '|||年干甲→未', { tier: 'all' }],
    ['天官贵人', '甲子 丙寅 戊辰 己未', '|||', { tier: 'all', enable: { tianguan: false } }],
    ['血刃', '甲子 乙亥 戊辰 庚午', '|月令亥→亥||', { tier: 'all' }],
    // Variants; a value that nobody knows acts as the default.
    ['羊刃', '甲子 丙寅 乙卯 庚辰', '|日干乙→寅||'],
    ['羊刃', '甲子 丙寅 乙卯 庚辰', '|日干乙→寅||', { variants: { yangren: 'constructor' } }],
    ['羊刃', '甲子 丙寅 乙卯 庚辰', '|||日干乙→辰', { variants: { yangren: 'luqian' } }],
    ['飞刃', '甲戌 丙寅 乙卯 庚辰', '日干乙→戌|||', { variants: { yangren: 'luqian' } }],
    ['羊刃', '甲子 丙寅 乙卯 庚辰', '|||', { variants: { yangren: 'none' } }],
    ['九丑', '甲子 丙寅 乙卯 庚辰', '|||'],
    ['九丑', '甲子 丙寅 乙卯 庚辰', '||日柱乙卯|', { variants: { jiuchou: '10' } }],
    ['孤辰', '甲寅 己巳 丙子 庚寅', '|年支寅→巳||'],
    ['孤辰', '甲寅 己巳 丙子 庚寅', '日支子→寅|年支寅→巳||日支子→寅', { variants: { guaxi: 'yd' } }],
    ['白虎', '甲子 庚午 戊辰 壬子', '|年支子→午||'],
    ['白虎', '甲子 庚午 戊辰 壬子', '|年支子→午,日支辰→午||', { variants: { baihu: 'sanhe_yd' } }],
    ['白虎', '甲子 丙寅 戊辰 庚申', '|||年支子→申', { variants: { baihu: 'sui8' } }],
    ['隔角', '甲子 丙寅 戊辰 丙辰', '|||月令寅→辰', { variants: { gejiao: 'mz2_h' } }],
    ['隔角', '甲午 丙寅 戊辰 丙寅', '||时支寅→辰|', { variants: { gejiao: 'dh2' } }],
    // Rules of their own
    ['元辰', '甲子 丁未 己巳 戊辰', '|阳年男·年支子→未||'],
    ['元辰', '甲子 丁未 己巳 戊辰', '||阳年女·年支子→巳|', { gender: 'F' }],
    ['元辰', '乙丑 庚午 丙申 戊子', '|阴年男·年支丑→午||'],
    ['三奇', '庚子 戊寅 甲辰 庚午', '||天上三奇甲戊庚|'],
    ['三奇', '甲子 丙寅 戊辰 庚申', '|||'],
    ['三奇', '甲子 丙寅 戊辰 庚申', '||天上三奇甲戊庚|', { variants: { sanqi: 'loose' } }],
    ['拱禄', '丁酉 壬子 癸亥 癸丑', '||日癸亥时癸丑拱禄|'],
    ['勾绞煞', '丁酉 壬子 癸亥 癸丑', '|年支酉前三→子||'],
    ['天罗地网', '丁酉 壬子 癸亥 癸丑', '||年纳音火·日支亥|'],
    ['天罗地网', '丁酉 壬子 癸亥 癸丑', '|||', { variants: { tianluo: 'pair' } }],
    ['天罗地网', '甲戌 丙子 癸亥 癸丑', '日支亥见戌||年支戌见亥；年纳音火·日支亥|'],
    ['学堂', '甲子 己巳 丙寅 戊子', '|年纳音金→巳|日干丙正学堂丙寅|'],
    ['学堂', '甲子 己巳 丙寅 庚寅', '|年纳音金→巳|日干丙→寅|日干丙→寅', { variants: { xuetang: 'nayin_dg' } }],
    ['词馆', '甲子 壬申 癸亥 壬戌', '|年纳音金→申||日干癸正词馆壬戌'],
    [
      '德秀',
      '癸亥 甲子 丙寅 乙未',
      '子月德壬癸戊己秀丙辛甲己|子月德壬癸戊己秀丙辛甲己|子月德壬癸戊己秀丙辛甲己|',
      { tier: 'all' },
    ],
    ['德秀', '癸亥 壬子 乙卯 丁亥', '|||', { tier: 'all' }],
    ['童子煞', '甲子 丙寅 庚午 丙子', '||年纳音金见午|春月见子', { tier: 'all' }],
    ['四废', '甲子 丙寅 庚申 丙子', '||春月·日柱庚申|'],
    ['金神', '己巳 丙寅 甲子 己巳', '|||时柱己巳'],
  ]
  test.each(cases)('%s in %s: %s %j', (star, pillars, expected, options) => {
    expect(
      only(star, pillars, options)
        .map(bases => bases.join(','))
        .join('|'),
    ).toBe(expected)
  })
})

test('stars asked for stand first, in their order', () => {
  const hour = (order: string[]) =>
    QWShenSha.calc('甲子 丙寅 甲申 丙寅'.split(' '), { order }).pillars[3]!.map(star => star.id)
  const usual = hour([])
  const rest = usual.filter(id => id !== 'yima' && id !== 'lushen')
  // The usual order has to be the reverse of the one asked for, or the next check would prove
  // little.
  expect(usual.indexOf('lushen')).toBeLessThan(usual.indexOf('yima'))
  // All entries of `yima` move to the front together. The unknown id matches no star, and the
  // repeated one keeps the rank of its first place.
  expect(hour(['yima', 'nobody', 'lushen', 'yima'])).toEqual([...usual.filter(id => id === 'yima'), 'lushen', ...rest])
})
