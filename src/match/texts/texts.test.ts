import { expect, test } from 'vitest'
import { STEMS } from '../../calendar/ganzhi.ts'
import { HP_SS_EN } from '../../engine/god_names.ts'
import { CATS, TOLD } from '../report/voice.ts'
import { HP_SS_KEEP } from '../stars.ts'
import { allTexts, fill, text } from './texts.ts'

test('every relation, ten god, star and stem has its texts', () => {
  const names = [
    ...CATS.flatMap(cat => [`cat ${cat}`, `rule ${cat}`]),
    ...TOLD.flatMap(cat => [`day-branch ${cat}`, `year-branch ${cat}`]),
    ...Object.keys(HP_SS_EN).map(god => `view ${god}`),
    ...HP_SS_KEEP.map(id => `star ${id}`),
    ...STEMS.map(stem => `gist ${stem}`),
  ]
  for (const name of names) expect([text(name, false), text(name, true)].every(Boolean), name).toBe(true)
  for (const stem of STEMS) expect(text(`verse ${stem}`, false), stem).toMatch(/^(.{4}，.{4}。){4}$/)
})

/** What is said on Chinese pages alone. */
const CHINESE_ONLY = /^verse |^note (yangren|nayin)$/
const words = (given: string) => Array.from(new Set(given.match(/\{\w+\}/g))).sort()

test('both languages say something with the same words filled in', () => {
  for (const [name, [zh, en]] of allTexts()) {
    expect(zh, name).toMatch(/\p{Script=Han}/u)
    if (CHINESE_ONLY.test(name)) continue
    expect(en, name).toMatch(/^[^\p{Script=Han}，。；：「」]+$/u)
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
  expect(fill('{a} {b} {a} {c}', { a: '{b}', b: 0, c: null })).toBe('{b} 0 {b} {c}')
  expect(fill('$& {a}', { a: '$&' })).toBe('$& $&')
})
