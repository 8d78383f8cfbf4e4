import { expect, test } from 'vitest'
import { termLinkIn } from './link.ts'

test.each([
  ['?jq=lichun&y=2026', { term: 0, year: 2026 }],
  ['?app=1&jq=dahan&y=1900', { term: 23, year: 1900 }],
  // the next one, counted from 21 June 2026
  ['?jq=lichun', { term: 0, year: 2027 }],
  ['?jq=dongzhi&y=2100', { term: 21, year: 2026 }],
  ['?jq=xiaohan&y=20', { term: 22, year: 2027 }],
  ['?jq=constructor', null],
  ['?xjq=lichun', null],
])('%s', (search, link) => {
  expect(termLinkIn(search, Date.UTC(2026, 5, 21, 12))).toEqual(link)
})
