/*
 * Checks on fixed texts how a user becomes a referral code, and how referrers and links are found
 * again in addresses and sentences.
 */
import { expect, test } from 'vitest'
import { linkIn, referralCode, refOf, shareParams } from './share_codes.ts'

test.each([
  ['K7M2QD', 'K7M2QD'],
  ['k7m2qd', 'u_abc'],
  ['K7M2QI', 'u_abc'],
  ['K7M2Q1', 'u_abc'],
  ['', 'u_abc'],
])('a user with the share code "%s" refers as %s', (shareCode, code) => {
  expect(referralCode({ id: 'abc', shareCode })).toBe(code)
})

// 41 characters give nothing, not the first 40, because `&` or the end must follow the code.
test.each([
  ['?ref=K7M2QD&f=qr', 'K7M2QD'],
  ['?f=qr&ref=u_a-1', 'u_a-1'],
  ['?xref=a', ''],
  [`?ref=${'a'.repeat(41)}`, ''],
  ['?ref=<b>', ''],
  ['?ref=abc%3C', ''],
])('the address %s names "%s"', (search, ref) => {
  expect(refOf(search)).toBe(ref)
})

test('links are found in sentences', () => {
  expect(linkIn('来看看：https://share.example/u/K7M2QD，很准')).toBe('https://share.example/u/K7M2QD')
  // The lookahead forbids stopping after 20 of the 21 characters.
  expect(linkIn(`https://share.example/s/${'a'.repeat(21)}`)).toBe('')
  expect(linkIn('http://share.example/s/abcdef')).toBe('')
})

test('share links carry what is given', () => {
  expect(shareParams('K7M2QD', { jq: 'lichun', y: 2026, c: '', d: null, e: undefined })).toEqual({
    ref: 'K7M2QD',
    jq: 'lichun',
    y: 2026,
  })
  // Without a sender's code, a `ref` among the further fields is kept.
  expect(shareParams('', { ref: 'other' })).toEqual({ ref: 'other' })
})
