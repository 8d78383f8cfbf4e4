/*
 * Renders whole readings and checks the words that a reader would see. Each test has reading()
 * build an input from a line of pillars, with the overrides of the case laid on top, and written()
 * turn it into bare text. As the tags are cut out without a space in their place, neighbouring
 * blocks run together, and many expected strings rely on that: “199814岁” is the year 1998 and the
 * age 14. The tests share only the luck schedule and can run in any order.
 */
import { expect, test } from 'vitest'
import { type ReadingInput, readingInput } from '../input.ts'
import type { Wording } from '../wording.ts'
import { reportHash } from './cover.ts'
import { grownOn } from './parts.ts'
import { render } from './render.ts'

/**
 * Pillars of ten years, the first from 1991 and the last from 2221 to 2230. Odd places are 甲子:
 * place 3 starts in 2021 and place 9 in 2081, which is where the expected “甲子大运 2021–2030” and
 * “2081–2090” come from.
 */
const LUCK = Array.from({ length: 24 }, (_, i) => ({
  gz: i % 2 ? '甲子' : '乙丑',
  startAge: 8 + 10 * i,
  startYear: 1991 + 10 * i,
}))

/**
 * Overrides are spread over the finished input, so nothing that readingInput derived is worked out
 * again: a new birthYear leaves the luck schedule as it was.
 */
function reading(pillars: string, more: Partial<ReadingInput> = {}): ReadingInput {
  const gz4 = pillars.split(' ')
  // Three pillars instead of four are what marks the hour as unknown.
  const chart = { gz4, gender: 1, hu: gz4.length < 4, birthYear: 1984, luck: LUCK } as const
  const about = { name: '<i>李', showAnhe: false, famousMatch: null }
  return { ...readingInput(chart, { year: 2026, gan: '丙', zhi: '午' }, about), ...more }
}

function written(input: ReadingInput, wording: Partial<Wording> | null = null): string {
  const markup = String(render(input, wording).html)
  // Starts behind the style sheet, so that no expectation can match CSS. Quotes are turned back,
  // but other entities stay, which lets the first test see that the name was escaped.
  return markup
    .slice(markup.indexOf('</style>'))
    .replace(/<[^>]+>|\n/g, '')
    .replace(/&quot;/g, '"')
}

test('without wording every chapter is there, with texts of its own; names are no markup', () => {
  const text = written(reading('甲子 丙寅 甲午 乙亥'))
  for (const no of '壹贰叁肆伍陆柒捌玖拾总') expect(text).toContain(no)
  // The first alternative is the numeral and title of the chapter on historical people run
  // together; that chapter has to be absent, as famousMatch is null.
  expect(text).not.toMatch(/印时局|undefined|NaN|null|暗合　/)
  expect(text).toContain('&lt;i&gt;李')
  // 甲 stands in both the year and the day pillar, so the phrase is expected twice.
  expect(text).toContain('甲透于月支寅、甲透于月支寅')
  expect(text).toContain('近十年流年 · 逐年的风（甲子大运 2021–2030）')
  expect(text).toContain('202642岁丙午食神食神之年　·今年')
})

test('an unknown hour is left out, and said to be', () => {
  const text = written(reading('甲子 丙寅 甲午'))
  expect(text).toContain('时——日主　甲午　阳木')
  expect(text).toContain('时辰未知：')
})

test('whoever has the same pillars is shown, six at most', () => {
  const match = { name: '某人', brief: '画家', cat: '', sameTime: false, bazi: '甲子 丙寅 甲午 （时辰存疑）' }
  const text = written(reading('甲子 丙寅 甲午 乙亥', { famousMatch: Array(9).fill(match) }))
  expect(text.match(/年月日三柱相同甲子 丙寅 甲午 （时辰存疑）画家/g)).toHaveLength(6)
})

