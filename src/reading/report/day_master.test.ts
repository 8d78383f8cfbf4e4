/*
 * Checks the explanatory sentences of the day master chapter against whole charts. Each chart is
 * written as a string of pillars and goes through the real input and analysis steps, so a change
 * in how strength, climate or elements are counted can fail these tests as well as a change of
 * wording. Most expectations are fragments of Chinese text; the English lines about the month are
 * compared whole.
 */
import { expect, test } from 'vitest'
import { analyze } from '../analyze.ts'
import { readingInput } from '../input.ts'
import { agreement, countedHere, monthSays } from './day_master.ts'
import { voiceOf } from './voice.ts'

/**
 * Three pillars instead of four mean an unknown hour. The year of the reading is fixed, so results
 * do not move with the clock.
 */
function read(pillars: string) {
  const gz4 = pillars.split(' ')
  const chart = { gz4, gender: 1, hu: gz4.length < 4, birthYear: null, luck: [] } as const
  return analyze(
    readingInput(chart, { year: 2026, gan: '丙', zhi: '午' }, { name: '', showAnhe: false, famousMatch: null }),
  )
}
const zh = voiceOf(false)
const en = voiceOf(true)

test.each([
  // what the climate asks for is favoured too: nothing to explain
  ['丁卯 丙辰 丁卯 癸酉', ''],
  ['壬辰 丁亥 丙辰 戊辰', ''],
  // the two methods name different elements
  ['乙亥 戊子 壬戌 戊寅', '两种老算法'],
  // it asks for what the chart has most of
  ['癸卯 戊辰 甲子 辛亥', '「水」本来就最多，不用再添'],
  ['甲申 癸巳 丁酉 癸丑', '「水」本来就最多（连藏干一起算），不用再添'],
  // what is favoured is there in plenty
  ['丙辰 丁酉 癸未 丙子', '其中「火」你盘里本来就最多，不用另找'],
  ['乙丑 戊寅 丁未 辛丑', '不用另找，先用手边的。寒暖看的是月份'],
])('no advice stands against another one in %s', (pillars, note) => {
  // An empty note needs its own check, because every string contains the empty string.
  const said = agreement(read(pillars), zh)
  if (note) expect(said).toContain(note)
  else expect(said).toBe('')
})

// Covers all five ties between month and day master, two of them also where the strength goes the
// other way.
test.each([
  ['乙巳 丁巳 丙寅 戊戌', '生于巳月,月令同我(旺),得令', 'Born in the Snake month, its own season'],
  ['庚子 癸巳 丙戌 癸丑', '得令；力气让别的几柱用掉了', 'Although born in the Snake month, its own season'],
  ['戊寅 壬午 戊戌 丙午', '月令午(火)生我(相),气势有源', 'The Horse month feeds it'],
  ['丁卯 丙辰 丁卯 癸酉', '精力外泄；力气来自别的几柱', 'Although it feeds the Dragon month, and spends itself'],
  ['庚辰 辛丑 丙辰 辛卯', '月令「丑」我所生(休)', 'It feeds the Ox month, and spends itself'],
  ['辛未 戊申 甲午 癸巳', '老话叫「死」，跟人的寿命没有关系：月令申克我(死),当令受制', 'The Monkey month controls it'],
  [
    '戊戌 丁丑 乙亥 己卯',
    '老话叫「囚」，跟牢房没有关系：月令「丑」我所克(囚)',
    'Keeping the Ox month in check costs it strength',
  ],
])('what the month does for the day master of %s', (pillars, chinese, english) => {
  expect(monthSays(read(pillars), zh)).toContain(chinese)
  expect(monthSays(read(pillars), en)).toBe(english)
})

test('where the chart’s own page names another strongest element, that is explained', () => {
  // Visible and full count agree in the first chart and differ in the second.
  expect(countedHere(read('癸卯 戊辰 甲子 辛亥'), zh)).toBe('')
  expect(countedHere(read('戊子 癸亥 庚申 辛巳'), en)).toMatch(
    /^The chart’s own page .* finds most Metal\. .* makes it Water\.$/,
  )
})
