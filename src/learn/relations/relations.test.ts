/*
 * Counts in how many groups each stem and branch appears, so that a slip in the texts behind
 * GZ_REL comes to light.
 */
import { expect, test } from 'vitest'
import { BRANCHES, STEMS } from '../../calendar/ganzhi.ts'
import { GZ_REL, gzMembers } from './relations.ts'

test('every stem and branch has its place in each relation', () => {
  const kinds = Array.from(GZ_REL.keys())
  // Gives one digit for each character in order: the zeros at the fifth and sixth place below are
  // 戊 and 己.
  const groups = (kind: (typeof kinds)[number], chars: readonly string[]) =>
    chars.map(char => gzMembers(kind, char).length).join('')
  expect(groups('tiangan', STEMS)).toBe('1111111111')
  expect(groups('tianganchong', STEMS)).toBe('1111001111')
  const ofBranches = kinds.filter(kind => !['tiangan', 'tianganchong', 'anhe'].includes(kind))
  expect(ofBranches.length).toBe(7)
  for (const kind of ofBranches) expect(groups(kind, BRANCHES), kind).toBe('111111111111')
  expect(groups('anhe', BRANCHES)).toBe('112102201101')
})