test.each([
  ['in its first years', { year: 1990 }, ['你尚未正式起运', '逐年的风流年', '199814岁'], ['高亮处']],
  ['after eight luck pillars', { year: 2085 }, ['你当前正行', '（甲子大运 2081–2090）'], ['高亮处']],
  // the schedule ended in 2230: the ten years are still those to come
  ['long after all of them', { year: 2400 }, ['逐年的风流年', '2400416岁'], ['高亮处', '大运 2221']],
  ['without a date', { daYun: [], birthYear: null }, ['逐年的风流年', '2026丙午'], ['大运 · 长程', '你当前正行', '岁']],
])('the years of a chart %s', (_, more, there, missing) => {
  const text = written(reading('甲子 丙寅 甲午 乙亥', more))
  for (const part of there) expect(text).toContain(part)
  for (const part of missing) expect(text).not.toContain(part)
})

test.each([
  ['甲子 丙寅 甲午 乙亥', '未', '今年的地支「未」，与你年支「子」相害', false],
  ['丁丑 丙午 己丑 辛未', '未', '今年的地支「未」，与你年支「丑」、日支「丑」相冲', false],
  // weak, and told to go first: it may begin with something small
  ['戊子 癸亥 庚申 辛巳', '午', '今年的地支「午」，与你年支「子」相冲', true],
  ['甲戌 丙寅 甲戌 甲戌', '午', '今年流年与你命局大体相安', false],
])('what the year does with the branches of %s', (pillars, lnZhi, there, small) => {
  // Only the branch of the year is replaced; its stem and number remain those of 2026.
  const text = written(reading(pillars, { lnZhi }))
  expect(text).toContain(there)
  expect(text.includes('那就先动小的')).toBe(small)
})

test.each([
  ['甲子 丙寅 甲午 乙亥', '', '就寒暖而言,你偏寒,宜亲近火之气', ''],
  // nobody is told to look for more of what they have most
  ['癸卯 戊辰 甲子 辛亥', '最旺 · 水', '', '就寒暖而言'],
  ['丙午 乙酉 癸巳 丁丑', '最旺 · 火', '', '就寒暖而言'],
])('what a chart is told about its climate: %s', (pillars, strongest, there, missing) => {
  const text = written(reading(pillars))
  expect(text).toContain(strongest)
  expect(text).toContain(there)
  // An empty string is contained in every text, so as a forbidden part it would fail each time and
  // is skipped. As an expected part it passes and needs no such guard.
  if (missing) expect(text).not.toContain(missing)
})

test('what is said of a kind of relations is said once; a stem in two pillars is explained', () => {
  const text = written(reading('庚辰 庚辰 甲戌 甲戌'))
  // Two 辰 against two 戌 make 2 × 2 = 4 clashes, each of them listed, while the explanation may
  // come once.
  expect(text.match(/地支冲/g)).toHaveLength(4)
  expect(text.match(/根基处的动荡/g)).toHaveLength(1)
  expect(written(reading('甲子 丙寅 甲午 乙亥'))).toContain('（「甲」不止一根柱子上有，各算一次）')
})

test.each([
  // born in January 2027, when it is still 丙午
  [-1, ['家庭 · 朋友'], /感情 · 婚恋|事业 · 工作|学校 · 功课/],
  // whoever is 18 in this year may still be 17
  [18, ['学校 · 功课', '朋友 · 同学'], /感情 · 婚恋|事业 · 工作/],
  [19, ['事业 · 工作', '感情 · 婚恋'], /学校 · 功课/],
  [59, ['你当前正行'], /从前的你/],
  [120, ['你当前正行', '从前的你'], /学校/],
  // nobody is in a luck pillar after two hundred years
  [200, [], /你当前正行|高亮处|大运 2\d{3}–/],
])('at the age of %d', (age, there, missing) => {
  // Age is the plain difference of the years, so −1 stands for a birth in 2027.
  const text = written(reading('甲子 丙寅 甲午 乙亥', { birthYear: 2026 - age, year: 2026 }))
  for (const part of there) expect(text).toContain(part)
  expect(text).not.toMatch(missing)
})

