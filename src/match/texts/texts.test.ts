/*
 * Holds the text tables of matching against the lists of the calendar and the engine. Some tests
 * build names from those lists and ask for each name, so a missing entry shows up as an empty
 * text. Others walk through all entries that were read and check their form: the languages, the
 * words to fill in, the label in front. The rest check how numbered texts are shared out and how
 * words are filled in.
 */
import { expect, test } from 'vitest'
import { BRANCHES, pillarAt, STEMS } from '../../calendar/ganzhi.ts'
import {
  ANHE,
  BANHE,
  CHONG6,
  GANCHONG,
  GANHE,
  HAI6,
  HE6,
  PO6,
  QN_WX,
  SANHE3,
  SANHUI3,
  XING_PAIRS,
} from '../../engine/elements.ts'
import { HP_SS_EN } from '../../engine/god_names.ts'
import { CATS, TOLD } from '../report/voice.ts'
import { HP_SS_KEEP } from '../stars.ts'
import { allTexts, fill, text, textFor } from './texts.ts'

test('every relation, ten god, star and stem has its texts', () => {
  const names = [
    ...CATS.map(cat => `rule ${cat}`),
    ...TOLD.flatMap(cat => [`day-branch ${cat}`, `year-branch ${cat}`]),
    ...Object.keys(HP_SS_EN).map(god => `view ${god}`),
    ...HP_SS_KEEP.map(id => `star ${id} 1`),
    ...STEMS.map(stem => `gist ${stem}`),
    ...BRANCHES.map(branch => `trio jiechong ${branch}`),
    ...QN_WX.map(wx => `trio wxDom ${wx}`),
  ]
  // An unknown name gives an empty text, so being truthy is enough to prove that an entry exists.
  // The name goes along as the message, since the bare result would only say false.
  for (const name of names) expect([text(name, false), text(name, true)].every(Boolean), name).toBe(true)
  // Four lines of four characters, a comma, four characters and a full stop: 40 characters in all,
  // with nothing before or after.
  for (const stem of STEMS) expect(text(`verse ${stem}`, false), stem).toMatch(/^(.{4}，.{4}。){4}$/)
})

test('each two or three characters that can meet have one scene for it, and it is that of few others', () => {
  // These four branches meet themselves, so each makes a pair such as 辰辰.
  const alone = [...'辰午酉亥'].map(branch => [branch, branch])
  const relations = {
    ...{ ganhe: GANHE, ganchong: GANCHONG, liuhe: HE6, banhe: BANHE, anhe: ANHE, chong: CHONG6 },
    ...{ xing: XING_PAIRS, zixing: alone, hai: HAI6, po: PO6, sanhe: SANHE3, sanhui: SANHUI3 },
  }
  // A category that is added to CATS without its rows here fails at this line instead of going
  // unchecked.
  expect(Object.keys(relations).sort()).toEqual([...CATS].sort())
  for (const [cat, rows] of Object.entries(relations)) {
    // Only the characters of a row are used; whatever stands behind them is cut off.
    const size = cat.startsWith('san') ? 3 : 2
    const scenes = rows.map(row => {
      const [x, y, z = ''] = row.slice(0, size) as [string, string, string?]
      // A pair may be keyed in either order, but not in both, or two scenes would be found. A
      // branch with itself is asked for once, and three characters only in the order of their row.
      const found = [x + y + z, ...(size === 2 && x !== y ? [y + x] : [])].map(of => text(`cat ${cat} ${of}`, false))
      expect(found.filter(Boolean), cat + x + y + z).toHaveLength(1)
      return found.join('')
    })
    // Counts how often the most frequent scene occurs. Half the rows, rounded up, may share one: 3
    // of 5, or 3 of 6.
    const most = Math.max(...scenes.map(scene => scenes.filter(other => other === scene).length))
    expect(most, cat).toBeLessThanOrEqual(Math.ceil(scenes.length / 2))
  }
})

test('numbered texts take turns: of any two of the sixty pillars, each has about as many', () => {
  const sixty = Array.from({ length: 60 }, (_, i) => pillarAt(i))
  for (const [name, count] of [
    ['star tianyi', 4],
    ['sum even', 3],
    ['meeting at', 6],
  ] as const) {
    // The share of each text among all 3600 ordered pairs; the shares add up to 1.
    const shares = new Map<string, number>()
    for (const one of sixty) {
      for (const other of sixty) {
        const said = textFor(name, false, [one, other])
        shares.set(said, (shares.get(said) ?? 0) + 1 / 3600)
      }
    }
    expect(shares.size, name).toBe(count)
    // An even split is not always possible. The tens of two pillars are 0 to 5 each, and their sum
    // modulo 4 falls on 1 in 10 of 36 cases: 0.278, just under the limit of 0.3.
    expect(Math.max(...shares.values()), name).toBeLessThan(1.2 / count)
  }
  // textFor counts upwards until a number is missing, so a gap would hide all texts behind it.
  for (const stem of STEMS)
    for (let n = 1; n <= 6; n++) expect(text(`meeting ${stem} ${n}`, true), stem + n).not.toBe('')
})

/** What is said on Chinese pages alone. */
const CHINESE_ONLY = /^verse |^note (yangren|nayin)$/
/**
 * Each word once and sorted, so neither order nor repetition matters; a text without words gives
 * an empty list.
 */
const words = (given: string) => Array.from(new Set(given.match(/\{\w+\}/g))).sort()

test('both languages say something with the same words filled in', () => {
  for (const [name, [zh, en]] of allTexts()) {
    expect(zh, name).toMatch(/\p{Script=Han}/u)
    if (CHINESE_ONLY.test(name)) continue
    expect(en, name).toMatch(/^[^\p{Script=Han}，。；：「」]+$/u)
    // English may leave out {ch}, but no other word, and may not use one that the Chinese lacks.
    expect(words(en), name).toEqual(words(zh).filter(word => word !== '{ch}' || en.includes(word)))
  }
})

test('a text opens with a label that can be cut off, and says something without it', () => {
  for (const [name, [zh, en]] of allTexts().filter(([name]) => /^(cat|day-branch|year-branch) /.test(name))) {
    expect(zh, name).toMatch(/^[^：]{2,8}：.{10}/)
    expect(en, name).toMatch(/^[^:]{4,32}: .{20}/)
  }
})

test('words are filled in once, as they are given', () => {
  // A value that looks like a word is not filled in again, 0 counts as a value, and null leaves
  // the word standing.
  expect(fill('{a} {b} {a} {c}', { a: '{b}', b: 0, c: null })).toBe('{b} 0 {b} {c}')
  // In a replacement string `$&` would mean the whole match; here it has to come out as it went
  // in.
  expect(fill('$& {a}', { a: '$&' })).toBe('$& $&')
})
