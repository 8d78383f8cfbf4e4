// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { CLASSIC_QUOTES, CLASSICS, MINGLI_CLASSICS } from './books.ts'
import { qFavs } from './favourites.ts'
import { libCard } from './library.ts'
import { columns } from './old_lines.ts'
import { qvFavToggle, qvNav, qvOpen } from './viewer.ts'

/**
 * Written out instead of imported: if the key in the code changed, favourites already on devices
 * would be lost, and the last case of the odd ones below would fail.
 */
const KEY = 'qingwu_fav_quotes'
const [CHANGES] = CLASSICS.filter(book => book.title === '《周易》')
const lines = CLASSIC_QUOTES.get('《周易》')!

beforeEach(() => localStorage.clear())

test('every line is there once, in two languages, and short enough for a card', () => {
  const books = [...CLASSICS, ...MINGLI_CLASSICS]
  // Two books with one title would share a map entry, and the keys would be fewer than the books.
  expect(Array.from(CLASSIC_QUOTES.keys())).toEqual(books.map(book => book.title))
  const all = Array.from(CLASSIC_QUOTES.values()).flat()
  // Favourites are kept by their text, so a line has to be unique to be found again.
  expect(new Set(all.map(quote => quote.q)).size).toBe(all.length)
  // A missing text compares as false and is listed as odd instead of throwing.
  const long = (text: string, least: number, most: number) => text?.length >= least && text.length <= most
  const odd = all.filter(({ q, v, p, en }) => !(long(q, 10, 64) && long(v, 15, 94) && p && en.p && long(en.v, 20, 330)))
  expect(odd).toEqual([])
  const bare = books.filter(({ quote, note, en }) => !(quote && long(note, 31, 79) && en.title && en.quote && en.note))
  expect(bare).toEqual([])
})

test.each([
  ['not JSON', {}],
  ['null', {}],
  ['["《周易》"]', {}],
  ['{"《周易》":"一","《尚书·洪范》":["二",3,null]}', { '《尚书·洪范》': ['二'] }],
])('stored favourites that are odd (%s) break nothing', (stored, read) => {
  localStorage.setItem(KEY, stored)
  expect(qFavs()).toEqual(read)
  expect(String(libCard(CHANGES!))).not.toContain('我的收藏')
})

test('favourites stand on the card in the order of the book, and only when they are stored', () => {
  qvOpen('《周易》')
  for (const step of [1, 1, 1, 1]) qvNav(step)
  qvFavToggle()
  for (const step of [-1, -1, -1]) qvNav(step)
  qvFavToggle()
  expect(qFavs()).toEqual({ '《周易》': [lines[4]!.q, lines[1]!.q] })
  const card = String(libCard(CHANGES!)).replace(/<[^>]+>/g, '')
  expect(card.indexOf(lines[1]!.q)).toBeGreaterThan(0)
  expect(card.indexOf(lines[1]!.q)).toBeLessThan(card.indexOf(lines[4]!.q))
  expect(document.getElementById('qv-fav')!.textContent).toBe('★ 已收藏')

  // Reading still reaches the real storage and only writing fails, as when the quota is used up.
  // The button must then stay unmarked and the two stored lines remain.
  const storage = localStorage
  const setItem = () => {
    throw new DOMException('full', 'QuotaExceededError')
  }
  vi.stubGlobal('localStorage', { getItem: (key: string) => storage.getItem(key), setItem })
  qvNav(1)
  qvFavToggle()
  vi.unstubAllGlobals()
  expect(document.getElementById('qv-fav')!.textContent).toBe('☆ 收藏')
  expect(qFavs()['《周易》']).toHaveLength(2)
})

test('a line stands in columns that end where the sense pauses', () => {
  expect(columns('天行健，君子以自强不息。', 6)).toEqual(['天行健，', '君子以自强不息。'])
  const long = lines.map(({ q }) => columns(q, 3))
  expect(long.filter(parts => parts.length > 3)).toEqual([])
  // Joined again, the columns must give the whole line, so no character is lost or doubled at a
  // break.
  expect(long.map(parts => parts.join(''))).toEqual(lines.map(({ q }) => q))
})