test.each([
  [{ m: 2, d: 28 }, '学校 · 功课'],
  [{ m: 3, d: 1 }, '事业 · 工作'],
])('who was born on 29 February 2008, on %o of 2026', (today, there) => {
  // 2026 has no 29 February, so the eighteenth birthday counts from 1 March. By the years alone
  // the person is 18 on both dates and still young; only this flag tells them apart, and it has to
  // switch both the chapters and the wording.
  const grown = grownOn({ y: 2026, ...today }, { y: 2008, m: 2, d: 29 }) || undefined
  const LN = {
    liunian: [{ ss: '食神', theme: '大人', focus: '', body: '', young: { theme: '孩子', focus: '', body: '' } }],
    dayun_tpl: '',
  }
  const text = written(reading('甲子 丙寅 甲午 乙亥', { birthYear: 2008, grown }), { LN })
  expect(text).toContain(there)
  expect(text).toContain(`${grown ? '大人' : '孩子'}　·今年`)
})

test.each([
  [9, ['小时候', '你生在「未」月「丑」时：', '写给家里的大人']],
  [30, ['长大了', '你生在「未」月「丑」时：']],
])('what it begins with at the age of %d', (age, there) => {
  // The second row has an empty text for the young, which must not displace the ordinary one.
  const OPEN = [
    { about: '甲土', habit: '长大了', young: { habit: '小时候' } },
    { about: '未月', habit: '一', young: { habit: '' } },
  ]
  const text = written(reading('己丑 辛未 甲戌 乙丑', { birthYear: 2026 - age }), { OPEN })
  for (const part of there) expect(text).toContain(part)
  expect(text.includes('写给家里的大人')).toBe(age < 18)
})

test('wording takes the place of the own texts; of two rows the later one counts', () => {
  const row = { gan: '甲', strength: '', shadow: '', grow: '' }
  const words = Array.from({ length: 9 }, (_, i) => `词${i}`)
  const text = written(reading('甲子 丙寅 甲午 乙亥'), {
    RI_PERSONA: [
      { ...row, keywords: ['旧'] },
      { ...row, keywords: [...words, '借火之力'] },
    ],
    ENC: { by_wx: [{ wx: '木', lines: ['一', '一'] }], closing: [] },
  })
  // The later row wins, so “旧” is gone. Its ten keywords fill all the places, and the numeral of
  // the next chapter follows at once.
  expect(text).toContain('记住它们:' + words.join('') + '借火之力总')
  // Both lines are alike, so it does not matter which is taken.
  expect(text).toContain('一「 路在脚下，光在心里。 」')
  // 96354 is what multiplying by 31 and adding each character code gives: 97 × 961 + 98 × 31 + 99.
  expect([reportHash(''), reportHash('abc')]).toEqual([0, 96354])
})

test('an English reading has no Chinese but stems, branches and the title on its cover', () => {
  const famousMatch = [{ name: 'Somebody', brief: 'painter', cat: '', sameTime: true, bazi: '甲子' }]
  const charts = [
    '甲子 丙寅 甲午 乙亥',
    '己卯 丙子 癸酉',
    '辛丑 庚寅 丁巳 丙午',
    '戊辰 壬戌 辛亥 壬辰',
    '丁未 丁未 丁未 丁未',
  ]
  for (const [i, pillars] of charts.entries()) {
    // Born in 1984, the five are read at 6, 18, 30, 42 and 54, with the gender alternating, so
    // texts for children and for adults are both covered. The second chart has no hour.
    const more = { lang: 'en', showAnhe: true, gender: (i % 2) as 0 | 1, famousMatch, year: 1990 + 12 * i } as const
    const text = written(reading(pillars, more)).replace('深 度 解 读', '').replace('李', '')
    // Stems and branches are taken out first; after that any Chinese character or full-width sign
    // left is a text that was not translated.
    expect(text.replace(/[甲乙丙丁戊己庚辛壬癸子丑寅卯辰巳午未申酉戌亥]/g, '')).not.toMatch(
      /[\u3001-\u301f\u3400-\u9fff\uff00-\uffef]|undefined|null/,
    )
  }
})
