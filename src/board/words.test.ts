// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { type Fact, meetings } from '../engine/match/year_facts.ts'
import { agesOf, cellTags, mergedTags, metLine, saidYear, wholeLine } from './words.ts'

test('a row tells each kind once, with all its pillars in their order, and whether it holds or strains', () => {
  // The two clashes come with the day before the year, so 冲年日 shows that places are sorted while
  // kinds keep the order in which they first appear; 本命 has no `at` and so names no pillar.
  const facts: Fact[] = [{ t: 'benming' }, { t: 'chong', at: 2 }, { t: 'chong', at: 0 }, { t: 'he', at: 1 }]
  expect(mergedTags(facts)).toEqual([
    { look: 'rare', text: '本命' },
    { look: 'cl', text: '冲年日' },
    { look: 'he', text: '合月' },
  ])
  const looks = (['bingling', 'fuyin', 'fanyin', 'xing', 'hai', 'po'] as const).map(t => mergedTags([{ t }])[0]!.look)
  expect(looks).toEqual(['rare', 'rare', 'rare', 'cl', 'cl', 'cl'])
})

test('a cell tells three facts and how many more there are', () => {
  // Tags become spaces so that the words can be split apart. The repeated 3 counts twice, since a
  // cell does not merge its facts: five give three tags and +2.
  const told = (n: number) =>
    String(cellTags([0, 1, 2, 3, 3].slice(0, n).map(at => ({ t: 'hai', at })))).replace(/<[^>]*>/g, ' ')
  expect([0, 3, 4, 5].map(told).map(text => text.trim().split(/\s+/))).toEqual([
    ['—'],
    ['害年', '害月', '害日'],
    ['害年', '害月', '害日', '+1'],
    ['害年', '害月', '害日', '+2'],
  ])
})

test('what is met says whether it is a stem or a branch, and whose', () => {
  // 亥 and 寅 give two lines, as one pair can both join and break; 辛 and 己 give none.
  expect(meetings('辛亥', ['丙寅', '己巳']).map(metLine)).toEqual([
    { look: 'he', text: '辛丙合（年干）' },
    { look: 'he', text: '亥寅六合（年支）' },
    { look: 'cl', text: '亥寅破（年支）' },
    { look: 'cl', text: '亥巳冲（月支）' },
  ])
  // `he` has no sentence for a whole pillar, so `wholeLine` returns null and the text is
  // undefined.
  const whole = (['bingling', 'benming', 'fanyin', 'fuyin', 'he'] as const).map(
    t => wholeLine({ t, at: 2 }, '甲子')?.text,
  )
  expect(whole).toEqual([
    '岁运并临（流年 = 大运 甲子）',
    '值太岁（流年支 = 年支 子）',
    '甲子反吟（日柱，干支俱冲）',
    '甲子伏吟（日柱）',
    undefined,
  ])
})

test('a luck pillar has ten years; nothing is told of years before a birth', () => {
  expect(agesOf(8)).toBe('8–17岁')
  // `ofYear` is empty in both cases, so only `step` decides between the two answers.
  const year = { year: 2031, gz: '辛亥', luck: null, age: null, ofYear: [], ofLuck: [] }
  expect(saidYear({ ...year, step: 'unborn' })).toEqual(['2031 辛亥，', '：未出生'])
  expect(saidYear({ ...year, step: 'pre' })).toEqual(['2031 辛亥，', '：没有合冲刑害'])
})
