/*
 * Checks how one term of 2026 reads in each hemisphere, how long the Chinese texts may run, and
 * how dates and Beijing minutes are written. The expected labels are Chinese, so the tests rely on
 * that being the language in force.
 */
import { expect, test } from 'vitest'
import { jqYearTerms, QW_JQ_NAMES } from '../../calendar/terms.ts'
import { jqBjMin, jqMdEn, jqShown } from './shown_term.ts'

test('the south reads the opposite term at the same moment of the Sun', () => {
  const spring = jqYearTerms(2026)[0]!
  expect(jqShown(spring, false)).toMatchObject({
    label: '立春',
    season: '春',
    otherTag: '南半球 · 立秋时节',
    info: { sanhou: ['东风解冻', '蛰虫始振', '鱼陟负冰'] },
  })
  // Name and season turn over, but the longitude stays 315°, since it belongs to the moment and
  // not to the reader.
  const south = jqShown(spring, true)
  expect(south).toMatchObject({ label: '立秋', season: '秋', otherTag: '北半球 · 立春时节' })
  expect(south.info.intro).toMatch(/^太阳到达黄经 315°，秋天由此开始/)
})

// The intro is measured with its longitude prefix: for 立春 that is 12 characters and 35 of its own,
// so 47.
test('the texts of all terms have the length that dialog and picture leave them', () => {
  const faults = jqYearTerms(2026).flatMap(term => {
    const { intro, classic, life } = jqShown(term, false).info
    const within = (text: string, from: number, to: number) => text.length >= from && text.length <= to
    const right = within(intro, 38, 65) && within(classic, 6, 40) && within(life, 20, 31)
    return right ? [] : [[QW_JQ_NAMES[term.i], intro.length, classic.length, life.length]]
  })
  // Each fault carries the term's name and its three lengths, so a failure shows which text to
  // trim.
  expect(faults).toEqual([])
})

test('dates and minutes', () => {
  expect(jqMdEn({ date: '2026-02-04' })).toBe('Feb 4')
  // Half a minute is added before the seconds are cut: 29 s becomes 59 s and stays in 10:22, 31 s
  // passes into 10:23.
  const term = jqYearTerms(2026)[0]!
  const at = (seconds: number) => jqBjMin({ ...term, ms: Date.UTC(2026, 1, 4, 2, 22, seconds) })
  expect([at(29), at(31)]).toEqual(['2026-02-04 10:22', '2026-02-04 10:23'])
})
