import { expect, test } from 'vitest'
import { pillarAt } from '../../calendar/ganzhi.ts'
import { dayunSeq } from '../../engine/match/lookups.ts'
import type { LuckStep } from '../../engine/match/luck_steps.ts'
import { analyze } from '../../engine/match/match.ts'
import { build } from './build.ts'

/** Luck from a year on, ten pillars. */
const luck = (month: string, from: number): LuckStep[] =>
  dayunSeq(month, '甲', true, 10).map((g, i) => ({ g, a: 1 + i * 10, y: from + i * 10 }))

interface Born {
  gz: string
  gender?: number
  /** The first year of luck; none for a chart without a date. */
  from?: number
}

function report(people: Born[], en = false): string {
  const input = people.map(({ gz, gender = 1 }, i) => {
    const pillars = gz.split(' ')
    return { key: 'ABC'.charAt(i), name: `<${i}>`, gender, gz: pillars, hu: pillars.length < 4 }
  })
  const dy = people.map(({ gz, from }) => (from ? luck(gz.split(' ')[1]!, from) : []))
  const text = String(build(analyze(input), { en, year: 2026, date: '2026-03-07', dy, starsFor: () => null }))
  return text.replace(/<(br|\/p|\/li|\/tr|\/h\d|\/span)>/g, '\n').replace(/<[^>]*>/g, '')
}

test('luck ends with its last known pillar', () => {
  // the tenth runs from 2025 to 2034
  const text = report([
    { gz: '甲子 丙寅 甲子 甲子', from: 1935 },
    { gz: '甲子 丙寅 甲午 甲子', from: 2020 },
  ])
  expect(text).toContain('2035–2039')
  expect(text).toMatch(/相冲刑害的年份\s*2026–2034、2050–2055/)
  // the overview and the chapter of the two begin with them
  expect(text.match(/彼此相合的年份：.*；相冲刑害的年份：2026–2034、2050–2055。/g)).toHaveLength(2)
})

test('a meeting of two year stems is told among the other pillars', () => {
  // nothing else meets but 甲 with 己 in the year
  const text = report([{ gz: '甲寅 丙寅 丙寅 丙寅' }, { gz: '己卯 丙寅 丙寅 丙寅' }])
  expect(text).toMatch(/A年干 × B年干/)
})

test('the summary names what the chapter has told of the day branches', () => {
  // 子 and 申 are half of a trine that the two complete
  const text = report([{ gz: '甲辰 甲辰 甲子 甲辰' }, { gz: '甲申 甲申 甲申 甲申' }])
  expect(text).toContain('两人日支（夫妻宫）之间：半合，核心一层相合。')
})

test('of three people no two pairs end on the same scene', () => {
  for (const gz of ['甲子 甲子 甲子 甲子', '甲辰 庚午 乙酉 乙亥']) {
    const scenes = report([{ gz }, { gz }, { gz }]).match(/(合多于冲|冲多于合|合冲参半|直接的合冲不多)：.*?。/g)
    expect(new Set(scenes).size, gz).toBe(3)
  }
})

test('bonds, stars of husband and wife, yang and yin', () => {
  const text = report([{ gz: '甲子 丙寅 甲寅 甲子' }, { gz: '乙丑 丙寅 己亥 甲子', gender: 0 }])
  for (const told of [
    '「甲己」相合（名义化土）',
    'B 的日干正是 A 的正妻星',
    'A 的日干正是 B 的正夫星',
    '这里男方是阳干、女方是阴干',
    '「寅」「亥」既六合又六破：传统称「合中有破」',
  ])
    expect(text).toContain(told)
})

test('the same relation at several places is told with a scene of its own at each', () => {
  const text = report([{ gz: '甲子 丙子 甲子 甲子' }, { gz: '乙丑 丁丑 乙丑 丁丑' }])
  const scenes = text.match(/地支六合：(?!子丑).{12}/g) ?? []
  expect([scenes.length, new Set(scenes).size]).toEqual([3, 3])
  // 甲 and 己 of three people combine all over; the scene is told of one, and the others are named
  const three = report([{ gz: '甲子 己巳 甲子 己巳' }, { gz: '甲子 己巳 甲子 己巳' }, { gz: '甲子 己巳 甲子 己巳' }])
  expect(three.match(/两边同时约/g)).toHaveLength(1)
  expect(three).toContain('B、C 也一样。')
})

test('whoever meets whom, every sentence is complete', () => {
  let dice = 7
  const roll = (sides: number) => {
    dice = (Math.imul(dice, 1103515245) + 12345) >>> 0
    return (dice >>> 8) % sides
  }
  for (let round = 0; round < 60; round++) {
    const people = Array.from({ length: 2 + (round % 2) }, () => ({
      gz: Array.from({ length: roll(5) ? 4 : 3 }, () => pillarAt(roll(60))).join(' '),
      gender: roll(2),
      from: roll(4) ? 1920 + roll(120) : undefined,
    }))
    for (const en of [false, true]) {
      const text = report(people, en)
      const told = people.map(({ gz }) => gz).join(' | ')
      expect(text, told).not.toMatch(/undefined|null|NaN|\[object|\{\w+\}|（）|\(\)|、、|，，|。。|：。|: \./)
      if (en) expect(text, told).not.toMatch(/[，。；：「」（）、]/)
    }
  }
})
