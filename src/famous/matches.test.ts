/*
 * Runs the match against the built-in people themselves: whoever is cast must be found again, and
 * the same hour is claimed just for a recorded one.
 */
import { expect, test } from 'vitest'
import { famousGz } from './library.ts'
import { bjFamousMatch } from './matches.ts'
import { FAMOUS } from './people.ts'

test('everybody is found by their own pillars, as sure of the hour as the library is', () => {
  for (const person of FAMOUS) {
    const pillars = famousGz(person)!
    const match = bjFamousMatch(pillars).find(({ name }) => name === person.name)
    expect(match, person.name).toMatchObject({ sameTime: person.timeConf === '实' && person.hour >= 0 })
    // This suffix replaces the hour pillar exactly when the hour is unsure.
    expect(match!.bazi.endsWith('（时辰存疑）')).toBe(!match!.sameTime)
  }
})

test('without an hour three pillars are enough', () => {
  expect(bjFamousMatch(['庚辰', '丙戌', '乙酉'])).toMatchObject([{ name: '约翰·列侬', sameTime: false }])
})
